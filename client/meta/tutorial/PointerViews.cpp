/*
 * Places and animates what the tutorial shows over a slot: a tapping hand, a frame of four
 * corners, a text bubble, and a lock that leaves one hole in the screen. PlaceInSlot remembers the
 * slot, shows the view and gets its tweens going; Play collects them so that StopAnimations can
 * rewind them together. OnLateUpdate then follows the slot: hand and frame copy its position,
 * while the hint starts its animation again once the slot has moved too far. The lock takes a
 * target instead of a slot, and enables the scroll views it had disabled when it is hidden.
 */
#include "client/meta/tutorial/PointerViews.h"

#include "client/gui/elements/UI.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/math/Geometry.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::tutorial {
namespace {

const TemplateClass<TutorialArrowView> kTutorialArrowView;
const TemplateClass<TutorialFrameView> kTutorialFrameView;
const TemplateClass<TutorialHintView> kTutorialHintView;
const TemplateClass<TutorialHardLockPanel> kTutorialHardLockPanel;

/// Also while the game is held.
TweenSettings Endless(Ease ease, LoopKind loop = LoopKind::Restart, Seconds delay = Seconds(0)) {
    return {.Ease = ease, .Delay = delay, .Loops = kEndless, .Loop = loop, .Clock = FrameClock::Unscaled};
}

// The sorting order is one above the slot's own, so the pointer is drawn over what it marks. The
// pointer must have a Canvas on its own object.
void PutOver(const CommonTutorialSlotView& slot, UIElement& pointer) {
    pointer.GetTransform().SetPosition(slot.GetTransform().Position());
    pointer.Object().GetComponent<Canvas>()->SortOrder = slot.SortingOrder() + 1;
}

/// Where the hint stands, as seen from its slot.
Vector2 SideOf(HintMoveDirection direction) {
    using enum HintMoveDirection;
    // The direction is that of the hint's travel, so FromBottomToTop ends above the slot and gives
    // {0, 1}. None gives zero, which PlayAnimations takes as no arrow and no slide.
    switch (direction) {
        case FromBottomToTop:
        case FromCenterToTop:
            return {0, 1};
        case FromTopToBottom:
        case FromCenterToBottom:
            return {0, -1};
        case FromRightToLeft:
        case FromCenterToLeft:
            return {-1, 0};
        case FromLeftToRight:
        case FromCenterToRight:
            return {1, 0};
        case None:
            break;
    }
    return Vector2(0);
}

Image& ImageOf(const RectTransform& rect) { return *Live(rect.Object().GetComponent<Image>()); }

}  // namespace

void AnimatedPointerView::OnDisabled() {
    StopAnimations();
    UIElement::OnDisabled();
}

/// Back at the beginning.
void AnimatedPointerView::StopAnimations() {
    // Kill alone would leave sizes and colours as they were in mid-flight. PlayCircle sets no
    // starting values, so without the rewind a circle would begin its next showing already spread
    // and faded.
    for (const Ref<Tween>& animation : m_animations) {
        animation->Rewind();
        animation->Kill();
    }
    m_animations.clear();
}

// The hand

void TutorialArrowView::PlaceInSlot(const CommonTutorialSlotView& slot) {
    m_slot = Live(&slot);
    PutOver(slot, *this);
    // Rotation and scale are taken once, here; OnLateUpdate refreshes just the position and the
    // sorting order.
    GetTransform().SetLocalEulerAngles({0, 0, slot.Rotation});
    GetTransform().SetLocalScale(slot.ArrowPointerScale);
    Show();
}

