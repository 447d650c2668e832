#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// What a flag gives to those who hold it.
ENUM(FlagEffectEnum, NONE, MANA_WELL, FOOD_SUPPLY_BONUS)

/// A kind of place on the map that sides capture.
struct FlagType : Prototype {
    RECORD_CLASS(FlagType)
    int W{};  // cells
    int H{};
    int CaptureRadius{};  // logic units, from the middle of the cells
    int CaptureTime{};    // ticks
    FlagEffectEnum Effect{};

    int Name{};  // this and the next are ids of localized texts
    int Hint{};
    Text ViewTemplate;
};

}  // namespace zarn::inline battle
