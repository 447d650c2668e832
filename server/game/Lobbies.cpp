/*
 * Carries out what happens to a lobby on its kept record, and tells the members. An account's
 * place is spread over three lists: its invite slot says whether it belongs to the lobby, a lobby
 * slot is its seat, and a spectator slot says that it watches. The public methods change these
 * lists through small helpers such as SetStatus and FreeSeatOf, which tell nobody, and send the
 * news afterwards. An OpenLobby holds a reference to its record, so it must not be used once End
 * has removed that.
 */
#include "server/game/Lobbies.h"

#include "server/game/GoesWithAccount.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

const GoesWithAccount<KeptUnwantedInvites> kKeptUnwantedInvites;

using Status = LobbyPlayerInviteStatusEnum;

// News gets slots of its own, so that a later change to the room does not alter what has already
// been handed over.
template <class T>
List<Ref<T>> Copies(const List<Ref<T>>& list) {
    List<Ref<T>> copies{Present};
    for (const Ref<T>& one : list) copies.Add(DeepCopy(one));
    return copies;
}

// Makes a new object at each call. The invite slot and the seat of a player therefore have
// separate descriptions, and a change of faction has to be written to both.
Ref<LobbyPlayerInfo> Described(int accountId, FactionEnum faction) {
    return New<LobbyPlayerInfo>(accountId, faction, PingLevelEnum::L5);
}

}  // namespace

OpenLobby::OpenLobby(GameServer& server, int id)
    : m_server(server), m_kept([&]() -> KeptLobby& {
          // Edit also makes records, as Create uses it for a new number. Without this check a
          // wrong id would open an empty lobby that has no Room.
          if (!server.Kept.Find<KeptLobby>(id))
              throw ArgumentException(fmt::format("There is no lobby {}", id));
          return server.Kept.Edit<KeptLobby>(id);
      }()) {}

OpenLobby OpenLobby::Create(GameServer& server, int leaderId, LobbyTypeEnum type, FactionEnum faction,
                            MultiplayerMissionTypeEnum mode, MissionPlayersConfigEnum players) {
    const int id = server.Kept.NextNumber<KeptLobby>();
    KeptLobby& kept = server.Kept.Edit<KeptLobby>(id);
    kept.LeaderSeen = kept.SeatsChanged = server.Calendar.Now();
    kept.Room = New<Lobby>();
    kept.Room->LobbyId = id;
    kept.Room->LeaderAccountId = leaderId;
    kept.Room->LobbyType = type;
    kept.Room->MultiplayerMissionType = mode;
    kept.Room->PlayersConfig = players;
    kept.Room->InviteSlots.Clear();
    kept.Room->SpectatorSlots.Clear();
    // The room must be filled in by now, because MakeSeats reads its type and its players. That
    // configuration has to give at least one seat, since the leader's is used without a check.
    OpenLobby lobby(server, id);
    lobby.MakeSeats();
    lobby.SetStatus(leaderId, Status::ACCEPTED, faction);
    lobby.FreeSeatFor(leaderId)->LobbyPlayerSlotInfo = Described(leaderId, faction);
    return lobby;
}

int OpenLobby::Of(GameServer& server, int accountId) {
    for (const int id : server.Kept.All<KeptLobby>()) {
        for (const Ref<InviteSlot>& slot : server.Kept.Find<KeptLobby>(id)->Room->InviteSlots) {
            // An invitation alone does not count: who is PENDING in lobby 7 and ACCEPTED in lobby
            // 9 is in 9.
            if (slot->LobbyPlayerSlotInfo->AccountId == accountId &&
                slot->PlayerInviteStatus == Status::ACCEPTED)
                return id;
        }
    }
    return 0;
}

Ref<Lobby> OpenLobby::Copy() const {
    const Ref<Lobby> copy = New<Lobby>(Room());
    // The new Lobby would otherwise share its slots with the kept one. The mission may stay
    // shared, as SetMission puts another in its place and does not change it.
    copy->LobbySlots = Copies(Room().LobbySlots);
    copy->InviteSlots = Copies(Room().InviteSlots);
    copy->SpectatorSlots = Copies(Room().SpectatorSlots);
    return copy;
}

