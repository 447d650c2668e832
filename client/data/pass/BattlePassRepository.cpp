/*
 * Keeps the current battle pass season, its end date, gold ownership and the number of rewards
 * ready to collect. Initialize waits for the quests data, then Follow subscribes to its changes
 * and passes the scale it finds to SetScale, which checks and publishes it. Later news edits the
 * steps of that stored scale in place, so whoever holds a step sees the change. The count is
 * derived from the scale and the gold flag, so it has to be worked out anew after either changes.
 * Until a scale is accepted, the steps read as an empty list.
 */
#include "client/data/pass/BattlePassRepository.h"

#include "client/data/ParamNames.h"
#include "client/data/pass/BPProgressRepository.h"
#include "client/data/pass/BPQuestsRepository.h"
#include "client/net/messages/OnNews.h"
#include "core/parameters/ParamNames.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
namespace {

constexpr std::string_view QUESTS_NULL_OR_EMPTY_ERROR = "Scale prize steps collection is null or empty",
                           PRIZE_STEP_NULL_ERROR = "One of scale prize step entity is null",
                           PRIZE_REWARD_NULL_ERROR = "One of scale prize step reward entity is null";

// The null checks come first because the scale or its type may be missing; such a scale counts as
// no battle pass.
bool IsBattlePass(const Ref<AccountPrizeScale>& scale) {
    return scale && scale->ScaleType && scale->ScaleType->Type == PrizeScaleTypeEnum::BATTLEPASS;
}

// Goes on after the first fault, so one pass logs all the gaps of a scale. A null step is reported
// twice, once for the step and once for its reward. An index of -1 means that the fault concerns
// the whole collection, and no index is logged.
bool ContainsNullPrizeSteps(const AccountPrizeScale& scale) {
    bool isBroken = false;
    const auto report = [&](std::string_view error, int index) {
        isBroken = true;
        ParamsPairList parameters{{CEParamNameS::AccountPrizeScale, ToText(scale)}};
        if (index >= 0) parameters.Add(CEParamNameI::Index, index);
        HVLogger::Error(fmt::format("BPPrizeStepsRepository.ContainsNullPrizeSteps:: {}", error), parameters);
    };
    if (scale.Quests.IsEmpty()) report(QUESTS_NULL_OR_EMPTY_ERROR, -1);
    for (int i = 0; i < scale.Quests.Count(); ++i) {
        const auto& step = scale.Quests[i];
        if (!step || !step->PrizeStep) report(PRIZE_STEP_NULL_ERROR, i);
        if (!step || !step->PrizeReward) report(PRIZE_REWARD_NULL_ERROR, i);
    }
    return isBroken;
}

}  // namespace

void BattlePassRepository::Initialize() {
    SubscribeToAllDataReady([this] { Follow(); }, Cts.Token(), m_quests);
}

void BattlePassRepository::Follow() {
    m_following.BeginAnew({Cts.Token()});
    auto& scales = m_quests->PrizeScaleById();
    m_following += scales.ObserveAdd().Subscribe([this](const auto& added) {
        if (IsBattlePass(added.Value)) SetScale(added.Value);
    });
    m_following += m_quests->NewAccountPrizeStep.Subscribe([this](const Step& news) { UpdateStep(*news); });
    m_following += m_quests->OnPrizeStepsUpdated.Subscribe([this] { CountRewards(); });
    // Only the products are replaced here. Availability depends on State and Premium, so the count
    // need not be taken again.
    m_following +=
        m_quests->OnPrizeScaleRewardsUpdated.Subscribe([this] { TakeRewardsFromServer(PrizeSteps()); });

    // A scale that is in the collection already raises no add event, so it has to be looked up
    // besides the subscription.
    const auto found =
        std::ranges::find_if(scales, [](const auto& entry) { return IsBattlePass(entry.second); });
    HVLogger::Assert(found != scales.end(),
                     "BPScaleRepository.GetBattlePassScale::Battle Pass scale not found");
    SetScale((*found).second);
}

