#include "core/time/TimeUtils.h"
#include "server/game/GameServer.h"
#include "server/game/History.h"
#include "shared/protocol/history/BattleHistory.h"
#include "shared/protocol/history/BattleHistoryMessages.h"

// A player's battles against others, as they look back on them.

namespace zarn::server {
namespace {

constexpr std::size_t kBattlesOnAPage = 10;

bool IsKnown(const GameServer& server, const PlayedBattle& battle) {
    return server.Rules.Find<MissionDescription>(battle.MissionId) != nullptr;
}

/// The newest first. An empty page is behind the last one.
List<Ref<PublicBattleHistory>> PageOf(Player& player, int page, const auto& isWanted) {
    List<Ref<PublicBattleHistory>> battles(Present);
    const KeptHistory* const history = player.Server.Kept.Find<KeptHistory>(player.AccountId);
    if (!history || page < 0) return battles;
    std::size_t behind = page * kBattlesOnAPage;
    for (const PlayedBattle& battle : history->Battles | std::views::reverse) {
        if (battles.Count() == kBattlesOnAPage) break;
        if (!IsKnown(player.Server, battle) ||
            !isWanted(battle, *player.Server.Rules.Find<MissionDescription>(battle.MissionId)))
            continue;
        if (behind > 0) {
            --behind;
        } else {
            battles.Add(EntryOf(player.Server, battle));
        }
    }
    return battles;
}

const AnswerTo<BattleHistoryListRequest> kListBattles([](Player& player, BattleHistoryListRequest& request) {
    return New<BattleHistoryListAnswer>(
        PageOf(player, request.Page, [&](const PlayedBattle& battle, const MissionDescription& mission) {
            const MultiplayerMissionTypeEnum type = request.MultiplayerMissionTypeFilter;
            return request.HistoryTypeFilter == HistoryTypeEnum::ALL &&  // nothing marks a favourite
                   (request.FactionFilter == FactionEnum::NONE || request.FactionFilter == battle.Faction) &&
                   (type == MultiplayerMissionTypeEnum::NONE || type == mission.MultiplayerMissionType);
        }));
});

const AnswerTo<BattleHistoryFilteredListRequest> kFilteredList([](Player& player,
                                                                  BattleHistoryFilteredListRequest& request) {
    const auto answer = New<BattleHistoryFilteredListAnswer>();
    const MissionPlayersConfigEnum players = request.MissionPlayersConfigEnum;
    answer->BattleHistories =
        PageOf(player, request.Page, [=](const PlayedBattle&, const MissionDescription& mission) {
            return players == MissionPlayersConfigEnum{} || players == mission.PlayersConfig;
        });
    return answer;
});

/// The player's own battle, or anybody's for a tester. Null where there is none.
const PlayedBattle* FindBattle(Player& player, const Text& id) {
    std::vector<int> accounts{player.AccountId};
    if (player.Server.HasTesters)
        std::ranges::copy(player.Server.Kept.All<KeptHistory>(), std::back_inserter(accounts));
    for (const int accountId : accounts) {
        const KeptHistory* const history = player.Server.Kept.Find<KeptHistory>(accountId);
        if (!history) continue;
        const auto found = std::ranges::find_if(history->Battles, [&](const PlayedBattle& battle) {
            return id == battle.BattleId && IsKnown(player.Server, battle);
        });
        if (found != history->Battles.end()) return &*found;
    }
    return nullptr;
}

const AnswerTo<BattleHistoryRequest> kSearch([](Player& player, BattleHistoryRequest& request) {
    using Answer = BattleHistoryAnswer;
    if (!player.Server.HasTesters) return Refusal<Answer>(Answer::ACCESS_DENIED);
    const PlayedBattle* const battle = FindBattle(player, request.BattleId);
    if (!battle) return Refusal<Answer>(Answer::BATTLE_NOT_FOUND);
    return New<Answer>(EntryOf(player.Server, *battle));
});

/// Also with a few pauses.
Milliseconds TimeToWatch(const PublicBattleCard& card) {
    return std::chrono::minutes(5) + Milliseconds(TimeUtils::ConvertTicksToMilliSeconds(card.Duration));
}

const AnswerTo<BattleCardRequest> kCard([](Player& player, BattleCardRequest& request) {
    const PlayedBattle* const battle = FindBattle(player, request.BattleId);
    if (!battle) return Refusal<BattleCardAnswer>(BattleCardAnswer::BATTLE_CARD_NOT_FOUND);
    const Ref<PublicBattleCard> card = CardOf(player.Server, *battle);
    if (!card->ReplayUrls.IsEmpty()) player.MayWatchUntil = Now() + TimeToWatch(*card);
    return New<BattleCardAnswer>(card);
});

const Feature kHistory({.Packs = {FeaturePackEffectEnum::Replays}});

}  // namespace
}  // namespace zarn::server
