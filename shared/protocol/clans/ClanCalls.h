#pragma once
#include "shared/wire/records/Message.h"

// A call is a player's application to join a clan. The player sends, withdraws and lists calls; the clan's
// leader lists, approves and declines those that came in.

namespace zarn {

struct ClanParticipant;
struct PublicAccount;
struct PublicClanInfo;

/// A call as the player who sent it sees it.
struct ClanCall : IObject {
    RECORD_CLASS(ClanCall)
    int ClanId{};
    DateTime ExpiredAt;
};

/// A call as the clan's leader sees it.
struct ClanIncomingCall : IObject {
    RECORD_CLASS(ClanIncomingCall)
    Ref<PublicAccount> Account;
    DateTime ExpiredAt;
};

struct ClanCallRequest : Message {
    RECORD_CLASS(ClanCallRequest)
    using Answer = struct ClanCallAnswer;
    int ClanId{};
};

struct ClanCallAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanCallAnswer)
    STATUSES(STATUS_CALLED_ALREADY = 1, STATUS_ANOTHER_CLAN = 2, STATUS_LEVEL_TOO_LOW = 3, STATUS_CLOSED = 4,
             STATUS_LEFT_CLAN_RECENTLY = 5, STATUS_CLAN_DELETED = 6, TOO_MANY_CALLS = 7)

    Ref<ClanCall> Call;
    DateTime BlockCallsUntil;  // after STATUS_LEFT_CLAN_RECENTLY: no clan takes a call before that
};

/// Withdraws a call.
struct ClanCallRemoveRequest : Message {
    RECORD_CLASS(ClanCallRemoveRequest)
    using Answer = struct ClanCallRemoveAnswer;
    int ClanId{};
};

struct ClanCallRemoveAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanCallRemoveAnswer)
};

struct PlayerClanCallListRequest : Message {
    RECORD_CLASS(PlayerClanCallListRequest)
    using Answer = struct PlayerClanCallListAnswer;
};

struct PlayerClanCallListAnswer : ConfirmationMessage {
    RECORD_CLASS(PlayerClanCallListAnswer)
    Map<int, Ref<ClanCall>> Calls;  // by the clan's id
};

struct ClanIncomingCallsListRequest : Message {
    RECORD_CLASS(ClanIncomingCallsListRequest)
    using Answer = struct ClanIncomingCallsListAnswer;
};

struct ClanIncomingCallsListAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanIncomingCallsListAnswer)
    STATUSES(STATUS_HAVE_NO_RIGHT = 1)

    List<Ref<ClanIncomingCall>> Calls;
};

struct ClanApproveIncomingCallRequest : Message {
    RECORD_CLASS(ClanApproveIncomingCallRequest)
    using Answer = struct ClanApproveIncomingCallAnswer;
    int AccountId{};
};

struct ClanApproveIncomingCallAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanApproveIncomingCallAnswer)
    STATUSES(STATUS_CLAN_IS_FULL = 1, STATUS_ANOTHER_CLAN = 2, STATUS_LEVEL_TOO_LOW = 3,
             STATUS_HAVE_NO_RIGHT = 4, STATUS_CALL_EXPIRED = 5, STATUS_CLAN_DELETED = 6)

    Ref<ClanParticipant> Participant;  // the new member
};

struct ClanDeclineIncomingCallRequest : Message {
    RECORD_CLASS(ClanDeclineIncomingCallRequest)
    using Answer = struct ClanDeclineIncomingCallAnswer;
    int AccountId{};
};

struct ClanDeclineIncomingCallAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanDeclineIncomingCallAnswer)
    STATUSES(STATUS_HAVE_NO_RIGHT = 1, STATUS_CALL_EXPIRED = 2, STATUS_CLAN_DELETED = 3,
             STATUS_ACCOUNT_HAS_NOT_CALL = 4)
};

/// How many calls to the player's clan wait for an answer.
struct ClanCallCountNotification : OutgoingMessage {
    RECORD_CLASS(ClanCallCountNotification)
    int ClanCallCount{};
};

/// The player's call was approved: the player is now a member.
struct ClanCallConfirmationNotification : OutgoingMessage {
    RECORD_CLASS(ClanCallConfirmationNotification)
    Ref<PublicClanInfo> PublicClan;
};

struct ClanCallRejectionNotification : OutgoingMessage {
    RECORD_CLASS(ClanCallRejectionNotification)
    Ref<PublicClanInfo> Clan;
};

}  // namespace zarn
