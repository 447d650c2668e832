/*
 * Draws the map picture with the marks of a script over it, and turns a press into a cell. Drawing
 * and pressing both divide the control's local rectangle evenly by the map's size in cells, so the
 * outlined cell lies where the press was. Without a picture from SetMap nothing is drawn.
 */
#include "client/tools/script/ScriptMap.h"

#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn::tools {
namespace {

const TemplateClass<ScriptMap> kScriptMap([](ScriptMap&, DataFields&) {});

constexpr float kRim = 2, kChosenRim = 5, kLine = 3;
constexpr Color kCellColor{1, 1, 1}, kChosenColor{1, 0.9f, 0.2f};

}  // namespace

void ScriptMap::SetMap(std::shared_ptr<const Picture> picture, Point2I size) {
    m_picture = std::move(picture);
    m_size = size;
}

// On a control 640 wide with 64 cells, a cell is 10 wide, so XMin 3 and Width 2 give a rectangle
// that starts 30 from the left edge and is 20 wide.
Rect ScriptMap::CellsOf(const RectI& cells) const {
    const Rect whole = RectOf(*this).LocalRect();
    const Vector2 cell = Vector2(whole.Width, whole.Height) / Vector2(m_size.X, m_size.Y);
    return {whole.X + cell.x * cells.XMin(), whole.Y + cell.y * cells.YMin(), cell.x * cells.Width(),
            cell.y * cells.Height()};
}

void ScriptMap::Draw(Painter& painter) {
    if (!m_picture) return;
    painter.DrawPicture(*m_picture, RectOf(*this).LocalRect());
    for (const Mark& mark : Marks) {
        if (!mark.Way.empty()) {
            DrawWay(painter, mark);
            continue;
        }
        const Rect place = CellsOf(mark.Place);
        painter.FillRect(place, mark.Kind.WithAlpha(0.5f));
        painter.DrawBorder(place, 0, mark.IsChosen ? kChosenRim : kRim,
                           mark.IsChosen ? kChosenColor : mark.Side);
    }
    // Drawn last, so no mark covers the outline of the pressed cell.
    painter.DrawBorder(CellsOf({Cell, Cell + Point2I::One}), 0, kRim, kCellColor);
}

// Needs at least one cell, which Draw checks. A way of one cell has no line, only the circle that
// marks the end.
void ScriptMap::DrawWay(Painter& painter, const Mark& mark) const {
    const zarn::Color color = mark.IsChosen ? kChosenColor : mark.Side;
    const auto middleOf = [this](Point2I cell) { return CellsOf({cell, cell + Point2I::One}).Center(); };
    for (std::size_t i = 1; i < mark.Way.size(); ++i)
        painter.DrawLine(middleOf(mark.Way[i - 1]), middleOf(mark.Way[i]), kLine, color);
    painter.FillCircle(middleOf(mark.Way.back()), 2 * kLine, color);
}

void ScriptMap::OnPointerClick(const PointerEvent& event) {
    const Rect whole = RectOf(*this).LocalRect();
    const Vector2 place = Canvas::ScreenToLocal(RectOf(*this), event.Position) - Vector2(whole.X, whole.Y);
    const auto cellAt = [](float part, int count) {
        // A press on the far edge gives 1.0 * 64 = 64, which is clamped to the last cell, 63.
        return std::clamp(static_cast<int>(part * static_cast<float>(count)), 0, count - 1);
    };
    Cell = {cellAt(place.x / whole.Width, m_size.X), cellAt(place.y / whole.Height, m_size.Y)};
    CellPressed.Raise(Cell);
}

}  // namespace zarn::tools
