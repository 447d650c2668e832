/*
 * Finds out when the tutorial's active task is done and reports it to TutorialProgressRepository.
 * Initialize follows the active task, and Watch ties the sources that fit its finish condition to
 * m_watching, which is begun anew with the next task. Three ways lead to CompleteAsync: CompleteIf
 * for conditions checked on the spot, CompleteWhere for handlers that the player's deed waits for,
 * and CompleteBelatedlyAsync for deeds done before the task began. A completed task changes the
 * active one, and the round starts again.
 */
#include "client/meta/tutorial/TutorialTerminators.h"

#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/leagues/ArenaTutorialRepository.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/meta/chests/TutorialSaveChestOpened.h"
#include "client/meta/quests/MainScreenQuests.h"
#include "client/meta/tutorial/Installer.h"
#include "client/meta/tutorial/Pointers.h"
#include "client/meta/tutorial/TalkingHead.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/history/BattleHistoryMessages.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::tutorial {
namespace {

using enum TutorialTaskFinishCondition;

/// For what is awaited before the player's deed goes on.
Task<> CompleteWhere(bool isIt, std::shared_ptr<TutorialProgressRepository> progress, TutorialTaskPtr task) {
    // If it is another chest, quest or battle, this ends at once and the deed goes on. An error of
    // the server is not caught here but reaches the one who awaits the handler.
    if (isIt) co_await progress->CompleteAsync(std::move(task));
}

}  // namespace

void TutorialTerminators::Initialize() {
    Subscriptions += m.Progress->ActiveTask().Subscribe([this](const TutorialTaskPtr& task) {
        // The order matters: the old watches go first, so none of them can complete the new task,
        // and m_task is set before Watch, which may find the task done and complete it at once.
        // m_task also keeps the object alive that the watches hold by reference.
        m_watching.BeginAnew();
        m_task = task;
        if (task) Watch(*task);
    });
}

void TutorialTerminators::CompleteIf(bool isDone) {
    // May be called again while the server is still being asked; CompleteAsync ignores a task that
    // is being completed or is no longer open.
    if (isDone) TaskUtils::HVForgetWithCancelling(m.Progress->CompleteAsync(m_task));
}

// Takes the task as a parameter and not from m_task, which may have moved on by the time this
// runs. Errors end here in the log, with the task's name added to the details; a cancellation
// passes without a report.
Task<> TutorialTerminators::CompleteBelatedlyAsync(TutorialTaskPtr task, const char* failure,
                                                   ParamsPairList details) {
    try {
        co_await m.Progress->CompleteAsync(task);
    } catch (const OperationCanceledException&) {
    } catch (const std::exception&) {
        details.Add(CEParamNameS::TutorialTaskName, task->Name);
        HVLogger::Exception(failure, details, std::current_exception());
    }
}

