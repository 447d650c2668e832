#pragma once

#include "client/gui/elements/UIElement.h"
#include "client/texts/Localization.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// A banner with a sentence, template "Hud/Message". It fades in and out, also while the game stands still.
class UIBattleInfoMessage final : public UIElement {
 public:
    static constexpr Seconds FADE_DURATION_IN_SECONDS{0.5}, HIDE_DELAY_IN_SECONDS{4};

    void Initiate(StringId stringId) const { m_text->SetText(Localized(stringId)); }
    void Initiate(std::string_view text, int positionY, int verticalAlignment) const;
    /// From the top (0), the middle (1) or the bottom (2) of the screen; any other leaves it where it is.
    void SetVerticalAlignmentAndPosition(int positionY, int verticalAlignment) const;

    void Show() override;
    void Hide() override { m_isWanted = false; }
    /// Without a duration it stays for four seconds.
    void ShowAndSelfHide(StringId stringId, int durationTicks, int positionY, int verticalAlignment);

    void DataParts(DataFields& data);

 private:
    void OnUpdate() override;
    /// Once it has been read it makes room for what it speaks of.
    void Shrink(Seconds elapsed);

    Part<TextLabel> m_text{this, "Text"};
    bool m_isWanted = false;
    /// How much longer it stays once it has faded in, in the battle's time.
    std::optional<Seconds> m_timeLeft;
    Seconds m_shrinksAfter{0}, m_timeShown{0};  // 0: it keeps its size
};

/// A caption and a countdown to a tick, in the panel at the top.
class UIInfoTimer final : public UIElement {
 public:
    /// The colours by their place in the template's lists; one that these lack throws HVException.
    void StartShowing(int finishTick, std::string_view text, int timerColor, int labelColor);
    void StopShowing() { Hide(); }
    bool IsShowing() const { return Object().IsActiveSelf(); }

    void DataParts(DataFields& data);

 private:
    void OnUpdate() override;

    Part<TextLabel> m_label{this, "Caption"}, m_timerText{this, "Countdown"};
    std::vector<Color> m_timerTweenColors, m_labelTweenColors;
    int m_finishTick = 0;
};

}  // namespace zarn::view
