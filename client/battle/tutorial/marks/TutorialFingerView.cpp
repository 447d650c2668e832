#include "client/battle/tutorial/marks/TutorialFingerView.h"

#include "client/battle/map/ClientMapInstance.h"
#include "client/battle/stage/BattleStage.h"
#include "client/gui/elements/UI.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::view {
namespace {

using namespace std::chrono_literals;

const TemplateClass<TutorialFingerView> kFingerView;

/// The hand has come down by then.
constexpr Seconds kTouch = 450ms;
/// How high the hand is while it touches: in a tap, and in a drag.
constexpr float kTapHeight = 112.5f, kDragHeight = 45;

/// These end with the view.
Ref<Sequence> Play(const Component& view, int loops, LoopKind loop = LoopKind::Restart, Seconds delay = 0s) {
    return NewSequence({.Delay = delay,
                        .Loops = loops,
                        .Loop = loop,
                        .Clock = FrameClock::Unscaled,
                        .Owner = &view.Object()});
}
Ref<Sequence> Repeat(const Component& view) { return Play(view, kEndless); }
Ref<Sequence> Swing(const Component& view) { return Play(view, kEndless, LoopKind::ThereAndBack); }

Ref<Tween> Fade(Image& image, float alpha, Seconds time) {
    return FadeTo(image, alpha, time, {.Ease = Ease::Linear});
}
Ref<Tween> Scale(Image& image, float scale, Seconds time, Ease ease = Ease::Linear) {
    return ScaleTo(image.GetTransform(), Vector3(scale), time, {.Ease = ease});
}
Ref<Tween> Fill(Image& image, Seconds time) {
    return TweenValue(image, &Image::FillAmount, 1.0f, time, {.Ease = Ease::Linear});
}
Ref<Tween> Lift(Image& hand, float height, Seconds time, Ease ease) {
    return MoveAnchoredTo(RectOf(hand), Axis::Y, height, time, {.Ease = ease});
}
Ref<Tween> Lower(Image& hand, float height) { return Lift(hand, height, kTouch, Ease::InCubic); }

void Ripple(Image& circle, Seconds delay, Seconds period) {
    constexpr float kWidest = 3.75f;
    Play(circle, kEndless, LoopKind::Restart, delay)
        ->Append(Scale(circle, kWidest, period, Ease::OutQuart))
        .Join(Fade(circle, 0, period));
}

}  // namespace

void TutorialFingerView::DataParts(DataFields& data) {
    data("Gesture", m_gesture);
    data("Sound", m_soundEventType);
    data("BiomeDependentColors", m_biomeDependentColors);
    data("EndPoint", m_endPoint);
}

void TutorialFingerView::PointAt(Vector3 worldPoint) {
    m_worldPoint = worldPoint;
    OnLateUpdate();
}

void TutorialFingerView::SetArea(Rect area) {
    RectOf(*this).SetAnchoredPosition({area.X, area.Y});
    m_endPoint = {area.Width, area.Height};
}

void TutorialFingerView::OnEnabled() {
    UIElement::OnEnabled();
    PlaySound(m_soundEventType);
}

void TutorialFingerView::OnDisabled() {
    StopSound(m_soundEventType);
    UIElement::OnDisabled();
}

void TutorialFingerView::OnLateUpdate() {
    if (m_worldPoint)
        RectOf(*this).SetAnchoredPosition(UI::WorldToUI(Stage().Camera.CachedCamera(), *m_worldPoint));
}

void TutorialFingerView::OnFirstFrame() {
    const Color tint = m_biomeDependentColors.GetColorOrDefault(ClientMapInstance::GetCurrentBiome());
    for (Image* image : Object().GetComponentsInChildren<Image>()) {
        if (image != m_hand.Get()) image->Color = tint.WithAlpha(image->Color.A);
    }
    switch (m_gesture) {
        case FingerGesture::SingleTap:
            return PlaySingleTap();
        case FingerGesture::DoubleTap:
            return PlayDoubleTap();
        case FingerGesture::LongTap:
            return PlayLongTap();
        case FingerGesture::MoveTap:
            return PlayMoveTap();
        case FingerGesture::RectTap:
            return PlayRectTap();
    }
}

