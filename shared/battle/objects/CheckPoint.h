#pragma once
#include "shared/battle/objects/Dynamic.h"

namespace zarn {

struct GAICommandFlagJump;
enum class BonusChestTypeEnum : int;
enum class BuildingVisibleEnum : int;
enum class OccupationEnum : int;

/// A place that units have to reach.
struct CheckPoint : Dynamic {
    RECORD_CLASS(CheckPoint)

    /// The occupations of units that can reach it, as bits.
    static constexpr int OCC_LAND = 1;
    static constexpr int OCC_SEA = 36;

    BonusChestTypeEnum Type{};
    std::int16_t X{};  // cell
    std::int16_t Y{};
    OccupationEnum Occupation{};
    std::int8_t Model{};
    BuildingVisibleEnum Visible{};  // to the own side

    // Who counts, unless 0
    std::int8_t Base{};     // only units of this base
    std::int8_t UnState{};  // only units in this state

    // Capture
    int Time{};         // ticks that it takes
    Array<int> Active;  // until when units of each side are here, by side id
    Ref<BattleSide> CaptureSide;
    int CaptureProgress{};

    // Where the script goes on
    Map<int, int> CaptureJumps;  // by side id
    Ref<GAICommandFlagJump> Jump;
    int JumpTick{};

    CheckPoint() : Dynamic(DynamicCategory::DYNAMIC_CATEGORY_CHECK_POINT) {}
};

}  // namespace zarn
