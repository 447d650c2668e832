#pragma once
#include <map>
#include <optional>

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::inline battle {
enum class BattleObjectiveEnum : int;
enum class StateEnum : int;
}  // namespace zarn::inline battle

namespace zarn::view {

/// A row of the list of objectives. Template "Dialogs/Objective".
class UIBattleObjective final : public UIElement {
 public:
    void Initiate(BattleObjectiveEnum type, const std::string& text);
    const std::string& GetText() const { return m_text->GetText(); }
    void SetState(StateEnum state);

    void InitiateProgressbar(int amount, bool showValue);
    /// The bar glides there within the tick.
    void SetCurrentProgress(int value);

    void DataParts(DataFields& data);

 private:
    struct Colors {
        Color Text, Completed, Toggle;
        void DataParts(DataFields& data);
    };

    void OnUpdate() override;
    void ShowValue(int value) const;

    Part<TextLabel> m_text{this, "Goal"}, m_progressbarText{this, "Text"};
    Part<Image> m_toggle{this, "Toggle"};
    Part<Slider> m_progressbar{this, "Progress"};
    Map<BattleObjectiveEnum, Colors> m_colors;
    std::shared_ptr<const Sprite> m_markedToggleSprite, m_failedToggleSprite;

    BattleObjectiveEnum m_objectiveType{};
    int m_amount = 0, m_currentProgress = 0;
    float m_progressPrev = 0, m_progressNew = 0;
    std::optional<int> m_tick;  // at which the bar is there
};

/// The goals that the mission has set, in three groups. Template "Dialogs/Objectives".
class UIBattleObjectivesPanel final : public UIElement {
 public:
    void CreateObjective(int id, int stringId, BattleObjectiveEnum type, bool isShowDialog);
    void ChangeObjectiveStatus(int id, StateEnum state, bool showDialog);
    /// Null, and an error in the log, where there is none.
    UIBattleObjective* GetObjectiveById(int id) const;

 private:
    void OnCreated() override;
    void OnEnabled() override;
    void SetObjectivesPanelStatus();
    void ShowList() const;
    UIBattleObjective* Find(int id) const;
    SceneObject& GroupOf(BattleObjectiveEnum type) const;

    Part<SceneObject> m_list{this, "List"};
    Part<SceneObject> m_primary{this, "Primary"}, m_secondary{this, "Secondary"}, m_quick{this, "Quick"};
    Part<UIButton> m_buttonOpen{this, "Open"}, m_buttonClose{this, "Close"};
    /// By their kinds first: where an id is used twice, the more important one is found.
    std::map<std::pair<BattleObjectiveEnum, int>, Live<UIBattleObjective>> m_objectives;
    bool m_isOpen = false, m_isWanted = true;
};

}  // namespace zarn::view
