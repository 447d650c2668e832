#include "server/battle/OrderRights.h"

#include "shared/battle/commands/BattleFlowCommands.h"
#include "shared/battle/commands/BuildingCommands.h"
#include "shared/battle/commands/ChatCommands.h"
#include "shared/battle/commands/ChecksumCommands.h"
#include "shared/battle/commands/PurchaseCommands.h"
#include "shared/battle/commands/SpecialCommands.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/TypeIds.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/Battle.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/map/ObjectKinds.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/sides/Scrolls.h"
#include "shared/battle/state/sides/TypeTables.h"

namespace zarn::server {
namespace {

bool IsOpen(const auto& type) { return type.AvailableEnum == EntityAvailableEnum::AVAILABLE; }

// Each says whether the side may have what it orders. What does not exist is left to the rules, which say so.

/// The arena has cards in the place of that menu.
bool OffersBuilding(const Battle& battle, const BattleSide& side, const AIComm& order) {
    const int id = static_cast<const AICommBuSet&>(order).BuType;
    const Ref<BuildingType> type = BattleAct::getEntityOrNull(battle, side.BuTypes, id, side);
    return !type || type->Levels.IsEmpty() || (IsOpen(*type->Levels[0]) && !battle.Arena());
}

bool OffersUpgrade(const Battle& battle, const BattleSide&, const AIComm& order) {
    const auto* const building =
        ObjectAs<Building>(battle.FindDynamic(static_cast<const AICommBuildingUpgrade&>(order).Bu));
    if (!building || building->Upg + 1 >= building->BuType->Levels.Count()) return true;
    return IsOpen(*building->BuType->Levels[building->Upg + 1]);
}

bool OffersUnit(const Battle& battle, const BattleSide& side, const AIComm& order) {
    const int id = static_cast<const AICommBuyUnit&>(order).UnType;
    const Ref<UnitType> type = BattleAct::getEntityOrNull(battle, side.UnTypes, id, side);
    return !type || IsOpen(*type);
}

bool OffersScroll(const Battle&, const BattleSide& side, const AIComm& order) {
    const int id = BattleAct::getTypeId(static_cast<const AICommScroll&>(order).ScrollId, false);
    const Ref<Scroll>* const scroll = side.Scrolls.Find(id);
    return !scroll || IsOpen(*(*scroll)->Type);
}

/// Missions may lend boosts, but no player has a button for them.
bool IsOnNoMenu(const Battle&, const BattleSide&, const AIComm&) { return false; }

/// Servers and spectators
bool IsForOthers(const Battle&, const BattleSide&, const AIComm&) { return false; }

struct OrderRight {
    const RecordType* Order;
    bool (*IsOffered)(const Battle&, const BattleSide&, const AIComm&) = nullptr;
    /// The version of the rules that brought it. Who plays by older ones cannot read it, and would be thrown
    /// out.
    int Since = Battle::VERSION_MIN;
};

/// All orders there are. Where nothing is asked here, the rules themselves check everything when they execute
/// it: whose the thing is, what it costs, whether it is near enough and the time has come.
const OrderRight kRights[] = {
    // Which types are open to a side concerns no rule.
    {&AICommBuSet::Record, OffersBuilding},
    {&AICommBuildingUpgrade::Record, OffersUpgrade},
    {&AICommBuyUnit::Record, OffersUnit},
    {&AICommScroll::Record, OffersScroll},

    // For own buildings and workers
    {&AICommBuildingRemove::Record},
    {&AICommBuildingRallyPoint::Record},
    {&AICommBuildingUpgradeCancel::Record},
    {&AICommCancelBuyUnit::Record},
    {&AICommRepair::Record},
    {&AICommRepairCancel::Record},
    {&AICommUnitsRepair::Record},
    {&AICommUnitsRepairCancel::Record},
    {&AICommReturnResources::Record},

    // For own soldiers
    {&AICommUnitsMove::Record},
    {&AICommUnitsStop::Record},
    {&AICommUnitsHoldPosition::Record},
    {&AICommUnitsSpec::Record},
    {&AICommUnitsPatrolTargeting::Record},
    {&AICommUnitsBombard::Record},
    {&AICommUnitBombersTargeting::Record},
    {&AICommUnitsPsionic::Record},
    {&AICommFightersGuard::Record},
    {&AICommAircraftRebase::Record},
    {&AICommHeroAbilityActive::Record},
    {&AICommMineLay::Record},
    {&AICommMineSweep::Record},
    {&AICommImplosion::Record},

    {&AICommBoost::Record, IsOnNoMenu},
    {&AICommBoostBuyAndApply::Record, IsOnNoMenu},

    // Of what the side holds: missiles, the chests that it has reached, the cards of its deck
    {&AICommBatteryActivate::Record},
    {&AICommBatteryBuyAndApply::Record},
    {&AICommNuclearLaunch::Record},
    {&AICommBonusChest::Record},
    {&AICommAdventureUnitDrop::Record},
    {&AICommAdventureUnitDiscard::Record},
    {&AICommArenaAssemblyPointSet::Record},

    // At any time; a victory at will only in battles where cheats are allowed
    {&AICommChatMessageSend::Record},
    {&AICommMarkerPoint::Record},
    {&AICommTutorialFinished::Record},
    {&AICommSurrender::Record},
    {&AICommWinPVE::Record},
    {&AICommWinPVP::Record},

    // What a client reports of itself
    {&AICommCRC::Record},
    {&AICommVerify::Record},
    {&AICommSyncTest::Record},
    {&AICommExecutionLags::Record},

    {&AICommSquad::Record, IsForOthers},
    {&AICommBattleResume::Record, IsForOthers},
    {&AICommCRCRequest::Record, IsForOthers},
    // It ends a side's part in the battle, and this server never asks for it.
    {&AICommCRCAnswer::Record, IsForOthers},
    // Spectators have no side. When they leave, no battle hears of it.
    {&AICommSurrenderSpectator::Record, IsForOthers},
};

}  // namespace

bool IsForPlayers(const AIComm& order) {
    const auto right = std::ranges::find(kRights, &order.recordType(), &OrderRight::Order);
    return right != std::end(kRights) && right->IsOffered != IsForOthers;
}

bool MayOrder(const Battle& battle, const AIComm& order) {
    const BattleSide* const side = battle.FindSide(order.SideId);
    const auto right = std::ranges::find(kRights, &order.recordType(), &OrderRight::Order);
    if (!side || right == std::end(kRights) || battle.Version < right->Since) return false;
    return !right->IsOffered || right->IsOffered(battle, *side, order);
}

}  // namespace zarn::server
