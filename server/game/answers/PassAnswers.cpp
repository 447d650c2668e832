#include "server/battle/Outcome.h"
#include "server/content/Loadout.h"
#include "server/content/reading/Catalog.h"
#include "server/game/Adverts.h"
#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "server/game/Letters.h"
#include "server/game/PrizeScales.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/game/Sums.h"
#include "server/game/account/Packs.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

// The battle pass. Points open the steps of a season, and quests bring points. Seasons and groups of quests
// last a number of days. Each player has whole ones of his own, from the day on which he comes.

namespace zarn::server {
namespace {

using enum QuestStateEnum;

constexpr int kPointsOfSeason = Currency::ID_BATTLE_PASS_POINT, kGoldTrack = Currency::ID_PREMIUM_BATTLE_PASS;

/// What the player does with the pass, with the news of it.
class Pass {
 public:
    Pass(GameServer& server, int accountId)
        : m_server(server),
          m_accountId(accountId),
          m_account(server.Accounts.Edit(accountId)),
          m_quests(*m_account.Quests) {}

    // These begin what is due, and nothing else.

    void Renew(const PrizeScaleType& rule, const Products& justGranted = {}) {
        const Ref<AccountPrizeScale>* const old = m_quests.PrizeScaleById.Find(rule.Id);
        if (old) m_server.Calendar.CorrectStart((*old)->StartDate);
        const DateTime end = old ? EndOf(**old) : DateTime();
        if (rule.Type != PrizeScaleTypeEnum::BATTLEPASS || m_server.Calendar.Now() < end) return;
        if (old) {
            GiveWhatWasLeft(**old);
            if (ForgetSeason(justGranted))
                SendNews(m_server, m_accountId, "NewSeason", fmt::to_string(LevelIn(**old)));
        }
        const auto scale =
            BeginScale(m_server, m_account, rule, std::max(end, m_server.Calendar.Today()), m_won);
        scale->Premium = m_server.PurseOf(m_accountId).Amount(kGoldTrack) > 0;
        m_quests.PrizeScaleById.Set(rule.Id, scale);
        ReachSteps();
    }

    void Renew(const QuestGroupType& rule) {
        const Ref<AccountQuestGroup>* const old = m_quests.QuestGroupsById.Find(rule.Id);
        if (old) m_server.Calendar.CorrectStart((*old)->StartDate);
        const TimeSpan length = Calendar::kDay * std::max(1, rule.RefreshInterval);
        if (old && m_server.Calendar.Now() < (*old)->StartDate + length) return;
        // Whoever has done one need not have asked for its reward in time.
        for (const Ref<AccountQuest>& quest : old ? (*old)->Quests : List<Ref<AccountQuest>>()) {
            if (TakeQuest(*quest)) SayThatItWasLeft();
        }
        const auto group = New<AccountQuestGroup>();
        group->QuestGroup = m_server.Rules.Find<QuestGroupType>(rule.Id);
        group->StartDate = m_server.Calendar.Today();
        for (const Ref<QuestType>& quest : m_server.Rules.All<QuestType>()) {
            if (quest->QuestGroup == rule.Id) group->Quests.Add(New<AccountQuest>())->Quest = quest;
        }
        m_quests.QuestGroupsById.Set(rule.Id, group);
    }

    /// What comes after the end of a season counts for the next one, also where the client has not yet asked
    /// for that.
    void RenewSeason(const Products& justGranted) {
        for (const auto& rule : m_server.Rules.All<PrizeScaleType>()) {
            if (m_quests.PrizeScaleById.Find(rule->Id)) Renew(*rule, justGranted);
        }
    }

    /// After the player has got points.
    void ReachSteps() {
        const int points = m_server.PurseOf(m_accountId).Amount(kPointsOfSeason);
        for (const Ref<AccountPrizeScale>& scale : Seasons()) {
            for (const Ref<AccountPrizeStep>& step : scale->Quests) {
                const int needed = step->PrizeStep->ConditionAmount;
                if (step->State != STATE_IN_PROGRESS || points < needed) continue;
                step->Amount = needed;
                step->State = STATE_COMPLETE;
                Note(*step);
            }
        }
    }

