#pragma once
#include <memory>

#include "platform/draw/Painter.h"
#include "platform/scene/SceneObject.h"
#include "platform/tasks/Clock.h"
#include "platform/ui/RectTransform.h"

namespace zarn {

class Material;

/// What can be seen of an element. There is one on an object at most.
class Graphic : public Component {
 public:
    zarn::Color Color;
    /// Multiplies what is drawn, from the top of the element to its bottom.
    std::optional<Shading> Gradient;
    /// Draws it in grey, times this colour.
    std::optional<zarn::Color> Grey;
    /// How much white is added, from 0 to 1.
    float Light = 0;
    /// Kept for those who set its values; the drawing here does without shaders.
    std::shared_ptr<zarn::Material> Material;
    /// Whether pointers find the graphic.
    bool TakesHits = true;

    /// Multiplies what is drawn by a colour that is reached in `length`; `Color` stays as it is.
    void CrossFade(const zarn::Color& to, Seconds length, FrameClock clock = FrameClock::Game,
                   bool fadesAlpha = true);
    zarn::Color Tint() const;

    /// Draws the element in its own units, as seen from its pivot.
    virtual void Draw(Painter& painter) = 0;
    /// Whether the graphic is there for a pointer at that point of its rectangle.
    virtual bool IsHit(Vector2 /*localPoint*/) const { return true; }

 protected:
    zarn::Color ShownColor() const;

 private:
    zarn::Color m_fadeFrom, m_fadeTo;
    Seconds m_fadeStart{0}, m_fadeLength{0};
    FrameClock m_fadeClock = FrameClock::Game;
};

}  // namespace zarn
