/*
 * Fills the player's block in the top bar and makes its two buttons lead to the player's own
 * profile. Initialize connects the buttons at once, while Show waits until both the player info
 * and the feature packs are ready. What Show subscribes to lives in a period of its own, apart
 * from the button subscriptions.
 */
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/profile/OwnProfile.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/Period.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::profile {
namespace {

/// The player's block in the top bar, which leads to the player's own profile.
class ProfileMainScreenController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<frame::UIMainDefaultTopBar> TopBar;
        std::shared_ptr<PlayerInfoFiller> Filler;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<IProfileShowDataService> Profiles;
    };

    explicit ProfileMainScreenController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        for (UIButton* button : Buttons()) {
            button->Object().SetActive(true);
            Subscriptions += button->OnSinglePressEvent.Subscribe([this] { m.Profiles->ShowOurProfile(); });
        }
        // The token ends the wait with the controller, so that Show is not called on a disposed
        // one.
        SubscribeToAllDataReady([this] { Show(); }, Cts.Token(), m.Filler, m.Packs);
    }

 private:
    std::array<UIButton*, 2> Buttons() const {
        const frame::ProfileMainScreenView& view = *m.TopBar->Profile;
        return {&*view.OpenProfilePanelButton, &*view.OpenProfileAvatarButton};
    }
    void Show() {
        // Ends what an earlier Show subscribed to; without it, a second call would fill the same
        // elements twice.
        m_player.BeginAnew();
        m.Filler->SubscribePlayerInfo(m_player,
                                      {m.TopBar->Element<UINicknameView>(), m.TopBar->Element<UIAvatarView>(),
                                       m.TopBar->Element<UIClanNameView>()});
        // With the feature pack off, the buttons stay visible but locked, with a hint that tells
        // why.
        const bool isOpen = m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Profile);
        for (UIButton* button : Buttons())
            GUIUtils::SetButtonInteractive(*button, isOpen,
                                           LocalizationStringIds::PROFILE_NOT_AVAILABLE_HINT);
    }
    // The period is not part of Subscriptions, so it has to be ended here.
    void DisposeInternal() override { m_player.End(); }

    const Needs m;
    Period m_player;
};

}  // namespace

void UseTopBarProfile(Container& scene) { scene.BindInterfacesTo<ProfileMainScreenController>(); }

}  // namespace zarn::profile
