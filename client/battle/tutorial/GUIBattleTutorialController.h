#pragma once
#include <set>

#include "client/battle/tutorial/TutorialQuest.h"
#include "platform/scene/Live.h"
#include "platform/values/Ambient.h"

namespace zarn::view {

class GUIBattleTutorialWidget;
class UIDarkenPanel;

/// Records the quest that the script describes between its TutorialBegin and TutorialEnd, runs it, and tells
/// the battle when it is finished. What comes out of turn is logged and dropped.
class GUIBattleTutorialController : public Ambient<GUIBattleTutorialController> {
 public:
    static constexpr const char* AmbientName = "tutorial controller";

    GUIBattleTutorialController();
    ~GUIBattleTutorialController();

    void TryRecordBegin(GUIBattleTutorialQuest::Settings settings);
    void TryRecordItem(GUIBattleLayoutType layout);
    // These go to the last item, or before the first to the quest as a whole.
    void TryRecordFinishCondition(GUIBattleTutorialQuestFinishCondition condition);
    void RecordChecker(GUIBattleTutorialQuestItemChecker checker);
    void RecordCommand(GUIBattleTutorialQuestItemCommand command);
    void TryRecordEnd();
    bool IsQuestRecording() const { return m_currentRecordQuest != nullptr; }

    const GUIBattleTutorialQuest* ActiveQuest() const { return m_activeQuest.get(); }
    /// The battle has been told, by this client or in a replay.
    void TutorialFinished(int tutorialId);
    void ForceFinishAndGoToMarkup(int markupId, int tutorialId);

    /// Among those that can be seen. A name that is missed is logged only once.
    GUIBattleTutorialWidget* GetTutorialWidget(const std::string& widgetName, bool errorIfNotFound);
    /// For whoever writes templates: logs the widgets, hidden ones too, whose name is empty or taken.
    static void CheckTutorialWidgetDuplicates();

    /// Made when it is first asked for; most missions never darken the screen.
    UIDarkenPanel& DarkenPanel();

 private:
    GUIBattleTutorialQuestItem& RecordedItem() const {
        return m_currentRecordItem ? *m_currentRecordItem : m_currentRecordQuest->Whole;
    }
    void OnQuestFinished(GUIBattleTutorialQuest& quest, int gotomark);
    void DeactivateQuest();

    std::shared_ptr<GUIBattleTutorialQuest> m_activeQuest, m_currentRecordQuest;
    GUIBattleTutorialQuestItem* m_currentRecordItem = nullptr;
    std::set<std::string> m_missedWidgets;
    Live<UIDarkenPanel> m_darkenPanel;
    Subscription m_frames;
};

/// There from the battle's initialization on.
inline GUIBattleTutorialController& TutorialController() { return GUIBattleTutorialController::Current(); }

}  // namespace zarn::view
