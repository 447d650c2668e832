#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct ProfileRank : Entity {
    RECORD_CLASS(ProfileRank)
    Text Name;
    Text Desc;
    Text Str;
    Text Icon;
    int Stars{};
    int Insignias{};
    int Episode{};
    int League{};
    int SkillMax{};
    int Salary{};
    Ref<ProfileRank> Next;

    // What a player gets who reaches it
    int GiveT{};
    int GiveC{};
    int GiveG{};
    List<Ref<Entity>> GiveItems;

    // What battles cost and bring at this rank
    int PvpBonus{};
    int PvpCost{};
    int PvpReward{};
    int SkirmishBonus{};
    int SkirmishCost{};
    int SkirmishReward{};
    int TourBonus{};
    int TourCost{};
    int TourReward{};
};

}  // namespace zarn
