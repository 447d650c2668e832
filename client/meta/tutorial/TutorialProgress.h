#pragma once
#include <map>

#include "client/data/tutorial/PersistentTutorialDataRepository.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {
class PersistentFeaturePacksRepository;
class ScreenDispatcher;
class PersistentMainReadyToActModel;
namespace net {
class IServerMessagesService;
}
namespace queue {
class ReactiveRewardsStorage;
}
}  // namespace zarn

namespace zarn::tutorial {

/// The chains that the player is on. What changes is asked of the server first.
class TutorialProgressRepository final : public IAsyncDataSource,
                                         public IInitializable,
                                         public DisposableWithCts {
 public:
    using Chain = std::shared_ptr<ClientTutorialChain>;
    using Chains = std::vector<Chain>;
    struct Needs {
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
        std::shared_ptr<PersistentTutorialDataRepository> Data;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<net::IServerMessagesService> Messages;
    };

    explicit TutorialProgressRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    const Chains& AllChains() const { return m.Data->AllChains(); }
    /// The one that leads comes first.
    const Chains& ActiveChains() const { return m_activeChains; }
    /// The current task of the chain that leads; null for none, and while it is open which one will lead.
    IReadOnlyReactiveProperty<TutorialTaskPtr>& ActiveTask() const { return m_activeTask; }
    bool HasCompletedChains() const;
    /// Nothing has ever begun.
    bool IsFirstRun() const { return IsReady() && m_activeChains.empty() && !HasCompletedChains(); }
    IReadOnlyReactiveProperty<bool>& IsCoreTutorialCompleted() const { return m_isCoreTutorialCompleted; }

    /// With the chain's id, after its last task.
    Event<int> OnChainCompleted;

    /// Begins the chain that the function gives, unless that is null. One after the other, so each function
    /// sees what those before it have begun. Throws what the function throws.
    Task<> TryActivateChainAsync(std::function<Chain(const Chains&)> choose);
    /// Does nothing for a task that is not open any more, or is being completed. Throws HVException where the
    /// server refuses.
    Task<> CompleteAsync(TutorialTaskPtr task);
    /// For testers.
    Task<> CompleteCurrentTaskAsync() { return CompleteAsync(m_activeTask.Value()); }

 private:
    void OnDataReady();
    void UpdateActiveChains();
    void SelectActiveTask();
    Task<bool> TryActivateAtServerAsync(const TutorialChainData& chain) const;
    Task<> CompleteAtServerAsync(const TutorialChainData& chain) const;

    const Needs m;
    Chains m_activeChains;
    ReactiveProperty<TutorialTaskPtr> m_activeTask;
    ReactiveProperty<bool> m_isCoreTutorialCompleted;
    bool m_isActivating = false;
    int m_beginning = 0;  // chains that may be about to begin, with those that wait for their turn
    std::vector<TutorialTaskPtr> m_completing;
};

/// Whether the screen shows all of these at once. One that names no places may be null.
bool AreShown(const std::vector<SubLocationData>& places, const std::map<std::string, int>* shown);

/// What the tutorial shows on the present screen, when nothing else waits for the player's attention.
class TutorialActiveStateRepository final : public IInitializable, public DisposableWithCts {
 public:
    using State = std::shared_ptr<const TutorialState>;

    TutorialActiveStateRepository(std::shared_ptr<TutorialProgressRepository> progress,
                                  std::shared_ptr<ScreenDispatcher> screens,
                                  std::shared_ptr<queue::ReactiveRewardsStorage> queue)
        : m_progress(std::move(progress)), m_screens(std::move(screens)), m_queue(std::move(queue)) {}
    void Initialize() override;

    /// Null for nothing. It is set anew with every change of the screen, also where it stays the same.
    IReadOnlyReactiveProperty<State>& ActiveState() const { return m_activeState; }
    /// After the states of the present task have changed.
    void UpdateActiveState();

 private:
    const std::shared_ptr<TutorialProgressRepository> m_progress;
    const std::shared_ptr<ScreenDispatcher> m_screens;
    const std::shared_ptr<queue::ReactiveRewardsStorage> m_queue;
    ReactiveProperty<State> m_activeState;
};

}  // namespace zarn::tutorial
