#include "server/game/BattlePass.h"

#include "server/battle/Outcome.h"
#include "server/content/Loadout.h"
#include "server/game/GameServer.h"
#include "server/game/Letters.h"
#include "server/game/PrizeScales.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/game/Settling.h"
#include "server/game/Sums.h"
#include "server/game/account/Packs.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::server {
namespace {

using enum QuestStateEnum;

int LevelIn(const AccountPrizeScale& season) {
    return static_cast<int>(std::ranges::count_if(season.Quests, [](const Ref<AccountPrizeStep>& step) {
        return !step->PrizeReward->Premium && step->State != STATE_IN_PROGRESS;
    }));
}

bool IsReadyToTake(const AccountPrizeScale& scale, const AccountPrizeStep& step) {
    return step.State == STATE_COMPLETE && (!step.PrizeReward->Premium || scale.Premium);
}

Products RewardOf(const PrizeStepType& rule, int choice) {
    return rule.RewardOnChoice ? Products(List{rule.ProductsReward->ProductItems[choice]})
                               : *rule.ProductsReward;
}

}  // namespace

BattlePass::BattlePass(GameServer& server, int accountId)
    : m_server(server),
      m_accountId(accountId),
      m_account(server.Accounts.Edit(accountId)),
      m_quests(*m_account.Quests) {}

void BattlePass::Renew(const PrizeScaleType& rule, const Products& justGranted) {
    const Ref<AccountPrizeScale>* const old = m_quests.PrizeScaleById.Find(rule.Id);
    if (old) m_server.Calendar.CorrectStart((*old)->StartDate);
    const DateTime end = old ? EndOf(**old) : DateTime();
    if (rule.Type != PrizeScaleTypeEnum::BATTLEPASS || m_server.Calendar.Now() < end) return;
    if (old) {
        GiveWhatWasLeft(**old);
        if (ForgetSeason(justGranted))
            SendNews(m_server, m_accountId, NewsKind::NewSeason, fmt::to_string(LevelIn(**old)));
    }
    const auto scale = BeginScale(m_server, m_account, rule, std::max(end, m_server.Calendar.Today()), m_won);
    scale->Premium = m_server.PurseOf(m_accountId).Amount(kGoldTrack) > 0;
    m_quests.PrizeScaleById.Set(rule.Id, scale);
    ReachSteps();
}

void BattlePass::Renew(const QuestGroupType& rule) {
    const Ref<AccountQuestGroup>* const old = m_quests.QuestGroupsById.Find(rule.Id);
    if (old) m_server.Calendar.CorrectStart((*old)->StartDate);
    const TimeSpan length = Calendar::kDay * std::max(1, rule.RefreshInterval);
    if (old && m_server.Calendar.Now() < (*old)->StartDate + length) return;
    // Whoever has done one need not have asked for its reward in time.
    for (const Ref<AccountQuest>& quest : old ? (*old)->Quests : List<Ref<AccountQuest>>()) {
        TakeQuest(*quest);
    }
    const auto group = New<AccountQuestGroup>();
    group->QuestGroup = m_server.Rules.Find<QuestGroupType>(rule.Id);
    group->StartDate = m_server.Calendar.Today();
    for (const Ref<QuestType>& quest : m_server.Rules.All<QuestType>()) {
        if (quest->QuestGroup == rule.Id) group->Quests.Add(New<AccountQuest>())->Quest = quest;
    }
    m_quests.QuestGroupsById.Set(rule.Id, group);
}

void BattlePass::RenewSeason(const Products& justGranted) {
    for (const auto& rule : m_server.Rules.All<PrizeScaleType>()) {
        if (m_quests.PrizeScaleById.Find(rule->Id)) Renew(*rule, justGranted);
    }
}

void BattlePass::ReachSteps() {
    const int points = m_server.PurseOf(m_accountId).Amount(kPoints);
    for (const Ref<AccountPrizeScale>& scale : Seasons()) {
        for (const Ref<AccountPrizeStep>& step : scale->Quests) {
            const int needed = step->PrizeStep->ConditionAmount;
            if (step->State != STATE_IN_PROGRESS || points < needed) continue;
            step->Amount = needed;
            const bool bringsNothing = step->PrizeReward->ProductsReward->ProductItems.IsEmpty();
            step->State = bringsNothing ? STATE_REWARD_TAKEN : STATE_COMPLETE;
            Note(*step);
        }
    }
}