void BattlePassRepository::SetScale(const Ref<AccountPrizeScale>& scale) {
    // A broken scale is dropped before any field is touched: the former season stays, and nothing
    // is set ready. The rest of the class relies on this check when it reads PrizeReward without
    // testing it.
    if (ContainsNullPrizeSteps(*scale)) return;
    // The rewards are put in before m_scale is assigned, so its observers find the player's own
    // products in the steps.
    TakeRewardsFromServer(scale->Quests);
    m_isGold = scale->Premium;
    m_scale = scale;
    // RefreshInterval counts days: with an interval of 30 the season ends 30 days after StartDate.
    m_endDate = scale->StartDate + scale->ScaleType->RefreshInterval * std::chrono::days(1);
    // Reads both m_scale and m_isGold, so it must follow their assignment.
    CountRewards();
    SetDataReady();
}

void BattlePassRepository::OpenGoldTrack() {
    if (!m_scale.Value()) return;
    m_scale.Value()->Premium = true;
    m_isGold = true;
    CountRewards();
}

// DueRequest drops calls made while a request, or the ten-second pause after it, is under way, so
// repeated calls do not pile up. The ids are copied into the lambda and do not depend on a later
// change of the scale.
void BattlePassRepository::SendRefreshQuestRequest() {
    if (!m_scale.Value()) return;
    const List<int> ids{m_scale.Value()->ScaleType->Id};
    m_nextSeason.Ask(
        [=, this](CancellationToken token) {
            return m_refresher->SendRefreshQuestRequestAsync(ids, {}, std::move(token));
        },
        Cts.Token());
}

// Returns a reference in both cases; the static empty list spares callers a null check before the
// first season.
auto BattlePassRepository::PrizeSteps() const -> const Steps& {
    static const Steps kNone{Present};
    return m_scale.Value() ? m_scale.Value()->Quests : kNone;
}

auto BattlePassRepository::GetAllAvailablePrizeSteps() const -> Steps {
    Steps available{Present};
    for (const Step& step : PrizeSteps()) {
        if (IsAvailable(*step)) available.Add(step);
    }
    return available;
}

// A completed free step can be collected by anyone, a completed premium step only while m_isGold
// is set.
bool BattlePassRepository::IsAvailable(const AccountPrizeStep& step) const {
    return step.State == QuestStateEnum::STATE_COMPLETE && (m_isGold.Value() || !step.PrizeReward->Premium);
}

void BattlePassRepository::CountRewards() { m_availableRewardsCount = GetAllAvailablePrizeSteps().Count(); }

/// For this player some steps may bring something else than the rules say.
void BattlePassRepository::TakeRewardsFromServer(const Steps& steps) const {
    // Rewards whose id matches no step are passed over. The method is const, yet it changes the
    // steps, as they are reached through references.
    for (const auto& [id, products] : m_quests->PrizeScaleRewards()) {
        for (const Step& step : steps) {
            if (step->PrizeReward->Id != id) continue;
            step->PrizeReward = New<PrizeStepType>(*step->PrizeReward);  // the rule itself stays
            step->PrizeReward->ProductsReward = products;
        }
    }
}

// Takes over just the three fields that change with progress and keeps the stored step object with
// its rewards. The count is not touched here; it follows with OnPrizeStepsUpdated.
void BattlePassRepository::UpdateStep(const AccountPrizeStep& news) {
    const bool isOurs = m_scale.Value() && news.PrizeStep && news.PrizeReward &&
                        news.PrizeStep->ScaleId == m_scale.Value()->ScaleType->Id;
    if (!isOurs) return;
    const int id = news.PrizeReward->Id;
    const auto step =
        std::ranges::find(PrizeSteps(), id, [](const Step& one) { return one->PrizeReward->Id; });
    if (step == PrizeSteps().end())
        return HVLogger::Error("Can't find prize step", {{CEParamNameI::PrizeRewardId, id}});
    (*step)->Amount = news.Amount;
    (*step)->State = news.State;
    (*step)->ChoiceRewardIndex = news.ChoiceRewardIndex;
    // Raised after the fields are written, so handlers read the new state from the stored step.
    SinglePrizeStepChanged.RaiseGuarded("BPPrizeStepsRepository", *step);
}

void UseBattlePassData(Container& scene) {
    scene.BindInterfacesAndSelfTo<BattlePassRepository>();
    scene.BindInterfacesAndSelfTo<BPProgressRepository>();
    scene.BindInterfacesAndSelfTo<BPQuestsRepository>();
    net::OnNews(scene,
                [](PremiumBattlePassNotification&, BattlePassRepository& pass) { pass.OpenGoldTrack(); });
}

}  // namespace zarn
