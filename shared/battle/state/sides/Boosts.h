#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct Battery;
struct BoostType;

/// Boosts of one kind that a side holds.
struct Boost : IObject {
    RECORD_CLASS(Boost)
    Ref<BoostType> Type;
    int Count{};

    Boost() = default;
    Boost(Ref<BoostType> type, int count) : Type(std::move(type)), Count(count) {}
};

/// The boost that acts on a side.
struct BoostActive : IObject {
    RECORD_CLASS(BoostActive)
    Ref<BoostType> Type;
    int StartTick{};
    int Tick{};  // at which it ends
};

/// When a player is reminded of boosts: ticks.
struct BoostBlinkInfo : IObject {
    RECORD_CLASS(BoostBlinkInfo)
    int AfterDeployDelay{};
    int AfterBoostDelay{};
    int Interval{};
};

/// How much longer a side's boosts get with each one used, by its category: per cent.
struct BoostBonusInfo : IObject {
    RECORD_CLASS(BoostBonusInfo)
    int BlueBoostBonus{};
    int RedBoostBonus{};
    int GoldBoostBonus{};
    int MaxBoostBonus{};
};

/// A boost on sale in a battle.
struct GoodsBattleBoost : IObject {
    RECORD_CLASS(GoodsBattleBoost)
    int GoodsId{};
    Ref<BoostType> Type;
    int CostG{};
    int CostC{};
    int Xp{};
    int Order{};
};

/// Batteries of one kind that a side brings.
struct BattleBattery : IObject {
    RECORD_CLASS(BattleBattery)
    Ref<zarn::Battery> Battery;
    int Count{};

    BattleBattery() = default;
    BattleBattery(Ref<zarn::Battery> battery, int count) : Battery(std::move(battery)), Count(count) {}
};

}  // namespace zarn::inline battle
