#include "shared/script/ScriptValues.h"

namespace zarn::inline script {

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
