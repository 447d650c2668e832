/*
 * Turns a text into placed characters and lines, then draws them. Arrange empties the last result,
 * lets TextTags fill in characters, links, line heights and places, and then BreakLines sets each
 * X and hands finished ranges to EndLine, which measures them. Drawing only reads that result and
 * asks LineStart where a line begins. Y grows upwards, so base lines count down from the upper
 * edge of the text.
 */
#include "platform/ui/text/TextLayout.h"

#include <algorithm>

#include "platform/ui/graphics/Graphic.h"
#include "platform/ui/text/TextTags.h"
#include "platform/values/Utf16.h"

namespace zarn {

void TextLayout::Arrange(std::string_view text, const TextLook& look, float width) {
    // DrawnCount is not reset, so a text that is being typed out keeps its count when it is
    // arranged again.
    m_characters.clear();
    m_lines.clear();
    m_links.clear();
    m_lineHeights.clear();
    m_places.clear();
    m_size = Vector2(0);
    m_face = look.Face;
    TextTags(*this, look).Read(text);
    BreakLines(look, width);
}

void TextLayout::BreakLines(const TextLook& look, float width) {
    const int count = static_cast<int>(m_characters.size());
    std::size_t nextPlace = 0;
    int first = 0, afterBlank = 0;
    float x = 0;
    for (int i = 0; i < count; ++i) {
        // Where several places are set before one character, the last one wins.
        for (; nextPlace < m_places.size() && m_places[nextPlace].first <= i; ++nextPlace) {
            x = m_places[nextPlace].second;
        }
        TextCharacter& character = m_characters[i];
        // Blanks may hang over the edge, and 0.01 forgives rounding when the width was measured
        // from this same text.
        const bool tooLong = width > 0 && character.IsVisible() && x + character.Advance > width + 0.01f;
        if (tooLong && i > first) {
            // The whole word moves on, or a word longer than the line is cut.
            const int start = afterBlank > first ? afterBlank : i;
            // In "one two three", if the last e overflows at i = 12, afterBlank is 8: the line
            // ends with the blank at 7 and "three" is placed again from 0. The first character of
            // a line stays even when it is too wide, so no empty line is made here.
            EndLine(first, start - 1, look);
            x = 0;
            for (int moved = start; moved < i; ++moved) {
                m_characters[moved].X = x;
                x += m_characters[moved].Advance;
            }
            first = start;
        }
        character.X = x;
        x += character.Advance;
        if (character.Code == '\n') {
            EndLine(first, i, look);
            first = i + 1;
            x = 0;
        }
        // A no-break space is a blank to IsVisible, but no line may break at it.
        if (!character.IsVisible() && character.Code != 0xA0) afterBlank = i + 1;
    }
    // An empty text, or one that ends in a break, still gets a last line without characters. The
    // test for 0 comes before back(), which needs a character.
    if (first < count || count == 0 || m_characters.back().Code == '\n') EndLine(first, count - 1, look);
}

float TextLayout::LineHeightAt(int character) const {
    float height = 0;
    // Entries are added in the order of the characters, so the last one that starts at or before
    // this character holds.
    for (const auto& [from, value] : m_lineHeights) {
        if (from <= character) height = value;
    }
    return height;
}

void TextLayout::EndLine(int first, int last, const TextLook& look) {
    TextLine line{first, last, first, last, 0, 0};
    while (line.FirstVisible <= last && !m_characters[line.FirstVisible].IsVisible()) ++line.FirstVisible;
    while (line.LastVisible >= line.FirstVisible && !m_characters[line.LastVisible].IsVisible())
        --line.LastVisible;

    // A line without characters, as after a final break, takes the size of the look and so still
    // has a height.
    float largest = first <= last ? 0 : look.Size;
    for (int i = first; i <= last; ++i) largest = std::max(largest, m_characters[i].Size);
    // Blanks at the start count towards the width, those at the end do not.
    if (line.LastVisible >= line.FirstVisible) {
        line.Width = m_characters[line.LastVisible].X + m_characters[line.LastVisible].Advance;
    }

    const Font& font = *look.Face.Regular;
    // A line-height tag sets the distance to the line above, so it does nothing to the first line.
    // With an ascent of 8, a descent of 2 and a line height of 12, two lines have base lines at -8
    // and -20 and the text is 22 high.
    const float own = font.LineHeight(largest), set = LineHeightAt(first);
    if (m_lines.empty()) {
        line.BaseLine = -font.Ascent(largest);
    } else {
        line.BaseLine = m_lines.back().BaseLine - (set > 0 ? set : own);
    }
    m_size.x = std::max(m_size.x, line.Width);
    m_size.y = font.Descent(largest) - line.BaseLine;
    m_lines.push_back(line);
}

std::string TextLayout::Parsed(int first, int last) const {
    std::string text;
    for (int i = std::max(first, 0); i <= last && i < static_cast<int>(m_characters.size()); ++i) {
        AppendCodePoint(text, m_characters[i].Code);
    }
    return text;
}

Vector2 TextLayout::LineStart(int line, const Rect& box, TextAlign align, TextAlignVertical vertical) const {
    // Both are negative for a text larger than the box, which then sticks out evenly when centred.
    // A text 40 high in the middle of a box 100 high starts 30 below its top.
    const float free = box.Width - m_lines[line].Width, freeBelow = box.Height - m_size.y;
    const float aside = align == TextAlign::Left ? 0 : align == TextAlign::Center ? free / 2 : free;
    const float down = vertical == TextAlignVertical::Top      ? 0
                       : vertical == TextAlignVertical::Middle ? freeBelow / 2
                                                               : freeBelow;
    return {box.X + aside, box.Y + box.Height - down + m_lines[line].BaseLine};
}

void TextLayout::Draw(Painter& painter, const Rect& box, TextAlign align, TextAlignVertical vertical,
                      const Color& color, const Color& tint) const {
    for (int at = 0; at < static_cast<int>(m_lines.size()); ++at) {
        const TextLine& line = m_lines[at];
        const Vector2 start = LineStart(at, box, align, vertical);
        for (int i = line.FirstVisible; i <= line.LastVisible && i < DrawnCount; ++i) {
            const TextCharacter& character = m_characters[i];
            // A colour from a tag still takes the alpha of the text's colour, so that the whole
            // text fades together.
            const Color shown =
                tint * (character.Color ? character.Color->WithAlpha(character.Color->A * color.A) : color);
            const Vector2 place{start.x + character.X, start.y + character.Rise};
            const float size = character.Size;
            if (character.IsSprite) {
                const Rect rect{place.x, place.y - size * 0.15f, character.Advance, size};
                if (character.Sprite) {
                    character.Sprite->Draw(painter, rect, shown);
                } else {  // no artwork
                    painter.FillRoundedRect(
                        {rect.X + size * 0.1f, rect.Y + size * 0.1f, size * 0.8f, size * 0.8f}, size * 0.2f,
                        shown);
                }
            } else if (character.IsVisible()) {
                painter.DrawCharacter(m_face.Of(character.IsBold), character.Code, place, size, shown);
            }
            // Stands apart from the branches above, so blanks between words and sprites are
            // underlined too. At size 10 the line is 1 thick rather than 0.6.
            if (character.IsUnderlined) {
                painter.FillRect(
                    {place.x, place.y - size * 0.12f, character.Advance, std::max(size * 0.06f, 1.0f)},
                    shown);
            }
        }
    }
}

void TextLayout::DrawSilhouette(Painter& painter, const Rect& box, TextAlign align,
                                TextAlignVertical vertical, const Color& color) const {
    for (int at = 0; at < static_cast<int>(m_lines.size()); ++at) {
        const Vector2 start = LineStart(at, box, align, vertical);
        // The range, places and DrawnCount match those in Draw; otherwise a shadow would part from
        // its letters or show them too early.
        for (int i = m_lines[at].FirstVisible; i <= m_lines[at].LastVisible && i < DrawnCount; ++i) {
            const TextCharacter& character = m_characters[i];
            if (character.IsSprite || !character.IsVisible()) continue;
            painter.DrawCharacter(m_face.Of(character.IsBold), character.Code,
                                  start + Vector2(character.X, character.Rise), character.Size, color);
        }
    }
}

}  // namespace zarn