    void OpenGoldTrack() {
        for (const Ref<AccountPrizeScale>& scale : Seasons()) {
            scale->Premium = true;
            const auto news = New<PremiumBattlePassNotification>();
            news->BattlePassId = scale->ScaleType->Id;
            m_server.Tell(m_accountId, news);
        }
    }

    void Advance(const Deed& deed) {
        for (const auto& [id, group] : m_quests.QuestGroupsById) {
            for (const Ref<AccountQuest>& quest : group->Quests) {
                if (deed.CountsFor(*quest->Quest)) SetAmount(*quest, quest->Amount + deed.Amount);
            }
        }
    }

    /// What was counted during a battle, for the quests that the player took into it: since then new ones may
    /// have come in their places.
    void SetAmounts(const Outcome& battle) {
        const DateTime begin = m_server.Calendar.Now() - battle.Age;
        for (const auto& [id, amount] : battle.QuestAmounts) {
            const Ref<AccountQuest> quest = FindQuest(id);
            if (quest && amount > quest->Amount && GroupOf(*quest).StartDate <= begin)
                SetAmount(*quest, amount);
        }
    }

    /// For testers: the scale ends so much later than now.
    bool EndIn(int scaleId, TimeSpan time) {
        const Ref<AccountPrizeScale>* const scale = m_quests.PrizeScaleById.Find(scaleId);
        if (!scale) return false;
        (*scale)->StartDate = (*scale)->StartDate - (EndOf(**scale) - (m_server.Calendar.Now() + time));
        return true;
    }

    /// For testers, whatever it asks for. Says no where it is done already.
    bool Complete(int questId) {
        const Ref<AccountQuest> quest = FindQuest(questId);
        if (!quest || quest->State != STATE_IN_PROGRESS) return false;
        Count(*quest, quest->Quest->ConditionAmount);
        return true;
    }

    bool AdvanceByAdvert(int questId) {
        const Ref<AccountQuest> quest = FindQuest(questId);
        const bool isOffered = quest && quest->Quest->ConditionAmountForAds > 0 && IsOpen(*quest->Quest) &&
                               GroupOf(*quest).QuestGroup->Type == QuestGroupEnum::ROTATION;
        return isOffered && SetAmount(*quest, quest->Amount + quest->Quest->ConditionAmountForAds);
    }

    /// Says no where there is nothing to take. A client that shows the rewards of steps itself is told only
    /// of what it cannot know: what comes out of their chests, and which cards the random ones are.
    bool Take(int id, int choice, bool isShown) {
        if (const Ref<AccountQuest> quest = FindQuest(id)) return TakeQuest(*quest);
        for (const Ref<AccountPrizeScale>& scale : Seasons()) {
            for (const Ref<AccountPrizeStep>& step : scale->Quests) {
                if (step->PrizeReward->Id == id) return TakeStep(*scale, *step, choice, isShown);
            }
        }
        return false;
    }

    /// Lists all that one request, or one new day, has brought as one reward, so that the player sees it
    /// together.
    void Announce() {
        const Products all = Summed(std::exchange(m_won, Products()));
        if (all.ProductItems.IsEmpty()) return;
        PromiseProducts(m_server, m_accountId, all, ReactiveRewardTypes::COMMAND_REWARD, m_reason, m_caption);
    }

    void Tell() {
        Announce();
        if (!m_news->AccountQuests.IsEmpty() || !m_news->AccountPrizeSteps.IsEmpty())
            m_server.Tell(m_accountId, m_news);
    }

 private:
    /// There are scales of other features, too.
    std::vector<Ref<AccountPrizeScale>> Seasons() const {
        std::vector<Ref<AccountPrizeScale>> seasons;
        for (const auto& [id, scale] : m_quests.PrizeScaleById) {
            if (scale->ScaleType->Type == PrizeScaleTypeEnum::BATTLEPASS) seasons.push_back(scale);
        }
        return seasons;
    }
    static int LevelIn(const AccountPrizeScale& season) {
        return static_cast<int>(std::ranges::count_if(season.Quests, [](const Ref<AccountPrizeStep>& step) {
            return !step->PrizeReward->Premium && step->State != STATE_IN_PROGRESS;
        }));
    }

