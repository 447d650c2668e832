#pragma once
#include <optional>

#include "platform/reactive/Event.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/RectTransform.h"

namespace zarn {

/// Moves its content behind a viewport: by dragging, by the wheel, and on by itself after a quick drag.
class ScrollView : public Component,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
 public:
    bool IsHorizontal = false;
    bool IsVertical = true;
    /// Whether the content can be pulled beyond its ends and swings back; `Elasticity` is about the time it
    /// takes, in seconds.
    bool IsElastic = true;
    float Elasticity = 0.1f;
    /// Whether the content moves on after a drag; each second it keeps this share of its velocity.
    bool HasInertia = true;
    float Deceleration = 0.135f;
    float WheelStep = 100;

    /// Without an own viewport the element itself is it.
    void SetViewport(SceneObject& viewport) { m_viewport = &viewport; }
    void SetContent(SceneObject& content) { m_content = &content; }
    RectTransform& Viewport() const { return RectOf(m_viewport ? *m_viewport : Object()); }
    /// Throws when there is no content.
    RectTransform& Content() const { return RectOf(*m_content); }
    bool HasContent() const { return static_cast<bool>(m_content); }

    /// How far the content is scrolled from its left and its upper end; less than 0 when it is pulled away.
    Vector2 Scrolled() const;
    void SetScrolled(Vector2 scrolled);
    /// The largest value that leaves the viewport filled.
    Vector2 Range() const;
    /// From the left (0) to the right (1), and from the lower end (0) to the top (1).
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);

    /// How the content moves, in its units a second.
    Vector2 Velocity() const { return m_velocity; }
    void SetVelocity(Vector2 velocity) { m_velocity = velocity; }
    void StopMovement() { m_velocity = Vector2(0); }
    bool IsDragging() const { return m_draggingPointer.has_value(); }

    /// The content has moved; the argument is the normalized position.
    Event<Vector2> ValueChanged;
    Event<> DragBegan, DragEnded;

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

    void MakePlain();

 protected:
    void OnLateUpdate() override;
    void OnDisabled() override;
    void OnCopied(const CopyMap& copies) override;

 private:
    Vector2 Allowed(Vector2 scrolled) const;
    void MoveTo(Vector2 scrolled);
    void RaiseIfMoved();

    Live<SceneObject> m_viewport, m_content;
    Vector2 m_velocity{0}, m_lastScrolled{0}, m_raised{0};
    Vector2 m_dragStart{0}, m_scrolledAtStart{0};
    std::optional<int> m_draggingPointer;  // others that join in are ignored
};

}  // namespace zarn
