/*
 * Keeps track of the tutorial chains the player is on and works out what the tutorial shows at the
 * moment. TutorialProgressRepository asks the server to begin a chain or complete a task, changes
 * the chain's state after the answer, rebuilds the sorted list of active chains and picks the
 * active task from its front once per frame. TutorialActiveStateRepository joins that task with
 * the present screen and the rewards queue to find the state to show. Other classes follow
 * ActiveTask, ActiveState and OnChainCompleted.
 */
#include "client/meta/tutorial/TutorialProgress.h"

#include "client/data/ParamNames.h"
#include "client/data/SmallModels.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/meta/tutorial/Installer.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/logging/HVLogger.h"
#include "platform/tasks/Timers.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn::tutorial {
namespace {

/// The state that names most of what the player sees; one that names less, but nothing else, will do.
TutorialActiveStateRepository::State StateFor(const TutorialTask& task, LocationType location,
                                              const std::map<std::string, int>* shown) {
    std::shared_ptr<TutorialState> best;
    for (const auto& state : task.TutorialStates) {
        // A state without sublocations passes at every screen of its location, since AreShown
        // holds for an empty list.
        if (state->Location != location || !AreShown(state->SubLocationDatas, shown)) continue;
        // If three fitting states name zero, two and one places, the second wins. Among equals the
        // first stays, because the comparison is strict.
        if (!best || state->SubLocationDatas.size() > best->SubLocationDatas.size()) best = state;
    }
    return best ? best : task.AnyTutorialState;
}

}  // namespace

void TutorialProgressRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.ReadyToAct, m.Data, m.Packs);
    // The task is chosen per frame and not at each change, so several changes within a frame lead
    // to one selection, and a chain that is about to begin can still hold it back.
    Subscriptions += RunEveryFrames(1, [this] { SelectActiveTask(); });
}

void TutorialProgressRepository::OnDataReady() {
    m_isCoreTutorialCompleted = m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::ChangeFaction);
    UpdateActiveChains();
}

void TutorialProgressRepository::UpdateActiveChains() {
    m_activeChains.clear();
    std::ranges::copy_if(AllChains(), std::back_inserter(m_activeChains), [](const Chain& chain) {
        return chain->TutorialChainState == TutorialChainState::Activated;
    });
    // Highest priority first: 1, 5, 5 becomes 5, 5, 1. The sort is stable, so chains of equal
    // priority keep the order of AllChains and the lead does not jump between them.
    std::ranges::stable_sort(m_activeChains, std::greater(),
                             [](const Chain& chain) { return chain->TutorialChainData->Priority; });
    // Tells all who wait for this repository, the starters among them, that the chains have
    // changed. They are called anew after each update and must bear that.
    SetDataReady();
}

/// While a chain is about to begin, which may come first, nothing new is asked of the player.
void TutorialProgressRepository::SelectActiveTask() {
    TutorialTaskPtr task = m_activeChains.empty() ? nullptr : m_activeChains.front()->CurrentTask();
    // The task that is active already may stay, but a different one is held back as null until the
    // count is zero again. Otherwise a task could show for a moment and then give way to a chain
    // of higher priority.
    if (m_beginning > 0 && task != m_activeTask.Value()) task = nullptr;
    if (task == m_activeTask.Value()) return;
    HVLogger::Debug("TutorialActiveTaskRepository.OnDataReady:: " +
                    (task ? fmt::format("Selected active task: {} from chain: {}", task->Name,
                                        m_activeChains.front()->TutorialChainData->Name)
                          : "No active task selected"));
    m_activeTask = task;
}

bool TutorialProgressRepository::HasCompletedChains() const {
    return std::ranges::any_of(AllChains(), [](const Chain& chain) {
        return chain->TutorialChainState == TutorialChainState::Completed;
    });
}

Task<> TutorialProgressRepository::TryActivateChainAsync(std::function<Chain(const Chains&)> choose) {
    ++m_beginning;
    // The guards undo the count and the flag on every way out, also when the function throws or
    // the wait is cancelled. A count left above zero would keep new tasks from being selected for
    // good.
    const Subscription beginning([this] { --m_beginning; });
    co_await WaitWhile([this] { return m_isActivating; }, Cts.Token());
    m_isActivating = true;
    const Subscription activating([this] { m_isActivating = false; });
    // Called after the wait, not before: a chain begun by the previous caller is marked as
    // Activated by now and will not be chosen twice.
    const Chain chain = choose(AllChains());
    // A refusal was logged already. The chain stays as it was, so a later trigger can try it
    // again.
    if (!chain || !co_await TryActivateAtServerAsync(*chain->TutorialChainData)) co_return;
    chain->TutorialChainState = TutorialChainState::Activated;
    UpdateActiveChains();
}

