#pragma once
#include "platform/ui/controls/Control.h"

namespace zarn {

/// A value that is set by dragging along a bar.
class Slider final : public Control, public PointerDownHandler, public DragHandler {
 public:
    float MinValue = 0, MaxValue = 1;
    bool HasWholeNumbers = false;

    float Value() const { return m_value; }
    void SetValue(float value);
    void SetValueWithoutNotify(float value);
    /// From 0 at the lower end to 1 at the upper one.
    float NormalizedValue() const;
    Event<float> ValueChanged;

    /// The element that reaches from the start to the value, and the one that stands at the value. Both are
    /// moved by their anchors, and the pointer is measured against the parent of the handle.
    void SetFill(SceneObject& fill);
    void SetHandle(SceneObject& handle);

    void OnPointerDown(const PointerEvent& event) override { Follow(event); }
    void OnDrag(const PointerEvent& event) override { Follow(event); }
    void MakePlain();

 protected:
    void OnCopied(const CopyMap& copies) override;

 private:
    void Follow(const PointerEvent& event);
    void UpdateLook();

    float m_value = 0;
    Live<SceneObject> m_fill, m_handle;
};

/// On or off.
class Toggle final : public Control, public PointerClickHandler {
 public:
    bool IsOn() const { return m_isOn; }
    void SetIsOn(bool isOn);
    void SetIsOnWithoutNotify(bool isOn);
    Event<bool> ValueChanged;

    /// The element that is active while the toggle is on.
    void SetMark(SceneObject& mark);

    void OnPointerClick(const PointerEvent& event) override;
    void MakePlain();

 protected:
    void OnCopied(const CopyMap& copies) override { copies.Redirect(m_mark); }

 private:
    bool m_isOn = false;
    Live<SceneObject> m_mark;
};

}  // namespace zarn
