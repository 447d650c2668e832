#include "server/game/Duels.h"

#include "server/battle/Outcome.h"
#include "server/content/Loadout.h"
#include "server/game/GameServer.h"
#include "server/game/History.h"
#include "server/game/Ladder.h"
#include "server/game/Rewards.h"
#include "server/game/account/Packs.h"
#include "shared/battle/results/BattleResults.h"
#include "shared/battle/results/SideStatistics.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/battle/BattleResultMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::server {
namespace {

using enum MedalTypeEnum;
using Pack = FeaturePackEffectEnum;

constexpr int kTicksPerMinute = 600;
/// Who is out earlier gets nothing for it.
constexpr int kShortestPart = kTicksPerMinute;
constexpr int kBaseOfVictory = 30, kBaseOfDefeat = 10;

/// A victory doubles the crowns, and a higher league adds to them.
constexpr float kCrownsOfVictory = 2, kPointsOfVictory = 1.5f;
constexpr int kUsualBoost = 2;  // of a pack that does not name another one

// By grades, from none to gold.
constexpr int kCrownsOfMedal[] = {0, 5, 10, 20}, kPointsOfMedal[] = {0, 2, 4, 6};
constexpr int kArenaPoints[] = {0, 5, 10, 20}, kMoreArenaPoints = 10;

struct MedalRule {
    MedalTypeEnum Type;
    std::array<int, 3> Needed;  // for bronze, silver and gold
    int (*Achieved)(const Outcome& outcome);
};

int MinutesOf(const Outcome& outcome) { return outcome.Ticks / kTicksPerMinute; }
int ScrollsOf(const Outcome& outcome) {
    int played = 0;
    for (const auto& [scroll, count] : outcome.Statistics->ScrollsSpent) played += count;
    return played;
}
int HeroesOf(const Outcome& outcome) {
    return outcome.Statistics->RewardSideStatistics
               ? outcome.Statistics->RewardSideStatistics->HeroActivated.Count()
               : 0;
}
/// In per cent of all that was done in the battle.
int ActivityOf(const Outcome& outcome) {
    std::int64_t all = 0;
    for (const Ref<ExtendedSideStatistics>& side : outcome.Result->ExtendedStatistics)
        all += side->HistorySideStatistics->Activity;
    return all > 0 ? static_cast<int>(std::int64_t{100} *
                                      outcome.Statistics->HistorySideStatistics->Activity / all)
                   : 0;
}

constexpr MedalRule kMedals[] = {
    {GAME_DURATION, {3, 6, 10}, MinutesOf},
    {SCROLLS_USED, {1, 3, 6}, ScrollsOf},
    {HEROES_USED, {1, 2, 3}, HeroesOf},
    {BATTLE_ACTIVITY, {25, 40, 55}, ActivityOf},
};

MedalGradeEnum GradeOf(const MedalRule& rule, const Outcome& outcome) {
    const int achieved = rule.Achieved(outcome);
    return static_cast<MedalGradeEnum>(
        std::ranges::count_if(rule.Needed, [=](int needed) { return achieved >= needed; }));
}

bool IsArena(const Outcome& outcome) {
    return outcome.Mission->MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE;
}

int Times(int amount, float factor) {
    return static_cast<int>(std::ceil(factor * static_cast<float>(amount)));
}

/// Puts the reward together, medal by medal.
class Reckoning {
 public:
    Reckoning(GameServer& server, const Account& account, const Outcome& outcome)
        : m_server(server), m_account(account), m_outcome(outcome) {}

    DuelReward Run(int winsToday) {
        if (m_outcome.Ticks >= kShortestPart || m_outcome.HasWon)
            m_reward.Base = m_outcome.HasWon ? kBaseOfVictory : kBaseOfDefeat;
        m_crowns = m_points = m_reward.Base;
        if (m_reward.Base > 0) {
            AddAchievements();
            AddFactors();
            IsArena(m_outcome) ? AddArena() : AddBoost();
            if (m_outcome.HasWon && !IsArena(m_outcome)) AddDailyBonus(winsToday);
        }
        Earn(Currency::ID_SOFT, m_crowns);
        Earn(Currency::ID_BATTLE_PASS_POINT, m_points);
        Earn(m_outcome.Faction == FactionEnum::LIGHT ? Currency::ID_ARENA_POINTS_LIGHT
                                                     : Currency::ID_ARENA_POINTS_DARK,
             m_arenaPoints);
        m_reward.CrownsOfTalents = CalcCommon::calculateBonus(
            m_crowns,
            TalentEffect(m_account, TalentType::MORE_GOLD_PER_BATTLE, m_outcome.Faction, m_server.Rules));
        AddTrophy();
        return std::move(m_reward);
    }

