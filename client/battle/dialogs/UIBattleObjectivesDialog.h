#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/scene/NotCopied.h"

namespace zarn {
struct PersistentDebugButtonsModel;
class PersistentFeatureToggleRepository;
}  // namespace zarn

namespace zarn::view {

/// The testers' menu of a battle, which holds one without other players. Template "Dialogs/Menu".
class UIBattleObjectivesDialog final : public UIDialog {
 public:
    void Construct(std::shared_ptr<PersistentFeatureToggleRepository> featureToggles,
                   std::shared_ptr<PersistentDebugButtonsModel> debugButtonsModel);

    void Show() override;
    bool IsOnScreen() const { return IsActive(); }

 private:
    void OnCreated() override;
    void OnDisabled() override;
    void PauseLogic();
    void ResumeLogic();
    bool AreDebugButtonsOn() const;

    Part<UIButton> m_buttonEarlyWin{this, "EarlyWin"}, m_buttonLeave{this, "Leave"};
    Part<UIButton> m_buttonWin{this, "Win"};
    std::shared_ptr<PersistentFeatureToggleRepository> m_featureToggles;
    std::shared_ptr<PersistentDebugButtonsModel> m_debugButtonsModel;
    NotCopied<Subscription> m_logicWaitHandle;
};

}  // namespace zarn::view