void BattlePass::CountAnew() {
    for (const auto& [id, group] : m_quests.QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (quest->State != STATE_IN_PROGRESS) quest->Amount = std::max(1, quest->Quest->ConditionAmount);
            SetAmount(*quest, quest->Amount);
        }
    }
    ReachSteps();
}

void BattlePass::OpenGoldTrack() {
    for (const Ref<AccountPrizeScale>& scale : Seasons()) {
        scale->Premium = true;
        const auto news = New<PremiumBattlePassNotification>();
        news->BattlePassId = scale->ScaleType->Id;
        m_server.Tell(m_accountId, news);
    }
}

void BattlePass::Advance(const Deed& deed) {
    for (const auto& [id, group] : m_quests.QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (deed.CountsFor(*quest->Quest)) SetAmount(*quest, quest->Amount + deed.Amount);
        }
    }
}

void BattlePass::SetAmounts(const Outcome& battle) {
    const DateTime begin = m_server.Calendar.Now() - battle.Age;
    for (const auto& [id, amount] : battle.QuestAmounts) {
        const Ref<AccountQuest> quest = FindQuest(id);
        if (quest && amount > quest->Amount && GroupOf(*quest).StartDate <= begin) SetAmount(*quest, amount);
    }
}

bool BattlePass::EndIn(int scaleId, TimeSpan time) {
    const Ref<AccountPrizeScale>* const scale = m_quests.PrizeScaleById.Find(scaleId);
    if (!scale) return false;
    (*scale)->StartDate = (*scale)->StartDate - (EndOf(**scale) - (m_server.Calendar.Now() + time));
    return true;
}

bool BattlePass::Complete(int questId) {
    const Ref<AccountQuest> quest = FindQuest(questId);
    if (!quest || quest->State != STATE_IN_PROGRESS) return false;
    Count(*quest, quest->Quest->ConditionAmount);
    return true;
}

bool BattlePass::AdvanceByAdvert(int questId) {
    const Ref<AccountQuest> quest = FindQuest(questId);
    const bool isOffered = quest && quest->Quest->ConditionAmountForAds > 0 && IsOpen(*quest->Quest) &&
                           GroupOf(*quest).QuestGroup->Type == QuestGroupEnum::ROTATION;
    return isOffered && SetAmount(*quest, quest->Amount + quest->Quest->ConditionAmountForAds);
}

bool BattlePass::Take(int id, int choice, Shown shown) {
    if (const Ref<AccountQuest> quest = FindQuest(id)) return TakeQuest(*quest);
    for (const Ref<AccountPrizeScale>& scale : Seasons()) {
        for (const Ref<AccountPrizeStep>& step : scale->Quests) {
            if (step->PrizeReward->Id == id) return TakeStep(*scale, *step, choice, shown);
        }
    }
    return false;
}

void BattlePass::Announce() {
    const Products all = Summed(std::exchange(m_won, Products()));
    if (all.ProductItems.IsEmpty()) return;
    PromiseProducts(m_server, m_accountId, all, ReactiveRewardTypes::COMMAND_REWARD, m_reason);
}

void BattlePass::Tell() {
    Announce();
    if (!m_news->AccountQuests.IsEmpty() || !m_news->AccountPrizeSteps.IsEmpty())
        m_server.Tell(m_accountId, m_news);
}

std::vector<Ref<AccountPrizeScale>> BattlePass::Seasons() const {
    std::vector<Ref<AccountPrizeScale>> seasons;
    for (const auto& [id, scale] : m_quests.PrizeScaleById) {
        if (scale->ScaleType->Type == PrizeScaleTypeEnum::BATTLEPASS) seasons.push_back(scale);
    }
    return seasons;
}

void BattlePass::GiveWhatWasLeft(const AccountPrizeScale& season) {
    Products left;
    for (const Ref<AccountPrizeStep>& step : season.Quests) {
        if (!IsReadyToTake(season, *step)) continue;
        for (const Ref<ProductItem>& item : RewardOf(*step->PrizeReward, /*choice=*/0).ProductItems)
            left.ProductItems.Add(item);
    }
    if (left.ProductItems.IsEmpty()) return;
    Win(left, ReasonNow("season", season.ScaleType->Id));
}

