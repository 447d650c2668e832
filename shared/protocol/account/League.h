#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

// The ladder of ranked battles. Each faction has its own: leagues, and in them divisions.

namespace zarn {

struct Products;

struct League : Entity {
    RECORD_CLASS(League)
    CONSTANTS(START_LEAGUE_LIGHT_ID = 1, START_LEAGUE_DARK_ID = 1001)

    FactionEnum Faction{};
    int LeagueNumber{};
    Text Name;
    int SoftMultiplier{};
    Ref<Products> ProductsReward;
    Map<Ref<Entity>, int> Reward;

    Text IconSmall;
    Text IconBig;
    Text Background;
    Text HintColor;  // hexadecimal, without a #
};

/// A band of ratings.
struct Division : Entity {
    RECORD_CLASS(Division)
    CONSTANTS(START_DIVISION_LIGHT_ID = 1, START_DIVISION_DARK_ID = 1001)

    FactionEnum Faction{};
    Ref<zarn::League> League;
    int Number{};
    int Rating{};  // the lowest that belongs to it
    int NextId{};  // the division above
    Map<Ref<Entity>, int> Reward;
    Ref<Products> ProductsReward;

    Text Name;
    Text Desc;
    Text Icon;
    int AntirushPerc{};
    int KarmaCoeff{};
};

/// A step of the rating track.
struct VPRStep : Entity {
    RECORD_CLASS(VPRStep)
    int DivisionId{};
    int Rating{};
};

}  // namespace zarn
