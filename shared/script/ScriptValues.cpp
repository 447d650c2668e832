#include "shared/script/ScriptValues.h"

#include "shared/battle/rules/BuildingType.h"
#include "shared/script/commands/Check.h"

namespace zarn::inline script {

namespace {

/// Orders are carried out unit by unit within one tick. This is fifty times what a side can have.
constexpr int kMostUnitsOfASet = 10'000;

}  // namespace

void GAIUnitSet::verifyVariables(const Battle& battle, const BattleSide& side) const {
    Check::KnownUnitType(battle, side, Type);
    Check::That(Count > 0 && Count <= kMostUnitsOfASet, "unit count", Count);
}

void GAIBuildingLevelSet::verifyVariables(const Battle& battle, const BattleSide& side) const {
    const BuildingType& type = Check::KnownBuildingType(battle, side, BuildingTypeId);
    Check::NotNegative("building level", Level);
    Check::That(Level < type.Levels.Count(), "building (too much) level", Level);
}

void GAIDialogueSet::verifyVariables() const {
    const auto notNegative = [](std::string_view field, int value) {
        if (value < 0) Check::Refuse(fmt::format("{} is less than 0: {}", field, value));
    };
    notNegative("SpeakerNameStringId", SpeakerNameStringId);
    notNegative("MessageStringId", MessageStringId);
    notNegative("SpeakerFaction", SpeakerFaction);
    if (SpeakerAvatarSpriteName.IsEmpty()) Check::Refuse("AvatarSpriteName is null or empty");
}

RECORD(GAICoordinate, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 3128,
       {
           FIELD(1, Delay),
           FIELD(2, Gather),
           FIELD(3, X),
           FIELD(4, Y),
           TEXT("xy=[<X>,<Y>], gather=<Gather>, delay=<Delay>"),
       })

RECORD(GAIUnitSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 3130,
       {
           FIELD(1, Count),
           FIELD(2, Type),
           TEXT("type=<Type>, count=<Count>"),
       })

RECORD(GAIBuildingLevelSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 3141,
       {
           FIELD(1, BuildingTypeId),
           FIELD(2, Level),
           TEXT("buildingTypeId=<BuildingTypeId>, level=<Level>"),
       })

RECORD(GAIDialogueSet, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 3140,
       {
           FIELD(1, DurationTicks),
           FIELD(2, MessageStringId),
           FIELD(3, SpeakerAvatarFrameSpriteName),
           FIELD(4, SpeakerAvatarSpriteName),
           FIELD(5, SpeakerFaction),
           FIELD(6, SpeakerNameStringId),
           FIELD(7, TalkingHeadStyle),
           TEXT("speakerNameStringId=<SpeakerNameStringId>, messageStringId=<MessageStringId>, "
                "speakerFaction=<SpeakerFaction>, speakerAvatarSpriteName=<SpeakerAvatarSpriteName>, "
                "speakerAvatarFrameSpriteName=<SpeakerAvatarFrameSpriteName>, "
                "durationTicks=<DurationTicks>, "
                "talkingHeadStyle=<TalkingHeadStyle>com.holmvik.zarn.entities.gai.gaicomm.GAIDialogueSet} "),
       })

}  // namespace zarn::inline script
