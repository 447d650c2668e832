#pragma once
#include "platform/ui/Graphic.h"
#include "platform/ui/TextLayout.h"

namespace zarn {

/// Shows a text. It is laid out whenever someone asks, so it can be measured before any frame is drawn.
class TextLabel : public Graphic {
 public:
    TYPE_NAME("TextLabel")

    const std::string& GetText() const { return m_text; }
    virtual void SetText(std::string_view text);

    float FontSize = 36;
    bool IsBold = false;
    bool HasTags = true;
    /// Whether lines end at the element's right side.
    bool Wraps = true;
    TextAlign Align = TextAlign::Left;
    TextAlignVertical AlignVertical = TextAlignVertical::Middle;

    /// The width of the text on lines of any length, and its height within the element's width.
    float PreferredWidth() const { return PreferredSize(m_text).x; }
    float PreferredHeight() const { return Layout().Size().y; }
    /// The size of any text in this look; lines end at `width` where it is given.
    Vector2 PreferredSize(std::string_view text, float width = 0) const;

    /// The text as it stands in the element now.
    const TextLayout& Layout() const;
    /// Without tags.
    std::string ParsedText() const { return Layout().Parsed(); }
    /// The target of the link under a screen point; empty where there is none.
    std::string_view LinkAt(Vector2 screenPoint) const;

    void Draw(Painter& painter) override;
    /// Shows the name of its object until there is a text.
    void MakePlain();

 private:
    TextLook Look() const { return {FontSize, IsBold, HasTags}; }

    std::string m_text;
    mutable TextLayout m_layout, m_measured;
    mutable TextLook m_laidOutLook;
    mutable float m_laidOutWidth = -1;  // less than 0 for a new text
};

}  // namespace zarn
