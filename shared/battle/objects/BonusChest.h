#pragma once
#include "shared/battle/objects/Dynamic.h"

namespace zarn {

enum class BuildingVisibleEnum : int;
enum class OccupationEnum : int;

ENUM(BonusChestTypeEnum, USUAL, BOX_BLUE, BOX_RED, BOX_GOLD, SPECIAL)

/// A chest on the map, for the side that takes it.
struct BonusChest : Dynamic {
    RECORD_CLASS(BonusChest)

    /// The occupations of units that can take it, as bits.
    static constexpr int OCC_LAND = 1;
    static constexpr int OCC_SEA = 36;

    BonusChestTypeEnum Type{};
    std::int16_t X{};  // cell
    std::int16_t Y{};
    OccupationEnum Occupation{};
    std::int8_t Model{};

    // What is in it
    int Gold{};
    int Lumber{};
    int Mana{};
    int Food{};
    int Silver{};
    bool Empty{};

    // When units of each side were near it, by side id: ticks
    Array<int> ActiveFrom;
    Array<int> Active;  // until when
    Array<int> ActivePastFrom;
    Array<int> ActivePastTo;

    Ref<BattleSide> CaptureSide;
    int CaptureProgress{};  // ticks
    Array<int> Jumps;       // the place where the script goes on, by side id

    BuildingVisibleEnum Visible{};  // to the own side
    bool InPreviewState{};          // can be seen and not yet taken
    int PreviewUntilTick{};

    BonusChest() : Dynamic(DynamicCategory::DYNAMIC_CATEGORY_BONUS_CHEST) {}
};

}  // namespace zarn
