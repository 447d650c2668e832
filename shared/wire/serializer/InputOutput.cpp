/*
 * Turns texts into a count and big-endian UTF-16 units, and back. Both directions treat pure ASCII
 * apart, where a character is one unit and no conversion is needed.
 */
#include "shared/wire/serializer/InputOutput.h"

#include <fmt/format.h>

#include "platform/values/Utf16.h"
#include "shared/wire/records/HolmvikException.h"

namespace zarn {

void Output::writeString(const Text& value) {
    if (!value) return writeInt(-1);
    const std::string& text = value.Str();
    // Bytes from 0x80 on are negative as signed char. Without any, each byte becomes a zero and
    // itself: "A" gives 00 41.
    const bool ascii = std::ranges::all_of(text, [](char c) { return static_cast<signed char>(c) >= 0; });
    if (ascii) {
        writeInt(static_cast<int>(text.size()));
        std::uint8_t* units = m_buffer.Write(static_cast<int>(2 * text.size()));
        for (const char c : text) {
            *units++ = 0;
            *units++ = static_cast<std::uint8_t>(c);
        }
        return;
    }
    const std::u16string units = ToUtf16(text);
    writeInt(static_cast<int>(units.size()));
    for (const char16_t unit : units) writeChar(unit);
}

Text Input::readString() {
    const int count = readInt();
    if (count < 0) return nullptr;
    // Checked before the count is doubled or memory is taken: the largest count needs 65536 bytes,
    // so 2 * count cannot overflow.
    if (count > MAX_STRING_SIZE) {
        throw HolmvikRunTimeException(fmt::format("The string to serialize is too large: {}", count));
    }
    const std::uint8_t* bytes = m_buffer.Read(2 * count);
    std::u16string units(count, u'\0');
    bool ascii = true;
    for (int i = 0; i < count; ++i) {
        units[i] = static_cast<char16_t>(bytes[2 * i] << 8 | bytes[2 * i + 1]);
        ascii = ascii && units[i] < 0x80;
    }
    return ascii ? std::string(units.begin(), units.end()) : FromUtf16(units);
}

}  // namespace zarn
