#include "client/battle/testing/BattleCalls.h"

#include <list>
#include <sstream>

#include "client/app/resources/ResourceHelper.h"
#include "client/app/utils/SerializationHelpers.h"
#include "server/content/Content.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/HostAddress.h"

namespace zarn::view {
namespace {

Ref<Message> RequestFor(const Ref<MissionDescription>& mission) {
    if (mission->MissionType != MissionTypeEnum::MULTI_PLAYER) {
        const auto request = New<JoinToPveRequest>();
        request->Mission = mission;
        return request;
    }
    const auto request = New<JoinToPvpRequest>();
    request->FactionId = FactionEnum::LIGHT;
    request->MissionType = mission->MultiplayerMissionType;
    request->Players = mission->PlayersConfig;
    return request;
}

}  // namespace

std::vector<Ref<GoToBattleNotification>> Match(const server::StandIn& servers, std::string_view missionName,
                                               int playerCount) {
    const server::Content& content = server::Content::Standard();
    const auto mission = content.Find<MissionDescription>(content.IdOf<MissionDescription>(missionName));
    std::list<server::PlainClient> menus;
    for (int i = 0; i < playerCount; ++i) menus.emplace_back(servers).LogIn();
    for (server::PlainClient& menu : menus) menu.Main.Send(RequestFor(mission));
    std::vector<Ref<GoToBattleNotification>> calls;
    for (server::PlainClient& menu : menus) calls.push_back(menu.Main.Await<GoToBattleNotification>());
    return calls;
}

std::string DescribeCall(const GoToBattleNotification& call, int port) {
    return fmt::format("{} {} {} {} {}", port, call.Description->BattleId, call.PlayerSessionId,
                       call.Description->MissionDescription->Id, call.BattleUrls[0]);
}

ToBattleData FollowCall(const std::string& call) {
    std::string battleId, playerSessionId, address;
    int port = 0, missionId = 0;
    std::istringstream(call) >> port >> battleId >> playerSessionId >> missionId >> address;

    GoToBattleInfo info;
    info.BattleId = battleId;
    info.HostAddress = New<HostAddress>("127.0.0.1", port);
    info.Description = New<BattleMissionDescription>(
        battleId, server::Content::Standard().Find<MissionDescription>(missionId));
    info.PlayerSessionId = playerSessionId;
    const ResourceBytes start = ResourceLoaderHelper::TryUnzip(server::Download(address).Str());
    return {SerializationHelpers::DeserializeObject<Battle>(*start), info, {}};
}

}  // namespace zarn::view
