/*
 * Turns a list of log domains into one 64-bit mask, so that a record's table row can carry them as
 * a single number.
 */
#pragma once
#include <cstdint>
#include <initializer_list>

#include "platform/values/Enum.h"

namespace zarn {

/// The domains under which messages are logged and dialogs show their codes.
ENUM(DomainEnum, AUTHORIZATION = 1, CHAT = 2, MATCHING = 3, RELEASE_MANAGEMENT = 4, REACTIVE_REWARDS = 5,
     CLANS = 6, OFFERS = 7, AUDIO = 8, ARENA = 9, BATTLEPASS = 10, RATING = 11, TUTORIAL = 12, QUEST = 13,
     VFX = 14, HERO = 15, PUSH = 16, BATTLE_LOGIC = 17, BATTLE_VISUAL = 18, BATTLE_UI = 19,
     MISSIONS_GAMEMODE = 20, TALENTS = 21, ARMY = 22, REPLAY = 23, GAI_EDITOR = 24, LOBBY = 25,
     ASSET_CATALOGS = 26, ADS = 27, BILLING = 28, POSTCOMBAT = 29, PROFILE = 30, SHOP = 31, BATTLE_JOIN = 32,
     FRIENDS = 33, FEATURE_PACKS = 34, COMPETITION = 35)

constexpr std::int64_t DomainBits(std::initializer_list<DomainEnum> domains) {
    // Each domain sets the bit of its own number: CHAT (2) and CLANS (6) give 4 + 64 = 68. Repeats
    // change nothing; the 64-bit one matters because numbers above 31 occur.
    std::int64_t bits = 0;
    for (const DomainEnum domain : domains) bits |= std::int64_t{1} << static_cast<int>(domain);
    return bits;
}

}  // namespace zarn
