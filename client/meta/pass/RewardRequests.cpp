#include "client/meta/pass/RewardRequests.h"

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/data/ParamNames.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/meta/rewards/UniversalRewardsRepository.h"
#include "client/meta/rewards/windows/CommonRewardWindow.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/net/ParamNames.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/parameters/ParamNames.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::pass {

using queue::ReactiveQueueItemType;

namespace {

constexpr Seconds kTimeOfChest{30};

void ThrowIfIllegalRewardState(const AccountPrizeStep& step) {
    if (step.State == QuestStateEnum::STATE_COMPLETE) return;
    throw BPIllegalRewardStateToReceiveException(
        "Illegal value for prizeStep.State (must be complete only in this)",
        {{CEParamNameI::Value, static_cast<int>(step.State)}, {CEParamNameS::State, step.State}});
}

ParamsPairList IdsOf(const AccountPrizeStep& step) {
    return {{CEParamNameI::PrizeStepId, step.PrizeStep->Id},
            {CEParamNameI::PrizeRewardId, step.PrizeReward->Id}};
}

}  // namespace

/// Watches the first chest that comes into the queue of rewards from now on.
class NextChest {
 public:
    explicit NextChest(const queue::ReactiveRewardsStorage& queue) {
        m_watching += queue.LastReceivedReactiveItem().Changes().Subscribe([this](const auto& item) {
            if (!m_chest && item && item->Type == ReactiveQueueItemType::Chest) m_chest = item;
        });
        m_watching += queue.LastHandledReactiveItem().Changes().Subscribe([this](const auto& handled) {
            if (!m_chest || handled.Item != m_chest) return;
            m_isShown = true;
            m_hasFailed = handled.HasFailed;
        });
    }

    bool HasCome() const { return m_chest != nullptr; }
    bool IsShown() const { return m_isShown; }
    bool HasFailed() const { return m_hasFailed; }

 private:
    std::shared_ptr<queue::ReactiveQueueItem> m_chest;
    bool m_isShown = false, m_hasFailed = false;
    CompositeDisposable m_watching;
};

Task<> BPRequestRewardUIService::RequestRewardAsync(PrizeStep step, CancellationToken token) {
    ThrowIfIllegalRewardState(*step);
    int place = step->ChoiceRewardIndex;
    if (step->PrizeReward->RewardOnChoice) {
        const auto chosen = co_await m.Selection->SelectRewardsAsync({List{step}}, token);
        if (!chosen) co_return;
        place = chosen->front();
    }
    co_await TakeAsync(step, place, token);
    m.Hint->ShowRewardHint(List{ItemsOf(*step)[place]});  // the servers announce whatever else it brings
    RewardTaken.RaiseGuarded("BPReceivingRewardModel");
}

Task<> BPRequestRewardUIService::TakeAsync(PrizeStep step, int place, CancellationToken token) {
    ThrowIfIllegalRewardState(*step);
    const auto request = New<QuestRewardRequest>();
    request->QuestId = step->PrizeReward->Id;
    request->RewardPos = place;
    MessageHelper::ThrowIfNotConfirmed<HVQuestRewardException>(*co_await m.Messages->Ask(request, token));
}

Task<> BPRequestRewardUIService::RequestAllRewardsAsync(CancellationToken token) {
    if (m.Pass->AvailableRewardsCount().Value() == 0) throw BPNoRewardsAvailableToReceiveException("");
    const bool isTogether =
        m.RemoteParams->GetValueBool(ClientRemoteParameters::BattlePass_CollectAllNewLogic, false);
    if (co_await (isTogether ? TakeTogetherAsync(token) : TakeStepByStepAsync(token)))
        RewardTaken.RaiseGuarded("BPReceivingRewardModel");
}