Ref<LobbyInfo> OpenLobby::Info() const {
    const Ref<LobbyInfo> info = New<LobbyInfo>();
    info->LobbyId = Room().LobbyId;
    info->LeaderAccountId = Room().LeaderAccountId;
    info->LobbyType = Room().LobbyType;
    // Helpers are left out here but their seats count in the maximum, because they give way to
    // people. Four seats with the leader, a guest and a helper show as 2 of 4.
    info->PlayersCount = static_cast<int>(std::ranges::count_if(Room().LobbySlots, [&](const auto& seat) {
        return seat->LobbyPlayerSlotInfo &&
               std::ranges::count(m_kept.Helpers, seat->LobbyPlayerSlotInfo->AccountId) == 0;
    }));
    info->PlayersCountMax = Room().LobbySlots.Count();
    info->PingLevel = PingLevelEnum::L5;
    info->MultiplayerMissionType = Room().MultiplayerMissionType;
    info->PlayersConfig = Room().PlayersConfig;
    info->MissionDescription = Room().MissionDescription;
    return info;
}

std::vector<int> OpenLobby::Members() const {
    std::vector<int> members;
    for (const Ref<InviteSlot>& slot : Room().InviteSlots) {
        if (slot->PlayerInviteStatus == Status::ACCEPTED)
            members.push_back(slot->LobbyPlayerSlotInfo->AccountId);
    }
    return members;
}

bool OpenLobby::Has(int accountId) const { return std::ranges::count(Members(), accountId) > 0; }

InviteSlot* OpenLobby::StatusOf(int accountId) const {
    for (const Ref<InviteSlot>& slot : Room().InviteSlots) {
        if (slot->LobbyPlayerSlotInfo->AccountId == accountId) return &*slot;
    }
    return nullptr;
}

// A person gets the first free seat, a helper the last. With four seats and the first taken, a
// person gets the second and a helper the fourth. Null when all are taken.
LobbySlot* OpenLobby::FreeSeatFor(int accountId) const {
    const bool isHelper = std::ranges::count(m_kept.Helpers, accountId) > 0;
    LobbySlot* last = nullptr;
    for (const Ref<LobbySlot>& seat : Room().LobbySlots) {
        if (seat->LobbyPlayerSlotInfo) continue;
        last = &*seat;
        if (!isHelper) break;
    }
    return last;
}

int OpenLobby::CountSeated() const {
    return static_cast<int>(std::ranges::count_if(
        Room().LobbySlots, [](const Ref<LobbySlot>& seat) { return seat->LobbyPlayerSlotInfo != nullptr; }));
}

// Both numbers must fit together, as the seat index runs on from team to team: with two seats a
// side, the first of team 2 has index 3, and index 1 in team 2 gives null.
LobbySlot* OpenLobby::SeatAt(int team, int seatIndex) const {
    for (const Ref<LobbySlot>& seat : Room().LobbySlots) {
        if (seat->TeamIndex == team && seat->SlotIndex == seatIndex) return &*seat;
    }
    return nullptr;
}

LobbySlot* OpenLobby::SeatOf(int accountId) const {
    for (const Ref<LobbySlot>& seat : Room().LobbySlots) {
        if (seat->LobbyPlayerSlotInfo && seat->LobbyPlayerSlotInfo->AccountId == accountId) return &*seat;
    }
    return nullptr;
}

// Changes the slot the account already has, or adds one, so that there is at most one for each
// account. Without a faction an existing slot keeps its own, which is how a player who leaves and
// is asked again still has his choice.
void OpenLobby::SetStatus(int accountId, Status status, FactionEnum faction) {
    InviteSlot* slot = StatusOf(accountId);
    if (!slot) slot = &*m_kept.Room->InviteSlots.Add(New<InviteSlot>(Described(accountId, faction), status));
    slot->PlayerInviteStatus = status;
    if (faction != FactionEnum::NONE) slot->LobbyPlayerSlotInfo->SelectedFaction = faction;
}

