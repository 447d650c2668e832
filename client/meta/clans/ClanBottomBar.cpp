#include "client/app/data/clans/ClanPermissionsService.h"
#include "client/app/data/clans/ClanRules.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/layout/ManualLayout.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/frame/buttons/BottomTabs.h"
#include "core/scene/InjectionBindExtensions.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::clans {
namespace {

/// A tab for each section of the player's clan.
class ClanBottomBarView final : public UIElement {
 public:
    TYPE_NAME("ClanBottomBarView")
    Part<RectTransform> Arrow{this, "TabArrow"};

    std::vector<frame::BottomToggleView*> Tabs() const {
        return Object().GetComponentsInChildren<frame::BottomToggleView>(Inactive::Include);
    }
};
const TemplateClass<ClanBottomBarView> kBottomBarView;

/// The bar is there as long as one of those sections is open.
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
        for (frame::BottomToggleView* const tab : m.View->Tabs()) {
            Subscriptions += tab->Button().OnSinglePressEvent.Subscribe(
                [this, place = tab->Location] { OnClanToggleClicked(place); });
        }
        Subscriptions += m.Screens->ActiveLocation().Subscribe([this](const auto&) { FollowSection(); });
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
    void FollowSection() {
        const auto tabs = m.View->Tabs();
        const auto open = std::ranges::find_if(
            tabs, [this](const auto* tab) { return m.Screens->IsLocationActive(tab->Location); });
        if (open == tabs.end()) {
            m_highlight.reset();
            return m.View->Hide();
        }
        const bool isNew = !m_highlight;
        if (isNew) ShowBar(tabs);
        if (std::exchange(m_place, (*open)->Location) != m_place || isNew)
            m_highlight->ActiveEffectForce(static_cast<int>(open - tabs.begin()));
    }
    void ShowBar(const std::vector<frame::BottomToggleView*>& tabs) {
        m.View->Show();
        const bool isLeader = m.Permissions->IsPlayerIsClanLeader();
        for (frame::BottomToggleView* const tab : tabs)
            tab->SetActive(tab->Location != LocationType::PlayerClanCalls || isLeader);
        RecalculateLayoutsAround(tabs.front()->Object());
        constexpr Seconds kArrowMoveTime{1}, kQuickArrowMoveTime{0.5};
        m_highlight = std::make_unique<frame::UIButtonDynamicEffector>(tabs, *m.View->Arrow, nullptr,
                                                                       kArrowMoveTime, kQuickArrowMoveTime);
    }

    /// The highlight is on its way there already.
    void OnClanToggleClicked(LocationType place) {
        if (m.Screens->IsLocationActive(place)) return;
        m_place = place;
        m.Screens->GoTo({place});
    }

    void SetAllTogglesActive(bool isActive) const {
        for (const frame::BottomToggleView* const tab : m.View->Tabs()) {
            GUIUtils::SetButtonInteractive(
                tab->Button(), isActive,
                LocalizationStringIds::THIS_ACTION_IS_UNAVAILABLE_DURING_BATTLE_STARTING);
        }
    }

    const Needs m;
    std::unique_ptr<frame::UIButtonDynamicEffector> m_highlight;  // while the bar is there
    LocationType m_place{};                                       // whose tab is highlighted
};

}  // namespace

void UseClanBottomBar(Container& scene, const frame::UIMainContext& context) {
    BindInstantiateTemplateAsSingle<ClanBottomBarView>(scene, ViewTemplate("Clans/BottomBar"),
                                                       context.BottomLayerRoot)
        .Hide();
    scene.BindInterfacesTo<ClanBottomBarController>();
}

}  // namespace zarn::clans