void TutorialArrowView::OnEnabled() {
    AnimatedPointerView::OnEnabled();
    PlaySound(SoundEventType::UITutorialArrowSingleTap);
    const Seconds period = m_handSpeed, flash = m_glowFadeOutDuration + m_glowFadeInDuration;
    Image& hand = ImageOf(*m_arrowHand);
    hand.Color.A = 0;
    // Despite its name, m_mainDelay is how long the hand takes to fade in.
    Play(FadeTo(hand, 1, m_mainDelay, {.Clock = FrameClock::Unscaled}));
    Play(MoveAnchoredTo(*m_arrowHand, m_handPositionTarget, period,
                        Endless(Ease::InCubic, LoopKind::ThereAndBack)));
    // The two delays differ by two periods, half of the four that a circle takes to spread. With a
    // period of 0.4 s the circles start at 0.4 s and 1.2 s, and each spreads for 1.6 s, so one is
    // halfway when the other begins.
    PlayCircle(*m_firstCircle, period);
    PlayCircle(*m_secondCircle, 3 * period);

    const Ref<Sequence> glow = NewSequence(Endless(Ease::Linear));
    // The glow waits for the hand's first stroke to end. m_glowFadeOutDuration times the rise to
    // full alpha, m_glowFadeInDuration the fall to zero. The last interval is what the flash
    // leaves of a period, 0.4 - (0.1 + 0.2) = 0.1 s by default, and is held at zero when the data
    // makes the flash longer than the period.
    glow->AppendInterval(period)
        .Append(FadeTo(ImageOf(*m_glow), 1, m_glowFadeOutDuration))
        .Join(ResizeTo(*m_glow, m_glowSizeTarget, flash))
        .Append(FadeTo(ImageOf(*m_glow), 0, m_glowFadeInDuration))
        .AppendInterval(std::max(Seconds(0), period - flash));
    Play(glow);
}

void TutorialArrowView::PlayCircle(RectTransform& circle, Seconds delay) {
    constexpr int kPeriods = 4;  // that it takes to spread and to fade
    const TweenSettings settings = Endless(Ease::OutQuart, LoopKind::Restart, delay);
    Play(ResizeTo(circle, m_circleSizeTarget, kPeriods * m_handSpeed, settings));
    Play(FadeTo(ImageOf(circle), 0, kPeriods * m_handSpeed, settings));
}

void TutorialArrowView::OnDisabled() {
    StopSound(SoundEventType::UITutorialArrowSingleTap);
    AnimatedPointerView::OnDisabled();
}

// Runs late in the frame, to take up what has moved the slot before. The slot may be gone by now,
// hence the test.
void TutorialArrowView::OnLateUpdate() {
    if (m_slot) PutOver(*m_slot, *this);
}

void TutorialArrowView::DataParts(DataFields& data) {
    data("HandSpeed", m_handSpeed);
    data("MainDelay", m_mainDelay);
    data("GlowFadeOutDuration", m_glowFadeOutDuration);
    data("GlowFadeInDuration", m_glowFadeInDuration);
    data("HandPositionTarget", m_handPositionTarget);
    data("CircleSizeTarget", m_circleSizeTarget);
    data("GlowSizeTarget", m_glowSizeTarget);
}

// The frame

void TutorialFrameView::PlaceInSlot(const CommonTutorialSlotView& slot) {
    m_slot = Live(&slot);
    PutOver(slot, *this);
    GetTransform().SetLocalScale({slot.FramePointerStartScale, 1});
    Show();
    // Old tweens must be rewound before PlayAnimations sets its starting values, or the rewind
    // would overwrite them. Unlike the hand's, these animations depend on the slot's sizes, so
    // they start afresh at each placement.
    StopAnimations();
    PlayAnimations(slot);
}

void TutorialFrameView::PlayAnimations(const CommonTutorialSlotView& slot) {
    const Seconds duration = m_appearAnimationDuration;
    m_cornerParent->SetSizeDelta(slot.FramePointerStartSize);
    Play(ResizeTo(*m_cornerParent, slot.FramePointerLoopSize, duration, {.Ease = Ease::InCubic}));
    // The glow flashes once, after m_loopAnimationDuration has passed.
    const Ref<Sequence> glow = NewSequence({.Delay = m_loopAnimationDuration});
    glow->Append(FadeTo(*m_glowCenter, 1, duration)).Append(FadeTo(*m_glowCenter, 0, duration));
    Play(glow);

    for (const CornerEdge edge :
         {CornerEdge::LeftBottom, CornerEdge::LeftTop, CornerEdge::RightBottom, CornerEdge::RightTop}) {
        // A corner's image is found by the text of its enum value, so the names in the template
        // must match those of CornerEdge.
        Image& corner = *PartsNamed<Image>(*this, EnumText(edge)).at(0);
        corner.Color.A = 0;
        Play(FadeTo(corner, 1, duration));
        const bool isRight = edge == CornerEdge::RightBottom || edge == CornerEdge::RightTop;
        const bool isTop = edge == CornerEdge::LeftTop || edge == CornerEdge::RightTop;
        // The signs turn one offset into an outward swing for each corner: {8, 6} becomes {-8, 6}
        // at the left top and {8, -6} at the right bottom.
        Vector2 swing = slot.FramePointerCornerOffset * Vector2(isRight ? 1 : -1, isTop ? 1 : -1);
        // A slot may hold a corner to one axis: with Vertical the {-8, 6} above becomes {0, 6}. A
        // corner without an entry swings diagonally, and of two entries for one corner the first
        // counts.
        const auto own = std::ranges::find(slot.CornerFrameData, edge, &CornerFrameData::CornerEdge);
        if (own != slot.CornerFrameData.end()) {
            if (own->CornerMoveDirection == CornerMoveDirection::Vertical) swing.x = 0;
            if (own->CornerMoveDirection == CornerMoveDirection::Horizontal) swing.y = 0;
        }
        // The delay lets the frame reach its loop size and the corners fade in before they begin
        // to swing.
        Play(MoveAnchoredTo(
            RectOf(corner), swing, duration,
            {.Ease = Ease::OutCubic, .Delay = duration, .Loops = kEndless, .Loop = LoopKind::ThereAndBack}));
    }
}

