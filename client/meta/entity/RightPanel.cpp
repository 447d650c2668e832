/*
 * Runs the right panel of the entity screen with three controllers that share one model and do not
 * call each other. One slides the panel out and in when the prototype changes, one sets up the
 * tabs for the new prototype, and one colours the fader at the bottom. The first two meet through
 * time alone: the tabs change 0.225 s after the selection, while the panel is leaving. The model's
 * tab selection and the tab layout follow each other in both directions.
 */
#include "client/meta/entity/RightPanel.h"

#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/info/InfoTab.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::entity {
namespace {

// Has to fall within the panel's way out, which takes 0.075 s of backswing and 0.375 s of slide,
// 0.45 s together.
constexpr Seconds kDelayOfTabs{0.225};

const TemplateClass<ArmyEntityInfoScreenRightPanelView> kArmyEntityInfoScreenRightPanelView;

/// Moves the panel out and in again with each new entity, and keeps it away while the player reads what a new
/// level has brought.
class ArmyEntityInfoScreenRightPanelController final : public EntityInfoAbstractController {
 public:
    ArmyEntityInfoScreenRightPanelController(std::shared_ptr<EntityInfoScreenModel> model,
                                             const std::shared_ptr<EntityInfoView>& view)
        : EntityInfoAbstractController(std::move(model)),
          m_panel(&view->Element<ArmyEntityInfoScreenRightPanelView>()) {}

 private:
    void Subscribe() override {
        m_panel->RestoreTargetVisualState();
        WhileOnScreen += Model->IsOnUpgradeMajorLvlScreenNow().Subscribe(
            [this](bool isVisible) { Begin(Move(isVisible, !isVisible)); });
        m_shown = Model->Selection().Value().Prototype;
        WhileOnScreen += Model->Selection().Changes().Subscribe([this](const EntitySelectionInfo& selection) {
            // A selection may change in its grade alone; then the old and the new prototype are
            // the same and the panel stays.
            if (std::exchange(m_shown, selection.Prototype) == selection.Prototype) return;
            Begin(Move(true, !Model->IsOnUpgradeMajorLvlScreenNow().Value()));
        });
    }

    static void Begin(Task<> move) { TaskUtils::HVForgetWithCancelling(std::move(move)); }

    /// A new move brings the one that runs to its end.
    Task<> Move(bool out, bool in) {
        const CancellationToken token = Changing.BeginAnew();
        m_panel->AnimationState().SetUIAnimationState(true);
        if (out && m_panel->IsActive()) co_await m_panel->HideWithFadeAsync(token);
        // A cancelled slide ends without an exception, so this check is what stops the older move
        // from sliding the panel in against the newer one. It also leaves the animation state set
        // for the newer move to clear.
        token.ThrowIfCancellationRequested();
        if (in) co_await m_panel->ShowWithFadeAsync(token);
        token.ThrowIfCancellationRequested();
        m_panel->AnimationState().SetUIAnimationState(false);
    }

    const Live<ArmyEntityInfoScreenRightPanelView> m_panel;
    Ref<Prototype> m_shown;
};

/// Says which tabs there are for the entity, and which one is chosen.
class EntityInfoTabSelectionController final : public EntityInfoAbstractController {
 public:
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<PersistentArmyNewSystemRepository> News;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
    };

    // The base class is initialised first, so it gets needs.Model before needs is moved from.
    explicit EntityInfoTabSelectionController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_panel(&m.View->Element<ArmyEntityInfoScreenRightPanelView>()) {}

 private:
    void Subscribe() override {
        const Prototype& first = *Model->Selection().Value().Prototype;
        ShowTabsOf(first);
        if (Model->ItemSelection().Value().Item) SelectTab(EntityInfoTab::Equipment);
        WhileOnScreen +=
            Model->TabSelection().Changes().Subscribe([this](EntityInfoTab tab) { SelectTab(tab); });
        // This and the subscription above answer each other. Both compare before they set, so a
        // choice made on either side comes to rest. With no active tab the model keeps its choice.
        WhileOnScreen += m_panel->Tabs->ActiveTab().Changes().Subscribe([this](const DynamicTab* tab) {
            if (tab && SelectedTab() != Model->TabSelection().Value()) Model->SelectTab(SelectedTab());
        });
        WhileOnScreen += Model->Selection().Changes().Subscribe([this](const EntitySelectionInfo& selection) {
            if (selection.IsNewPrototype())
                TaskUtils::HVForgetWithCancelling(ChangeTabs(selection.Prototype));
        });
        const auto update = [this](const auto& change) { ShowNews(*change.Key); };
        WhileOnScreen += m.News->NewItemsCountByPrototypes().ObserveAdd().Subscribe(update);
        WhileOnScreen += m.News->NewItemsCountByPrototypes().ObserveRemove().Subscribe(update);
    }

