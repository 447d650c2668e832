#pragma once
#include "platform/ui/graphics/Graphic.h"
#include "platform/ui/text/TextLayout.h"

namespace zarn {

/// Shows a text. It is laid out whenever someone asks, so it can be measured before any frame is drawn.
class TextLabel : public Graphic {
 public:
    const std::string& GetText() const { return m_text; }
    virtual void SetText(std::string_view text);

    Typeface Face;
    float FontSize = 36;
    /// A text that is too large for the element is written smaller, down to this size; 0 for never.
    float MinFontSize = 0;
    std::optional<zarn::Color> Shadow, Outline;
    bool IsBold = false;
    bool HasTags = true;
    /// Whether lines end at the element's right side.
    bool Wraps = true;
    TextAlign Align = TextAlign::Left;
    TextAlignVertical AlignVertical = TextAlignVertical::Middle;

    /// The width of the text on lines of any length, and its height within the element's width.
    float PreferredWidth() const { return PreferredSize(m_text).x; }
    float PreferredHeight() const;
    /// The size of any text in this look; lines end at `width` where it is given.
    Vector2 PreferredSize(std::string_view text, float width = 0) const;

    /// The text as it stands in the element now.
    const TextLayout& Layout() const;
    /// Draws only the first characters, for a text that is being typed out.
    void ShowOnly(int count) { m_layout.DrawnCount = count; }
    void ShowAll() { ShowOnly(std::numeric_limits<int>::max()); }
    /// Without tags.
    std::string ParsedText() const { return Layout().Parsed(); }
    /// The target of the link under a screen point; empty where there is none.
    std::string_view LinkAt(Vector2 screenPoint) const;

    void Draw(Painter& painter) override;
    /// Shows the name of its object until there is a text.
    void MakePlain();

 private:
    TextLook Look() const { return {FontSize, IsBold, HasTags, Face}; }
    float LineWidth() const;
    void ShrinkInto(Vector2 room) const;
    void DrawBehind(Painter& painter) const;

    std::string m_text;
    mutable TextLayout m_layout, m_measured;
    mutable TextLook m_laidOutLook;
    mutable Vector2 m_laidOutRoom{0};
    mutable float m_laidOutWidth = -1;  // less than 0 for a new text
};

}  // namespace zarn