void TutorialFrameView::OnLateUpdate() {
    if (m_slot) PutOver(*m_slot, *this);
}

void TutorialFrameView::DataParts(DataFields& data) {
    data("AppearAnimationDuration", m_appearAnimationDuration);
    data("LoopAnimationDuration", m_loopAnimationDuration);
}

// The hint

void TutorialHintView::PlaceInSlot(const CommonTutorialSlotView& slot, LocalizationStringIds text,
                                   bool needBlock) {
    m_slot = Live(&slot);
    m_text = text;
    CloseButton->Object().SetActive(needBlock);
    m_bubble->BlocksHits = !needBlock;  // else "Close", which lies below it, gets the tap
    // Must come after m_text is set and before PlayAnimations, which works out the bubble's place
    // from the size that is fitted here.
    Localize();
    Show();
    StopAnimations();
    PlayAnimations(slot);
}

void TutorialHintView::Localize() {
    // A language change can get here before any text was placed.
    if (m_text == kNoTextId) return;
    const std::string text = Localized(m_text);
    m_descriptionRichText->SetText(text);
    // Text wider than the limit wraps: by default that is 1000 - 2 * 34 = 932, which makes a
    // window of 1000. A text 300 wide gets a window of 368. The height is measured at the chosen
    // width, as wrapping adds lines.
    const float width = std::min(m_maxWidth - 2 * m_paddings.x, m_descriptionRichText->PreferredWidth());
    const float height = m_descriptionRichText->PreferredSize(text, width).y;
    m_hintWindow->SetSizeDelta(Vector2(width, height) + 2.f * m_paddings);
}

Vector2 TutorialHintView::PlaceOf(const CommonTutorialSlotView& slot) const {
    // In this view's own coordinates, so that it can be compared with Room and used as an anchored
    // position. The slot must have a HintSlotTransform; ShowHint sees to that.
    return Vector2(GetTransform().InverseTransformPoint(slot.HintSlotTransform->Position()));
}

Vector2 TutorialHintView::Room() const {
    // For a view of 1920 x 1080 and a bubble of 600 x 200 this is {660, 440} less the border {25,
    // 45}, so {635, 395} to either side of the middle.
    return (RectOf(Object()).Size() - m_hintWindow->Size()) / 2.f - m_borderOffset;
}

/// A slot in a list may still be scrolling into view; a new language or window leaves another room.
void TutorialHintView::OnLateUpdate() {
    constexpr float kSway = 10;  // of a button that is pressed
    // The distance is taken from where the last animation started, so slow drift adds up and is
    // noticed too. Each restart makes the bubble transparent again and waits for the delay, which
    // keeps it out of sight while the slot moves fast.
    if (!m_slot || (glm::distance(PlaceOf(*m_slot), m_place) <= kSway && Room() == m_room)) return;
    StopAnimations();
    PlayAnimations(*m_slot);
}

