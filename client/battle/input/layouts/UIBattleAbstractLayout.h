#pragma once
#include <any>
#include <set>
#include <string_view>

#include "platform/values/Enum.h"

namespace zarn {
enum class GUIBattleLayoutStyles : int;
}

namespace zarn::view {

enum class HudElement : int;
using HudElements = std::set<HudElement>;

/// Several layouts can be of one kind.
ENUM(GUIBattleLayoutType, Any = -1, Default, CameraPositioning, GeneralDialog, BuildingList, BoostList,
     SuperWeaponTargeting, ChatMarkerSet, ItemSelector, TalkingHead, FilterUnitSelection = 20, UnitBuilder,
     ScrollBuilder, BuildingBuilder, HeroBuilder, TrainingQueue, ArenaCardsBuilder, SelectionUnits = 30,
     SelectionBuilding, SelectRectangle, SelectPolygon, UnitPatrolTargeting = 40, ScrollTargeting,
     UnitBombardTargeting, UnitSet, UnitHeroAbilityTargeting, UnitMining, UnitDemining, UnitSameSpeed,
     UnitTakePositions, MarkerSet, BuildingSet = 60, BuildingRallyPointSet, BuildingRemove)

/// One mode of the battle's screen: which elements of the HUD are seen, who gets the gestures, and what ends
/// it.
class UIBattleAbstractLayout {
 public:
    virtual ~UIBattleAbstractLayout() = default;

    virtual std::string_view Name() const = 0;
    virtual GUIBattleLayoutType LayoutType() const = 0;
    virtual GUIBattleLayoutStyles Styles() const = 0;

    /// Adds the elements that it shows.
    virtual void OnActivate(HudElements& activateElements, const std::any& argument) = 0;
    /// They are shown now.
    virtual void OnPostActivate(const std::any& /*argument*/) {}
    /// Adds all that it may have shown.
    virtual void OnDeactivate(HudElements& deactivateElements) = 0;
    virtual void UpdateLayout() {}
    virtual void OnUISwitcherChanged() {}

    /// Whether the HUD offers to cancel it just now.
    virtual bool CanBeCancelled() const { return false; }
    /// The next press on the map is the answer to a question, such as where to use a scroll.
    virtual bool IsAsking() const { return false; }
    /// The cancel button leads back to the layout before, and not to that of the selection.
    virtual bool IsCancelledToPrevious() const { return false; }
};

}  // namespace zarn::view
