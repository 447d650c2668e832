#pragma once

#include "client/gui/elements/RichHintData.h"
#include "platform/ui/graphics/Graphic.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {
class DataFields;
class Text;
class UIButton;
}  // namespace zarn

namespace zarn::view {

/// The picture of a unit or a building, by the name of its model, in the colour of the player's side or in
/// the given one. Null, and an error in the log, for none: it names who asked for a unit's picture, if that
/// is given.
std::shared_ptr<const Sprite> IconOf(const Text& modelName, std::string_view asker = {},
                                     std::optional<Color> sideColor = {});

/// While the button is held, a hint says what it stands for. An empty one is not shown.
void ExplainWhenHeld(UIButton& button, std::function<RichHintData()> about);

/// Moves a widget that hangs in the middle of a parent which covers the screen.
void PlaceOver(const Component& widget, Vector3 worldPoint, Vector2 screenOffset = Vector2(0));

/// For what hangs over the battlefield and should shrink as the camera draws back: 1 at a distance of 20.
float ContextMenuScale(float cameraDistance);

/// A thin bar in a dark frame. It is one graphic, as there are hundreds of them in a fight.
class FlatBar final : public Graphic {
 public:
    /// From 0 to 1. Without a value it is hidden.
    void Show(std::optional<float> value);
    float Value() const { return m_value; }

    void Draw(Painter& painter) override;
    void DataParts(DataFields& data);

 private:
    float m_value = 1, m_frame = 2;
    zarn::Color m_background{0, 0, 0};
};

}  // namespace zarn::view