/// Once all choices are made, what was chosen comes first, each with its chest; the server announces the
/// rest.
Task<bool> BPRequestRewardUIService::TakeStepByStepAsync(CancellationToken token) {
    const auto request = New<QuestAllRewardRequest>();
    request->QuestIds.Clear();
    List<PrizeStep> withChoice{Present};
    for (const PrizeStep& step : m.Pass->GetAllAvailablePrizeSteps()) {
        if (step->PrizeReward->RewardOnChoice) {
            withChoice.Add(step);
        } else {
            request->QuestIds.Add(step->PrizeReward->Id);
        }
    }
    List<Ref<ProductItem>> items{Present};
    if (!withChoice.IsEmpty()) {
        const auto places = co_await m.Selection->SelectRewardsAsync({withChoice, false}, token);
        if (!places) co_return false;
        for (int i = 0; i < withChoice.Count(); ++i) {
            const PrizeStep step = withChoice[i];
            const int place = places->at(i);
            const NextChest chest(*m.Queue);
            co_await TakeAsync(step, place, token);
            if (IsChest(ItemsOf(*step)[place])) co_await ShowChestAsync(chest, step, token);
            items.Add(ItemsOf(*step)[place]);
        }
    }
    if (!request->QuestIds.IsEmpty())
        MessageHelper::ThrowIfNotConfirmed<HVQuestAllRewardsException>(
            *co_await m.Messages->Ask(request, token));
    m.Hint->ShowRewardHint(items);
    co_return true;
}

/// All choices in one window, all steps in one request, and all rewards in one window.
Task<bool> BPRequestRewardUIService::TakeTogetherAsync(CancellationToken token) {
    const BattlePassRepository::Steps steps = m.Pass->GetAllAvailablePrizeSteps();
    List<PrizeStep> withChoice{Present}, fixed{Present};
    for (const PrizeStep& step : steps) (step->PrizeReward->RewardOnChoice ? withChoice : fixed).Add(step);

    const auto request = New<QuestAllRewardRequest>();
    request->RequestedRewards.Clear();
    List<Ref<ProductItem>> items{Present};
    const auto add = [&](const AccountPrizeStep& step, int place) {
        ThrowIfIllegalRewardState(step);
        HVLogger::Info(
            "BPRequestRewardUIService.RequestAllRewardsAsync::Requested reward with Id and position",
            {{CEParamNameI::QuestId, step.PrizeReward->Id}, {CEParamNameI::RewardPosition, place}});
        const auto& reward = request->RequestedRewards.Add(New<RequestedReward>());
        reward->QuestId = step.PrizeReward->Id;
        reward->RewardPos = place;
    };
    if (!withChoice.IsEmpty()) {
        const auto chosen = co_await m.Selection->SelectRewardsAsync({withChoice, false}, token);
        if (!chosen) co_return false;
        for (int i = 0; i < withChoice.Count(); ++i) {
            add(*withChoice[i], chosen->at(i));
            items.Add(ItemsOf(*withChoice[i])[chosen->at(i)]);
        }
    }
    for (const PrizeStep& step : fixed) {
        add(*step, step->ChoiceRewardIndex);
        for (const Ref<ProductItem>& item : ItemsOf(*step)) items.Add(item);
    }
    MessageHelper::ThrowIfNotConfirmed<HVQuestAllRewardsException>(*co_await m.Messages->Ask(request, token));
    co_await m.Window->ShowCommonRewardWindow(std::move(items), /*isPurchase=*/false, std::move(token));
    co_return true;
}

Task<> BPRequestRewardUIService::ShowChestAsync(const NextChest& chest, PrizeStep step,
                                                CancellationToken token) {
    {
        const Subscription blocking = m.Blocking->BlockUI();
        CancellationTokenSource limit = CancellationTokenSource::LinkedTo({token});
        limit.CancelAfter(kTimeOfChest, FrameClock::Game);
        try {
            co_await WaitUntil([&chest] { return chest.HasCome(); }, limit.Token());
        } catch (const OperationCanceledException&) {
            token.ThrowIfCancellationRequested();
            throw HVTimeoutException("BPRequestRewardUIService.WaitReactiveChestAsync::No chest has come",
                                     IdsOf(*step));
        }
    }
    co_await WaitUntil([&chest] { return chest.IsShown(); }, token);
    if (chest.HasFailed()) {
        throw HVException("BPRequestRewardUIService.WaitReactiveChestAsync::Failed to get reactive chest",
                          IdsOf(*step));
    }
}

bool BPRequestRewardUIService::IsChest(const Ref<ProductItem>& item) const {
    return m.UniversalRewards->TryGetSpecificReward(item)->Type == ProductItemTypeEnum::CHEST;
}

void UseRewardRequests(Container& scene) { scene.Bind<BPRequestRewardUIService>(); }

}  // namespace zarn::pass
