/*
 * Keeps a text laid out for its element and draws it, with an optional shadow and outline behind
 * it. Layout() compares the width, look and room of the last arrangement with those of now and
 * arranges again when one differs. PreferredSize measures in m_measured and so leaves the shown
 * layout alone.
 */
#include "platform/ui/text/TextLabel.h"

#include "platform/ui/Canvas.h"
#include "platform/ui/Look.h"

namespace zarn {

void TextLabel::SetText(std::string_view text) {
    if (text == m_text) return;
    m_text.assign(text);
    // LineWidth gives 0 or more, so -1 matches no width and the next Layout() arranges anew.
    m_laidOutWidth = -1;
}

Vector2 TextLabel::PreferredSize(std::string_view text, float width) const {
    m_measured.Arrange(text, Look(), width);
    return m_measured.Size();
}

float TextLabel::PreferredHeight() const {
    // With shrinking on, m_layout may hold smaller letters, so the height at the full FontSize is
    // measured apart.
    return MinFontSize > 0 ? PreferredSize(m_text, LineWidth()).y : Layout().Size().y;
}

// Arrange takes 0 as no wrapping, so an element without width passes 0.01 to keep wrapping.
float TextLabel::LineWidth() const { return Wraps ? std::max(RectOf(*this).Size().x, 0.01f) : 0; }

const TextLayout& TextLabel::Layout() const {
    const float width = LineWidth();
    const TextLook look = Look();
    // Without shrinking the room stays 0, so that a mere change of height does not arrange the
    // text again.
    const Vector2 room = MinFontSize > 0 ? RectOf(*this).Size() : Vector2(0);
    if (width != m_laidOutWidth || look != m_laidOutLook || room != m_laidOutRoom) {
        m_layout.Arrange(m_text, look, width);
        if (MinFontSize > 0) ShrinkInto(room);
        m_laidOutLook = look;
        m_laidOutWidth = width;
        m_laidOutRoom = room;
    }
    return m_layout;
}

void TextLabel::ShrinkInto(Vector2 room) const {
    constexpr float kStep = 0.94f, kSlack = 0.5f;
    TextLook look = Look();
    // A step takes 6% off, 36 to 33.84 to about 31.8, until both sides fit; the size stops at
    // MinFontSize, which ends the loop.
    while (look.Size > MinFontSize && glm::any(glm::greaterThan(m_layout.Size(), room + kSlack))) {
        look.Size = std::max(look.Size * kStep, MinFontSize);
        m_layout.Arrange(m_text, look, LineWidth());
    }
}

void TextLabel::DrawBehind(Painter& painter) const {
    const Rect box = RectOf(*this).LocalRect();
    const float width = std::max(FontSize / 18, 2.0f);
    const auto draw = [&](Vector2 way, const zarn::Color& color) {
        Layout().DrawSilhouette(painter,
                                {box.X + way.x * width, box.Y + way.y * width, box.Width, box.Height}, Align,
                                AlignVertical, color.WithAlpha(color.A * ShownColor().A));
    };
    // Drawn first so that the outline lies over it, and twice as far down when there is an outline
    // to clear.
    if (Shadow) draw({0, Outline ? -2 : -1}, *Shadow);
    if (!Outline) return;
    for (const Vector2 way : kAllAround) draw(way, *Outline);
}

void TextLabel::Draw(Painter& painter) {
    if (m_text.empty()) return;
    DrawBehind(painter);
    Layout().Draw(painter, RectOf(*this).LocalRect(), Align, AlignVertical, Color, Tint());
}

void TextLabel::MakePlain() {
    FontSize = look::kTextSize;
    Color = look::kText;
    SetText(Object().Name);
    RectOf(*this).SetSize({look::kWidth, 40});
}

// The view points into m_layout, so it lasts only until the text is arranged again.
std::string_view TextLabel::LinkAt(Vector2 screenPoint) const {
    const Vector2 point = Canvas::ScreenToLocal(RectOf(*this), screenPoint);
    const TextLayout& layout = Layout();
    for (int line = 0; line < static_cast<int>(layout.Lines().size()); ++line) {
        const Vector2 start = layout.LineStart(line, RectOf(*this).LocalRect(), Align, AlignVertical);
        for (int i = layout.Lines()[line].First; i <= layout.Lines()[line].Last; ++i) {
            const TextCharacter& character = layout.Characters()[i];
            // Reaches from a quarter of the size below the base line to 0.95 of it above: 5 below
            // and 19 above at size 20.
            const Rect box{start.x + character.X, start.y - character.Size * 0.25f, character.Advance,
                           character.Size * 1.2f};
            if (character.Link >= 0 && box.Contains(point)) return layout.Links()[character.Link];
        }
    }
    return {};
}

}  // namespace zarn