Task<bool> TutorialProgressRepository::TryActivateAtServerAsync(const TutorialChainData& chain) const {
    using Answer = ActivateTutorialChainAnswer;
    const ParamsPairList about{{CEParamNameS::TutorialChainName, chain.Name}};
    try {
        const auto request = New<ActivateTutorialChainRequest>();
        request->ChainId = chain.Id;
        request->Version = chain.Version;
        const auto answer = co_await m.Messages->Ask(request, Cts.Token());
        // Counts as success despite the error in the log: the server has the chain active, and the
        // client has to catch up with it.
        if (answer->Status == Answer::TUTORIAL_CHAIN_ALREADY_ACTIVATED) {
            HVLogger::Error(
                "TutorialProgressRepository.TryActivateNewChainAtServerAsync:: Tutorial chain "
                "already activated.",
                about);
            co_return true;
        }
        MessageHelper::ThrowIfNotConfirmed(*answer);
        co_return true;
    } catch (const std::exception&) {
        HVLogger::Exception(
            "TutorialProgressRepository.TryActivateNewChainAtServerAsync:: Can't activate "
            "tutorial chain by server.",
            about, std::current_exception());
        co_return false;
    }
}

Task<> TutorialProgressRepository::CompleteAsync(TutorialTaskPtr task) {
    const auto found =
        std::ranges::find(m_activeChains, task, [](const Chain& chain) { return chain->CurrentTask(); });
    // The test for null is needed besides the search, because a chain without a current task would
    // match a null task. A second call for a task in progress returns at once and does not wait
    // for the first.
    if (!task || found == m_activeChains.end() || std::ranges::count(m_completing, task) > 0) co_return;
    const Chain chain = *found;
    m_completing.push_back(task);
    const Subscription completing([this, task] { std::erase(m_completing, task); });
    // Throws if the server refuses. The index below is then untouched, and the guard takes the
    // task off m_completing, so it can be tried again.
    co_await CompleteAtServerAsync(*chain->TutorialChainData);
    // The index points at the last finished task: in a chain of three it goes from 1 to 2 with the
    // third, after which no current task is left and the chain is completed.
    ++chain->LastCompletedTaskIndex;
    if (!chain->CurrentTask()) {
        chain->TutorialChainState = TutorialChainState::Completed;
        // Raised before the list is rebuilt and the next frame selects a task, so a chain that
        // follows this one can announce itself in time.
        OnChainCompleted.Raise(chain->TutorialChainData->Id);
    }
    UpdateActiveChains();
}

Task<> TutorialProgressRepository::CompleteAtServerAsync(const TutorialChainData& chain) const {
    const ParamsPairList about{{CEParamNameS::TutorialChainName, chain.Name}};
    try {
        const auto request = New<CompleteTutorialTaskRequest>();
        request->ChainId = chain.Id;
        const auto answer = co_await m.Messages->Ask(request, Cts.Token());
        // Thrown inside the try block, so this error too is wrapped by the handler below and
        // arrives as the inner cause.
        if (answer->Status == CompleteTutorialTaskAnswer::TUTORIAL_CHAIN_NOT_EXIST)
            throw HVException(
                "TutorialProgressRepository.TryCompleteTaskAtServerAsync:: Tutorial chain wasn't activated "
                "at server.",
                about);
        MessageHelper::ThrowIfNotConfirmed(*answer);
    } catch (const std::exception&) {
        throw HVException(
            "TutorialProgressRepository.TryCompleteTaskAtServerAsync:: Can't activate tutorial task by "
            "server.",
            about, std::current_exception());
    }
}

bool AreShown(const std::vector<SubLocationData>& places, const std::map<std::string, int>* shown) {
    // Each place must be shown with its very id: for type A with id 3, a screen with A at 3 and B
    // at 1 will do, one with A at 2 will not. Null fails as soon as one place is asked for.
    return std::ranges::all_of(places, [shown](const SubLocationData& place) {
        return shown && shown->contains(place.Type) && shown->at(place.Type) == place.Id;
    });
}

void TutorialActiveStateRepository::Initialize() {
    Subscriptions += m_progress->ActiveTask().Subscribe([this](const auto&) { UpdateActiveState(); });
    Subscriptions += m_screens->ActiveLocation().Subscribe([this](const auto&) { UpdateActiveState(); });
    Subscriptions += m_queue->IsDequeuingNow().Subscribe([this](bool) { UpdateActiveState(); });
}

void TutorialActiveStateRepository::UpdateActiveState() {
    const TutorialTaskPtr& task = m_progress->ActiveTask().Value();
    // While rewards are being handed out the tutorial shows nothing; the end of that calls this
    // method again and brings the state back.
    if (!task || m_queue->IsDequeuingNow().Value()) {
        m_activeState = nullptr;
        return;
    }
    const auto& [location, places] = m_screens->ActiveLocation().Value();
    // Listeners are told even if the state is the same as before, so they begin afresh on the new
    // screen; the talking head, for one, starts again with its first message.
    m_activeState.SetValueAndForceNotify(StateFor(*task, location, places.get()));
}

void UseProgress(Container& scene) {
    scene.BindInterfacesAndSelfTo<TutorialProgressRepository>();
    scene.BindInterfacesAndSelfTo<TutorialActiveStateRepository>();
}

}  // namespace zarn::tutorial
