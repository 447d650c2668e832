#include <random>
#include <regex>

#include "client/app/config/ClientContext.h"
#include "client/gui/testing/Pressable.h"
#include "client/road/testing/HandsTest.h"
#include "client/road/testing/Places.h"
#include "platform/scene/Scenes.h"
#include "platform/testing/SettingOr.h"
#include "server/game/Clans.h"
#include "server/game/GameServer.h"
#include "server/game/testing/RandomRequests.h"
#include "server/testing/TestServer.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/clans/Clan.h"

// Other players with changed games, who send whatever the servers answer and who stand in the same rooms,
// lists and lobbies. It goes on for longer with RUDE_SEED=7 RUDE_ACTS=1000.

namespace zarn {
namespace {

/// Of what others hear.
bool IsAboutOthers(const RecordType& type) {
    return std::ranges::any_of(std::array{"Chat", "Friend", "Lobby", "Clan", "Faction", "Name", "Avatar"},
                               [&](const char* word) { return type.FullName.contains(word); });
}

class RudeNeighboursTest : public HandsTest {
 protected:
    RudeNeighboursTest() {
        // A clan may go, or take the player in, while he presses its line.
        const auto withoutClans = [](const std::string& log) {
            static const std::regex kClans("(ClanInfoUIService|ClanPermissionsService)[^\n]*\n");
            return std::regex_replace(log, kClans, "");
        };
        ExpectedErrors = testing::ResultOf(withoutClans, ExpectedErrors);
    }

    /// Where each request is a step of its own, and may fail.
    void WithServer(const std::function<void(server::GameServer&)>& action) {
        Servers->Within([&](server::GameServer& server) { server.Afterwards([&] { action(server); }); });
    }

    void MoveIn() {
        WithServer([this](server::GameServer& server) {
            for (int i = 0; i < 3; ++i) {
                m_neighbours.push_back(Enter(server));
                if (i == 2) continue;
                const auto info = New<PublicClanDetailedInfo>();
                info->PublicClanInfo = New<PublicClanSettingsInfo>();
                info->PublicClanInfo->AvailableToJoin = true;
                info->PublicClanInfo->MinJoinDivision = Division::START_DIVISION_LIGHT_ID;
                info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
                info->PublicClanInfo->PublicClanInfo->Name = fmt::format("Clan {}", i);
                info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>();
                info->PublicClanInfo->PublicClanInfo->Emblem->BackgroundId = 1;
                info->PublicClanInfo->PublicClanInfo->Emblem->IconId = 1;
                server.Step([&] { server::Clan::Found(server, m_neighbours[i]->AccountId, info); });
            }
        });
    }

    void LetThemAct(int requests) {
        if (m_neighbours.empty()) MoveIn();
        WithServer([&](server::GameServer& server) {
            for (int i = 0; i < requests; ++i) {
                auto& one = m_neighbours[m_requests.Below(3)];
                m_requests.Accounts = {ClientContext::AccountId()};
                for (const auto& other : m_neighbours) m_requests.Accounts.push_back(other->AccountId);
                m_requests.Learn(*one);
                const Ref<Message> request = m_requests.Next();
                if (const auto* post = dynamic_cast<ChatSendPostRequest*>(request.get())) {
                    const auto join = New<ChatJoinRequest>();
                    join->ChatType = post->ChatType;
                    join->AccountId = ClientContext::AccountId();
                    server.Answer(*one, *join);
                }
                Note(fmt::format("  {}: {}", one->AccountId, request->ToString()));
                server.Answer(*one, *request);
            }
        });
    }

    void Visit(std::mt19937& chance) {
        using enum LocationType;
        constexpr std::array kPlaces{Chat, Friends, ClanList, LobbyList, ProfileScreen};
        GoHome();
        int unit = 0;
        Servers->Within([&](server::GameServer& server) { unit = server.Rules.IdOf<UnitType>("Footman"); });
        const LocationType place = kPlaces[chance() % kPlaces.size()];
        Note(fmt::format("go to {}", place));
        Places(*Client->Containers.Of(Client->Scenes.Active()), unit, m_neighbours[0]->AccountId).Open(place);
        Settle();
    }

 private:
    static std::shared_ptr<server::DirectPlayer> Enter(server::GameServer& server) {
        int id = 0;
        server.Step([&] { id = server.Accounts.Register().Id; });
        const auto player = std::make_shared<server::DirectPlayer>(server, net::Bytes());
        player->OnMessage = [](const Ref<Message>&) {};
        player->AccountId = id;
        server.Enter(player);
        server.Answer(*player, *New<OnlineProfileRequest>());
        server.BeginMainScene(*player);
        return player;
    }

    server::RandomRequests m_requests{SettingOr("RUDE_SEED", 1), &IsAboutOthers};
    std::vector<std::shared_ptr<server::DirectPlayer>> m_neighbours;
};

TEST_F(RudeNeighboursTest, WhateverTheySendLeavesTheGameSound) {
    std::mt19937 chance = PlayerOf("RUDE_SEED");
    Play(SettingOr("RUDE_ACTS", 40), 20, [&](int act) {
        LetThemAct(20);
        if (act % 8 == 0) Visit(chance);
        std::vector<Pressable> all = AllPressable();
        const Pressable* const target = AnyReachable(all, chance);
        Do(target ? target->Name : std::string(kBack));
    });
}

}  // namespace
}  // namespace zarn