    /// Whoever has reached a step, and perhaps paid for its reward, need not have asked for it in time.
    void GiveWhatWasLeft(const AccountPrizeScale& season) {
        Products left;
        for (const Ref<AccountPrizeStep>& step : season.Quests) {
            if (!IsReadyToTake(season, *step)) continue;
            for (const Ref<ProductItem>& item : RewardOf(*step->PrizeReward, /*choice=*/0).ProductItems)
                left.ProductItems.Add(item);
        }
        if (left.ProductItems.IsEmpty()) return;
        Win(left, ReasonOf("season", season.ScaleType->Id, season.StartDate));
        SayThatItWasLeft();
    }
    void SayThatItWasLeft() { m_caption = WordsForWhatWasLeft(m_server); }

    /// Points and the gold track are worth something only in their season. Says whether the player had any.
    bool ForgetSeason(const Products& justGranted) {
        Purse purse = m_server.PurseOf(m_accountId);
        bool hadAny = false;
        for (const int currency : {kPointsOfSeason, kGoldTrack}) {
            const int old = purse.Amount(currency) - AmountIn(justGranted, currency);
            hadAny |= old > 0;
            purse.Pay(currency, old, "new season");
        }
        return hadAny;
    }

    // Copies: what follows in the same step must not change what has been said.

    void Note(const AccountPrizeStep& step) { m_news->AccountPrizeSteps.Add(New<AccountPrizeStep>(step)); }
    void Note(const AccountQuest& quest) { m_news->AccountQuests.Add(New<AccountQuest>(quest)); }

    bool IsOpen(const QuestType& quest) const {
        return !quest.Premium || PackOf(m_server, m_account, FeaturePackEffectEnum::Premium);
    }
    const AccountQuestGroup& GroupOf(const AccountQuest& quest) const {
        return *m_quests.QuestGroupsById[quest.Quest->QuestGroup];
    }
    Ref<AccountQuest> FindQuest(int id) const {
        for (const auto& [groupId, group] : m_quests.QuestGroupsById) {
            for (const Ref<AccountQuest>& quest : group->Quests) {
                if (quest->Quest->Id == id) return quest;
            }
        }
        return nullptr;
    }

    bool SetAmount(AccountQuest& quest, int amount) {
        if (quest.State != STATE_IN_PROGRESS || !IsOpen(*quest.Quest)) return false;
        Count(quest, amount);
        return true;
    }
    void Count(AccountQuest& quest, int amount) {
        const int needed = std::max(1, quest.Quest->ConditionAmount);
        quest.Amount = std::min(needed, amount);
        if (quest.Amount == needed) quest.State = STATE_COMPLETE;
        Note(quest);
    }

    /// Also where Premium has run out since the quest was done.
    bool TakeQuest(AccountQuest& quest) {
        if (quest.State != STATE_COMPLETE) return false;
        quest.State = STATE_REWARD_TAKEN;
        Note(quest);
        Win(WithTalents(*quest.Quest->ProductsReward),
            ReasonOf("quest", quest.Quest->Id, GroupOf(quest).StartDate));
        return true;
    }

    static bool IsReadyToTake(const AccountPrizeScale& scale, const AccountPrizeStep& step) {
        return step.State == STATE_COMPLETE && (!step.PrizeReward->Premium || scale.Premium);
    }
    static Products RewardOf(const PrizeStepType& rule, int choice) {
        return rule.RewardOnChoice ? Products(List{rule.ProductsReward->ProductItems[choice]})
                                   : *rule.ProductsReward;
    }

    bool TakeStep(const AccountPrizeScale& scale, AccountPrizeStep& step, int choice, bool isShown) {
        const PrizeStepType& rule = *step.PrizeReward;
        if (!IsReadyToTake(scale, step) ||
            (rule.RewardOnChoice && (choice < 0 || choice >= rule.ProductsReward->ProductItems.Count())))
            return false;
        step.State = STATE_REWARD_TAKEN;
        step.ChoiceRewardIndex = rule.RewardOnChoice ? choice : 0;
        Note(step);
        Products known, unknown;
        for (const Ref<ProductItem>& item : RewardOf(rule, choice).ProductItems)
            (isShown && !IsRandomCard(m_server.Rules, *item) ? known : unknown).ProductItems.Add(item);
        if (!known.ProductItems.IsEmpty())
            m_server.PurseOf(m_accountId).Grant(known, ReasonOf("step", rule.Id, scale.StartDate));
        if (!unknown.ProductItems.IsEmpty()) Win(unknown, ReasonOf("news of step", rule.Id, scale.StartDate));
        return true;
    }

