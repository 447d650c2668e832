#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Unit;
}

namespace zarn::inline script {

struct GAIAttackInfo;
struct GAICoordinate;

/// A way for a bot's attacks, or an attack by air.
struct GAICommandRoute : SideCommand {
    RECORD_CLASS(GAICommandRoute)
    CONSTANTS(ROUTE_TYPE_LAND, ROUTE_TYPE_WATER, ROUTE_TYPE_MIXED, ROUTE_TYPE_PATROL, ROUTE_TYPE_CARAVAN,
              ROUTE_TYPE_FIGHTER, ROUTE_TYPE_BOMBER, ROUTE_TYPE_NUCLEAR)

    std::int8_t Base{};
    std::int8_t Type{};
    std::int8_t Speed{};    // of the units; 0: their own
    std::int8_t Trooped{};  // not 0: for the troops that were dropped last
    std::int8_t Ignore{};   // not 0: units that are attacking stay with it
    std::int8_t Corners{};  // not 0: a caravan may cut corners
    Array<Ref<GAICoordinate>> Coordinates;

    std::int8_t checkBase() const override { return Base; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    void KeepForAttacks(Battle& battle);
    bool EndAtPassedPlace(Battle& battle);
    void GiveToLastTroop(Battle& battle, BattleSide& side);
    void SendBase(Battle& battle, BattleSide& side);
    bool Takes(const Ref<Unit>& unit) const;
    void TakeSlowestSpeed(const BattleSide& side);
    void send(Battle& battle, Unit& unit, GAIAttackInfo& wave) const;
    void FormCaravan(Battle& battle, const BattleSide& side, GAIAttackInfo& wave);
};

/// Where a bot base's new units go.
struct GAICommandGatherPoint : SideCommand {
    RECORD_CLASS(GAICommandGatherPoint)
    int X{};  // the cell; below 0 for none
    int Y{};
    std::int8_t Base{};

    std::int8_t checkBase() const override { return Base; }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
