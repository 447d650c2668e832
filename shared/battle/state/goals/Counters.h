#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BattleSide;
enum class UnitCategoryEnum : int;

/// Counts events of a side for the mission script.
struct Counter : IObject {
    RECORD_CLASS(Counter)

    /// What Subtype says of the objects that count.
    static constexpr std::int8_t TYPE_ANY = 0;       // nothing
    static constexpr std::int8_t TYPE_CATEGORY = 1;  // their category
    static constexpr std::int8_t TYPE_EXACT = 2;     // their type

    int Id{};
    std::int8_t BuUn = -1;  // the kind of event, as the script's counter command names them
    std::int8_t Type{};
    int Subtype{};
    int Amount{};
    bool Decrement{};  // counts down
};

/// Shows a counter as a bar.
struct ProgressBar : IObject {
    RECORD_CLASS(ProgressBar)
    int Side{};
    int Amount{};  // when it is full
    int ObjectiveId{};
    int Header{};  // this and the next are ids of texts
    int Hint{};
    bool ShowHeader = true;
    bool ShowValue{};
    bool ValueHint{};
    bool HideWithCommand{};  // stays until a command hides it
    int Flags{};
};

/// The race of two alliances for points from their flags.
struct ProgressBarFlags : IObject {
    RECORD_CLASS(ProgressBarFlags)
    int Amount{};  // that wins
    int Position1{};
    int Position2{};
    int Velocity1{};
    int Velocity2{};
    bool Removed{};
};

/// A rectangle in which a side's units are counted.
struct GatherArea : IObject {
    RECORD_CLASS(GatherArea)
    Ref<BattleSide> Side;
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Type{};  // 0: any unit, 1: of the category Subtype, 2: of the type Subtype
    int Subtype{};
    std::int8_t Amount{};  // at the last count
};

/// The last count of the units that an alliance fights.
struct EnemyArmyConditional : IObject {
    RECORD_CLASS(EnemyArmyConditional)
    int Tick{};  // 0 before the first count
    int Amount{};
    Map<UnitCategoryEnum, int> AmountsByCategory{Present};
    Map<int, int> AmountsById{Present};  // by the last three digits of their types
};

}  // namespace zarn::inline battle
