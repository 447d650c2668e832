/*
 * Keeps the premium panel of the top bar in step with the player's feature packs. Once the packs
 * and feature toggles are ready, it shows or hides the panel, marks premium as active or not, and
 * starts a countdown to the end of the pack. The countdown writes the time left into the panel and
 * marks it inactive at the end. A press on the button leads to the premium window or, where that
 * is not open to the player yet, to a hint.
 */
#include "client/meta/premium/PremiumPanel.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/premium/Installer.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/time/TimeUtils.h"

namespace zarn::premium {
namespace {

using enum FeaturePackEffectEnum;

/// In the top bar.
class PremiumMainScreenController final : public IInitializable,
                                          public ILocalizable,
                                          public DisposableWithCts {
 public:
    using Interfaces = Types<ILocalizable>;
    /// So many days are told with their hours.
    static constexpr int kDaysWithHours = 100;
    struct Needs {
        std::shared_ptr<frame::UIMainDefaultTopBar> TopBar;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<RichHintUIService> Hints;
    };

    explicit PremiumMainScreenController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        // Set before Show can start the timer, so the panel turns inactive at the end without
        // waiting for new data.
        m.Timer->OnTimerEndAction = [this] { Panel().SetPremiumActive(false); };
        Subscriptions += Panel().OnPremiumButtonClick.Subscribe([this] { PremiumButtonClickHandler(); });
        SubscribeToAllDataReady([this] { Show(); }, Cts.Token(), m.Packs, m.Features);
    }
    void Localize() override {
        // The text on show is in the old language, so it is made anew from the running timer.
        // Without one there is no time to tell.
        if (m.Timer->IsActive()) Panel().SetTime(m.Timer->ReVisualizeTime(kDaysWithHours));
    }

 private:
    frame::PremiumMainScreenView& Panel() const { return m.TopBar->Element<frame::PremiumMainScreenView>(); }

    void Show() const {
        // The toggle decides whether there is a panel at all; the pack only decides how it looks.
        m.TopBar->Profile->SetPremiumPanel(m.Features->IsFeatureEnabled(CommonFeature::PREMIUM_BASE));
        Panel().SetPremiumActive(m.Packs->IsFeaturePackEnabled(Premium));
        const Ref<FeaturePackData>* const pack = m.Packs->FeaturePacks().Find(Premium);
        if (!pack) return;
        const DateTime end = TimeUtils::GetExpireDateFromSeconds((*pack)->ExpireDate);
        // Show may run again with the same end; the timer then goes on undisturbed.
        if (!m.Timer->NeedRestartTimer(end)) return;
        m.Timer->UpdateTimeCycle(
            end, [this](const std::string& left) { Panel().SetTime(left); }, Cts.Token(), kDaysWithHours);
    }

    void PremiumButtonClickHandler() const {
        // PremiumShopGroup opens the way to the window and is not premium itself, so a player
        // without premium can get there to buy it.
        if (m.Packs->IsReady() && m.Packs->IsFeaturePackEnabled(PremiumShopGroup)) {
            m.Screens->GoTo({LocationType::PremiumPreviewWindow});
        } else {
            m.Hints->ShowHint(
                {.DescriptionText = Localized(LocalizationStringIds::NOT_AVAILABLE_COMPLETE_TUTORIAL_FIRST)});
        }
    }

    const Needs m;
};

}  // namespace

void UsePremiumPanel(Container& scene) { scene.BindInterfacesTo<PremiumMainScreenController>(); }

void UsePremium(Container& scene) {
    UsePremiumPanel(scene);
    // The panel's button goes to this window, so the two are bound together.
    UsePremiumWindow(scene);
}

}  // namespace zarn::premium
