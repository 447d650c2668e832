#pragma once
#include "client/gui/animator/HVTweener.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::main_screen {

/// The notice that comes in below the panel when a battle is found.
class MatchingInfoPanelView final : public UIElement {
 public:
    void SetStyle(FactionEnum faction) const { m_decorImage.SetColorByFaction(faction); }
    void SetText(std::string_view text) const { m_text->SetText(text); }
    // The token brings them to their end at once.
    Task<> ShowAsync(CancellationToken token);
    Task<> HideAsync(CancellationToken token);
    void DataParts(DataFields& data);

 private:
    UIFactionSpecificColor m_decorImage{this, "Decor"};
    Part<TextLabel> m_text{this, "Notice"};
    Part<HVTweener> m_showTweener{this, "ShowTweener"}, m_hideTweener{this, "HideTweener"};
};

/// Tells in the top bar that an opponent is being looked for, and then counts down to the battle.
class MatchingPanelView final : public UIElement {
 public:
    Part<UIButton> CancelButton{this, "CancelMatching"}, PanelButton{this, "MatchingButton"};
    Part<MatchingInfoPanelView> InfoPanelView{this, "Info"};

    void SetStyle(FactionEnum faction) const;
    void SetText(std::string_view text) const { m_text->SetText(text); }
    /// A countdown has a frame and large figures; a search has the timer and can be cancelled.
    void SetCountdown(bool isCountdown) const;
    void DataParts(DataFields& data);

 private:
    UIFactionSpecificColor m_backgroundImage{this, "Background"}, m_frameImage{this, "Frame"},
        m_timerImage{this, "Timer"}, m_cancelButtonImage{this, "Icon"}, m_textColor{this, "Mode"};
    Part<TextLabel> m_text{this, "Mode"};
    Vector2 m_minMaxFontSize{38, 64};
};

}  // namespace zarn::main_screen
