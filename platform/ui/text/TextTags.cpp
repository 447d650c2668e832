/*
 * Reads a text from front to back and adds a TextCharacter for each code point or sprite that is
 * shown. m_next is the pattern for the next character: tags change it, and Append fills in the
 * code and advance and stores a copy. Read cuts out a tag, Apply decides whether it is known, and
 * Open or Close carries it out. What Apply refuses is shown as text, so Open checks a value before
 * it changes anything.
 */
#include "platform/ui/text/TextTags.h"

#include <algorithm>
#include <charconv>

#include "platform/scene/BuiltInResources.h"
#include "platform/values/Utf16.h"

namespace zarn {
namespace {

/// Tags that only change the look in ways that nobody needs here.
constexpr std::string_view kIgnored[] = {
    "align",         "allcaps", "alpha", "cspace",   "font",      "gradient", "i", "indent",
    "lowercase",     "margin",  "mark",  "material", "mspace",    "nobr",     "s", "smallcaps",
    "strikethrough", "style",   "sub",   "sup",      "uppercase", "width"};

constexpr char32_t kFirstSprite = 0xE000;
// Limits the search for a > in Read, so that a long text full of lone < is not scanned to its end
// for each of them.
constexpr std::size_t kLongestTag = 2048;

std::string_view Unquoted(std::string_view value) {
    // A single quote would be both front and back, so the size is tested too; it stays as it is.
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
    return value;
}

/// The value of `key=value` among the attributes of a tag.
std::string_view Attribute(std::string_view attributes, std::string_view key) {
    // From name="wide" color="#ff0000" the first round takes name and "wide" with its quotes, and
    // the rest starts at the blank before color. A quote that is not closed runs to the end.
    while (!attributes.empty()) {
        const std::size_t equals = attributes.find('=');
        if (equals == std::string_view::npos) return {};
        std::string_view name = attributes.substr(0, equals);
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        attributes.remove_prefix(equals + 1);
        const bool quoted = attributes.starts_with('"');
        const std::size_t end = std::min(attributes.find(quoted ? '"' : ' ', 1), attributes.size());
        const std::string_view value = attributes.substr(0, quoted ? end + 1 : end);
        if (name == key) return Unquoted(value);
        attributes.remove_prefix(std::min(end + 1, attributes.size()));
    }
    return {};
}

/// Players write texts too: a name that leads to nothing is no failure.
std::shared_ptr<const Sprite> FindSprite(std::string_view name) {
    // The atlas is asked first, so its sprites win over built-in ones of the same name.
    if (auto sprite = SpriteAtlas::OfTexts().Find(name)) return sprite;
    try {
        return BuiltInResources::Exists() ? Sprite::Named(name) : nullptr;
    } catch (const FormatException&) {
        return nullptr;
    }
}

}  // namespace

std::string EscapeTags(std::string_view text) {
    std::string escaped;
    for (const char character : text) {
        // Each < gets a noparse of its own. With one around the whole text, a typed </noparse>
        // would end it early; this way its < is shown and the rest, having no <, is no tag.
        escaped += character == '<' ? "<noparse><</noparse>" : std::string_view(&character, 1);
    }
    return escaped;
}

// The look is kept by reference and must outlive this object. Link starts at -1 because 0 is the
// first link.
TextTags::TextTags(TextLayout& layout, const TextLook& look) : m_layout(layout), m_look(look) {
    m_next.Size = look.Size;
    m_next.IsBold = look.IsBold;
    m_next.Link = -1;
}

void TextTags::Read(std::string_view text) {
    while (!text.empty()) {
        if (text.front() == '<' && m_look.HasTags) {
            const std::size_t end = text.substr(0, kLongestTag).find('>');
            if (end != std::string_view::npos && end > 1) {
                Tag tag;
                std::string_view inside = text.substr(1, end - 1);
                tag.IsClosing = inside.starts_with('/');
                if (tag.IsClosing) inside.remove_prefix(1);
                const std::size_t nameEnd = std::min(inside.find_first_of("= "), inside.size());
                tag.Name = inside.substr(0, nameEnd);
                tag.Attributes = inside.substr(nameEnd);
                if (tag.Attributes.starts_with('=')) tag.Value = Unquoted(tag.Attributes.substr(1));
                if (Apply(tag)) {
                    text.remove_prefix(end + 1);
                    continue;
                }
            }
        }
        // A refused tag gives up just its <, so a tag that begins further inside it is still
        // found. Dropping \r makes \r\n a single break.
        const char32_t character = TakeCodePoint(text);
        if (character != '\r') Append(character);
    }
}

bool TextTags::Apply(const Tag& tag) {
    // A second opening noparse is text here, so they do not nest and the first closing one ends
    // the plain stretch.
    if (m_isPlain) {
        if (tag.Name != "noparse" || !tag.IsClosing) return false;
        m_isPlain = false;
        return true;
    }
    if (tag.IsClosing ? Close(tag.Name) : Open(tag)) return true;
    return std::ranges::find(kIgnored, tag.Name) != std::end(kIgnored);
}

bool TextTags::Open(const Tag& tag) {
    // The index that the next character will get; BreakLines and LineHeightAt look up places and
    // heights by it.
    const int at = static_cast<int>(m_layout.m_characters.size());
    if (tag.Name == "b") {
        // Counted, so that in <b><b>x</b>y</b> the y is still bold.
        ++m_bold;
        m_next.IsBold = true;
    } else if (tag.Name == "u") {
        m_next.IsUnderlined = true;
    } else if (tag.Name == "br") {
        Append('\n');
    } else if (tag.Name == "noparse") {
        m_isPlain = true;
    } else if (tag.Name == "sprite") {
        AddSprite(tag);
    } else if (tag.Name == "link") {
        m_next.Link = static_cast<int>(m_layout.m_links.size());
        m_layout.m_links.emplace_back(tag.Value);
    } else if (tag.Name == "color" || tag.Name.starts_with('#')) {
        const std::optional<Color> color = ParseColor(tag.Name == "color" ? tag.Value : tag.Name);
        if (!color) return false;
        m_colors.push_back(color);
        m_next.Color = color;
    } else if (tag.Name == "size") {
        // Percentages and signed values go by the size of the look, not the size around the tag:
        // with 36, 50% gives 18, +10 gives 46 and -50% gives 18. Only em goes by the current size.
        std::optional<float> size = Length(tag.Value, m_look.Size);
        if (!size) return false;
        if (tag.Value.starts_with('+') || tag.Value.starts_with('-')) *size += m_look.Size;
        m_next.Size = std::clamp(*size, 0.0f, 2000.0f);
        m_sizes.push_back(m_next.Size);
    } else if (tag.Name == "voffset") {
        const std::optional<float> rise = Length(tag.Value, m_next.Size);
        if (!rise) return false;
        m_next.Rise = *rise;
    } else if (tag.Name == "space") {
        const std::optional<float> width = Length(tag.Value, m_next.Size);
        if (!width) return false;
        // A blank whose width is replaced, so a line can break behind it as behind any other
        // blank.
        Append(' ');
        m_layout.m_characters.back().Advance = *width;
    } else if (tag.Name == "pos" || tag.Name == "line-height") {
        const std::optional<float> length = Length(tag.Value, m_next.Size);
        if (!length) return false;
        (tag.Name == "pos" ? m_layout.m_places : m_layout.m_lineHeights).emplace_back(at, *length);
    } else {
        return false;
    }
    return true;
}

bool TextTags::Close(std::string_view name) {
    if (name == "b") {
        // Stops at 0, so a stray closing tag does not cancel a later opening one.
        m_bold = std::max(m_bold - 1, 0);
        m_next.IsBold = m_bold > 0 || m_look.IsBold;
    } else if (name == "u") {
        m_next.IsUnderlined = false;
    } else if (name == "link") {
        m_next.Link = -1;
    } else if (name == "color") {
        m_next.Color = Pop(m_colors, {});
    } else if (name == "size") {
        m_next.Size = Pop(m_sizes, m_look.Size);
    } else if (name == "voffset") {
        m_next.Rise = 0;
    } else if (name == "line-height") {
        m_layout.m_lineHeights.emplace_back(static_cast<int>(m_layout.m_characters.size()), 0.0f);
    } else {
        // These have nothing to undo but are known, so they vanish instead of showing as text.
        return name == "br" || name == "noparse" || name == "sprite" || name == "pos" || name == "space";
    }
    return true;
}

void TextTags::AddSprite(const Tag& tag) {
    const std::string_view name = Attribute(tag.Attributes, "name");
    const auto sprite = FindSprite(name.empty() ? tag.Value : name);
    const std::optional<Color> color = ParseColor(Attribute(tag.Attributes, "color"));
    const Vector2 size = sprite ? sprite->Size() : Vector2(1);

    TextCharacter character = m_next;
    // Codes count up, so two sprites in a text differ even when they show the same picture.
    character.Code = kFirstSprite + m_sprites++;
    character.IsSprite = true;
    character.Sprite = sprite;
    // Set even when the tag names no colour, so that neither a color tag around it nor the text's
    // own colour tints the picture. The alpha still applies in Draw.
    character.Color = color.value_or(Color{});
    // A picture 20 by 10 at size 10 becomes 20 wide. A height of 0 cannot be divided by and gives
    // a square.
    character.Advance = size.y > 0 ? m_next.Size * size.x / size.y : m_next.Size;
    m_layout.m_characters.push_back(std::move(character));
}

void TextTags::Append(char32_t code) {
    m_next.Code = code;
    // Draw picks the font by IsBold as well, so the advance has to come from the same one.
    Font& font = m_look.Face.Of(m_next.IsBold);
    m_next.Advance =
        code == '\n' ? 0
                     : font.Advance(code == '\t' ? U' ' : code, m_next.Size) * (code == '\t' ? 4.0f : 1.0f);
    m_layout.m_characters.push_back(m_next);
}

std::optional<float> TextTags::Length(std::string_view value, float whole) const {
    // from_chars reads a minus but no plus.
    if (value.starts_with('+')) value.remove_prefix(1);
    float number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // The negated comparison also turns away nan, which from_chars accepts. 1e9 is beyond the
    // limit, so <size=1e9> stays text.
    if (error != std::errc() || !(std::abs(number) < 1e5f)) return std::nullopt;
    const std::string_view unit = value.substr(end - value.data());
    if (unit == "%") return number / 100 * whole;
    if (unit == "em") return number * m_next.Size;
    if (unit.empty() || unit == "px") return number;
    return std::nullopt;
}

}  // namespace zarn
