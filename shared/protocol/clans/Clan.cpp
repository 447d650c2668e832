/*
 * Describes the records that show a clan, from its emblem up to its own screen. They wrap one
 * another: PublicClanInfo holds a ClanIcon, PublicClanSettingsInfo holds a PublicClanInfo, and
 * PublicClanDetailedInfo holds a PublicClanSettingsInfo in a member that is named PublicClanInfo
 * all the same. From the detailed record a clan's name is therefore two steps down, at
 * PublicClanInfo->PublicClanInfo->Name. PlateStatistics and ClanParticipant stand beside this
 * chain, the first as the entries of ModeStatisticsByFaction.
 */
#include "shared/protocol/clans/Clan.h"

#include "shared/protocol/account/PublicAccount.h"

namespace zarn {

// BackgroundColorId is field 1 and BackgroundId field 2, the reverse of the struct; as both are
// plain ints, swapping them would still compile. The numbers 6022 and 6023 of the two Entities
// records are also used in PlayerMessages, by ClanSettingsChangeAnswer and
// ClanCallCountNotification, so a number tells records apart only together with its group.
RECORD(ClanIcon, Entities, "com.holmvik.zarn.entities.clan", 6023,
       {
           FIELD(1, BackgroundColorId),
           FIELD(2, BackgroundId),
           FIELD(3, IconColorId),
           FIELD(4, IconId),
           TEXT("ClanIcon{backgroundId=<BackgroundId>, backgroundColorId=<BackgroundColorId>, "
                "iconId=<IconId>, iconColorId=<IconColorId>}"),
       })

RECORD(PublicClanInfo, Entities, "com.holmvik.zarn.entities.clan", 6022,
       {
           FIELD(1, Emblem),
           FIELD(2, Id),
           FIELD(3, Name),
           TEXT("PublicClanInfo{id=<Id>, name=<Name>, emblem=<Emblem>}"),
       })

RECORD(PublicClanSettingsInfo, PlayerMessages, "com.holmvik.zarn.entities.clan", 8058,
       {
           FIELD(1, AvailableToJoin),
           FIELD(2, Language),
           FIELD(3, Leader),
           FIELD(4, MaxParticipantsNumber),
           FIELD(5, MinJoinDivision),
           FIELD(6, ParticipantsAmount),
           FIELD(7, PublicClanInfo),
           TEXT("PublicClanSettingsInfo{publicClanInfo=<PublicClanInfo>, leader=<Leader>, "
                "language=<Language>, participantsAmount=<ParticipantsAmount>, "
                "maxParticipantsNumber=<MaxParticipantsNumber>, availableToJoin=<AvailableToJoin>, "
                "minJoinDivision=<MinJoinDivision>}"),
       })

RECORD(PlateStatistics, PlayerMessages, "com.holmvik.zarn.entities.clan", 8057,
       {
           FIELD(1, AmountOfBattles),
           FIELD(2, AmountOfVictories),
           FIELD(3, Type),
           TEXT("PlateStatistics{type=<Type>, amountOfBattles=<AmountOfBattles>, "
                "amountOfVictories=<AmountOfVictories>}"),
       })

RECORD(PublicClanDetailedInfo, PlayerMessages, "com.holmvik.zarn.entities.clan", 8059,
       {
           FIELD(1, Description),
           FIELD(2, ModeStatisticsByFaction),
           FIELD(3, PublicClanInfo),
           FIELD(4, MaxCallsInClan),
           TEXT("PublicClanDetailedInfo{publicClanInfo=<PublicClanInfo>, description=<Description>, "
                "modeStatisticsByFaction=<ModeStatisticsByFaction>, maxCallsInClan=<MaxCallsInClan>}"),
       })

RECORD(ClanParticipant, PlayerMessages, "com.holmvik.zarn.entities.clan", 8056,
       {
           FIELD(1, Account),
           FIELD(2, LastLogin),
           TEXT("ClanParticipant{account=<Account>, lastLogin=<LastLogin>}"),
       })

}  // namespace zarn
