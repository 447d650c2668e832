#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Coordinate;
}

namespace zarn::inline script {

struct GAICommandGold : SideCommand {
    RECORD_CLASS(GAICommandGold)
    int Gold{};
    int Lumber{};
    int Mana{};
    int HeroEnergy{};  // known to peers, without effect

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandBuildingBuy : SideCommand {
    RECORD_CLASS(GAICommandBuildingBuy)
    int BuType{};
    std::int16_t X{};  // its upper left cell
    std::int16_t Y{};
    std::int16_t Angle{};  // degrees
    bool Boosted{};        // out of the redeploy supply

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Buys as a player does, in the picked building if there is one.
struct GAICommandBuyUnit : SideCommand {
    RECORD_CLASS(GAICommandBuyUnit)
    int UnitType{};
    int HeroSlot{};  // -1 for any

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandCancelBuyUnit : SideCommand {
    RECORD_CLASS(GAICommandCancelBuyUnit)
    int UnitType{};

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Replaces all that was taken off the times of training and construction before.
struct GAICommandTrainAcceleration : SideCommand {
    RECORD_CLASS(GAICommandTrainAcceleration)
    /// X is a unit type, or below 0 a building type; Y the percentage of the time that is saved.
    Array<Ref<Coordinate>> Values;

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