// Drops all seats with those who sit in them, so a caller that wants to keep the players must
// collect them first. Sizes of 2 and 2 give team 1 the numbers 1 and 2, and team 2 the numbers 3
// and 4; a lobby of type TEAM stops after the first two.
void OpenLobby::MakeSeats() {
    List<Ref<LobbySlot>>& seats = m_kept.Room->LobbySlots;
    seats.Clear();
    // A seat has the number of its side in the battle. A team only has its own.
    int team = 0, number = 0;
    for (const int size : SizesOfAlliances(Room().PlayersConfig)) {
        ++team;
        for (int i = 0; i < size; ++i) seats.Add(New<LobbySlot>(team, ++number));
        if (Room().LobbyType == LobbyTypeEnum::TEAM) break;
    }
}

// The time and the last to stand up change only if there was a seat to give up.
bool OpenLobby::FreeSeatOf(int accountId) {
    LobbySlot* const seat = SeatOf(accountId);
    if (!seat) return false;
    seat->LobbyPlayerSlotInfo = nullptr;
    m_kept.SeatsChanged = m_server.Calendar.Now();
    m_kept.LastToStandUp = accountId;
    return true;
}

void OpenLobby::TellSeats() const { TellAll(New<ChangeLobbySlotsNotification>(Copies(Room().LobbySlots))); }

void OpenLobby::TellInvited() const {
    TellAll(New<ChangeLobbyInviteSlotsNotification>(Copies(Room().InviteSlots)));
}

void OpenLobby::Join(int accountId, FactionEnum faction) {
    SetStatus(accountId, Status::ACCEPTED, faction);
    // Where no seat is free he is still a member, and waits without one.
    if (LobbySlot* const seat = FreeSeatFor(accountId))
        seat->LobbyPlayerSlotInfo = Described(accountId, faction);
    m_kept.SeatsChanged = m_server.Calendar.Now();
    m_kept.LastToStandUp = 0;
    // The one who joins gets all of it with his answer.
    for (const int id : Members()) {
        if (id == accountId) continue;
        m_server.Tell(id, New<ChangeLobbySlotsNotification>(Copies(Room().LobbySlots)));
        m_server.Tell(id, New<ChangeLobbyInviteSlotsNotification>(Copies(Room().InviteSlots)));
    }
}

void OpenLobby::Help(int accountId, FactionEnum faction) {
    // Comes before Join, because FreeSeatFor looks here to choose the seat from the far end.
    m_kept.Helpers.push_back(accountId);
    Join(accountId, faction);
}

// Seats are reckoned with those who are still expected. Of four seats with two taken and two other
// invitations pending none is left over, so a helper must go; with one pending the guest fits. His
// own invitation is not counted against him. At most one helper leaves per call.
bool OpenLobby::MakeRoomFor(int accountId) {
    const auto expected = std::ranges::count_if(Room().InviteSlots, [=](const Ref<InviteSlot>& slot) {
        return slot->PlayerInviteStatus == Status::PENDING &&
               slot->LobbyPlayerSlotInfo->AccountId != accountId;
    });
    if (CountSeated() + expected < Room().LobbySlots.Count()) return true;
    for (const Ref<LobbySlot>& seat : Room().LobbySlots) {
        // An empty seat gives 0, which is not among the helpers, and is passed over.
        const int guest = seat->LobbyPlayerSlotInfo ? seat->LobbyPlayerSlotInfo->AccountId : 0;
        if (std::ranges::count(m_kept.Helpers, guest) == 0) continue;
        Leave(guest);
        return true;
    }
    return false;
}

// The seat goes first, as its loss decides about the queue. The new status must stand before End,
// so that a leader who quits is no longer among the members who are told.
void OpenLobby::Leave(int accountId, Status as) {
    const bool wasSeated = FreeSeatOf(accountId);
    Watch(accountId, false);
    SetStatus(accountId, as);
    std::erase(m_kept.Helpers, accountId);
    // Returns at once, since the record is gone after End and the lines below would still read it.
    if (IsLedBy(accountId)) return End(Reason::LEADER_QUIT);
    // A member who had no seat can go without stopping the search for opponents.
    if (wasSeated && IsQueued()) LeaveQueue(MatchingCancellationNotification::CANCEL_LOBBY_SLOT_IS_EMPTY);
    TellSeats();
    TellInvited();
}