 private:
    Medal& Issue(MedalTypeEnum type, MedalGradeEnum grade) {
        const Ref<Medal> medal = New<Medal>();
        medal->MedalTypeEnum = type;
        medal->MedalGrade = grade;
        for (const Ref<MedalType>& look : m_server.Rules.All<MedalType>()) {
            if (look->MedalTypeEnum != type) continue;
            medal->Icon = look->Icon;
            medal->Hint = look->IntHint;
            medal->Priority = look->Priority;
        }
        return *m_reward.Medals.Add(medal);
    }

    void AddAchievements() {
        for (const MedalRule& rule : kMedals) {
            const MedalGradeEnum grade = GradeOf(rule, m_outcome);
            const bool isForArena = rule.Type == HEROES_USED || rule.Type == BATTLE_ACTIVITY;
            if (grade == MedalGradeEnum::NONE || (IsArena(m_outcome) && !isForArena)) continue;
            Medal& medal = Issue(rule.Type, grade);
            m_crowns += medal.Coins = kCrownsOfMedal[static_cast<int>(grade)];
            m_points += medal.BattlePassPoints = kPointsOfMedal[static_cast<int>(grade)];
        }
    }

    void AddFactors() {
        const League& league = LeagueForReward(m_account, m_outcome.Faction);
        const float ofLeague = static_cast<float>(std::max(100, league.SoftMultiplier)) / 100;
        if (!m_outcome.HasWon && ofLeague == 1) return;
        Medal& medal = Issue(BP_MULTIPLIER, m_outcome.HasWon ? MedalGradeEnum::GOLD : MedalGradeEnum::BRONZE);
        medal.CoinsMultiplierFloat = ofLeague * (m_outcome.HasWon ? kCrownsOfVictory : 1);
        medal.BattlePassPointsMultiplierFloat = m_outcome.HasWon ? kPointsOfVictory : 1;
        m_crowns = Times(m_crowns, medal.CoinsMultiplierFloat);
        m_points = Times(m_points, medal.BattlePassPointsMultiplierFloat);
    }

    /// That of a pack which the player has bought.
    void AddBoost() {
        const FeaturePackData* const boost = PackOf(m_server, m_account, Pack::BattleRewardMultiplier);
        if (!boost && !PackOf(m_server, m_account, Pack::Premium)) return;
        Medal& medal = Issue(BATTLE_REWARD_MULTIPLIER, MedalGradeEnum::GOLD);
        medal.BattleRewardMultiplier =
            boost && boost->EffectValue.Count() > 0 ? std::max(1, boost->EffectValue[0]) : kUsualBoost;
        m_crowns *= medal.BattleRewardMultiplier;
        m_points *= medal.BattleRewardMultiplier;
    }

    /// The pack has the points of each victory of a day; the later ones bring none.
    void AddDailyBonus(int winsToday) {
        const FeaturePackData* const bonus = PackOf(m_server, m_account, Pack::BPVictoriesBonus);
        if (!bonus) return;
        Medal& medal = Issue(BP_BONUS, MedalGradeEnum::GOLD);
        medal.WinsPerDayBP = winsToday;
        medal.RefreshDateWinBattlesBP = m_server.Calendar.Tomorrow();
        if (winsToday <= bonus->EffectValue.Count())
            m_points += medal.BattlePassPoints = bonus->EffectValue[winsToday - 1];
    }

    void AddArena() {
        const auto grade = static_cast<MedalGradeEnum>(std::clamp(4 - m_outcome.Place, 0, 3));
        if (grade == MedalGradeEnum::NONE) return;
        m_arenaPoints += Issue(BATTLE_ACTIVITY_ARENA, grade).ArenaPoints =
            kArenaPoints[static_cast<int>(grade)];
        if (PackOf(m_server, m_account, Pack::Premium) || PackOf(m_server, m_account, Pack::ArenaPointsBonus))
            m_arenaPoints += Issue(ARENA_POINTS_BONUS, MedalGradeEnum::GOLD).ArenaPoints = kMoreArenaPoints;
    }

