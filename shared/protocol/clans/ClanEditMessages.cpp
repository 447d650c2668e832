/*
 * Describes to the wire layer the five requests that found, rename, redecorate, reconfigure and
 * dismiss a clan, each with its answer. An answer names its request in ANSWERS and has the
 * request's record number plus one, as 6017 and 6018 for creation. Three of the requests and the
 * answer to creation carry a clan or its emblem in two forms, and both forms keep their field
 * numbers. The types of the older form, ClanEmblem and ExtendedPublicClan, are not in Clan.h,
 * hence the second include. The header only declares the types of both forms.
 */
#include "shared/protocol/clans/ClanEditMessages.h"

#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/clans/OlderClan.h"

namespace zarn {

// The older form holds fields 3 and 4, Emblem and Language, and the members in use, ClanIcon and
// LocaleEngineEnum, are fields 8 and 9, after the inherited ServerSequenceNumber. The same split
// recurs below: ClanCreateAnswer has Clan as 1 and PublicClanDetailedInfo as 5,
// ClanEmblemChangeRequest has ChangedEmblem as 1 and ClanIcon as 4, and ClanSettingsChangeRequest
// has ChangedClan as 1 and NewClanSettings as 4. The older members stay empty but their numbers
// stay taken, so a new member needs a number of its own. The pattern names both forms, the one in
// use first.
RECORD(ClanCreateRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6017,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Description),
           FIELD(3, Emblem),
           FIELD(4, Language),
           FIELD(5, MinJoinDivision),
           FIELD(6, Name),
           FIELD(7, ServerSequenceNumber),
           FIELD(8, ClanIcon),
           FIELD(9, LocaleEngineEnum),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCreateRequest{name=<Name>, description=<Description>, clanIcon=<ClanIcon>, "
                "localeEngineEnum=<LocaleEngineEnum>, minJoinDivision=<MinJoinDivision>, "
                "emblem=<Emblem>, language=<Language>} <Message>"),
       })

RECORD(ClanCreateAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6018,
       {
           FIELD(1, Clan),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           FIELD(5, PublicClanDetailedInfo),
           ANSWERS(ClanCreateRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCreateAnswer{publicClanDetailedInfo=<PublicClanDetailedInfo>, clan=<Clan>} "
                "<ConfirmationMessage>"),
       })

RECORD(ClanChangeNameRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6015,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Name),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanChangeNameRequest{name=<Name>} <Message>"),
       })

RECORD(ClanChangeNameAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6016,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           FIELD(4, ClanName),
           ANSWERS(ClanChangeNameRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanChangeNameAnswer{clanName=<ClanName>} <ConfirmationMessage>"),
       })

RECORD(ClanEmblemChangeRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6030,
       {
           FIELD(1, ChangedEmblem),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, ClanIcon),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanEmblemChangeRequest{clanIcon=<ClanIcon>, changedEmblem=<ChangedEmblem>} "
                "<Message>"),
       })

RECORD(ClanEmblemChangeAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6031,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ClanEmblemChangeRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanEmblemChangeAnswer{} <ConfirmationMessage>"),
       })

RECORD(ClanSettingsChangeRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6021,
       {
           FIELD(1, ChangedClan),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, NewClanSettings),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanSettingsChangeRequest{newClanSettings=<NewClanSettings>, "
                "changedClan=<ChangedClan>} <Message>"),
       })

RECORD(ClanSettingsChangeAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6022,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           FIELD(4, Description),
           ANSWERS(ClanSettingsChangeRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanSettingsChangeAnswer{description=<Description>} <ConfirmationMessage>"),
       })

RECORD(ClanDismissRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6019,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanDismissRequest{} <Message>"),
       })

RECORD(ClanDismissAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6020,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ClanDismissRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanDismissAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