// The members are told before the record is removed, because their list is read from it. In a
// queue they hear of the cancellation first and then of the end.
void OpenLobby::End(Reason reason) {
    if (IsQueued()) LeaveQueue(MatchingCancellationNotification::CANCEL_LOBBY_DISPOSED);
    for (const int id : Members()) {
        // A leader whose line was gone reads it when he is back: that he has left is for the others.
        const bool isLost = reason == Reason::LEADER_BECAME_OFFLINE && IsLedBy(id);
        m_server.Tell(id, New<LobbyDisposedNotification>(isLost ? Reason::EXCLUDED : reason));
    }
    m_server.Kept.Remove<KeptLobby>(Room().LobbyId);
}

void OpenLobby::Invite(int accountId) {
    const int leader = Room().LeaderAccountId;
    const auto wantsNoneFrom = [this](int guest, int inviter) {
        // Find gives null for a player without such a record, who then accepts invitations from
        // everybody.
        const KeptUnwantedInvites* const unwanted = m_server.Kept.Find<KeptUnwantedInvites>(guest);
        return unwanted && std::ranges::count(unwanted->From, inviter) > 0;
    };
    // Replaces any earlier status. That lifts an EXCLUDED, but would also take ACCEPTED from a
    // member, so this is for accounts that are not in the lobby.
    SetStatus(accountId, Status::PENDING);
    m_kept.InvitedAt[accountId] = m_server.Calendar.Now();
    // Whom a player asks may ask him again, too.
    if (wantsNoneFrom(leader, accountId))
        std::erase(m_server.Kept.Edit<KeptUnwantedInvites>(leader).From, accountId);
    if (wantsNoneFrom(accountId, leader)) {
        // The guest hears nothing of it, while the members see him as one who has declined.
        SetStatus(accountId, Status::DECLINED);
    } else {
        m_server.Tell(accountId, New<InviteToLobbyNotification>(Info(), false));
    }
    TellInvited();
}

void OpenLobby::Decline(int accountId) {
    SetStatus(accountId, Status::DECLINED);
    TellInvited();
}

void OpenLobby::Exclude(int accountId) {
    if (Has(accountId)) {
        // After this he is no longer among the members, and so has to be told separately.
        Leave(accountId, Status::EXCLUDED);
        m_server.Tell(accountId, New<LobbyDisposedNotification>(Reason::EXCLUDED));
    } else {
        SetStatus(accountId, Status::EXCLUDED);
        TellInvited();
    }
}

void OpenLobby::Forget(int accountId) {
    // Who was sent away keeps his slot, as without it he would count as never excluded. Past this
    // line StatusOf is not null.
    if (!IsInvited(accountId)) return;
    m_kept.Room->InviteSlots.Remove(StatusOf(accountId));
    TellInvited();
}

void OpenLobby::Sit(int accountId, LobbySlot& seat) {
    // Not by FreeSeatOf, which would note him as the last to stand up although he only moves.
    // Clearing comes before filling, so choosing his own seat again works too.
    if (LobbySlot* const former = SeatOf(accountId)) former->LobbyPlayerSlotInfo = nullptr;
    m_kept.SeatsChanged = m_server.Calendar.Now();
    Watch(accountId, false);
    // Whoever sits here is replaced without a check, so the seat must be free or his own. He needs
    // an invite slot, from which his faction is taken.
    seat.LobbyPlayerSlotInfo =
        Described(accountId, StatusOf(accountId)->LobbyPlayerSlotInfo->SelectedFaction);
    TellSeats();
}

void OpenLobby::StandUp(int accountId) {
    FreeSeatOf(accountId);
    TellSeats();
    TellInvited();
}

void OpenLobby::Watch(int accountId, bool doesWatch) {
    List<Ref<SpectatorSlot>>& spectators = m_kept.Room->SpectatorSlots;
    const auto found = std::ranges::find_if(spectators, [=](const Ref<SpectatorSlot>& slot) {
        return slot->LobbyPlayerSlotInfo->AccountId == accountId;
    });
    // Nothing to do where he already watches, or already does not; this lets Leave and Sit call it
    // for anybody.
    if ((found != spectators.end()) == doesWatch) return;
    if (doesWatch) {
        FreeSeatOf(accountId);
        // The spectator slot has no faction. His choice stays in the invite slot, where Sit finds
        // it when he plays again.
        spectators.Add(New<SpectatorSlot>(Described(accountId, FactionEnum::NONE)));
    } else {
        spectators.RemoveAt(static_cast<int>(found - spectators.begin()));
    }
    TellAll(New<ChangeLobbySpectatorSlotsNotification>(Copies(spectators)));
}