    void Earn(int currencyId, int amount) {
        if (amount > 0)
            m_reward.Earned->ProductItems.Add(
                New<ProductItem>(ProductItemTypeEnum::CURRENCY, currencyId, amount));
    }

    void AddTrophy() {
        const auto kind =
            IsArena(m_outcome) ? UniversalRewardTypeEnum::ADVENTURE : UniversalRewardTypeEnum::PVP;
        const auto rewards = m_server.Rules.All<UniversalReward>();
        const auto fitting = std::ranges::find_if(rewards, [&](const Ref<UniversalReward>& reward) {
            return reward->Type == kind && reward->Faction == m_outcome.Faction;
        });
        if (fitting == rewards.end())
            throw ArgumentException(fmt::format("There is no {} reward for {}", kind, m_outcome.Faction));
        const Products whole(
            List{New<ProductItem>(ProductItemTypeEnum::UNIVERSAL_REWARD, (*fitting)->Id, 1)});
        const Ref<ProductItem> one = Settle(m_server, m_account, whole)->ProductItems[0];
        const bool isDoubled =
            !IsArena(m_outcome) && (PackOf(m_server, m_account, Pack::Premium) ||
                                    PackOf(m_server, m_account, Pack::BattleRewardMultiplier));
        m_reward.TrophiesOnCard = one->Amount;
        m_reward.Trophy = New<ProductItem>(one->Type, one->TypeId, one->Amount * (isDoubled ? 2 : 1));
        if (m_outcome.HasWon) m_reward.Earned->ProductItems.Add(m_reward.Trophy);
    }

    GameServer& m_server;
    const Account& m_account;
    const Outcome& m_outcome;
    DuelReward m_reward;
    int m_crowns = 0, m_points = 0, m_arenaPoints = 0;
};

}  // namespace

DuelReward RewardOf(GameServer& server, const Account& account, const Outcome& outcome, int winsToday) {
    return Reckoning(server, account, outcome).Run(winsToday);
}

void ShowTraining(GameServer& server, const Outcome& outcome) {
    const auto result = New<PvpBattleResultMessage>();
    result->PublicBattleCard = CardOf(server, Remember(server, outcome, /*ratingAdd=*/0));
    result->PvpBattleResult = boost::dynamic_pointer_cast<PvpBattleResult>(outcome.Result);
    result->Description = outcome.Mission;
    result->Lobby = true;
    Promise(server, outcome.AccountId, {.Type = ReactiveRewardTypes::BATTLE_PVP_RESULT, .Content = result});
}

int RatingChangeOf(GameServer& server, const Outcome& outcome) {
    constexpr float kSpread = 400;  // of the ratings that still make a difference
    const AccountFactionInfo& own = StandingOf(server.Accounts.Get(outcome.AccountId), outcome.Faction);
    int opponents = 0, sum = 0, last = 0;
    for (const Ref<BattleSideStatistics>& line : outcome.Result->BaseResult->SideStatistics) {
        last = std::max(last, line->Position);
        if (line->Alliance == outcome.Alliance) continue;
        ++opponents;
        sum += server.Accounts.Exists(line->AccountId)
                   ? StandingOf(server.Accounts.Get(line->AccountId), line->Faction).Rating
                   : own.Rating;
    }
    if (opponents == 0 || (!outcome.HasWon && outcome.Place > 0 && outcome.Place < last)) return 0;

    const float lead =
        static_cast<float>(sum) / static_cast<float>(opponents) - static_cast<float>(own.Rating);
    const float share = std::clamp(0.5f + lead / kSpread, 0.f, 1.f);
    const auto between = [share](int least, int most) {
        return least + static_cast<int>(std::lround(share * static_cast<float>(most - least)));
    };
    for (const Ref<VisualRatingType>& rule : server.Rules.All<VisualRatingType>()) {
        if (rule->Type != outcome.Mission->BattleType->VisualRatingType ||
            rule->LeagueNumber != own.League->LeagueNumber)
            continue;
        return outcome.HasWon ? between(rule->WinMin, rule->WinMax) : -between(rule->LossMax, rule->LossMin);
    }
    return 0;
}

}  // namespace zarn::server
