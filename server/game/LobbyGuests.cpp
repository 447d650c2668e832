#include "server/game/LobbyGuests.h"

#include "server/game/Lobbies.h"
#include "server/game/Residents.h"

namespace zarn::server {
namespace {

using std::chrono::seconds;

/// How long residents hold back when somebody has come, or left a seat.
constexpr seconds kPauseOfResidents{8};
/// So long a seat is kept for who has just left it, or for a friend of the leader who has sent him away.
constexpr seconds kPauseAfterStandingUp{30};
/// Longer than a client shows an invitation.
constexpr seconds kLongestWaitForAnswer{75};

FactionEnum ArmyOf(int resident) { return resident % 2 ? FactionEnum::LIGHT : FactionEnum::DARK; }

/// Whether the leader has sent him away, if only from his seat, or he has come and found none. Who watches
/// has his place.
bool IsWithoutSeat(const Lobby& room, int guest) {
    using enum LobbyPlayerInviteStatusEnum;
    const auto isHis = [=](const auto& slot) {
        return slot->LobbyPlayerSlotInfo && slot->LobbyPlayerSlotInfo->AccountId == guest;
    };
    const auto invited = std::ranges::find_if(room.InviteSlots, isHis);
    if (invited == room.InviteSlots.end()) return false;
    const LobbyPlayerInviteStatusEnum status = (*invited)->PlayerInviteStatus;
    return status == EXCLUDED || (status == ACCEPTED && std::ranges::none_of(room.LobbySlots, isHis) &&
                                  std::ranges::none_of(room.SpectatorSlots, isHis));
}

/// Whether anybody may come, and nobody has for a while. Who is invited keeps his place.
bool IsOpenToResidents(GameServer& server, const KeptLobby& lobby) {
    const Lobby& room = *lobby.Room;
    const auto isFree = [](const Ref<LobbySlot>& seat) { return !seat->LobbyPlayerSlotInfo; };
    const auto isExpected = [](const Ref<InviteSlot>& slot) {
        return slot->PlayerInviteStatus == LobbyPlayerInviteStatusEnum::PENDING;
    };
    const seconds pause =
        IsWithoutSeat(room, lobby.LastToStandUp) ? kPauseAfterStandingUp : kPauseOfResidents;
    return room.LobbyType == LobbyTypeEnum::LOBBY && room.LobbyPrivacy == LobbyPrivacyEnum::PUBLIC &&
           server.Calendar.Now() - lobby.SeatsChanged >= pause &&
           std::ranges::count_if(room.LobbySlots, isFree) >
               std::ranges::count_if(room.InviteSlots, isExpected);
}

/// He is in a battle, or has left the game. A line that is cut may be back in a moment.
bool HasGone(GameServer& server, int guest) {
    const Player* const player = server.PlayerOf(guest);
    return !player || !player->IsInMainScene;
}

}  // namespace

void AnswerInvitations(GameServer& server) {
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& kept = *server.Kept.Find<KeptLobby>(id);
        for (const Ref<InviteSlot>& slot : kept.Room->InviteSlots) {
            if (slot->PlayerInviteStatus != LobbyPlayerInviteStatusEnum::PENDING) continue;
            const int guest = slot->LobbyPlayerSlotInfo->AccountId;
            const bool isResident = server.Accounts.IsResident(guest);
            const auto invited = kept.InvitedAt.find(guest);
            const bool isOverdue = invited == kept.InvitedAt.end() ||
                                   server.Calendar.Now() - invited->second > kLongestWaitForAnswer;
            // Nobody joins a team that looks for opponents.
            const bool isDue = isResident ? !kept.IsQueued : isOverdue || HasGone(server, guest);
            if (!isDue) continue;
            OpenLobby lobby(server, id);
            const bool comes = isResident && lobby.HasFreeSeat() && !OpenLobby::Of(server, guest);
            comes ? lobby.Join(guest, ArmyOf(guest)) : lobby.Decline(guest);
            break;
        }
    }
}

void JoinOpenLobbies(GameServer& server) {
    for (const int id : server.Kept.All<KeptLobby>()) {
        const KeptLobby& lobby = *server.Kept.Find<KeptLobby>(id);
        if (!IsOpenToResidents(server, lobby)) continue;
        const int rating = server.Accounts.Get(lobby.Room->LeaderAccountId).AccountLightFactionInfo->Rating;
        const auto isFree = [&](int guest) {
            return !OpenLobby::Of(server, guest) && !IsWithoutSeat(*lobby.Room, guest);
        };
        const int guest = ResidentNear(server, FactionEnum::LIGHT, rating, isFree);
        if (guest) OpenLobby(server, id).Help(guest, ArmyOf(guest));
    }
}

}  // namespace zarn::server