void OpenLobby::WatchNoMore(int accountId) {
    Watch(accountId, false);
    // He is not seated here. A helper may have to leave for him, and he is noted as the last to
    // stand up, as if he had just left a seat.
    if (!SeatOf(accountId)) {
        MakeRoomFor(accountId);
        m_kept.SeatsChanged = m_server.Calendar.Now();
        m_kept.LastToStandUp = accountId;
    }
    TellSeats();
}

void OpenLobby::SetFaction(int accountId, FactionEnum faction) {
    SetStatus(accountId, Status::ACCEPTED, faction);
    // The seat has its own description, which SetStatus does not reach.
    if (LobbySlot* const seat = SeatOf(accountId)) seat->LobbyPlayerSlotInfo->SelectedFaction = faction;
    TellAll(New<ChangeLobbyPlayerFactionNotification>(accountId, faction));
}

// The order of members decides who gets a seat: those seated, then those waiting, with residents
// moved behind all people. If person 1 and resident 2 sit and person 3 waits, the order becomes 1,
// 3, 2; with two seats the resident goes. People left over stay as members without a seat.
void OpenLobby::SetMode(MultiplayerMissionTypeEnum mode, MissionPlayersConfigEnum players) {
    std::vector<Ref<LobbyPlayerInfo>> members;
    for (const Ref<LobbySlot>& seat : Room().LobbySlots) {
        if (seat->LobbyPlayerSlotInfo) members.push_back(seat->LobbyPlayerSlotInfo);
    }
    // Behind them those who wait for a seat, before strangers take the new ones.
    for (const int member : Members()) {
        const bool doesWatch = std::ranges::any_of(Room().SpectatorSlots, [=](const auto& slot) {
            return slot->LobbyPlayerSlotInfo->AccountId == member;
        });
        if (!doesWatch && !SeatOf(member))
            members.push_back(Described(member, StatusOf(member)->LobbyPlayerSlotInfo->SelectedFaction));
    }
    // Where there are fewer seats than before, residents give way to people.
    std::ranges::stable_partition(members, [this](const Ref<LobbyPlayerInfo>& player) {
        return !m_server.Accounts.IsResident(player->AccountId);
    });
    m_kept.Room->MultiplayerMissionType = mode;
    m_kept.Room->PlayersConfig = players;
    MakeSeats();
    for (const Ref<LobbyPlayerInfo>& player : members) {
        if (LobbySlot* const seat = FreeSeatFor(player->AccountId)) seat->LobbyPlayerSlotInfo = player;
    }
    TellAll(New<ChangeLobbyBattleTypeNotification>(mode, players));
    // A mission chosen for the former mode does not carry over, nor does its script.
    SetMission(nullptr);
    TellSeats();
    // Residents do not wait for a seat.
    for (const Ref<LobbyPlayerInfo>& player : members) {
        if (m_server.Accounts.IsResident(player->AccountId) && !SeatOf(player->AccountId))
            Leave(player->AccountId);
    }
}

void OpenLobby::SetMission(Ref<MissionDescription> mission, Text script) {
    // Set each time, so a mission given without a script also clears the one chosen before.
    m_kept.Script = script.Str();
    m_kept.Room->MissionDescription = std::move(mission);
    TellAll(New<ChangeLobbyMissionNotification>(Room().MissionDescription));
}

void OpenLobby::SetPrivacy(LobbyPrivacyEnum privacy) {
    m_kept.Room->LobbyPrivacy = privacy;
    TellAll(New<ChangeLobbyPrivacyNotification>(privacy));
}

void OpenLobby::Queue(DateTime matchingDate) {
    m_kept.IsQueued = true;
    m_kept.MatchingDate = matchingDate;
    TellAll(New<LobbyMatchingStartedNotification>());
}

void OpenLobby::LeaveQueue(std::int8_t cause) {
    // The matching date stays as it was, so it means something only while IsQueued is true.
    m_kept.IsQueued = false;
    TellAll(New<MatchingCancellationNotification>(cause));
}

}  // namespace zarn::server