    void Unsubscribe() override { Model->SelectTab(EntityInfoTab::Info); }

    /// While the panel is away.
    Task<> ChangeTabs(Ref<Prototype> prototype) {
        // A further change starts the wait anew. The prototype came by value, so the coroutine
        // still holds it afterwards.
        co_await Delay(kDelayOfTabs, Changing.BeginAnew());
        ShowTabsOf(*prototype);
    }

    void ShowTabsOf(const Prototype& prototype) {
        const EntityAvailabilityState state = m.Upgrades->GetPrototypeAvailabilityState(prototype);
        const bool isUnit = dynamic_cast<const UnitType*>(&prototype);
        const bool isOpenUnit = isUnit && state == EntityAvailabilityState::Open;
        const bool hasTabs =
            state != EntityAvailabilityState::Blocked && !dynamic_cast<const ScrollType*>(&prototype);
        // In the order of the tab values, since it is indexed by them below. An open unit gives
        // true, true, true; a building that is not blocked true, true, false; a unit in preview
        // true, false, false; a scroll or anything blocked gives false three times.
        const bool isActive[] = {hasTabs,
                                 hasTabs && (isOpenUnit || dynamic_cast<const BuildingType*>(&prototype)),
                                 hasTabs && isOpenUnit};
        for (int tab = 0; const bool active : isActive) m_panel->Tabs->SetTabActive(tab++, active, false);
        m_panel->BackgroundOfTabs->SetActive(hasTabs);
        m.View->Element<ArmyEntityInfoScreenInfoTabView>().SetupPanel(!hasTabs);
        m.View->LockedHintButton->Object().SetActive(isUnit && state == EntityAvailabilityState::Preview);

        const EntityInfoTab current = Model->TabSelection().Value();
        // A tab that the new entity lacks gives way to Info: coming from Equipment (2) to a
        // building, isActive[2] is false. Info is also taken when there are no tabs.
        Model->SelectTab(isActive[static_cast<int>(current)] ? current : EntityInfoTab::Info);
        // On the first call the subscription to the model's tab does not exist yet, so the layout
        // is set here directly.
        SelectTab(Model->TabSelection().Value());
        ShowNews(prototype);
    }

    EntityInfoTab SelectedTab() const {
        const DynamicTab* const tab = m_panel->Tabs->ActiveTab().Value();
        // -1 equals no tab, so SelectTab will go on to choose one when none is active.
        return static_cast<EntityInfoTab>(tab ? tab->Id() : -1);
    }
    void SelectTab(EntityInfoTab tab) const {
        if (SelectedTab() != tab) m_panel->Tabs->SelectTab(static_cast<int>(tab), false);
    }

    void ShowNews(const Entity& prototype) const {
        const Ref<Prototype>& shown = Model->Selection().Value().Prototype;
        // News may come for an entity that is not shown, and must not change the mark of the one
        // that is.
        if (shown == &prototype)
            m_panel->NotificationObject->SetActive(m.News->NewItemsCountByPrototypes().Contains(shown));
    }

    // Must stay above m_panel, whose initialiser reads m.View.
    const Needs m;
    const Live<ArmyEntityInfoScreenRightPanelView> m_panel;
};

/// The fader at the foot of the screen has the colour of the entity's faction.
class EntityInfoBottomFaderController final : public EntityInfoAbstractController {
 public:
    EntityInfoBottomFaderController(std::shared_ptr<EntityInfoScreenModel> model,
                                    std::shared_ptr<EntityInfoView> view,
                                    std::shared_ptr<PersistentSelectedFactionRepository> factions)
        : EntityInfoAbstractController(std::move(model)),
          m_view(std::move(view)),
          m_factions(std::move(factions)) {}

 private:
    void Subscribe() override {
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
            const FactionEnum own = army::ArmyListRepository::GetArmyItemType(*selection.Prototype).first;
            // An entity without a faction of its own takes the one that is selected.
            m_view->SetRightPanelBottomFader(own == FactionEnum::NONE ? m_factions->SelectedFaction().Value()
                                                                      : own);
        });
    }

    const std::shared_ptr<EntityInfoView> m_view;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
};

}  // namespace

void UseRightPanel(Container& scene) {
    scene.BindInterfacesTo<EntityInfoTabSelectionController>();
    scene.BindInterfacesTo<EntityInfoBottomFaderController>();
    scene.BindInterfacesTo<ArmyEntityInfoScreenRightPanelController>();
}

}  // namespace zarn::entity
