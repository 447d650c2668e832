#pragma once
#include <algorithm>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/values/Letters.h"
#include "platform/values/Text.h"
#include "platform/values/Utf16.h"

namespace zarn::StringUtils {

// Lengths and positions count UTF-16 units.

/// The text cut to the length, with "..." as its last three units; "." where there is no room for them.
std::string NormalizeStringLength(std::string_view str, int maxLength);

/// Cuts the texts of the items so that together they have at most `totalLengthMax` units and none has more
/// than `itemLengthMax`. Short texts leave their room to the long ones. Where there is not one unit for each,
/// the list is emptied. `text` names an item's text: `&ParamsPair::Value`.
template <class T, class Projection = std::identity>
void NormalizeLengthItems(std::vector<T>& items, int itemLengthMax, int totalLengthMax,
                          Projection text = {}) {
    const int count = static_cast<int>(items.size());
    if (count == 0) return;
    const int average = totalLengthMax / count;
    if (average < 1 && count > 1) return items.clear();

    int remaining = totalLengthMax, longCount = 0, longTotal = 0;
    for (T& item : items) {
        const int length = Utf16Length(std::invoke(text, item));
        if (length > average) {
            ++longCount;
            longTotal += length;
        } else {
            remaining -= length;
        }
    }
    if (longTotal > remaining) itemLengthMax = std::min(itemLengthMax, remaining / longCount);
    for (T& item : items) {
        std::string& value = std::invoke(text, item);
        value = NormalizeStringLength(value, itemLengthMax);
    }
}

using zarn::EqualsIgnoringCase;
using zarn::Trim;
bool Contains(std::string_view str, std::string_view subString, bool ignoreCase = false);
/// Whether a reader sees nothing of it: white space of any script, and characters without a width.
bool IsBlank(std::string_view str);
std::string RemoveAll(std::string_view str, std::u16string_view anyOf);
/// The leading part of `source` whose characters stand in `another` in the same order.
std::string FindIntersection(std::string_view source, std::string_view another);
/// Scrambles a text; the same key gives it back.
std::string Xor(std::string_view str, int encryptionKey);
/// The characters for which the font has a glyph.
std::string CheckStringFormat(std::string_view message, const std::function<bool(char16_t)>& hasGlyph);
/// Breaks a text that is longer than a line behind every divider.
std::string WithLineBreak(std::string_view str, std::string_view dividerStr, int maxLineLength);

/// Whether a tag of an HTML page stands anywhere in the text.
bool IsHtml(std::string_view str);
/// Whether a page came where data was expected, as some networks answer. `text` gets the start of the page to
/// report, or the first few characters of the data.
bool IsProviderHtml(std::span<const std::uint8_t> bytes, Text& text);

// For texts that are built piece by piece.

/// Appends the delimiter unless the text is empty.
std::string& AppendDelimiter(std::string& text, std::string_view delimiter);
std::string& AppendLowerCamelCase(std::string& text, std::string_view name);
std::string& AppendUpperCamelCase(std::string& text, std::string_view name);

}  // namespace zarn::StringUtils