    static std::string ReasonOf(std::string_view what, int id, DateTime start) {
        return fmt::format("pass {}/{}/{}", what, id, start.ToUnixMilliseconds());
    }

    Products WithTalents(const Products& products) const {
        const auto effect = [this](int talent) {
            return TalentEffect(m_account, talent, FactionEnum::NONE, m_server.Rules);
        };
        Products raised;
        for (const Ref<ProductItem>& item : products.ProductItems) {
            const auto& mine = raised.ProductItems.Add(New<ProductItem>(*item));
            if (item->Type != ProductItemTypeEnum::CURRENCY) continue;
            if (item->TypeId == Currency::ID_SOFT)
                mine->Amount += CalcCommon::calculateBonus(item->Amount, effect(TalentType::QUEST_REWARD));
            if (item->TypeId == kPointsOfSeason) mine->Amount += effect(TalentType::CHALLENGES_BP_BONUSES);
        }
        return raised;
    }

    /// Each thing is won only once, so the first one's reason is good for all that come with it.
    void Win(const Products& products, const std::string& reason) {
        if (m_won.ProductItems.IsEmpty()) m_reason = reason;
        for (const Ref<ProductItem>& item : products.ProductItems) m_won.ProductItems.Add(item);
    }

    GameServer& m_server;
    const int m_accountId;
    Account& m_account;
    AccountQuests& m_quests;
    const Ref<SetAccountQuests> m_news = New<SetAccountQuests>();
    Products m_won;  // and not yet announced
    std::string m_reason;
    Text m_caption;
};

DateTime PassPointsAreUselessUntil(const Account& account) {
    return PointsAreUselessUntil(account, PrizeScaleTypeEnum::BATTLEPASS, FactionEnum::NONE);
}

void ReachStepsAfterGrant(GameServer& server, int accountId, const Products& products) {
    const bool hasGoldTrack = AmountIn(products, kGoldTrack) > 0;
    if (!hasGoldTrack && AmountIn(products, kPointsOfSeason) == 0) return;
    Pass pass(server, accountId);
    pass.RenewSeason(products);
    if (hasGoldTrack) pass.OpenGoldTrack();
    pass.ReachSteps();
    pass.Tell();
    if (PassPointsAreUselessUntil(server.Accounts.Get(accountId)) > server.Calendar.Now())
        TellAdverts(server, accountId);
}

const Feature kBattlePass({
    .Packs = {FeaturePackEffectEnum::QuestInBP, FeaturePackEffectEnum::Errands,
              FeaturePackEffectEnum::BuyBPPoints, FeaturePackEffectEnum::BuyBPPremium},
    .OnNewDay =
        [](GameServer& server, Account& account) {
            Pass pass(server, account.Id);
            for (const auto& scale : server.Rules.All<PrizeScaleType>()) pass.Renew(*scale);
            for (const auto& group : server.Rules.All<QuestGroupType>()) pass.Renew(*group);
            pass.Announce();
        },
    .OnOutcome =
        [](GameServer& server, const Outcome& outcome) {
            if (outcome.IsVoid) return;
            Pass pass(server, outcome.AccountId);
            pass.SetAmounts(outcome);
            pass.Tell();
        },
    .OnGrant = &ReachStepsAfterGrant,
    .OnDeed =
        [](GameServer& server, int accountId, const Deed& deed) {
            Pass pass(server, accountId);
            pass.Advance(deed);
            pass.Tell();
        },
});

const AnswerTo<RefreshQuestRequest> kRefreshQuests([](Player& player, RefreshQuestRequest& request) {
    Pass pass(player.Server, player.AccountId);
    const AccountQuests& quests = *player.Account().Quests;
    const auto answer = New<RefreshQuestAnswer>();
    answer->PrizeScaleRewards = quests.PrizeScaleRewards;
    answer->PrizeScaleById.Clear();  // the client drops what it has asked for and does not find here
    for (const int id : request.PrizeScaleId) {
        const auto rule = player.Server.Rules.Find<PrizeScaleType>(id);
        if (rule) pass.Renew(*rule);
        if (rule) RenewArenaPrizes(player.Server, player.AccountId, *rule);
        if (const auto* const scale = quests.PrizeScaleById.Find(id)) answer->PrizeScaleById.Set(id, *scale);
    }
    for (const int id : request.QuestGroupId) {
        const auto rule = player.Server.Rules.Find<QuestGroupType>(id);
        if (rule) pass.Renew(*rule);
        if (const auto* const group = quests.QuestGroupsById.Find(id))
            answer->QuestGroupsById.Set(id, *group);
    }
    pass.Announce();
    return answer;
});

const AnswerTo<QuestRewardRequest> kTakeQuestReward([](Player& player, QuestRewardRequest& request) {
    Pass pass(player.Server, player.AccountId);
    if (!pass.Take(request.QuestId, request.RewardPos, /*isShown=*/true))
        return Refusal<QuestRewardAnswer>(QuestRewardAnswer::STATUS_ERROR);
    pass.Tell();
    return New<QuestRewardAnswer>();
});

/// All of them or none: what is refused leaves nothing behind.
const AnswerTo<QuestAllRewardRequest> kTakeQuestRewards([](Player& player, QuestAllRewardRequest& request) {
    Pass pass(player.Server, player.AccountId);
    const auto take = [&pass](int id, int choice, bool isShown) {
        if (!pass.Take(id, choice, isShown))
            throw ArgumentException(fmt::format("There is no reward {} to take", id));
    };
    for (const int id : request.QuestIds) take(id, 0, /*isShown=*/false);
    for (const auto& reward : request.RequestedRewards) take(reward->QuestId, reward->RewardPos, true);
    pass.Tell();
    return New<QuestAllRewardAnswer>();
});

const Cheat kEndScale("setRemainingMinutesToScalesByScaleId",
                      [](Player& player, const CheatParameters& wish) {
                          Pass pass(player.Server, player.AccountId);
                          if (!pass.EndIn(wish.Number("scaleId", 1, Cheat::kAnyId), wish.Time()))
                              throw ArgumentException("The player has no such scale");
                          return "";
                      });
const Cheat kComplete("completeQuest", [](Player& player, const CheatParameters& wish) {
    Pass pass(player.Server, player.AccountId);
    const int id = wish.Number("questId", 1, Cheat::kAnyId);
    if (!pass.Complete(id) && !ReachArenaPrize(player, id))
        throw ArgumentException("The player has no such quest to complete");
    pass.Tell();
    return "";
});

/// As long as they bring nothing but points.
DateTime ErrandsAreUselessUntil(const Account& account) {
    const auto isPoints = [](const Ref<ProductItem>& item) {
        return item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == kPointsOfSeason;
    };
    for (const auto& [id, group] : account.Quests->QuestGroupsById) {
        if (group->QuestGroup->Type != QuestGroupEnum::ROTATION) continue;
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (!std::ranges::all_of(quest->Quest->ProductsReward->ProductItems, isPoints)) return {};
        }
    }
    return PassPointsAreUselessUntil(account);
}

const Advert kMorePassPoints(
    AdsType::BATTLE_PASS_POINTS,
    [](Player& player, int) {
        PauseAdvert(player, AdsType::BATTLE_PASS_POINTS);
        return player.Purse().Grant(kPointsOfSeason, AmountFor(player.Server, AdsType::BATTLE_PASS_POINTS),
                                    fmt::format("advert/{}", player.Server.Calendar.Now().Ticks));
    },
    &PassPointsAreUselessUntil);
const Advert kFurtherQuest(
    AdsType::QUEST,
    [](Player& player, int questId) {
        Pass pass(player.Server, player.AccountId);
        if (!pass.AdvanceByAdvert(questId)) return false;
        PauseAdvert(player, AdsType::QUEST);
        pass.Tell();
        return true;
    },
    &ErrandsAreUselessUntil);

}  // namespace
}  // namespace zarn::server
