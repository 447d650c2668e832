#include "shared/protocol/clans/ClanMessages.h"

#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/clans/OlderClan.h"

namespace zarn {

RECORD(ClanInfoRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6024,
       {
           FIELD(1, ClanId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanInfoRequest{clanId=<ClanId>} <Message>"),
       })

RECORD(ClanInfoAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6025,
       {
           FIELD(1, Clan),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           FIELD(5, ClanDetailedInfo),
           ANSWERS(ClanInfoRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanInfoAnswer{clanDetailedInfo=<ClanDetailedInfo>, clan=<Clan>} "
                "<ConfirmationMessage>"),
       })

RECORD(ClanListRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6026,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LastClanId),
           FIELD(3, NameSubstring),
           FIELD(4, OnlyLanguageClan),
           FIELD(5, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanListRequest{lastClanId=<LastClanId>, onlyLanguageClan=<OnlyLanguageClan>, "
                "nameSubstring=<NameSubstring>} <Message>"),
       })

RECORD(ClanListAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6027,
       {
           FIELD(1, Clans),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           FIELD(5, PublicClans),
           ANSWERS(ClanListRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanListAnswer{publicClans=<PublicClans>, clans=<Clans>} <ConfirmationMessage>"),
       })

RECORD(ClanParticipantsRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6028,
       {
           FIELD(1, ClanId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanParticipantsRequest{clanId=<ClanId>} <Message>"),
       })

RECORD(ClanParticipantsAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6029,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Participants),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ClanParticipantsRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanParticipantsAnswer{participants=<Participants>} <ConfirmationMessage>"),
       })

RECORD(ClanExcludeRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6045,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanExcludeRequest{accountId=<AccountId>} <Message>"),
       })

RECORD(ClanExcludeAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6046,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ClanExcludeRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanExcludeAnswer{} <ConfirmationMessage>"),
       })

RECORD(ClanExcludeNotification, PlayerMessages, "com.holmvik.zarn.messages.clan", 6047,
       {
           FIELD(1, ClanInfo),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanExcludeNotification{clanInfo=<ClanInfo>} <Message>"),
       })

RECORD(ClanLeaveRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6049,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanLeaveRequest{} <Message>"),
       })

RECORD(ClanLeaveAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6050,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ClanLeaveRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanLeaveAnswer{} <ConfirmationMessage>"),
       })

RECORD(ClanLeaveNotification, PlayerMessages, "com.holmvik.zarn.messages.clan", 6051,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Account),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanLeaveNotification{account=<Account>} <Message>"),
       })

}  // namespace zarn
