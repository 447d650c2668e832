#pragma once
#include <gtest/gtest.h>

#include "platform/testing/TestFolder.h"
#include "server/battle/BattleServer.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/battle/BattleFlowMessages.h"
#include "shared/protocol/battle/BattleSessionMessages.h"

namespace zarn::server {

/// A battle server alone, with players who need no main server.
class BattleServerTest : public testing::Test {
 protected:
    BattleServerTest() {
        Server.Port = m_gateway.Port();
        Server.OnOutcome = [this](const Outcome& outcome) { Outcomes.push_back(outcome); };
        m_web.Start({.IssueTicket = [] { return Ticket(); }});
    }
    ~BattleServerTest() override { m_web.Stop(); }

    static Entrant Player(int accountId) { return {New<PublicAccount>(accountId), FactionEnum::NONE}; }

    const HostedBattle& Host(std::string_view mission, const std::vector<Entrant>& entrants) {
        const Content& content = Content::Standard();
        const std::lock_guard lock(Lock);
        return Server.Host(content.Find<MissionDescription>(content.IdOf<MissionDescription>(mission)),
                           entrants);
    }

    const HostedBattle& Begin(std::string_view mission, const std::vector<Entrant>& entrants) {
        const HostedBattle& battle = Host(mission, entrants);
        for (const Entrant& entrant : entrants) {
            if (!entrant.OnlyWatches) Enter(battle, entrant.Account->Id);
        }
        for (const auto& fighter : Fighters) fighter->Load();
        for (const auto& fighter : Fighters) fighter->PlayNext();  // the battle has begun
        return battle;
    }

    PlainFighter& Enter(const HostedBattle& battle, int accountId) {
        std::unique_lock lock(Lock);
        const Ref<Message> call = Server.CallTo(battle, accountId);
        lock.unlock();
        Fighters.push_back(std::make_unique<PlainFighter>());
        EXPECT_EQ(Fighters.back()->Enter(dynamic_cast<const GoToBattleNotification&>(*call)), 0);
        return *Fighters.back();
    }

    /// What a client hears that asks for the battle that it has lost.
    int StatusOfReturn(PlainFighter& player) {
        player.InBattle->Connect(Server.Port);
        const auto restore = New<BattleSessionRestoreRequest>();
        restore->SessionId = player.BattleSessionId;
        return player.InBattle->Ask<BattleSessionRestoreAnswer>(restore)->Status;
    }

    /// Comes back once the server knows it.
    void CutLine(const HostedBattle& battle, PlainFighter& player) {
        player.InBattle->Cut();
        const auto isThere = [&] {
            const std::lock_guard lock(Lock);
            const auto seat = std::ranges::find(battle.Seats(), player.SideId, &Seat::SideId);
            return seat->Client->IsConnected();
        };
        while (isThere()) std::this_thread::sleep_for(Milliseconds(1));
    }

    static void PlayUntilTold(PlainFighter& player) {
        while (!boost::dynamic_pointer_cast<BattleFinishNotification>(player.PlayNext())) continue;
    }

    std::mutex Lock;

 private:
    TestFolder m_folder;
    WebHost m_web;
    ReplayShelf m_replays{m_folder.Path, m_web};

 protected:
    BattleServer Server{Content::Standard(), m_web, m_replays, Milliseconds(10)};
    std::vector<Outcome> Outcomes;
    std::vector<std::unique_ptr<PlainFighter>> Fighters;

 private:
    Gateway m_gateway{Server, Lock};
    std::jthread m_heart{[this](std::stop_token stop) {
        while (!stop.stop_requested()) {
            std::this_thread::sleep_for(Milliseconds(5));
            const std::lock_guard lock(Lock);
            Server.Advance();
        }
    }};
};

}  // namespace zarn::server
