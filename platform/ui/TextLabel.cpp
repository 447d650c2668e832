/*
 * Keeps a text's arrangement in step with what it depends on. SetText marks it stale, and Layout,
 * on which drawing and link lookup rely, arranges again when the text, look or line width has
 * changed.
 */
#include "platform/ui/TextLabel.h"

#include "platform/ui/Canvas.h"
#include "platform/ui/Look.h"

namespace zarn {

void TextLabel::SetText(std::string_view text) {
    if (text == m_text) return;
    m_text.assign(text);
    m_laidOutWidth = -1;
}

Vector2 TextLabel::PreferredSize(std::string_view text, float width) const {
    // A layout of its own, so measuring another text leaves the cached one and its keys alone.
    m_measured.Arrange(text, Look(), width);
    return m_measured.Size();
}

const TextLayout& TextLabel::Layout() const {
    // 0 stands for lines without an end, so a wrapping label in an element of no width gets 0.01
    // instead. Neither can equal the -1 that SetText leaves.
    const float width = Wraps ? std::max(RectOf(*this).Size().x, 0.01f) : 0;
    const TextLook look = Look();
    if (width != m_laidOutWidth || look != m_laidOutLook) {
        m_layout.Arrange(m_text, look, width);
        m_laidOutLook = look;
        m_laidOutWidth = width;
    }
    return m_layout;
}

void TextLabel::Draw(Painter& painter) {
    if (m_text.empty()) return;
    Layout().Draw(painter, RectOf(*this).LocalRect(), Align, AlignVertical, Color, Tint());
}

void TextLabel::MakePlain() {
    FontSize = look::kTextSize;
    Color = look::kText;
    SetText(Object().Name);
    RectOf(*this).SetSize({look::kWidth, 40});
}

std::string_view TextLabel::LinkAt(Vector2 screenPoint) const {
    const Vector2 point = Canvas::ScreenToLocal(RectOf(*this), screenPoint);
    const TextLayout& layout = Layout();
    for (int line = 0; line < static_cast<int>(layout.Lines().size()); ++line) {
        const Vector2 start = layout.LineStart(line, RectOf(*this).LocalRect(), Align, AlignVertical);
        for (int i = layout.Lines()[line].First; i <= layout.Lines()[line].Last; ++i) {
            const TextCharacter& character = layout.Characters()[i];
            // The box reaches from below the baseline to above it: at size 40, from 10 under to 38
            // over.
            const Rect box{start.x + character.X, start.y - character.Size * 0.25f, character.Advance,
                           character.Size * 1.2f};
            if (character.Link >= 0 && box.Contains(point)) return layout.Links()[character.Link];
        }
    }
    return {};
}

}  // namespace zarn
