#pragma once
#include "shared/wire/records/Message.h"

// Looking at clans and their members, and how a membership ends.

namespace zarn {

struct ClanParticipant;
struct ExtendedPublicClan;
struct PublicAccount;
struct PublicClan;
struct PublicClanDetailedInfo;
struct PublicClanInfo;
struct PublicClanSettingsInfo;

struct ClanInfoRequest : Message {
    RECORD_CLASS(ClanInfoRequest)
    using Answer = struct ClanInfoAnswer;
    int ClanId{};
};

struct ClanInfoAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanInfoAnswer)
    STATUSES(STATUS_NOT_FOUND = 1)

    Ref<PublicClanDetailedInfo> ClanDetailedInfo;
    Ref<ExtendedPublicClan> Clan;  // the older form
};

/// Asks for a page of the list of clans.
struct ClanListRequest : Message {
    RECORD_CLASS(ClanListRequest)
    using Answer = struct ClanListAnswer;
    int LastClanId{};  // where the page before ended; 0 for the first
    bool OnlyLanguageClan{};
    Text NameSubstring;
};

struct ClanListAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanListAnswer)
    List<Ref<PublicClanSettingsInfo>> PublicClans;
    List<Ref<PublicClan>> Clans;  // the older form
};

struct ClanParticipantsRequest : Message {
    RECORD_CLASS(ClanParticipantsRequest)
    using Answer = struct ClanParticipantsAnswer;
    int ClanId{};
};

struct ClanParticipantsAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanParticipantsAnswer)
    List<Ref<ClanParticipant>> Participants;
};

/// The leader removes a member.
struct ClanExcludeRequest : Message {
    RECORD_CLASS(ClanExcludeRequest)
    using Answer = struct ClanExcludeAnswer;
    int AccountId{};
};

struct ClanExcludeAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanExcludeAnswer)
    STATUSES(STATUS_DOES_NOT_BELONG = 1, STATUS_HAVE_NO_RIGHT = 2, STATUS_LEADER_CANT_LEAVE = 3,
             STATUS_CANT_EXCLUDE_TODAY_ANYMORE = 4)
};

/// The player has been removed from that clan.
struct ClanExcludeNotification : OutgoingMessage {
    RECORD_CLASS(ClanExcludeNotification)
    Ref<PublicClanInfo> ClanInfo;

    ClanExcludeNotification() = default;
    explicit ClanExcludeNotification(Ref<PublicClanInfo> clanInfo) : ClanInfo(std::move(clanInfo)) {}
};

struct ClanLeaveRequest : Message {
    RECORD_CLASS(ClanLeaveRequest)
    using Answer = struct ClanLeaveAnswer;
};

struct ClanLeaveAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanLeaveAnswer)
    STATUSES(STATUS_DOES_NOT_BELONG = 1, STATUS_LEADER_CANT_LEAVE = 2)
};

/// Another member has left the player's clan.
struct ClanLeaveNotification : OutgoingMessage {
    RECORD_CLASS(ClanLeaveNotification)
    Ref<PublicAccount> Account;
};

}  // namespace zarn