void TutorialFingerView::PlaySingleTap() const {
    Play(*this, 1)->Append(Fade(*m_hand, 1, 500ms));
    Swing(*this)->Append(Lower(*m_hand, kTapHeight));
    Ripple(*m_circle, kTouch, 1800ms);
    Ripple(*m_secondCircle, 1350ms, 1800ms);
    Repeat(*this)
        ->AppendInterval(kTouch)
        .Append(Fade(*m_glow, 1, 150ms))
        .Append(Fade(*m_glow, 0, 230ms))
        .AppendInterval(70ms);
}

void TutorialFingerView::PlayDoubleTap() const {
    constexpr float kHeightBetweenTaps = 150;
    Play(*this, 1)->Append(Fade(*m_hand, 1, 500ms));
    Swing(*this)
        ->Append(Lower(*m_hand, kTapHeight))
        .Append(Lift(*m_hand, kHeightBetweenTaps, 150ms, Ease::OutCubic));
    Ripple(*m_circle, kTouch, 1200ms);
    Ripple(*m_secondCircle, 750ms, 1200ms);
    const Ref<Sequence> glow = Repeat(*this);
    glow->AppendInterval(kTouch);
    for (const Seconds rest : {150ms, 300ms})
        glow->Append(Fade(*m_glow, 1, 50ms)).Append(Fade(*m_glow, 0, 100ms)).AppendInterval(rest);
}

void TutorialFingerView::PlayLongTap() const {
    Play(*this, 1)->Append(Fade(*m_hand, 1, 500ms));
    Swing(*this)->Append(Lower(*m_hand, kTapHeight)).AppendInterval(350ms);
    Repeat(*this)
        ->AppendInterval(kTouch)
        .Append(Scale(*m_circle, 1.25f, 100ms))
        .Join(Fill(*m_circle, 700ms))
        .Append(Scale(*m_circle, 0, 100ms))
        .AppendInterval(350ms);
    Repeat(*this)
        ->AppendInterval(kTouch)
        .Append(Fade(*m_glow, 1, 50ms))
        .AppendInterval(650ms)
        .Append(FadeTo(*m_glow, 0, 100ms))
        .AppendInterval(350ms);
}

void TutorialFingerView::PlayMoveTap() const {
    Swing(*this)->Append(Fade(*m_hand, 1, kTouch)).Join(Lower(*m_hand, kDragHeight)).AppendInterval(750ms);
    Repeat(*this)
        ->AppendInterval(kTouch)
        .Append(Fade(*m_glow, 1, 100ms))
        .AppendInterval(1400ms)
        .Append(Fade(*m_glow, 0, 100ms))
        .AppendInterval(350ms);
    Repeat(*this)
        ->AppendInterval(700ms)
        .Append(MoveAnchoredTo(*m_group, m_endPoint, 1s, {.Ease = Ease::Linear}))
        .AppendInterval(700ms);

    m_arrow->GetTransform().SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(m_endPoint.y, m_endPoint.x))});
    Repeat(*this)
        ->AppendInterval(kTouch)
        .Append(MoveAnchoredTo(RectOf(*m_arrow), m_endPoint, 1200ms, {.Ease = Ease::OutCubic}))
        .Join(Fade(*m_arrow, 1, 250ms))
        .Insert(kTouch + 950ms, Fade(*m_arrow, 0, 250ms))
        .AppendInterval(750ms);
}

void TutorialFingerView::PlayRectTap() const {
    constexpr Seconds kDrag = 1150ms, kRelease = 2150ms;
    const float raisedHeight = RectOf(*m_hand).AnchoredPosition().y;
    const Ref<Sequence> all = Repeat(*this);
    all->Insert(0s, Fade(*m_hand, 1, kTouch)).Join(Lower(*m_hand, kDragHeight));
    all->Insert(kTouch, Scale(*m_circle, 0.5f, 100ms))
        .Join(Fill(*m_circle, 700ms))
        .Join(Fade(*m_glow, 1, 100ms));
    all->Insert(kDrag, Scale(*m_circle, 0, 100ms))
        .Join(Fade(*m_frame, 1, 100ms))
        .Join(ResizeTo(RectOf(*m_frame), m_endPoint, 1s, {.Ease = Ease::Linear}));
    all->Insert(kRelease, Fade(*m_hand, 0, 450ms)).Join(Lift(*m_hand, raisedHeight, 450ms, Ease::OutCubic));
    all->Insert(kRelease + 100ms, Fade(*m_glow, 0, 100ms)).Join(Fade(*m_frame, 0, 450ms));
}

}  // namespace zarn::view
