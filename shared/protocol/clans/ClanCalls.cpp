/*
 * Describes to the wire layer the calls to clans and the messages that send, withdraw, list,
 * approve and decline them. The player's requests name a clan by ClanId, and the answers bring
 * ClanCalls; on the clan's side a caller is named by AccountId, and the answers bring
 * ClanIncomingCalls or, after an approval, the new ClanParticipant. Each answer has a Status and
 * names its request in ANSWERS. The three notifications have neither, since they answer no
 * request. All the messages belong to DomainEnum::CLANS, while the two records of a call itself
 * have no domain.
 */
#include "shared/protocol/clans/ClanCalls.h"

#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/clans/Clan.h"

namespace zarn {

// ClanCall and ClanIncomingCall are one application seen from its two ends: the first holds the
// clan's id, the second the caller's account, and both the expiry. In the messages below, the
// sequence numbers and Status are inherited, yet each record lists them under its own field
// numbers. These differ: ClientSequenceNumber is field 1 in ClanCallRequest but field 2 in
// ClanCallRemoveRequest, where ClanId comes first. A field list copied from one message to another
// must therefore be renumbered. An answer's record number is its request's plus one, as with 6032
// and 6033.
RECORD(ClanCall, PlayerMessages, "com.holmvik.zarn.entities.clan", 8060,
       {
           FIELD(1, ClanId),
           FIELD(2, ExpiredAt),
           TEXT("ClanCall{clanId=<ClanId>, expiredAt=<ExpiredAt>}"),
       })

RECORD(ClanIncomingCall, PlayerMessages, "com.holmvik.zarn.entities.clan", 8061,
       {
           FIELD(1, Account),
           FIELD(2, ExpiredAt),
           TEXT("ClanIncomingCall{account=<Account>, expiredAt=<ExpiredAt>}"),
       })

RECORD(ClanCallRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6032,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, ClanId),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallRequest{clanId=<ClanId>} <Message>"),
       })

RECORD(ClanCallAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6033,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           FIELD(4, Call),
           FIELD(5, BlockCallsUntil),
           ANSWERS(ClanCallRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallAnswer{call=<Call>, blockCallsUntil=<BlockCallsUntil>} <ConfirmationMessage>"),
       })

RECORD(ClanCallRemoveRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6034,
       {
           FIELD(1, ClanId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallRemoveRequest{clanId=<ClanId>} <Message>"),
       })

RECORD(ClanCallRemoveAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6035,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ClanCallRemoveRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallRemoveAnswer{} <ConfirmationMessage>"),
       })

RECORD(PlayerClanCallListRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6036,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("PlayerClanCallListRequest{} <Message>"),
       })

RECORD(PlayerClanCallListAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6037,
       {
           FIELD(1, Calls),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(PlayerClanCallListRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("PlayerClanCallListAnswer{calls=<Calls>} <ConfirmationMessage>"),
       })

RECORD(ClanIncomingCallsListRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6038,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanIncomingCallsListRequest{} <Message>"),
       })

RECORD(ClanIncomingCallsListAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6039,
       {
           FIELD(1, Calls),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ClanIncomingCallsListRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanIncomingCallsListAnswer{calls=<Calls>} <ConfirmationMessage>"),
       })

RECORD(ClanApproveIncomingCallRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6040,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanApproveIncomingCallRequest{accountId=<AccountId>} <Message>"),
       })

RECORD(ClanApproveIncomingCallAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6041,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Participant),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ClanApproveIncomingCallRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanApproveIncomingCallAnswer{participant=<Participant>} <ConfirmationMessage>"),
       })

RECORD(ClanDeclineIncomingCallRequest, PlayerMessages, "com.holmvik.zarn.messages.clan", 6042,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanDeclineIncomingCallRequest{accountId=<AccountId>} <Message>"),
       })

RECORD(ClanDeclineIncomingCallAnswer, PlayerMessages, "com.holmvik.zarn.messages.clan", 6043,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ClanDeclineIncomingCallRequest),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanDeclineIncomingCallAnswer{} <ConfirmationMessage>"),
       })

RECORD(ClanCallCountNotification, PlayerMessages, "com.holmvik.zarn.messages.clan", 6023,
       {
           FIELD(1, ClanCallCount),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallCountNotification{clanCallCount=<ClanCallCount>} <Message>"),
       })

RECORD(ClanCallConfirmationNotification, PlayerMessages, "com.holmvik.zarn.messages.clan", 6044,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PublicClan),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallConfirmationNotification{publicClan=<PublicClan>} <Message>"),
       })

RECORD(ClanCallRejectionNotification, PlayerMessages, "com.holmvik.zarn.messages.clan", 6048,
       {
           FIELD(1, Clan),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::CLANS),
           TEXT("ClanCallRejectionNotification{clan=<Clan>}"),
       })

}  // namespace zarn
