#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace zarn {

/// The picture of a character: how much of each pixel it covers, and where that lies from its origin on the
/// base line. `Top` counts upwards.
struct Glyph {
    int Left = 0, Top = 0, Width = 0, Height = 0;
    std::vector<std::uint8_t> Coverage;
};

/// A typeface. Sizes are those of its em square; all measures grow evenly with the size, so a text takes up
/// the same place on every screen.
class Font {
 public:
    /// Throws when there is no such font file.
    explicit Font(const std::string& path);
    ~Font();
    Font(const Font&) = delete;

    static Font& Regular();
    static Font& Bold();
    /// The one font of that file. Characters that it lacks are those of Regular(), or of a font that has what
    /// only players write, such as emoji and Chinese.
    static Font& Open(const std::string& path);

    /// Fonts of icons name their characters; 0 for a name that is not there.
    char32_t CharacterNamed(std::string_view name) const;

    /// How far the next character stands from this one.
    float Advance(char32_t character, float size);
    float Ascent(float size) const { return m_ascent * size; }
    float Descent(float size) const { return m_descent * size; }
    float LineHeight(float size) const { return m_lineHeight * size; }

    /// The character for a pen that stands `quarter` quarters of a pixel to the right of a whole one.
    const Glyph& GetGlyph(char32_t character, int pixelSize, int quarter = 0);

 private:
    struct Face;
    static constexpr char32_t kCommon = 0x500;  // Latin, Greek and Cyrillic are found without a search

    /// Digits are those that stand on the line and are equally wide, where the font has several kinds.
    unsigned GlyphIndex(char32_t character) const;
    /// This font, or the one that has the character in its place.
    Font& Having(char32_t character);
    float MeasureAdvance(char32_t character);
    std::unique_ptr<Glyph> Render(char32_t character, int pixelSize, int quarter);

    std::unique_ptr<Face> m_face;
    float m_ascent = 0, m_descent = 0, m_lineHeight = 0;
    std::vector<float> m_commonAdvances;
    std::unordered_map<char32_t, float> m_advances;
    /// By size; each holds the common characters in four positions.
    std::vector<std::vector<std::unique_ptr<Glyph>>> m_commonGlyphs;
    std::unordered_map<std::uint64_t, std::unique_ptr<Glyph>> m_glyphs;
};

/// The two weights in which a text is written.
struct Typeface {
    Font* Regular = &Font::Regular();
    Font* Bold = &Font::Bold();

    Font& Of(bool isBold) const { return isBold ? *Bold : *Regular; }
    friend bool operator==(const Typeface&, const Typeface&) = default;
};

}  // namespace zarn
