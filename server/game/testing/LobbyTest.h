/*
 * Sets up a server with three players entered, and gives tests short ways to send lobby requests,
 * read the news that follows and look at the stored lobby. Requests take their lobby id from For
 * and go through Ask, which empties the inbox first, so what Last finds afterwards came with that
 * request or later. Time stands under the test's control: WaitForGuest moves the calendar on and
 * then runs the features' beats itself.
 */
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "server/game/Lobbies.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/lobby/LobbySlotMessages.h"

namespace zarn::server {

/// Three players, of whom the first opens lobbies.
class LobbyTest : public testing::Test {
 protected:
    using PlayerPtr = std::shared_ptr<DirectPlayer>;

    /// News that nobody has looked at are forgotten.
    template <class Request>
    static Ref<typename Request::Answer> Ask(const PlayerPtr& player, const Ref<Request>& request) {
        player->Inbox.clear();
        return player->Ask(request);
    }
    static Ref<Lobby> Create(const PlayerPtr& player, LobbyTypeEnum type, MissionPlayersConfigEnum players,
                             FactionEnum army = FactionEnum::LIGHT) {
        const auto request = New<CreateLobbyRequest>();
        request->LobbyType = type;
        request->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
        request->PlayersConfig = players;
        request->SelectedFaction = army;
        return Ask(player, request)->Lobby;
    }
    template <class Request>
    static Ref<Request> For(const Lobby& lobby) {
        const auto request = New<Request>();
        request->LobbyId = lobby.LobbyId;
        return request;
    }
    template <class Request>
    static Ref<Request> For(const Lobby& lobby, int accountId) {
        const auto request = For<Request>(lobby);
        request->AccountId = accountId;
        return request;
    }
    static Ref<JoinToLobbyAnswer> Join(const PlayerPtr& player, const Lobby& lobby,
                                       FactionEnum army = FactionEnum::LIGHT) {
        const auto request = For<JoinToLobbyRequest>(lobby);
        request->SelectedFaction = army;
        return Ask(player, request);
    }
    /// The last news of that class; the others are dropped.
    template <class News>
    static Ref<News> Last(const PlayerPtr& player) {
        Ref<News> last;
        // The inbox is emptied before the loop, so a second call finds nothing until more news
        // arrives.
        for (const Ref<Message>& message : std::exchange(player->Inbox, {})) {
            if (auto news = boost::dynamic_pointer_cast<News>(message)) last = news;
        }
        return last;
    }
    // One account id for each seat, in the order of the seats, with 0 for a free one: a seat taken
    // by 7 and then a free one give {7, 0}.
    static std::vector<int> Seated(const List<Ref<LobbySlot>>& seats) {
        std::vector<int> accounts;
        for (const Ref<LobbySlot>& seat : seats)
            accounts.push_back(seat->LobbyPlayerSlotInfo ? seat->LobbyPlayerSlotInfo->AccountId : 0);
        return accounts;
    }
    void Beat() {
        for (const FeatureParts& feature : Feature::All()) {
            // Each feature's beat is a step of its own; a feature without one is skipped.
            if (feature.OnBeat) Server.Game.Step([&] { feature.OnBeat(Server.Game); });
        }
    }

    /// Whom the leader finds on the second seat after a while.
    int WaitForGuest() {
        Server.Game.Calendar.MoveOn(std::chrono::seconds(9));
        Beat();
        const auto news = Last<ChangeLobbySlotsNotification>(Leader);
        // 0 means either that no change of seats was reported or that the second seat is free. A
        // reported lobby must have at least two seats.
        return news ? Seated(news->LobbySlots)[1] : 0;
    }

    /// Or the lobby would be over when much time has passed.
    void KeepLeader(const Lobby& lobby) {
        Server.Game.Step(
            [&] { Server.Kept.Edit<KeptLobby>(lobby.LobbyId).LeaderSeen = Server.Game.Calendar.Now(); });
    }

    int OpenSeats(const Lobby& lobby) {
        // The argument serves for its id alone; the seats are counted in the stored lobby, which
        // must still exist.
        const Lobby& now = *Server.Kept.Find<KeptLobby>(lobby.LobbyId)->Room;
        return static_cast<int>(std::ranges::count(Seated(now.LobbySlots), 0));
    }

    TestServer Server;
    // Members are made in the order of their declaration, so the server has to stand above the
    // players who enter it.
    PlayerPtr Leader = Server.Enter(), Guest = Server.Enter(), Third = Server.Enter();
};

}  // namespace zarn::server
