#pragma once
#include <nlohmann/json.hpp>

#include "server/game/BattleCalls.h"
#include "server/game/GameServer.h"
#include "server/store/KeptRecords.h"
#include "shared/protocol/lobby/Lobby.h"
#include "shared/protocol/lobby/LobbyNotifications.h"

namespace zarn::server {

/// What is kept of a lobby or a team. It ends when its leader has gone, so none outlives the servers for
/// long.
struct KeptLobby {
    static constexpr std::string_view kShelf = "lobbies";

    /// All who are in it stand among the invited as ACCEPTED, also who has come by the list.
    Ref<zarn::Lobby> Room;
    /// That a tester has chosen for the mission, in place of its own.
    std::string Script;
    /// The team looks for opponents, who are found then.
    bool IsQueued = false;
    DateTime MatchingDate;
    DateTime LeaderSeen;
    DateTime SeatsChanged;              // when somebody last came, or left a seat
    int LastToStandUp = 0;              // none once anybody has come since
    std::map<int, DateTime> InvitedAt;  // by account
    std::vector<int> Helpers;           // residents who have come unasked, and make room for people
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptLobby, Room, Script, IsQueued, MatchingDate, LeaderSeen,
                                                SeatsChanged, LastToStandUp, InvitedAt, Helpers)

/// Of whom a player wants no more invitations.
struct KeptUnwantedInvites {
    static constexpr std::string_view kShelf = "unwantedInvites";
    std::vector<int> From;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptUnwantedInvites, From)

/// A lobby within a step, and everything that happens to it. Its members hear of each change.
class OpenLobby {
 public:
    using Reason = LobbyDisposeReasonEnum;

    /// Throws ArgumentException where there is none.
    OpenLobby(GameServer& server, int id);
    static OpenLobby Create(GameServer& server, int leaderId, LobbyTypeEnum type, FactionEnum faction,
                            MultiplayerMissionTypeEnum mode, MissionPlayersConfigEnum players);
    /// The one that the account is in; 0 for none.
    static int Of(GameServer& server, int accountId);

    const Lobby& Room() const { return *m_kept.Room; }
    /// As a client may keep it, whatever happens to this one.
    Ref<Lobby> Copy() const;
    Ref<LobbyInfo> Info() const;
    bool IsLedBy(int accountId) const { return Room().LeaderAccountId == accountId; }
    bool IsQueued() const { return m_kept.IsQueued; }
    bool Has(int accountId) const;
    /// Also who has declined or left may still come, but nobody who was sent away.
    bool IsInvited(int accountId) const { return StatusOf(accountId) && !WasSentAway(accountId); }
    /// Until the leader asks him again.
    bool WasSentAway(int accountId) const {
        const InviteSlot* const slot = StatusOf(accountId);
        return slot && slot->PlayerInviteStatus == LobbyPlayerInviteStatusEnum::EXCLUDED;
    }
    bool HasFreeSeat() const { return CountSeated() < Room().LobbySlots.Count(); }
    int CountSeated() const;
    LobbySlot* SeatAt(int team, int seat) const;
    LobbySlot* SeatOf(int accountId) const;

    void Join(int accountId, FactionEnum faction);
    /// As a resident whom nobody has asked.
    void Help(int accountId, FactionEnum faction);
    /// Gives whether there is a seat for a guest that nobody else is expected for. If need be a helper gives
    /// up his: the one who sits nearest to the leader.
    bool MakeRoomFor(int accountId);
    /// Tells the others, and ends the lobby with its leader. Nobody is told that he has left himself.
    void Leave(int accountId, LobbyPlayerInviteStatusEnum as = LobbyPlayerInviteStatusEnum::LEFT);
    void Invite(int accountId);
    void Decline(int accountId);
    void Exclude(int accountId);
    /// Who is not in it any more is as if nobody had asked him, unless he was sent away.
    void Forget(int accountId);
    void End(Reason reason);

    void Sit(int accountId, LobbySlot& seat);
    void StandUp(int accountId);
    void Watch(int accountId, bool doesWatch);
    /// He wants to play after all: there is a seat for him, if only a helper has taken it.
    void WatchNoMore(int accountId);
    void SetFaction(int accountId, FactionEnum faction);
    /// Everybody gets a new seat, and any map will do.
    void SetMode(MultiplayerMissionTypeEnum mode, MissionPlayersConfigEnum players);
    void SetMission(Ref<MissionDescription> mission, Text script = {});
    void SetPrivacy(LobbyPrivacyEnum privacy);

    /// All who have a seat go into a battle that counts for nothing, and the spectators go to see it. Who has
    /// asked for it hears first whether it has begun.
    void Fight(std::function<void(bool hasBegun)> answer);
    void Queue(DateTime matchingDate);
    void LeaveQueue(std::int8_t cause);

    template <class News>
    void TellAll(const Ref<News>& news) const {
        for (const int id : Members()) m_server.Tell(id, news);
    }
    void TellSeats() const;
    void TellInvited() const;
    std::vector<int> Members() const;

 private:
    InviteSlot* StatusOf(int accountId) const;
    /// Helpers sit down from the other end, and leave the seats beside the leader to his friends.
    LobbySlot* FreeSeatFor(int accountId) const;
    void SetStatus(int accountId, LobbyPlayerInviteStatusEnum status,
                   FactionEnum faction = FactionEnum::NONE);
    void MakeSeats();
    /// Gives whether that player had one.
    bool FreeSeatOf(int accountId);

    GameServer& m_server;
    KeptLobby& m_kept;
};

/// Once the present step is kept, those lobbies go into the battle, and end with that. Where it cannot begin
/// they stay, and whoever has waited in the queue hears that it is over.
void GoToBattle(GameServer& server, const std::vector<int>& lobbies, const Ref<MissionDescription>& mission,
                const std::vector<Entrant>& entrants, BattleTraits traits = {},
                std::function<void(bool hasBegun)> answer = nullptr);

/// The players of the seats that are taken. Theirs are the sides from `firstSide` on.
std::vector<Entrant> EntrantsOf(GameServer& server, const Lobby& room, int firstSide = 1);

}  // namespace zarn::server
