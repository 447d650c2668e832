#pragma once
#include "platform/values/Enum.h"

namespace zarn {

/// The groups of the shop, by their ids.
ENUM(ShopGroupType, None = 0, Coins = 1, Crystals = 2, Chests = 8, Packs = 15, Premium = 16, DailyOffers = 20)

}  // namespace zarn