/// Beside the slot, as far as the screen has room.
void TutorialHintView::PlayAnimations(const CommonTutorialSlotView& slot) {
    const Vector2 place = m_place = PlaceOf(slot);
    const Vector2 half = m_hintWindow->Size() / 2.f, room = m_room = Room();
    // Rests on the order of the enum: the FromCenter values must come last, with FromCenterToTop
    // first among them. The other directions have a side for the arrow but do not slide.
    const bool isSliding = slot.HintMoveDirection >= HintMoveDirection::FromCenterToTop;
    const Vector2 side = SideOf(slot.HintMoveDirection),
                  slide = side * slot.HintMoveOffset * float(isSliding);
    // Both ends are kept on the screen. With a room of 635, a place at x = 600 and a slide of 100,
    // the bubble goes from 600 to 635.
    const Vector2 begin = glm::clamp(place, -room, room), end = glm::clamp(place + slide, -room, room);

    m_directionArrow->Object().SetActive(side != Vector2(0));
    const Vector2 edge = half - m_paddings;
    // Shifts the arrow along the bubble towards the slot when the clamp has pushed the bubble
    // aside, but not into a corner. With half = 300 and a padding of 34 the limit is 266: a slot
    // 165 to the right puts the arrow at 165, one 315 away at 266.
    const Vector2 towardsSlot = glm::clamp(place - end, -edge, edge);
    m_directionArrow->SetAnchoredPosition(side.x == 0 ? Vector2(towardsSlot.x, -side.y * half.y)
                                                      : Vector2(-side.x * half.x, towardsSlot.y));
    // The unrotated arrow points down, as for a hint above its slot. A hint on the right gets -90,
    // which points left.
    m_directionArrow->SetLocalEulerAngles({0, 0, side.y < 0 ? 180 : -90 * side.x});

    m_hintWindow->SetAnchoredPosition(begin);
    m_bubble->Alpha = 0;
    const TweenSettings appear{.Ease = Ease::OutBack, .Delay = m_appearAnimationDelay};
    Play(FadeTo(*m_bubble, 1, m_appearAnimationDuration, appear));
    Play(MoveAnchoredTo(*m_hintWindow, end, m_appearAnimationDuration, appear));
}

void TutorialHintView::DataParts(DataFields& data) {
    data("MaxWidth", m_maxWidth);
    data("BorderOffset", m_borderOffset);
    data("Paddings", m_paddings);
    data("AppearAnimationDelay", m_appearAnimationDelay);
    data("AppearAnimationDuration", m_appearAnimationDuration);
}

// The lock

void TutorialHardLockPanel::ShowLockPanel(const RectTransform& target) {
    // Called in each frame while the lock is wanted, so the same target must not hide and show the
    // panel again.
    if (m_target.Get() == &target.Object() && IsActive()) return;
    // Hiding first lets OnDisabled give back the scrolls of the former target. It also clears
    // m_target, so the new one has to be set afterwards.
    Hide();
    m_target = Live<const SceneObject>(&target.Object());
    for (const Transform* above = target.Parent(); above; above = above->Parent()) {
        auto* const scroll = above->Object().GetComponent<ScrollView>();
        // A scroll that was already disabled is not recorded, or OnDisabled would enable what
        // something else had turned off.
        if (!scroll || !scroll->IsEnabled()) continue;
        scroll->SetEnabled(false);
        m_lockedScrolls.push_back(Live(scroll));
    }
    Show();
}

void TutorialHardLockPanel::OnDisabled() {
    for (const Live<ScrollView>& scroll : m_lockedScrolls) {
        if (scroll) scroll->SetEnabled(true);
    }
    m_lockedScrolls.clear();
    m_target = nullptr;
    UIElement::OnDisabled();
}

/// Four panels around the target, which may move.
void TutorialHardLockPanel::OnLateUpdate() {
    if (!m_target) return Hide();
    const RectTransform& root = RectOf(Object());
    std::array<Vector3, 4> corners = RectOf(*m_target).WorldCorners();
    for (Vector3& corner : corners) corner = root.InverseTransformPoint(corner);
    const Bounds hole = Bounds::Around(corners);
    // Corners are measured from the root's middle, so half its size is added to count from the
    // bottom left. For a root of 1920 x 1080 and a hole of 200 x 100 with its minimum at {-460,
    // -340}, before is {500, 200} and after is {1220, 780}.
    const Vector2 before = root.Size() / 2.f + Vector2(hole.Min()), size(hole.Size()),
                  after = root.Size() - before - size;
    m_bottom->SetSizeDelta({0, before.y});
    m_top->SetSizeDelta({0, after.y});
    // The side panels fill just the band beside the hole, between the bottom and top panels.
    for (const auto& [side, width] : {std::pair(&*m_left, before.x), {&*m_right, after.x}}) {
        side->SetAnchoredPosition({side->AnchoredPosition().x, before.y});
        side->SetSizeDelta({width, size.y});
    }
}

}  // namespace zarn::tutorial