bool BattlePass::ForgetSeason(const Products& justGranted) {
    Purse purse = m_server.PurseOf(m_accountId);
    bool hadAny = false;
    for (const int currency : {kPoints, kGoldTrack}) {
        const int old = purse.Amount(currency) - AmountIn(justGranted, currency);
        hadAny |= old > 0;
        purse.Pay(currency, old, "new season");
    }
    return hadAny;
}

void BattlePass::Note(const AccountPrizeStep& step) {
    m_news->AccountPrizeSteps.Add(New<AccountPrizeStep>(step));
}
void BattlePass::Note(const AccountQuest& quest) { m_news->AccountQuests.Add(New<AccountQuest>(quest)); }

bool BattlePass::IsOpen(const QuestType& quest) const {
    return !quest.Premium || PackOf(m_server, m_account, FeaturePackEffectEnum::Premium);
}

const AccountQuestGroup& BattlePass::GroupOf(const AccountQuest& quest) const {
    return *m_quests.QuestGroupsById[quest.Quest->QuestGroup];
}

Ref<AccountQuest> BattlePass::FindQuest(int id) const {
    for (const auto& [groupId, group] : m_quests.QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (quest->Quest->Id == id) return quest;
        }
    }
    return nullptr;
}

bool BattlePass::SetAmount(AccountQuest& quest, int amount) {
    if (quest.State != STATE_IN_PROGRESS || !IsOpen(*quest.Quest)) return false;
    Count(quest, amount);
    return true;
}

void BattlePass::Count(AccountQuest& quest, int amount) {
    const int needed = std::max(1, quest.Quest->ConditionAmount);
    quest.Amount = std::min(needed, amount);
    if (quest.Amount == needed) quest.State = STATE_COMPLETE;
    Note(quest);
}

bool BattlePass::TakeQuest(AccountQuest& quest) {
    if (quest.State != STATE_COMPLETE) return false;
    quest.State = STATE_REWARD_TAKEN;
    Note(quest);
    Win(WithTalents(*quest.Quest->ProductsReward), ReasonNow("quest", quest.Quest->Id));
    return true;
}

bool BattlePass::TakeStep(const AccountPrizeScale& scale, AccountPrizeStep& step, int choice, Shown shown) {
    const PrizeStepType& rule = *step.PrizeReward;
    if (!IsReadyToTake(scale, step) ||
        (rule.RewardOnChoice && (choice < 0 || choice >= rule.ProductsReward->ProductItems.Count())))
        return false;
    step.State = STATE_REWARD_TAKEN;
    step.ChoiceRewardIndex = rule.RewardOnChoice ? choice : 0;
    Note(step);
    Products known, unknown;
    for (const Ref<ProductItem>& item : RewardOf(rule, choice).ProductItems) {
        const bool isShown = shown == Shown::All || (shown == Shown::First && known.ProductItems.IsEmpty() &&
                                                     unknown.ProductItems.IsEmpty());
        (isShown && !IsRandomCard(m_server.Rules, *item) ? known : unknown).ProductItems.Add(item);
    }
    if (!known.ProductItems.IsEmpty()) m_server.PurseOf(m_accountId).Grant(known, ReasonNow("step", rule.Id));
    if (!unknown.ProductItems.IsEmpty()) Win(unknown, ReasonNow("news of step", rule.Id));
    return true;
}

Products BattlePass::WithTalents(const Products& products) const {
    const auto effect = [this](int talent) {
        return TalentEffect(m_account, talent, FactionEnum::NONE, m_server.Rules);
    };
    Products raised;
    for (const Ref<ProductItem>& item : products.ProductItems) {
        const auto& mine = raised.ProductItems.Add(New<ProductItem>(*item));
        if (item->Type != ProductItemTypeEnum::CURRENCY) continue;
        if (item->TypeId == Currency::ID_SOFT)
            mine->Amount += CalcCommon::calculateBonus(item->Amount, effect(TalentType::QUEST_REWARD));
        if (item->TypeId == kPoints) mine->Amount += effect(TalentType::CHALLENGES_BP_BONUSES);
    }
    return raised;
}

std::string BattlePass::ReasonNow(std::string_view what, int id) const {
    return fmt::format("pass {}/{}/{}", what, id, m_server.Calendar.Now().Ticks);
}

void BattlePass::Win(const Products& products, const std::string& reason) {
    if (m_won.ProductItems.IsEmpty()) m_reason = reason;
    for (const Ref<ProductItem>& item : products.ProductItems) m_won.ProductItems.Add(item);
}

}  // namespace zarn::server
