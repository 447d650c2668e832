/*
 * Turns pointer input into a number or an on/off state and keeps the elements that show it in
 * step. Pointer events end in the same setters that code calls; these store the value, update the
 * look and only then raise the event, and only for a real change. The variants without notice stop
 * before the event.
 */
#include "platform/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "platform/ui/Look.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
float Slider::NormalizedValue() const {
    // Also works for reversed limits: from 10 down to 0, a value of 7 gives -3 / -10 = 0.3. The
    // clamp matters when the limits have changed since the value was set.
    return MaxValue == MinValue ? 0 : std::clamp((m_value - MinValue) / (MaxValue - MinValue), 0.0f, 1.0f);
}

void Slider::SetValueWithoutNotify(float value) {
    // `std::clamp` needs its limits in order, so reversed ones are sorted first.
    value = std::clamp(value, std::min(MinValue, MaxValue), std::max(MinValue, MaxValue));
    m_value = HasWholeNumbers ? std::round(value) : value;
    UpdateLook();
}

void Slider::SetValue(float value) {
    const float before = m_value;
    SetValueWithoutNotify(value);
    // Compares what was stored, not what was asked for: with whole numbers, going from 2.2 to 2.4
    // stays at 2 and raises nothing.
    if (m_value != before) ValueChanged.RaiseGuarded("A handler of a slider failed", m_value);
}

void Slider::SetFill(SceneObject& fill) {
    m_fill = &fill;
    UpdateLook();
}

void Slider::SetHandle(SceneObject& handle) {
    m_handle = &handle;
    UpdateLook();
}

void Slider::UpdateLook() {
    const float place = NormalizedValue();
    if (m_fill) RectOf(*m_fill).SetAnchors({0, 0}, {place, 1});
    // Both anchors share one x, so the width of the handle comes from its size delta alone.
    if (m_handle) RectOf(*m_handle).SetAnchors({place, 0}, {place, 1});
}

void Slider::Follow(const PointerEvent& event) {
    if (!CanBeUsed()) return;
    // The handle travels within its parent, so measuring there puts it right under the pointer;
    // without a handle the slider's own box serves.
    const Transform* area = m_handle ? m_handle->GetTransform().Parent() : nullptr;
    const RectTransform& rect = area ? RectOf(area->Object()) : RectOf(*this);
    const Rect box = rect.LocalRect();
    if (box.Width <= 0) return;
    // In a box from -100 with a width of 200, a pointer at -50 gives 0.25, which between 0 and 10
    // sets 2.5. Beyond the ends the value stops at the limit.
    const float place = (Canvas::ScreenToLocal(rect, event.Position).x - box.X) / box.Width;
    SetValue(std::lerp(MinValue, MaxValue, std::clamp(place, 0.0f, 1.0f)));
}

void Slider::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_fill);
    copies.Redirect(m_handle);
}

void Slider::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, 36});
    RectTransform& track = RectOf(look::AddBox(GetTransform(), "Background", look::kField, 6));
    track.SetAnchors({0, 0.5f}, {1, 0.5f});
    track.SetSizeDelta({0, 12});
    RectTransform& fill = RectOf(look::AddBox(track, "Fill", look::kAccent, 6));
    fill.SetOffsets({0, 0}, {0, 0});

    SceneObject& area = SceneObject::Create("Handle area", &GetTransform());
    RectOf(area).Fill();
    // Half the width of the handle, 18 of 36, is left free on each side, so it stays within the
    // bar at both ends.
    RectOf(area).SetOffsets({18, 0}, {-18, 0});
    RectTransform& handle = RectOf(look::AddBox(area.GetTransform(), "Handle", look::kText, 18));
    handle.SetSizeDelta({36, 0});
    SetFill(fill.Object());
    SetHandle(handle.Object());
}

void Toggle::SetIsOnWithoutNotify(bool isOn) {
    m_isOn = isOn;
    if (m_mark) m_mark->SetActive(isOn);
}

void Toggle::SetIsOn(bool isOn) {
    // Handlers may set the same state again without starting a loop.
    if (isOn == m_isOn) return;
    SetIsOnWithoutNotify(isOn);
    ValueChanged.RaiseGuarded("A handler of a toggle failed", isOn);
}

void Toggle::SetMark(SceneObject& mark) {
    m_mark = &mark;
    mark.SetActive(m_isOn);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    // Only clicks are held back on a toggle that cannot be used; code can still set it.
    if (CanBeUsed()) SetIsOn(!m_isOn);
}

void Toggle::MakePlain() {
    RectOf(*this).SetSize({44, 44});
    RectTransform& box = RectOf(look::AddBox(GetTransform(), "Background", look::kField, 8));
    box.Fill();
    RectTransform& mark = RectOf(look::AddBox(box, "Mark", look::kAccent, 5));
    mark.Fill(9);
    SetMark(mark.Object());
}

}  // namespace zarn
