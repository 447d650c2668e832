/*
 * Components that change the look or place of the object they sit on while they are enabled. Two
 * of them write to the graphic beside them: one sets its grey, the other its light, which grows
 * with the frame clock during play. The third builds an endless tween sequence at creation, and
 * afterwards enabling plays it and disabling rewinds it. Disabling takes the effect back in each
 * case.
 */
#include "client/gui/widgets/Effects.h"

#include "client/gui/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn {
namespace {

// UIAdditive divides by its duration, so this floor also keeps a zero from the data out of the
// division.
constexpr Seconds kShortestDuration{0.1};

const TemplateClass<UIGrayScaleSmart> kUIGrayScaleSmart;
const TemplateClass<UIAdditive> kUIAdditive;
const TemplateClass<UIParticleMover> kUIParticleMover;

const Transform& RootOf(const Transform& place) { return place.Parent() ? RootOf(*place.Parent()) : place; }

}  // namespace

void UIGrayScaleSmart::DataParts(DataFields& data) { data("CustomEffectColor", CustomEffectColor); }

void UIGrayScaleSmart::SetCustomEffectColor() {
    m_effectColor = CustomEffectColor;
    // While disabled the colour is only kept; OnEnabled puts it on the graphic later.
    if (IsEnabled()) OnEnabled();
}

void UIGrayScaleSmart::OnEnabled() { Live(Object().GetComponent<Graphic>())->Grey = m_effectColor; }

void UIGrayScaleSmart::OnDisabled() {
    if (Graphic* graphic = Object().GetComponent<Graphic>()) graphic->Grey.reset();
}

void UIAdditive::DataParts(DataFields& data) {
    data("EffectFactor", m_effectFactor);
    data("Brightness", m_brightness);
    data("Play", m_isPlaying);
    data("Loop", Loop);
    data("Duration", Duration);
    data("LoopDelay", LoopDelay);
}

void UIAdditive::SetEffectFactor(float value) {
    m_effectFactor = std::clamp(value, 0.0f, 1.0f);
    if (IsEnabled()) Show(m_effectFactor * m_brightness);
}

void UIAdditive::SetBrightness(float value) {
    m_brightness = std::clamp(value, 0.0f, 1.0f);
    // Passes the unchanged factor through again so that the product of both is redrawn: factor 0.5
    // at brightness 0.5 gives light 0.25.
    SetEffectFactor(m_effectFactor);
}

void UIAdditive::Play(bool reset) {
    if (reset) m_time = Seconds(0);
    m_isPlaying = true;
}

void UIAdditive::Stop(bool reset) {
    m_isPlaying = false;
    if (!reset) return;
    m_time = Seconds(0);
    SetEffectFactor(0);
}

void UIAdditive::OnEnabled() {
    m_time = Seconds(0);
    SetEffectFactor(m_effectFactor);
}

void UIAdditive::OnUpdate() {
    if (!m_isPlaying) return;
    const Seconds duration = std::max(Duration, kShortestDuration);
    m_time += FrameLoop::Current().Delta(UpdateMode);
    SetEffectFactor(static_cast<float>(m_time / duration));
    if (m_time < duration) return;
    m_isPlaying = Loop;
    // A negative time is the pause between rounds: with a delay of 1 s it climbs from -1 s, and
    // the clamp holds the factor at 0 until it passes zero. Without a loop the factor stays at 1.
    m_time = Loop ? -std::max(LoopDelay, Seconds(0)) : Seconds(0);
}

void UIAdditive::Show(float light) const {
    if (Graphic* graphic = Object().GetComponent<Graphic>()) graphic->Light = light;
}

void UIParticleMover::DataParts(DataFields& data) {
    data("ControlPoints", ControlPoints);
    data("MoveDuration", MoveDuration);
    data("Distance", Distance);
}

void UIParticleMover::OnCreated() {
    if (ControlPoints.size() < 3) {
        return HVLogger::Error("UIParticleMover.SetUp::Count of control points must be >= 3!",
                               {{CEParamNameS::SceneObjectName, Object().Name},
                                {CEParamNameS::SceneObjectRootName, RootOf(GetTransform()).Object().Name}});
    }
    m_sequence = NewSequence({.Loops = kEndless});
    for (std::size_t i = 0; i < ControlPoints.size(); ++i) {
        const Vector2 next = ControlPoints[(i + 1) % ControlPoints.size()];
        // An even pace: with a MoveDuration of 1 s and a Distance of 100, points 50 apart take 0.5
        // s. The modulo above leads the last point back to the first.
        const Seconds duration = MoveDuration * glm::distance(ControlPoints[i], next) / Distance;
        m_sequence->Append(MoveAnchoredTo(RectOf(*this), next, duration, {.Ease = Ease::Linear}));
    }
    m_sequence->Pause();
}

void UIParticleMover::OnEnabled() {
    if (!m_sequence) return;
    // The first tween leads to the second point, so the element has to start from the first.
    RectOf(*this).SetAnchoredPosition(ControlPoints.front());
    m_sequence->Play();
}

void UIParticleMover::OnDisabled() {
    if (m_sequence) m_sequence->Rewind();
}

void UIParticleMover::OnDestroyed() {
    if (m_sequence) m_sequence->Kill();
}

}  // namespace zarn
