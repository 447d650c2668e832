#include "shared/protocol/clans/OlderClan.h"

#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

RECORD(ClanEmblem, PlayerMessages, "com.holmvik.zarn.entities.clan", 8053,
       {
           FIELD(1, BackgroundColorId),
           FIELD(2, BackgroundId),
           FIELD(3, IconColorId),
           FIELD(4, IconId),
           TEXT("ClanEmblem{backgroundId=<BackgroundId>, backgroundColorId=<BackgroundColorId>, "
                "iconId=<IconId>, iconColorId=<IconColorId>}"),
       })

RECORD(PublicClan, PlayerMessages, "com.holmvik.zarn.entities.clan", 8054,
       {
           FIELD(1, AvailableToJoin),
           FIELD(2, Emblem),
           FIELD(3, Id),
           FIELD(4, Language),
           FIELD(5, Leader),
           FIELD(6, MaxParticipantsNumber),
           FIELD(7, MinJoinDivision),
           FIELD(8, Name),
           FIELD(9, ParticipantsAmount),
           TEXT("PublicClan{id=<Id>, name=<Name>, emblem=<Emblem>, leader=<Leader>, "
                "language=<Language>, participantsAmount=<ParticipantsAmount>, "
                "maxParticipantsNumber=<MaxParticipantsNumber>, availableToJoin=<AvailableToJoin>, "
                "minJoinDivision=<MinJoinDivision>}"),
       })

RECORD(ExtendedPublicClan, PlayerMessages, "com.holmvik.zarn.entities.clan", 8055,
       {
           FIELD(1, AvailableToJoin),
           FIELD(2, Description),
           FIELD(3, Emblem),
           FIELD(4, Id),
           FIELD(5, Language),
           FIELD(6, Leader),
           FIELD(7, MaxParticipantsNumber),
           FIELD(8, MinJoinDivision),
           FIELD(9, Name),
           FIELD(10, ParticipantsAmount),
           FIELD(11, ModeStatisticsByFaction),
           TEXT("ExtendedPublicClan{id=<Id>, name=<Name>, emblem=<Emblem>, leader=<Leader>, "
                "language=<Language>, participantsAmount=<ParticipantsAmount>, "
                "maxParticipantsNumber=<MaxParticipantsNumber>, availableToJoin=<AvailableToJoin>, "
                "minJoinDivision=<MinJoinDivision>, description=<Description>, "
                "modeStatisticsByFaction=<ModeStatisticsByFaction>}"),
       })

}  // namespace zarn
