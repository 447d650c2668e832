#pragma once
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw/Painter.h"
#include "platform/ui/graphics/Sprite.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(TextAlign, Left, Center, Right)
ENUM(TextAlignVertical, Top, Middle, Bottom)

/// How a text looks where its tags say nothing else.
struct TextLook {
    float Size = 36;
    bool IsBold = false;
    /// Whether tags are followed or shown as they stand.
    bool HasTags = true;
    Typeface Face{};

    friend bool operator==(const TextLook&, const TextLook&) = default;
};

/// A laid-out character; X is counted from the start of its line.
struct TextCharacter {
    char32_t Code;
    float X = 0, Advance = 0;
    float Size, Rise;
    std::optional<zarn::Color> Color;  // where a tag sets one
    bool IsBold, IsUnderlined;
    int Link;  // the place in TextLayout::Links, or -1
    /// A character that stands for a picture: its code is a private one. The sprite may be missing still.
    bool IsSprite = false;
    std::shared_ptr<const zarn::Sprite> Sprite;

    bool IsVisible() const { return Code != ' ' && Code != '\n' && Code != '\t' && Code != 0xA0; }
};

/// A line of a text. The visible characters are what is left without the blanks at its ends; a line without
/// any has FirstVisible > LastVisible.
struct TextLine {
    int First, Last;
    int FirstVisible, LastVisible;
    float Width;
    float BaseLine;  // below the upper edge of the text, so negative
};

/// Breaks a text with tags into lines. It keeps its memory from one text to the next, so a text that changes
/// often costs no allocations.
///
/// The tags are b, br, color, line-height, link, noparse, pos, size, space, sprite, u and voffset; a few more
/// that only change the look are left out, and anything else in angle brackets is text.
class TextLayout {
 public:
    /// Lines are broken at `width`; 0 or less leaves them as they are.
    void Arrange(std::string_view text, const TextLook& look, float width = 0);

    const std::vector<TextCharacter>& Characters() const { return m_characters; }
    const std::vector<TextLine>& Lines() const { return m_lines; }
    const std::vector<std::string>& Links() const { return m_links; }
    /// The longest line, and all lines together.
    Vector2 Size() const { return m_size; }
    /// The characters from one to another, both included, without any tags.
    std::string Parsed(int first, int last) const;
    std::string Parsed() const { return Parsed(0, static_cast<int>(m_characters.size()) - 1); }

    /// Where a line starts in a box that holds the text.
    Vector2 LineStart(int line, const Rect& box, TextAlign align, TextAlignVertical vertical) const;
    /// Only so many characters are drawn, each in its place in the whole text.
    int DrawnCount = std::numeric_limits<int>::max();
    /// Everything is multiplied by `tint`, while tags put their colours in the place of `color`.
    void Draw(Painter& painter, const Rect& box, TextAlign align, TextAlignVertical vertical,
              const Color& color, const Color& tint = {}) const;
    /// The letters alone and all in one colour, for a shadow or an outline.
    void DrawSilhouette(Painter& painter, const Rect& box, TextAlign align, TextAlignVertical vertical,
                        const Color& color) const;

 private:
    friend class TextTags;
    void BreakLines(const TextLook& look, float width);
    void EndLine(int first, int last, const TextLook& look);
    float LineHeightAt(int character) const;

    std::vector<TextCharacter> m_characters;
    std::vector<TextLine> m_lines;
    std::vector<std::string> m_links;
    /// What tags set from a character on: the height of lines (0 for their own), a place along the line.
    std::vector<std::pair<int, float>> m_lineHeights, m_places;
    Vector2 m_size{0};
    Typeface m_face;
};

}  // namespace zarn
