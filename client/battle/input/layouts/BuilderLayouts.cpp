// The lists from which the player orders something.
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/input/layouts/UIBattleLayouts.h"
#include "client/battle/input/placement/RallyPoints.h"

namespace zarn::view {

namespace {

/// A click on the battlefield closes it, whatever else its handler makes of that.
class BuilderLayout : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnActivate(HudElements& activateElements, const std::any& argument) override {
        ListedLayout::OnActivate(activateElements, argument);
        Gestures().ForgetClick();  // the other thumb may lie there since before
        // Subscribing comes after ForgetClick, so that a press from before the list opened does
        // not close it at once.
        m_clicks = Gestures().OnClick.Subscribe([] { Dispatcher().ActivateLayoutBySelection(); });
    }

    void OnDeactivate(HudElements& deactivateElements) override {
        ListedLayout::OnDeactivate(deactivateElements);
        // If this subscription stayed, clicks after the list has closed would still switch the
        // layout, whichever one is active by then.
        m_clicks.Dispose();
    }

 private:
    Subscription m_clicks;
};

// Shows the arena's rally points while the card list is open. OnDeactivate has to call
// BuilderLayout's as well, or the click subscription would outlive the list.
class UIBattleLayoutArenaCardBuilder final : public BuilderLayout {
 public:
    using BuilderLayout::BuilderLayout;

    void OnPostActivate(const std::any&) override { m_arenaRallyPointVisualizer.Show(); }

    void OnDeactivate(HudElements& deactivateElements) override {
        BuilderLayout::OnDeactivate(deactivateElements);
        m_arenaRallyPointVisualizer.HideAll();
    }

 private:
    UIArenaRallyPointVisualizer m_arenaRallyPointVisualizer;
};

// Derives from ListedLayout directly, so a click on the battlefield does not close it as it does
// the builder lists.
class UIBattleLayoutItemSelector final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnPostActivate(const std::any& argument) override {
        ListedLayout::OnPostActivate(argument);
        // The argument must hold an ElementSelectorArgs; with anything else, or nothing, any_cast
        // throws std::bad_any_cast.
        BattleHud().FillItemSelector(std::any_cast<const ElementSelectorArgs&>(argument));
    }
};

}  // namespace

// Registers the layouts with a pointer to the shared Idle handler, so the set of gesture handlers
// must exist before this is called.
void AddBuilderLayouts(UIBattleLayouts& layouts) {
    using enum HudElement;
    using Type = GUIBattleLayoutType;
    GHIdle* const idle = &GestureHandlers().Idle;
    // These four lists differ only in layout, name, type and the one panel that is always there;
    // the rest, CancelPanel included, depends on the HUD's switches.
    const auto add = [&](BattleLayout layout, std::string_view name, Type type, HudElement list) {
        layouts.Add<BuilderLayout>(layout, {.Name = name,
                                            .Type = type,
                                            .Handler = idle,
                                            .Switched = CommonPanels({CancelPanel}),
                                            .Always = {list}});
    };
    add(BattleLayout::UnitBuilder, "UIBattleLayoutUnitBuilder", Type::UnitBuilder, UnitBuilder);
    add(BattleLayout::BuildingBuilder, "UIBattleLayoutBuildingBuilder", Type::BuildingBuilder,
        BuildingBuilder);
    add(BattleLayout::HeroBuilder, "UIBattleLayoutHeroBuilder", Type::HeroBuilder, HeroBuilder);
    add(BattleLayout::ScrollBuilder, "UIBattleLayoutScrollBuilder", Type::ScrollBuilder, ScrollBuilder);
    // Everything stands under Always here, so the HUD's switches hide nothing, and with
    // CancelPanel among it CanBeCancelled is true at any time.
    layouts.Add<UIBattleLayoutArenaCardBuilder>(
        BattleLayout::ArenaCardsBuilder,
        {.Name = "UIBattleLayoutArenaCardBuilder",
         .Type = Type::ArenaCardsBuilder,
         .Handler = idle,
         .Always = {MinimapRenderer, Indicators, ArmyGroup, HeroGroup, CardBuilder, ObjectivesButton,
                    CancelPanel, ObjectivesPanel}});
    // Without a Handler, ListedLayout::OnActivate leaves the active gesture handler as it was.
    layouts.Add<UIBattleLayoutItemSelector>(BattleLayout::ItemSelector,
                                            {.Name = "UIBattleLayoutItemSelector",
                                             .Type = Type::ItemSelector,
                                             .Switched = CommonPanels({CancelButton, InfoMessage}),
                                             .Always = {ItemSelector},
                                             .Message = LocalizationStringIds::SELECT_HERO_FOR_RESURRECT});
    // Closes on a click like the builder lists, and its style names selection changes too. Only
    // the army and fleet buttons follow the HUD's switches.
    layouts.Add<BuilderLayout>(BattleLayout::TrainingQueue,
                               {.Name = "UIBattleLayoutTrainingQueue",
                                .Type = Type::TrainingQueue,
                                .Styles = GUIBattleLayoutStyles::DeactivateAtSelectionChanges,
                                .Handler = idle,
                                .Switched = {ArmyButton, FleetButton},
                                .Always = {MinimapRenderer, Indicators, EntityButtons, ArmyGroup, HeroGroup,
                                           CancelButton, ObjectivesPanel}});
}

}  // namespace zarn::view
