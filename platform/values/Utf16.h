#pragma once
#include <string>
#include <string_view>

namespace zarn {

// Texts are held in UTF-8, while the wire, and every rule that counts or cuts characters, speaks of UTF-16
// units. A surrogate without its other half survives the way there and back; any other damaged byte becomes
// U+FFFD.

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);

/// Takes one character, a lone surrogate included, off the front of a text that is not empty.
char32_t TakeCodePoint(std::string_view& text);
void AppendCodePoint(std::string& text, char32_t point);

/// The length that rules mean: the count of UTF-16 units.
int Utf16Length(std::string_view text);

/// `length` UTF-16 units from `start` on, or all of the rest. Positions outside the text are moved to its
/// ends.
std::string Utf16Substring(std::string_view text, int start, int length = -1);

}  // namespace zarn
