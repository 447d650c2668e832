/*
 * Turns Arabic text into letter forms and an order that a plain left-to-right renderer can draw.
 * ShapeArabic cuts the text at line breaks and ShapedLine handles each piece: marks are dropped,
 * tags are swapped for one placeholder unit each, letters are joined, the line is reordered and
 * the tags return. Joining has to come before reordering, since ICU picks a letter's form from its
 * neighbours in reading order.
 */
#include "platform/ui/text/ArabicShaping.h"

#include <unicode/ubidi.h>
#include <unicode/ushape.h>

#include "platform/values/Utf16.h"

namespace zarn {
namespace {

/// Stands for a tag while the line is turned; it has no direction of its own.
constexpr char16_t kTagMark = 0xFFFC;

bool IsDiacritic(char16_t unit) { return (unit >= 0x064B && unit <= 0x0652) || unit == 0x0670; }

std::vector<std::u16string> TakeTags(std::u16string& line) {
    std::vector<std::u16string> tags;
    // A tag shrinks to one unit, so the search goes on right behind it: <b>ab</b> becomes mark, a,
    // b, mark. A < without a > stays as text.
    for (std::size_t start = line.find(u'<'); start != line.npos; start = line.find(u'<', start + 1)) {
        const std::size_t end = line.find(u'>', start);
        if (end == line.npos) break;
        tags.push_back(line.substr(start, end - start + 1));
        line.replace(start, end - start + 1, 1, kTagMark);
    }
    return tags;
}

/// In their old order, so that each still opens before it closes.
void PutTagsBack(std::u16string& line, const std::vector<std::u16string>& tags) {
    std::size_t at = 0;
    for (const std::u16string& tag : tags) {
        at = line.find(kTagMark, at);
        if (at == line.npos) return;
        line.replace(at, 1, tag);
        at += tag.size();
    }
}

std::u16string Joined(const std::u16string& line) {
    std::u16string joined(line.size(), u' ');
    UErrorCode error = U_ZERO_ERROR;
    const int size = static_cast<int>(line.size());
    // Lam and alef can merge into one unit, so the result may be shorter than the line.
    joined.resize(u_shapeArabic(line.data(), size, joined.data(), size, U_SHAPE_LETTERS_SHAPE, &error));
    return U_SUCCESS(error) ? joined : line;
}

std::u16string Turned(const std::u16string& line) {
    std::u16string turned(line.size(), u' ');
    UErrorCode error = U_ZERO_ERROR;
    const int size = static_cast<int>(line.size());
    const icu::LocalUBiDiPointer directions(ubidi_open());
    // The first letter with a direction decides that of the line; without one it runs left to
    // right.
    ubidi_setPara(directions.getAlias(), line.data(), size, UBIDI_DEFAULT_LTR, nullptr, &error);
    turned.resize(
        ubidi_writeReordered(directions.getAlias(), turned.data(), size, UBIDI_DO_MIRRORING, &error));
    return U_SUCCESS(error) ? turned : line;
}

std::string ShapedLine(std::string_view text) {
    std::u16string line = ToUtf16(text);
    // A kTagMark that came with the text would be taken for a tag by PutTagsBack and shift the
    // tags.
    std::erase_if(line, [](char16_t unit) { return IsDiacritic(unit) || unit == kTagMark; });
    const std::vector<std::u16string> tags = TakeTags(line);
    line = Turned(Joined(line));
    PutTagsBack(line, tags);
    return FromUtf16(line);
}

}  // namespace

std::string ShapeArabic(std::string_view text) {
    std::string shaped;
    for (std::size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
        shaped += ShapedLine(text.substr(0, end)) + '\n';
    }
    return shaped + ShapedLine(text);
}

}  // namespace zarn
