#include "client/battle/input/handlers/ClickHandlers.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/buildings/ClientBuildingPlan.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/handlers/AICommandVisualizerHelper.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/objects/ClientFlag.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/units/ClientUnit.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/screen/ScreenUtils.h"

namespace zarn::view {

namespace {

using namespace AICommandVisualizerHelper;
using namespace BattleEntityUtils;
using namespace EntitySelectionHelper;
using ScreenUtils::GetScreenRect;

constexpr int kTapsBeforeSpam = 5;

bool HasUnits() { return PlayerSelection().SelectionType() == UnitSelectionType::Units; }
bool HasBuilding() { return PlayerSelection().SelectedBuilding() != nullptr; }
bool HasWorkersOnly() { return HasUnits() && PlayerSelection().IsWorkersOnly(); }

/// To a spectator everybody is friendly, and nobody an ally.
bool IsAlly(const ClientBattleSide& side) {
    return IsFriendlyForUs(side) && !ClientBattleContext::Session.IsSpectator;
}

ConditionSelectionDelegate SameTypeAs(const ClientUnit& unit) {
    return [id = unit.Prototype().Id](const ClientUnit& other) { return other.Prototype().Id == id; };
}

/// One click means to get there, two to fight on the way.
void MoveTo(const Click& click) {
    SendSelectedUnitsMove(click.IsDouble ? UnitMoveStyle::Assault : UnitMoveStyle::Forced, click.Point);
}

void ClickOnEmptyPlace(const Click& click) {
    if (HasBuilding()) return PlayerSelection().ClearSelection();
    if (HasUnits() && !(click.IsDouble && click.IsAdding)) return MoveTo(click);
    if (!click.IsDouble) return;
    BattleHud().CountStatistic("UISelectDoubleTap");
    HasUnits() ? AddSelectUnitsByRectangle(GetScreenRect())
               : SelectUnitsByRectangleWithoutWorkers(GetScreenRect());
}

void ClickOnOwnUnit(ClientUnit& unit, const Click& click) {
    if (!click.IsDouble) {
        if (!HasBuilding()) BattleHud().CountStatistic("UISelectSingleTap");
        if (HasUnits() && click.TapCount > kTapsBeforeSpam)
            Sounds().RaiseEventForUnit(SoundEventType::UnitSpam, unit);
        PlayerSelection().SetSelection(unit);
    } else if (HasUnits()) {
        BattleHud().CountStatistic("UISelectDoubleTapUnit");
        (click.IsAdding ? AddSelectUnitsByRectangle : SelectUnitsByRectangle)(GetScreenRect(),
                                                                              SameTypeAs(unit));
    }
}

void ClickOnUnit(ClientUnit& unit, const Click& click) {
    if (IsOwnSide(unit.Side())) return ClickOnOwnUnit(unit, click);
    const bool isHostile = IsHostileForUs(unit.Side());
    if (HasUnits()) return isHostile ? SendSelectedUnitsAttackToUnit(unit, click.Point) : MoveTo(click);
    if (click.IsDouble) return;
    unit.ShowHealthBar();
    if (IsAlly(unit.Side())) BattleHud().Notify(InputNotice::ThereIsAllyUnit, unit.Position());
    if (!isHostile || !HasBuilding()) BattleHud().ShowEntityInfo(unit);
}

void ClickOnBuilding(ClientBuilding& building, const Click& click) {
    const ClientBattleSide& side = building.Side();
    const bool isOurs = IsOwnSide(side) || IsFriendlyForUs(side);
    if (HasUnits() && isOurs && AreUnitsSentToAllyBuildings())
        return SendSelectedUnitsMoveToOwnOrAllyBuilding(building, click.Point);
    if (IsOwnSide(side)) return PlayerSelection().SetSelection(building);
    if (HasUnits() && IsHostileForUs(side)) return SendSelectedUnitsAttackToBuilding(building, click.Point);
    if (IsAlly(side)) BattleHud().Notify(InputNotice::ThereIsAllyBuilding, building.Position());
    if (PlayerSelection().IsEmpty() || IsNeutralForUs(side)) BattleHud().ShowEntityInfo(building);
}

void ClickOnBonusBox(const ClientBonusBox& box, const Click& click) {
    if (HasUnits()) return MoveTo(click);
    if (!box.IsTakeable() && !box.IsInPreviewState()) box.ShowAreaOnChestClick();
}

void ClickOnFlag(ClientFlag& flag, const Click& click) {
    HasUnits() ? MoveTo(click) : flag.ShowCaptureTemporarily();
}

void ClickOnGoldMine(ClientGoldMine& mine, const Click& click) {
    if (HasWorkersOnly()) mine.Blink();
    if (HasUnits()) return SendSelectedUnitsMoveToGoldMine(mine, click.Point);
    if (!mine.IsVisible() || !UI::HintRich()) return;
    UI::HintRich()->SetDescriptionAndShow(fmt::format("{}\n{}: {}", Localized(LocalizationStringIds::MINE),
                                                      Localized(LocalizationStringIds::GOLD), mine.Gold()));
}

void ClickOnTree(ClientTree& tree, const Click& click) {
    if (HasWorkersOnly()) {
        tree.Blink();
        SendSelectedUnitsMoveToTree(tree, click.Point);
    } else if (HasUnits()) {
        MoveTo(click);
    } else if (!click.IsDouble) {
        PlayerSelection().ClearSelection();
    } else if (!HasBuilding()) {
        SelectUnitsByRectangleWithoutWorkers(GetScreenRect());
    }
}

void ClickOnBuildingPlan(ClientBuildingPlan& plan, const Click& click) {
    if (HasWorkersOnly()) return SendSelectedUnitsMoveToBuildingPlan(plan, click.Point);
    if (HasUnits()) HVLogger::Warning("ClickOnBuildingPlanAtUnitSelection::Without worker");
}

void ClickInReplaceMode(const Click& click) {
    if (!click.Entity) return ClickOnEmptyPlace(click);
    if (auto* const unit = dynamic_cast<ClientUnit*>(click.Entity)) return ClickOnUnit(*unit, click);
    if (auto* const building = dynamic_cast<ClientBuilding*>(click.Entity))
        return ClickOnBuilding(*building, click);
    if (auto* const box = dynamic_cast<ClientBonusBox*>(click.Entity)) return ClickOnBonusBox(*box, click);
    if (auto* const flag = dynamic_cast<ClientFlag*>(click.Entity)) return ClickOnFlag(*flag, click);
    if (auto* const mine = dynamic_cast<ClientGoldMine*>(click.Entity)) return ClickOnGoldMine(*mine, click);
    if (auto* const tree = dynamic_cast<ClientTree*>(click.Entity)) return ClickOnTree(*tree, click);
    if (auto* const plan = dynamic_cast<ClientBuildingPlan*>(click.Entity))
        return ClickOnBuildingPlan(*plan, click);
    throw ArgumentException(fmt::format("Unexpected class of clicked entity ({})", click.Entity->ToString()));
}

bool ClickInAddMode(const Click& click) {
    const bool hadUnits = HasUnits();
    auto* const unit = dynamic_cast<ClientUnit*>(click.Entity);
    const bool isOwnUnit = unit && IsOwnSide(unit->Side());
    if (HasBuilding() || (click.Entity && !isOwnUnit)) return false;
    if (click.IsDouble) {
        if (unit && hadUnits) AddSelectUnitsByRectangle(GetScreenRect(), SameTypeAs(*unit));
        if (!unit && !hadUnits) AddSelectUnitsByRectangle(GetScreenRect());
        return false;
    }
    if (unit) PlayerSelection().AddToSelection(*unit);
    if (unit && !hadUnits) BattleHud().CountStatistic("UISelectSingleTap");
    return hadUnits;
}

}  // namespace

bool HandleClick(const Click& click) {
    if (PlayerSelection().SelectionMode() == UnitSelectionMode::Add) return ClickInAddMode(click);
    ClickInReplaceMode(click);
    return false;
}

bool HasEntityInfo(const ClientEntity& entity) {
    return dynamic_cast<const IEntityLivingWeaponOwner*>(&entity) ||
           dynamic_cast<const ClientGoldMine*>(&entity) || dynamic_cast<const ClientFlag*>(&entity);
}

}  // namespace zarn::view
