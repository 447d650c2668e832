/*
 * Declares the class that turns events of the game into requests to begin tutorial chains.
 * Initialize calls the Start methods, which subscribe to the sources in Needs and hand over a
 * trigger, with a condition where the trigger alone does not decide.
 */
#pragma once
#include "client/meta/tutorial/TutorialProgress.h"
#include "core/tasks/Period.h"

namespace zarn {
class MilestonesRepository;
class PersistentEquipmentData;
class PersistentEquipmentSetsData;
// The fixed underlying type makes the enum complete here, so StartWithPack can take a vector of it
// without the header that lists its values.
enum class FeaturePackEffectEnum : int;
namespace lobby {
class LobbyCreationService;
}
}  // namespace zarn

namespace zarn::tutorial {

/// Begins the chains, each at its trigger.
class TutorialChainStarters final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<TutorialProgressRepository> Progress;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentEquipmentSetsData> EquipmentSets;
        std::shared_ptr<MilestonesRepository> Milestones;
        std::shared_ptr<lobby::LobbyCreationService> Lobbies;
    };

    explicit TutorialChainStarters(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    using Condition = std::function<bool(const TutorialChainData&)>;

    void StartOnFirstRun();
    void StartAfterOtherChains();
    void StartInSections();
    void StartWithPack(TutorialChainTrigger trigger, std::vector<FeaturePackEffectEnum> packs);
    void StartWithEquipmentSet();
    void StartAtMilestones();
    /// The first chain with that trigger that has not begun, if it meets the condition.
    void TryToActivateChain(TutorialChainTrigger trigger, Condition condition = nullptr);
    Task<> ActivateAsync(TutorialChainTrigger trigger, Condition condition);
    bool IsCompleted(int chainId) const;
    bool IsMilestoneReached(int milestoneId) const;

    const Needs m;
    // Kept apart from Subscriptions, because the watches on milestones are renewed whenever the
    // data are ready again, while the others must outlive that.
    Period m_milestones;
};

}  // namespace zarn::tutorial
