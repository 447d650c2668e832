#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/data/clans/ClanRules.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/frame/buttons/SectionTabs.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::clans {
namespace {

/// A tab for each section of the player's clan.
class ClanBottomBarView final : public frame::SectionTabsView {};
const TemplateClass<ClanBottomBarView> kBottomBarView;

/// Marks the tab of the applications, and locks all tabs before a battle.
class ClanBottomBarController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ClanBottomBarView> View;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<ClanPermissionsService> Permissions;
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<view::MatchingStateModel> Matching;
    };

    explicit ClanBottomBarController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        m_tabs = std::make_unique<frame::SectionTabs>(*m.View, m.Screens, [this](LocationType place) {
            return place != LocationType::PlayerClanCalls || m.Permissions->IsPlayerIsClanLeader();
        });
        Subscriptions += m.Configuration->CurrentCallCount.Subscribe([this](int count) {
            for (frame::BottomToggleView* const tab : m.View->Tabs())
                tab->SetNewState(tab->Location == LocationType::PlayerClanCalls && count > 0);
        });
        Subscriptions +=
            m.Matching->ReceivedBattleStartTime.Subscribe([this](DateTime) { SetAllTogglesActive(false); });
        // Perhaps without a battle.
        Subscriptions += m.Matching->CurrentMatchingParams.Subscribe([this](const auto& matching) {
            if (!matching) SetAllTogglesActive(true);
        });
    }

 private:
    void SetAllTogglesActive(bool isActive) const {
        for (const frame::BottomToggleView* const tab : m.View->Tabs()) {
            GUIUtils::SetButtonInteractive(
                tab->Button(), isActive,
                LocalizationStringIds::THIS_ACTION_IS_UNAVAILABLE_DURING_BATTLE_STARTING);
        }
    }

    const Needs m;
    std::unique_ptr<frame::SectionTabs> m_tabs;
};

}  // namespace

void UseClanBottomBar(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<ClanBottomBarView>(scene, "Clans/BottomBar", context.BottomLayerRoot);
    scene.BindInterfacesTo<ClanBottomBarController>();
}

}  // namespace zarn::clans
