#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// The time in which a limit counts.
ENUM(CurrencyLimitTypeEnum, DEFAULT = 0, DAY = 1, WEEK = 2, MONTH = 3)
ENUM(CurrencyTypeEnum, DEFAULT = 0, COMPETITION_BP_PREMIUM = 1)

struct Currency : Entity {
    RECORD_CLASS(Currency)
    CONSTANTS(ID_REAL = 1, ID_SOFT = 2, ID_HARD = 3, ID_SCALE_POINT = 4, ID_BATTLE_PASS_POINT = 5,
              ID_SCROLL_BOOK = 6, ID_ARENA_POINTS = 8, ID_ARENA_POINTS_LIGHT = 9, ID_ARENA_POINTS_DARK = 10,
              ID_FREE = 50, ID_ADS = 51, ID_PREMIUM_BATTLE_PASS = 100, ID_ARENA_TICKET = 110,
              ID_PREMIUM_BATTLE_PASS_BONUS = 130, ID_COMMON_RUNES = 201, ID_RARE_RUNES = 202,
              ID_EPIC_RUNES = 203, VPR_LIGHT = 221, VPR_DARK = 222)

    int Name{};  // id of a text, like Desc
    int Desc{};
    Text Icon;
    zarn::CurrencyTypeEnum CurrencyType{};
    CurrencyLimitTypeEnum LimitType{};
    int LimitNumber{};  // the most that a player can earn in that time
};

/// A card: players collect them to upgrade what they stand for.
struct CardType : Entity {
    RECORD_CLASS(CardType)
    /// What EntityId is for random cards.
    CONSTANTS(ENTITY_ID_RANDOM_ANY = 0, ENTITY_ID_RANDOM_ALREADY_GIVEN = -1, ENTITY_ID_RANDOM_NEW_ONLY = -2)

    CardTypeEnum Type{};
    int EntityId{};  // of the unit, building, hero or scroll
    FactionEnum Faction{};
    RarityEnum Rarity{};
    int Requirement{};

    int Division{};  // from which the card can be found; 0 for none
    int RatingFrom{};
    int RatingTo{};
    int VPRStepId{};

    Text Name;
    Text Desc;
    Text Icon;

    bool Random() const { return Division == 0; }
};

}  // namespace zarn
