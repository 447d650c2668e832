#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct HostAddress;

/// The kinds of rooms. A private room is known by the other player's account id, any other by its kind alone.
ENUM(ChatTypeEnum, Private = 0, Common = 1, Support = 2, Lobby = 3, Clan = 4, National = 5)

struct ChatPost : IObject {
    RECORD_CLASS(ChatPost)
    static constexpr int kLongestText = 319;  // in UTF-16 units

    int Id{};  // grows from post to post of a room
    zarn::Text Text;
    int SenderAccountId{};
    int ReceiverAccountId{};  // whom the post addresses; 0 or less for nobody
    DateTime Date;
    bool FromSupport{};

    ChatPost() = default;
    ChatPost(int id, zarn::Text text, DateTime date) : Id(id), Text(std::move(text)), Date(date) {}
    ChatPost(zarn::Text text, DateTime date) : Text(std::move(text)), Date(date) {}
};

struct Participant : IObject {
    RECORD_CLASS(Participant)
    int AccountId{};
    bool Left{};
    bool Banned{};

    Participant() = default;
    explicit Participant(int accountId, bool left = false) : AccountId(accountId), Left(left) {}
};

/// A room of the chat service.
struct RoomItem : IObject {
    RECORD_CLASS(RoomItem)
    Text Jid;  // its address
    Ref<zarn::HostAddress> HostAddress;
    Set<Ref<Participant>> RoomParticipants;
    bool Visible{};
    bool Locked{};
};

/// What a player's chat starts with.
struct ChatConfiguration : IObject {
    RECORD_CLASS(ChatConfiguration)
    // The chat service
    Ref<HostAddress> ServiceAddress;
    Text VirtualHost;
    Text CommonRoom;
    Set<Ref<RoomItem>> Rooms;

    DateTime BanEndDate;                 // the player may not write until then
    Set<int> AccountIdsForPrivateRooms;  // with whom the player has one
    int MinLeagueNumberForComplaints{};
    int ChatLanguage{};
};

}  // namespace zarn
