#pragma once
#include <vector>

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/windows/LoadingWindowProgressCalculator.h"
#include "platform/animation/Timeline.h"
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"
#include "platform/tasks/Cancellation.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

class CampaignSlideShowView;

/// What a clip of a slide show is. The first four come in this order, and only slides may be several.
ENUM(ControlElementType, Opening, Slide, Loop, Closing, Text, Sound, Music, Picture)

/// A picture moves and grows from one of these to the other.
struct SlidePlace {
    Vector2 Position{0};
    float Scale = 1;

    void DataParts(DataFields& data);
};

/// One clip, as the template has it:
///
///     {"Type": "Slide", "Start": 1, "Length": 6, "TimeToLetSkip": 1},
///     {"Type": "Picture", "Start": 1, "Length": 6, "Target": "Village", "To": {"Scale": 1.1}},
///     {"Type": "Text", "Start": 1.5, "Length": 5, "Text": "SLIDE_LIGHT_0_1_1"}
struct SlideShowClip : TimelineAsset {
    ControlElementType Type{};
    Seconds Start{0}, Length{0};

    Seconds TimeToLetSkip{0};      // into a slide
    LocalizationStringIds Text{};  // fades in at the start and out at the end
    Seconds FadeDuration{1};       // of a text or a picture
    std::string Event;             // the path of a sound, or of music, which lasts as long as the clip
    Seconds Delay{0};              // before the sound
    std::string Target;            // the object with the picture, which is seen only meanwhile
    SlidePlace From, To;

    std::unique_ptr<TimelineBehaviour> MakeBehaviour(SceneObject& player) const override;
    void DataParts(DataFields& data);
};

/// Slides over the whole screen, which the player can skip one by one. Its timeline goes round the loop for
/// as long as the battle loads.
class CampaignSlideShowView final : public UIElement {
 public:
    Event<> SlideShowInitialized, OpeningSlideShowed, RequiredSlidesShowed, ClosingSlideShowed;

    const std::vector<SlideShowClip>& Clips() const { return m_clips; }
    void SetSkipButtonInteractive(bool isInteractive) const { m_skipButton->SetInteractive(isInteractive); }
    /// False where there is none.
    bool ShowClosingSlide();
    void DataParts(DataFields& data);

    // For the clips.

    void OnSlide(bool isShown, Seconds timeToLetSkip);
    void OnLoopEnded();
    void OnClosingEnded();
    void SetTextPanel(LocalizationStringIds text) const;
    void FadeTextPanel(float alpha, Seconds duration);

 protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

 private:
    const SlideShowClip* FindClip(ControlElementType type) const;
    TimelinePlayer& Player() const { return *Live(Object().GetComponent<TimelinePlayer>()); }
    void JumpTo(Seconds time) const;
    void TryJumpToNextSlide();

    Part<TextLabel> m_text{this, "Text"}, m_progressText{this, "Percent"};
    Part<CanvasGroup> m_textPanel{this, "TextPanel"};
    Part<Slider> m_progressBar{this, "Progress"};
    Part<UIButton> m_skipButton{this, "Skip"};
    std::vector<SlideShowClip> m_clips;
    std::optional<Seconds> m_timeToLetSkip;  // of the slide that is shown
    bool m_hasClosingStarted = false, m_isLoopOver = false;
    Ref<Tween> m_textFade;
    NotCopied<std::optional<LoadingWindowProgressCalculator>> m_progress;
};

}  // namespace zarn::view
