/*
 * Loads font files through FreeType, turns their measures into fractions of the em square and
 * renders characters into coverage bytes. Advance and GetGlyph look into the font's caches first
 * and fall back to MeasureAdvance and Render, which ask Having for a font that has the character
 * and hand the call over when that is another one. The result still lands in the cache of the font
 * that was asked first.
 */
#include "platform/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

constexpr const char* kFolder = "/usr/share/fonts/truetype/dejavu/";
constexpr const char* kBehindRegular[] = {"/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf",
                                          "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf"};
constexpr int kLargestCommonSize = 128;

}  // namespace

// The handle goes before the library that it belongs to. Either may still be null when opening has
// failed halfway, hence the checks.
struct Font::Face {
    FT_Library Library = nullptr;
    FT_Face Handle = nullptr;
    ~Face() {
        if (Handle) FT_Done_Face(Handle);
        if (Library) FT_Done_FreeType(Library);
    }
};

// Minus one marks an advance as not measured yet. When the body throws, m_face is already built,
// so its destructor still runs.
Font::Font(const std::string& path) : m_face(std::make_unique<Face>()), m_commonAdvances(kCommon, -1.0f) {
    if (FT_Init_FreeType(&m_face->Library) != 0 ||
        FT_New_Face(m_face->Library, path.c_str(), 0, &m_face->Handle) != 0) {
        throw ArgumentException("There is no font " + path);
    }
    const FT_Face face = m_face->Handle;
    const auto em = static_cast<float>(face->units_per_EM);
    m_ascent = static_cast<float>(face->ascender) / em;
    m_descent = static_cast<float>(-face->descender) / em;
    m_lineHeight = static_cast<float>(face->height) / em;
}

Font::~Font() = default;

Font& Font::Regular() {
    static Font font(std::string(kFolder) + "DejaVuSans.ttf");
    return font;
}

Font& Font::Bold() {
    static Font font(std::string(kFolder) + "DejaVuSans-Bold.ttf");
    return font;
}

Font& Font::Open(const std::string& path) {
    static std::unordered_map<std::string, Font> fonts;
    // try_emplace builds the font in its place, and only for a new path. References into the map
    // stay valid as it grows, so callers may keep the result.
    return fonts.try_emplace(path, path).first->second;
}

char32_t Font::CharacterNamed(std::string_view name) const {
    const FT_Face face = m_face->Handle;
    const FT_UInt wanted = FT_Get_Name_Index(face, std::string(name).c_str());
    FT_UInt index = 0;
    // The walk ends with index and character both 0. A name that is not there gives a wanted index
    // of 0, which no character on the way has, so it runs to that end too.
    FT_ULong character = FT_Get_First_Char(face, &index);
    while (index != 0 && index != wanted) character = FT_Get_Next_Char(face, character, &index);
    return static_cast<char32_t>(character);
}

unsigned Font::GlyphIndex(char32_t character) const {
    constexpr const char* kTabularDigits[] = {"zero.tf", "one.tf", "two.tf",   "three.tf", "four.tf",
                                              "five.tf", "six.tf", "seven.tf", "eight.tf", "nine.tf"};
    const bool isDigit = character >= '0' && character <= '9';
    const unsigned tabular = isDigit ? FT_Get_Name_Index(m_face->Handle, kTabularDigits[character - '0']) : 0;
    return tabular != 0 ? tabular : FT_Get_Char_Index(m_face->Handle, character);
}

Font& Font::Having(char32_t character) {
    if (GlyphIndex(character) != 0) return *this;
    if (Regular().GlyphIndex(character) != 0) return Regular();
    for (const char* path : kBehindRegular) {
        if (Font& font = Open(path); font.GlyphIndex(character) != 0) return font;
    }
    // Shows glyph 0 of Regular() for a character that none of them has. Regular() itself gets
    // itself back here, which ends the handing over in MeasureAdvance and Render.
    return Regular();
}

float Font::MeasureAdvance(char32_t character) {
    if (Font& font = Having(character); &font != this) return font.MeasureAdvance(character);
    const FT_Face face = m_face->Handle;
    // Unscaled, the advance comes in units of the em square, so one value serves for all sizes.
    if (FT_Load_Glyph(face, GlyphIndex(character), FT_LOAD_NO_SCALE) != 0) return 0;
    return static_cast<float>(face->glyph->advance.x) / static_cast<float>(face->units_per_EM);
}

float Font::Advance(char32_t character, float size) {
    if (character < kCommon) {
        float& known = m_commonAdvances[character];
        if (known < 0) known = MeasureAdvance(character);
        return known * size;
    }
    const auto found = m_advances.find(character);
    if (found != m_advances.end()) return found->second * size;
    return (m_advances[character] = MeasureAdvance(character)) * size;
}

std::unique_ptr<Glyph> Font::Render(char32_t character, int pixelSize, int quarter) {
    if (Font& font = Having(character); &font != this) return font.Render(character, pixelSize, quarter);
    // A failure below gives this empty glyph instead of null, so GetGlyph keeps it and does not
    // try again.
    auto glyph = std::make_unique<Glyph>();
    const FT_Face face = m_face->Handle;
    // Hints pull the outline to whole pixels in height only, which keeps small text sharp and evenly spaced.
    if (FT_Set_Pixel_Sizes(face, 0, pixelSize) != 0 ||
        FT_Load_Glyph(face, GlyphIndex(character), FT_LOAD_TARGET_LIGHT) != 0 ||
        face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
        return glyph;
    }
    // Outlines count in 64ths of a pixel: a quarter of 3 shifts by 48, which is 0.75 pixels. It
    // has to happen before the outline is rendered.
    FT_Outline_Translate(&face->glyph->outline, quarter * 16, 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return glyph;

    const FT_Bitmap& bitmap = face->glyph->bitmap;
    glyph->Left = face->glyph->bitmap_left;
    glyph->Top = face->glyph->bitmap_top;
    glyph->Width = static_cast<int>(bitmap.width);
    glyph->Height = static_cast<int>(bitmap.rows);
    glyph->Coverage.reserve(static_cast<std::size_t>(glyph->Width) * glyph->Height);
    for (int y = 0; y < glyph->Height; ++y) {
        const unsigned char* row = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
        glyph->Coverage.insert(glyph->Coverage.end(), row, row + glyph->Width);
    }
    return glyph;
}

const Glyph& Font::GetGlyph(char32_t character, int pixelSize, int quarter) {
    pixelSize = std::clamp(pixelSize, 1, 1000);
    std::unique_ptr<Glyph>* place = nullptr;
    if (character < kCommon && pixelSize < kLargestCommonSize) {
        if (m_commonGlyphs.empty()) m_commonGlyphs.resize(kLargestCommonSize);
        auto& ofSize = m_commonGlyphs[pixelSize];
        if (ofSize.empty()) ofSize.resize(kCommon * 4);
        place = &ofSize[character * 4 + quarter];
    } else {
        // The character has the upper 32 bits, the size starts at bit 2 and the quarter, from 0 to
        // 3, fills the lowest two: size 200 at quarter 3 gives 803 there.
        place = &m_glyphs[static_cast<std::uint64_t>(character) << 32 | pixelSize << 2 | quarter];
    }
    // Glyphs live behind pointers, so a growing cache leaves their addresses alone.
    // Painter::DrawGlyph relies on that when it puts the address into a fingerprint.
    if (!*place) *place = Render(character, pixelSize, quarter);
    return **place;
}

}  // namespace zarn
