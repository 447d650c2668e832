#pragma once
#include "client/gui/elements/UIElement.h"
#include "core/geometry/RectI.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::view {

/// Darkens the screen but for a rectangle, and lets taps through only there. Meanwhile the camera stands
/// still, so that what is lit stays where it is. Template "Tutorial/DarkenPanel".
class UIDarkenPanel final : public UIElement {
 public:
    NESTED_ENUM(BoundsMode, Collider, Renderer)

    /// A hidden one.
    static UIDarkenPanel& Create();

    void ShowForWidgetRect(const RectTransform& widget, Color frameColor);
    void ShowFor3DObject(const Transform& object, Color frameColor, BoundsMode boundsMode);
    void ShowForMapArea(RectI cellMapArea, Color frameColor);
    /// In pixels.
    void ShowForScreenRect(Rect screenRect, Color frameColor);
    /// The rectangle as seen from the middle of the screen.
    void ShowForUIRect(bool expandPadding, Rect rect, Color frameColor);

    void DataParts(DataFields& data);

 private:
    void SetRound(bool isRound) const;
    void OnCreated() override { m_squareFrame = m_frame->Sprite; }
    void OnEnabled() override;
    void OnDisabled() override;

    Part<RectTransform> m_top{this, "Top"}, m_bot{this, "Bottom"}, m_left{this, "Left"},
        m_right{this, "Right"};
    Part<RectTransform> m_center{this, "Center"};
    Part<Image> m_frame{this, "Frame"};
    Part<SceneObject> m_corners{this, "Corners"};  // what is dark around a round button
    std::shared_ptr<const Sprite> m_squareFrame, m_roundFrame;
    float m_padding = 25;
};

}  // namespace zarn::view
