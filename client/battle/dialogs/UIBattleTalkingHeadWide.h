#pragma once
#include "client/gui/elements/AnimationHelpers.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/motion/Sequence.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::view {

struct TalkingHeadPerFactionSettings {
    std::shared_ptr<const Sprite> DialogueBackground;
    /// For the parts "First" and "Second", with or without a number.
    Color CommonElementsFirstColor, CommonElementsSecondColor;

    void DataParts(DataFields& data);
};

/// A portrait, a name, and a message that is typed out. It only shows them and tells of taps; see
/// UIBattleLayoutTalkingHead for what leads it. Each of its tasks cuts the one before short, and they run
/// also while the battle is held. Template "Dialogs/TalkingHead".
class UIBattleTalkingHeadWide final : public UIElement {
 public:
    static constexpr int kNever = -1;

    struct Line {
        FactionEnum Faction;
        std::shared_ptr<const Sprite> Avatar;
        std::string SenderName, MessageText;
    };

    /// Comes in and says it. Where it is there already, what differs fades out and in.
    Task<> ShowAsync(Line line);
    Task<> HideAsync();
    /// At once.
    void Hide() override;

    bool IsTypingAnimationPlayed() const { return m_typingAnimation->IsPlayed(); }
    /// Shows the whole message.
    void CancelTypingAnimation() const { m_typingAnimation->Cancel(); }
    /// A line that is still coming in is there at once: nobody has read it.
    void Tap();

    /// A line that is there was tapped, or the battle is past CloseTicks.
    Event<> OnCloseClick;
    int CloseTicks = kNever;

    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    void OnUpdate() override;
    void Nod() const;
    void OnDestroyed() override { m_animation.End(); }
    void Close();

    CancellationToken BeginAnimation();
    Ref<Sequence> ComeIn(const Line& line);
    Ref<Sequence> ChangeTo(const Line& line);
    void SetSpeaker(const Line& line);
    Routine SetDelayedAvailable();

    Ref<Tween> FadePanel(bool isShown) const { return FadeGroup(*m_panel, isShown); }
    Ref<Tween> FadeGroup(CanvasGroup& group, bool isShown) const;
    Ref<Tween> SlidePortrait(bool isShown) const;

    Part<TextLabel> m_senderText{this, "Sender"}, m_messageText{this, "Message"};
    Part<TypingAnimation> m_typingAnimation{this, "Message"};
    Part<Image> m_senderAvatar{this, "Portrait"}, m_dialogueBackground{this, "Panel"};
    Part<CanvasGroup> m_toning{this, "Toning"}, m_corners{this, "Corners"}, m_panel{this, "Panel"};
    Part<UIButton> m_button{this, "Next"};

    Map<FactionEnum, TalkingHeadPerFactionSettings> m_factionSettings;
    Seconds m_fadeDuration{0.5}, m_delay{0.25};
    /// So that a tap that was meant for the battle does not put the line away.
    Seconds m_buttonDelay{1};
    Vector2 m_talkingHeadStartPosition{0}, m_talkingHeadEndPosition{465, 0};

    FactionEnum m_faction{};
    bool m_isShown = false;
    NotCopied<Period> m_animation;
    Ref<Sequence> m_entrance;
    /// When a press has completed the line. The second of two quick ones, which were meant to send an army to
    /// attack, does not put it away.
    Seconds m_completionTime{-1};
};

}  // namespace zarn::view
