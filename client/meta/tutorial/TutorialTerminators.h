/*
 * Declares the class that ties the open tutorial task to the stores and services that can tell
 * whether it is done. Initialize starts the work, Watch takes up one task, and the Is and Has
 * checks answer from the stores handed over in Needs. Two ways lead to completion: CompleteIf
 * takes an answer at once, and the asynchronous pair deals with what happened before the task
 * began. The task and its watching period are members, so the methods share them between calls.
 */
#pragma once
#include "client/data/tutorial/TutorialSaves.h"
#include "client/meta/tutorial/TutorialProgress.h"
#include "core/tasks/Period.h"

namespace zarn {
// Forward declarations are enough, because the header holds these classes only through shared_ptr,
// which can be declared and destroyed while the class is incomplete.
class BattlePassRepository;
class PersistentEntitiesLevelModel;
class PersistentEntitiesManipulator;
class PersistentEquipmentData;
class PersistentEquipmentSetsData;
class PersistentMissionsProgressRepository;
class ResearchedMilestoneElementsRepository;
namespace chests {
class TutorialSaveChestOpened;
}
namespace quests {
class MainScreenQuestRepository;
class MainScreenQuestService;
}  // namespace quests
}  // namespace zarn

namespace zarn::tutorial {

class TutorialPointersActivator;
class TutorialTalkingHeadController;

/// Completes the task that is open when the player has done what it asks for, or did so before.
class TutorialTerminators final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<TutorialProgressRepository> Progress;
        std::shared_ptr<TutorialTalkingHeadController> Heads;
        std::shared_ptr<TutorialPointersActivator> Pointers;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<net::IServerMessagesService> Messages;

        std::shared_ptr<chests::TutorialSaveChestOpened> ChestOpened;
        std::shared_ptr<TutorialSavePvPFinished> PvPFinished;
        std::shared_ptr<quests::MainScreenQuestService> QuestService;
        std::shared_ptr<quests::MainScreenQuestRepository> Quests;
        std::shared_ptr<BattlePassRepository> BattlePass;
        std::shared_ptr<PersistentMissionsProgressRepository> Missions;
        std::shared_ptr<PersistentEntitiesLevelModel> Levels;
        std::shared_ptr<PersistentEntitiesManipulator> Army;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentEquipmentSetsData> EquipmentSets;
        std::shared_ptr<ResearchedMilestoneElementsRepository> Talents;
    };

    // Nothing is watched yet after construction; that waits for Initialize.
    explicit TutorialTerminators(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    /// What is added ends with the task.
    void Watch(const TutorialTask& task);
    void WatchForChest(const TutorialTask& task);
    void WatchForQuest(const TutorialTask& task);
    void CompleteIf(bool isDone);
    /// For what the player did before the task began. A failure has a text of its own.
    Task<> CompleteBelatedlyAsync(TutorialTaskPtr task, const char* failure, ParamsPairList details = {});
    // The task comes by value, unlike in Watch, so that a coroutine keeps its own pointer across a
    // suspension, even if m_task has moved on.
    Task<> CheckPlayedBattlesAsync(TutorialTaskPtr task);

    bool IsChestTaken(int chestId) const;
    bool IsQuestGone(int questId) const;
    bool IsMissionWon(int missionId) const;
    bool IsArenaTutorialPlayed() const;
    bool HasUpgrade(const TutorialTask& task) const;
    bool IsAnyEquipped(const std::vector<int>& items) const;
    bool IsAnySetComplete() const;
    bool IsAt(const TutorialTask& task) const;

    // Const fixes which objects are used for the whole life of this one; the objects themselves
    // can still be changed through the pointers.
    const Needs m;
    Period m_watching;
    TutorialTaskPtr m_task;
};

}  // namespace zarn::tutorial
