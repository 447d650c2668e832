#pragma once

#include "client/gui/elements/UIElement.h"
#include "client/gui/elements/UIToggle.h"
#include "core/tasks/Period.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/controls/Slider.h"

namespace zarn::view {

/// The controls of a battle that is watched: pause, speeds, rewind and exit, on a panel that slides out of
/// the way. Template "Hud/Spectator/Replay".
class UIBattleReplayController final : public UIElement {
 public:
    /// The milliseconds of a tick at that speed.
    static int TickLengthAt(float speed);

    void OnPauseClick();
    void OnResumeClick();
    void OnSetSpeedClick(float speed);
    void OnRewindClick();
    void OnExitClick();
    void ShowControls() { Slide(true); }
    void HideControls() { Slide(false); }

    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override { OnResumeClick(); }
    void Slide(bool isShown);

    Part<RectTransform> m_controlsTransform{this, "Controls"};
    Part<UIButton> m_showButton{this, "Show"}, m_hideButton{this, "Hide"}, m_rewind{this, "Rewind"},
        m_exit{this, "Exit"};
    Part<UIToggle> m_pause{this, "Pause"}, m_playButtonToggle{this, "Play"};
    Part<Slider> m_progress{this, "Progress"};
    OptionalPart<CanvasGroup> m_elementToHide{this, "Fading"};

    Map<std::string, float> m_speeds;  // by the names of their toggles
    Seconds m_duration{0.7};
    float m_hidePosition = -4, m_showPosition = 150;

    NotCopied<Period> m_holding;  // the battle, in a pause
    NotCopied<CompositeDisposable> m_speedPresses;
};

}  // namespace zarn::view
