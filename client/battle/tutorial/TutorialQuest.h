#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/battle/input/layouts/UIBattleAbstractLayout.h"
#include "platform/reactive/Subscription.h"

namespace zarn::view {

class GUIBattleTutorialQuest;

/// Where a command may stand: for the whole quest, within one of its items, or both.
FLAGS(GUIBattleTutorialQuestItemCommandScope, Quest = 1, QuestItem = 2)

// What quests are made of. Each has a Kind, which completes its class's name in the log. What OnActivate has
// begun lasts until its subscription ends.

/// Something that is done to the screen meanwhile; see QuestCommands.h.
struct GUIBattleTutorialQuestItemCommand {
    const char* Kind;
    GUIBattleTutorialQuestItemCommandScope Scope;
    std::function<Subscription(GUIBattleTutorialQuest&)> OnActivate;
    /// In ticks, where the command holds the battle.
    std::function<int()> TimeSpentInPause{};
};

/// Whether an item fits what is on the screen; see QuestCheckers.h.
struct GUIBattleTutorialQuestItemChecker {
    const char* Kind;
    std::function<bool()> Check;
};

/// Whether the player has done what was asked; see FinishConditions.h.
struct GUIBattleTutorialQuestFinishCondition {
    const char* Kind;
    std::function<bool()> Check;
    std::function<Subscription(GUIBattleTutorialQuest&)> OnActivate{};
};

/// What a quest shows and waits for in one situation, or in all of them.
struct GUIBattleTutorialQuestItem {
    std::vector<GUIBattleTutorialQuestItemChecker> Checkers;
    std::vector<GUIBattleTutorialQuestFinishCondition> FinishConditions;
    std::vector<GUIBattleTutorialQuestItemCommand> Commands;

    bool CheckCanActivate() const;
    bool IsFinished() const;
};

/// One step of a tutorial. In every frame it activates the item that fits, until a condition is met or its
/// time is up.
class GUIBattleTutorialQuest : public std::enable_shared_from_this<GUIBattleTutorialQuest> {
 public:
    struct Settings {
        int QuestId;
        int Duration;  // ticks; 0 for no limit
        /// Where the script goes on.
        int Gotomark, GotoTimeoutMark;
    };
    using OnQuestFinishedDelegate = std::function<void(GUIBattleTutorialQuest&, int gotomark)>;

    GUIBattleTutorialQuest(Settings settings, OnQuestFinishedDelegate onQuestFinished)
        : m_settings(settings), m_onQuestFinished(std::move(onQuestFinished)) {}
    ~GUIBattleTutorialQuest() { OnDeactivate(); }

    int QuestId() const { return m_settings.QuestId; }
    int Duration() const { return m_settings.Duration; }
    std::string ToString() const;

    // These stay as they are once it is active.
    /// What holds whichever item is active. It has no checkers.
    GUIBattleTutorialQuestItem Whole;
    /// Of several that fit, the last counts.
    std::map<GUIBattleLayoutType, std::vector<GUIBattleTutorialQuestItem>> Items;

    /// It may finish within this call.
    void OnActivate();
    void OnDeactivate();
    void Update();
    /// For a condition that has just been met, so that it need not wait for the next frame.
    void CheckQuestFinished();
    void DoQuestFinish(int gotomark);

 private:
    /// What is switched on; it goes off in the reverse order.
    using Effects = std::vector<Subscription>;

    void ActivateConditions(const GUIBattleTutorialQuestItem& item, Effects& effects);
    void ActivateCommands(const GUIBattleTutorialQuestItem& item, Effects& effects);
    static void Deactivate(Effects& effects);

    void ActivateFittingItem();
    const GUIBattleTutorialQuestItem* FindItem(GUIBattleLayoutType layout) const;
    bool IsActiveItemFinished() const { return m_activeItem && m_activeItem->IsFinished(); }
    bool IsTimeUp() const;

    const Settings m_settings;
    const OnQuestFinishedDelegate m_onQuestFinished;
    int m_startTick = 0;
    bool m_isRunning = false;
    const GUIBattleTutorialQuestItem* m_activeItem = nullptr;
    Effects m_questEffects, m_itemEffects;
};

}  // namespace zarn::view
