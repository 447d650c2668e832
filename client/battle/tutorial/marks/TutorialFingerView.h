#pragma once
#include <optional>

#include "client/gui/elements/UIElement.h"
#include "client/gui/sides/ClientBattleAppearanceSettings.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
enum class SoundEventType : int;
}

namespace zarn::view {

ENUM(FingerGesture, SingleTap, DoubleTap, LongTap, MoveTap, RectTap)

/// A hand that shows a gesture over and over, also while the battle is held. Its template, one of
/// "Marks/Finger...", has the parts that its gesture needs, as they are at the start.
class TutorialFingerView final : public UIElement {
 public:
    /// It stays over that point of the field when the camera moves.
    void PointAt(Vector3 worldPoint);
    /// The rectangle that it drags out, as seen from the middle of the screen.
    void SetArea(Rect area);

    FingerGesture Gesture() const { return m_gesture; }
    /// Where a drag ends, as seen from where it begins.
    Vector2 EndPoint() const { return m_endPoint; }

    void DataParts(DataFields& data);

 private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

    void PlaySingleTap() const;
    void PlayDoubleTap() const;
    void PlayLongTap() const;
    void PlayMoveTap() const;
    void PlayRectTap() const;

    Part<Image> m_hand{this, "Hand"}, m_glow{this, "Glow"};
    OptionalPart<Image> m_circle{this, "Circle"}, m_secondCircle{this, "SecondCircle"};
    OptionalPart<Image> m_arrow{this, "Arrow"}, m_frame{this, "Frame"};
    /// The hand and its glow.
    Part<RectTransform> m_group{this, "Group"};

    FingerGesture m_gesture{};
    SoundEventType m_soundEventType{};
    BiomeDependentColors m_biomeDependentColors;
    Vector2 m_endPoint{0};  // of a drag
    std::optional<Vector3> m_worldPoint;
};

}  // namespace zarn::view
