#pragma once
#include <memory>
#include <vector>

#include "core/geometry/RectI.h"
#include "platform/draw/Picture.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn::tools {

/// The map from above, with what a script does on it. A press chooses a cell.
class ScriptMap final : public Graphic, public PointerClickHandler {
 public:
    struct Mark {
        RectI Place;
        std::vector<Point2I> Way;  // of a route, in place of the place
        zarn::Color Kind, Side;
        bool IsChosen = false;
    };

    std::vector<Mark> Marks;
    Point2I Cell;
    Event<Point2I> CellPressed;

    /// The picture has the first row at its bottom; the size counts cells.
    void SetMap(std::shared_ptr<const Picture> picture, Point2I size);

    void Draw(Painter& painter) override;
    void OnPointerClick(const PointerEvent& event) override;

 private:
    Rect CellsOf(const RectI& cells) const;
    void DrawWay(Painter& painter, const Mark& mark) const;

    std::shared_ptr<const Picture> m_picture;
    Point2I m_size = Point2I::One;
};

}  // namespace zarn::tools
