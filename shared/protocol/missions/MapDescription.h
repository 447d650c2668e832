#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct MissionDescription;

ENUM(MapBiomEnum, SUMMER, WASTELAND, ELVEN, AUTUMN, WINTER)

/// A map on which missions are played.
struct MapDescription : Entity {
    RECORD_CLASS(MapDescription)
    Text Name;  // key of the localized name
    Text File;
    MapBiomEnum Biom{};
    Text Size;
    int Width{};
    int Height{};
};

/// A battle on offer, and its mission.
struct BattleMissionDescription : IObject {
    RECORD_CLASS(BattleMissionDescription)
    Text BattleId;
    Ref<zarn::MissionDescription> MissionDescription;

    BattleMissionDescription() = default;
    BattleMissionDescription(Text battleId, Ref<zarn::MissionDescription> missionDescription)
        : BattleId(std::move(battleId)), MissionDescription(std::move(missionDescription)) {}
};

}  // namespace zarn