void TutorialTerminators::Watch(const TutorialTask& task) {
    // Subscribes and then checks once by itself, so that a condition met before the task began
    // counts too.
    const auto checkNowAndAt = [this](auto& source, std::function<bool()> isDone) {
        m_watching += source.Subscribe([this, isDone](const auto&...) { CompleteIf(isDone()); });
        CompleteIf(isDone());
    };
    // A mission's progress may be a new entry or a new value for an old one, so both kinds of
    // change are followed.
    const auto followMissions = [&](std::function<bool()> isDone) {
        auto& missions = m.Missions->MissionsProgress();
        m_watching +=
            missions.ObserveReplace().Subscribe([this, isDone](const auto&) { CompleteIf(isDone()); });
        auto added = missions.ObserveAdd();
        checkNowAndAt(added, isDone);
    };
    // The handler is awaited by the sender, so the task is completed before the battle's end is
    // processed further. Other types of battle pass without a request.
    const auto awaitBattle = [&](MultiplayerMissionTypeEnum wanted) {
        m_watching += m.PvPFinished->Add([this, wanted](MultiplayerMissionTypeEnum type) {
            return CompleteWhere(type == wanted, m.Progress, m_task);
        });
    };
    switch (task.FinishCondition) {
        case ReceivedChest:
            return WatchForChest(task);
        case TalkingHeadShown:
            // Not checked at once like the others: a window shown before the task began does not
            // count. The message compared is the first of the head, so a task that names a later
            // one would not be completed.
            m_watching += m.Heads->WindowShown.Subscribe([this, &task](LocalizationStringIds message) {
                CompleteIf(message == task.LocalizationStringId());
            });
            return;
        case MainScreenQuestCompleted:
            return WatchForQuest(task);
        // Written in full because inside the class the plain name means the method HasUpgrade.
        case TutorialTaskFinishCondition::HasUpgrade:
            return checkNowAndAt(m.Army->OnUpgradeChanged, [this, &task] { return HasUpgrade(task); });
        case ItemEquipped:
            return checkNowAndAt(m.Army->OnItemsChanged,
                                 [this, &task] { return IsAnyEquipped(task.EquipmentLevelTypeIds); });
        case ItemsSetEquipped:
            return checkNowAndAt(m.Army->OnItemsChanged, [this] { return IsAnySetComplete(); });
        case PvPFinished:
            awaitBattle(MultiplayerMissionTypeEnum::PVP);
            // The handler above sees battles that end from now on; the server's history is asked
            // for earlier ones.
            return TaskUtils::HVForgetWithCancelling(CheckPlayedBattlesAsync(m_task));
        case PvEFinished:
            return followMissions([this, &task] { return IsMissionWon(task.MissionId); });
        case ArenaFinished:
            // Either way will do: an adventure battle that ends now, or a tutorial mission of the
            // arena in the stored progress.
            awaitBattle(MultiplayerMissionTypeEnum::ADVENTURE);
            return followMissions([this] { return IsArenaTutorialPlayed(); });
        case HintClicked:
            m_watching += m.Pointers->HintClicked.Subscribe([this] { CompleteIf(true); });
            return;
        case LocationEntered:
            return checkNowAndAt(m.Screens->ActiveLocation(), [this, &task] { return IsAt(task); });
        case MilestoneElementResearched:
            return checkNowAndAt(m.Talents->Changed, [this, &task] {
                return m.Talents->IsMilestoneElementResearched(task.MilestoneElementId);
            });
    }
}

void TutorialTerminators::WatchForChest(const TutorialTask& task) {
    // Covers the chest that is opened during the task, while completeIfTaken covers one taken
    // earlier, once the battle pass data are ready.
    m_watching += m.ChestOpened->Add(
        [this, &task](int chest) { return CompleteWhere(chest == task.ChestId, m.Progress, m_task); });
    const auto completeIfTaken = [this, &task] {
        if (IsChestTaken(task.ChestId))
            Forget(CompleteBelatedlyAsync(
                m_task,
                "TutorialTerminatorChest.TryToCompleteIfFinishedAsync::Can't complete tutorial task by "
                "server for already taken chest.",
                {{CEParamNameI::ChestId, task.ChestId}}));
    };
    // Tied to m_watching, so the check ends with the task and cannot complete a later one for this
    // chest.
    m_watching += SubscribeToAllDataReady(completeIfTaken, m.BattlePass);
}

void TutorialTerminators::WatchForQuest(const TutorialTask& task) {
    m_watching += m.QuestService->BeforeReward(
        [this, &task](int quest) { return CompleteWhere(quest == task.QuestId, m.Progress, m_task); });
    // The quest's absence from the list is taken as proof that it is finished, which makes sense
    // just when the quests are loaded. Hence the check waits for their readiness.
    const auto completeIfGone = [this, &task] {
        if (IsQuestGone(task.QuestId))
            Forget(CompleteBelatedlyAsync(
                m_task,
                "TutorialTerminatorQuest.TryToCompleteIfFinishedAsync::Can't complete tutorial task by "
                "server for already finished quest."));
    };
    m_watching += SubscribeToAllDataReady(completeIfGone, m.Quests);
}

bool TutorialTerminators::IsChestTaken(int chestId) const {
    return std::ranges::any_of(m.BattlePass->PrizeSteps(), [=](const Ref<AccountPrizeStep>& step) {
        // Steps whose reward is not taken yet give null and are passed over, as are those without
        // products. With chest 7 in a step, the answer for 7 is true once that step's reward is
        // taken.
        const Ref<Products> reward =
            step->State == QuestStateEnum::STATE_REWARD_TAKEN ? step->PrizeReward->ProductsReward : nullptr;
        return reward && std::ranges::any_of(reward->ProductItems, [=](const Ref<ProductItem>& item) {
                   return item->Type == ProductItemTypeEnum::CHEST && item->TypeId == chestId;
               });
    });
}

