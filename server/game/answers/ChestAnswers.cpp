#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn::server {
namespace {

const AnswerTo<ChestRewardInfoRequest> kChestContents([](Player& player, ChestRewardInfoRequest& request) {
    const auto chest = player.Server.Rules.Find<ChestType>(request.ChestId);
    if (!chest) return Refusal<ChestRewardInfoAnswer>(ChestRewardInfoAnswer::STATUS_ERROR);
    const Account& account = player.Server.Accounts.Get(player.AccountId);
    const auto answer = New<ChestRewardInfoAnswer>(List<Ref<ChestItem>>{Present});
    for (const Ref<ChestItem>& line : LinesOfChest(player.Server, account, *chest)) {
        if (line->AdsSource == AdsSourceEnum::NONE) answer->ChestItems.Add(line);
    }
    return answer;
});

}  // namespace
}  // namespace zarn::server