bool TutorialTerminators::IsQuestGone(int questId) const {
    // True for an empty list as well.
    return std::ranges::none_of(m.Quests->MainScreenQuests(),
                                [=](const auto& quest) { return quest->Type->Id == questId; });
}

bool TutorialTerminators::IsMissionWon(int missionId) const {
    return std::ranges::any_of(m.Missions->MissionsProgress(), [=](const auto& entry) {
        // An entry alone is not enough: mission 12 with the value 0 is not won, with 1 it is.
        return entry.first->Id == missionId && entry.second > 0;
    });
}

bool TutorialTerminators::IsArenaTutorialPlayed() const {
    return std::ranges::any_of(m.Missions->MissionsProgress(), [](const auto& entry) {
        // Here the entry itself is enough, whatever its value, and either faction's mission
        // counts.
        return entry.first->Id == ArenaTutorialRepository::TUTORIAL_LIGHT_ARENA_MISSION_ID ||
               entry.first->Id == ArenaTutorialRepository::TUTORIAL_DARK_ARENA_MISSION_ID;
    });
}

bool TutorialTerminators::HasUpgrade(const TutorialTask& task) const {
    const std::optional<int> level =
        m.Levels->GetLastAppliedUpgradeLevel({static_cast<int>(task.EntityType), task.EntityId});
    // Without an applied upgrade there is no level and the answer is false. A higher level counts
    // too: 3 satisfies a task that asks for 2.
    return level && *level >= task.UpgradeLevel;
}

bool TutorialTerminators::IsAnyEquipped(const std::vector<int>& items) const {
    // One of the listed items on one wearer is enough. The dictionary of sets is used here for its
    // keys, the wearers whose equipment is looked up.
    return std::ranges::any_of(m.EquipmentSets->SetsDictionary(), [&](const auto& wearer) {
        return std::ranges::any_of(m.Equipment->GetEquippedItemsForPrototype(wearer.first),
                                   [&](const auto& item) { return std::ranges::count(items, item->Id) > 0; });
    });
}

bool TutorialTerminators::IsAnySetComplete() const {
    return std::ranges::any_of(m.EquipmentSets->SetsDictionary(), [](const auto& wearer) {
        return std::ranges::any_of(wearer.second.SetInfosByItems,
                                   [](const auto& item) { return item.second.IsComplete(); });
    });
}

bool TutorialTerminators::IsAt(const TutorialTask& task) const {
    const auto& [location, places] = m.Screens->ActiveLocation().Value();
    // A task without sublocations is done as soon as the location itself is open.
    return location == task.Location && AreShown(task.SubLocationDatas, places.get());
}

/// Who has fought before the task began has done it already.
Task<> TutorialTerminators::CheckPlayedBattlesAsync(TutorialTaskPtr task) {
    try {
        const auto request = New<BattleHistoryListRequest>();
        // With this filter the content of the answer does not matter: one entry proves that a PvP
        // battle was fought.
        request->MultiplayerMissionTypeFilter = MultiplayerMissionTypeEnum::PVP;
        const auto answer = co_await m.Messages->Ask(request, Cts.Token());
        MessageHelper::ThrowIfNotConfirmed(*answer);
        if (answer->BattleHistories.IsEmpty()) co_return;
    } catch (const std::exception&) {
        HVLogger::Exception(
            "TutorialTerminatorPvPFinished.IsPvPAlreadyPlayed::Exception while getting battle history list.",
            {{CEParamNameS::TutorialTaskName, task->Name}}, std::current_exception());
        // It is unknown whether the player has fought, so the task stays open and the watch for
        // the next battle completes it.
        co_return;
    }
    // The player may have finished the task while the history was on its way. The task from the
    // start of the request is passed on, so in that case nothing happens and the next task is not
    // completed by mistake.
    co_await CompleteBelatedlyAsync(task,
                                    "TutorialTerminatorPvPFinished.TryToCompleteIfFinishedAsync::Can't "
                                    "complete tutorial task by server for already played PvP.");
}

void UseTerminators(Container& scene) { scene.BindInterfacesTo<TutorialTerminators>(); }

}  // namespace zarn::tutorial
