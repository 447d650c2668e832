/*
 * Turns numbers and bytes into short texts and reads hexadecimal and Base64 texts back into bytes
 * held in a std::string. The text overloads view their argument as bytes and pass it to the span
 * overloads, so both give the same result. Nothing is shared between calls, and malformed input
 * ends in a FormatException instead of a partial result.
 */
#include "core/text/ConvertUtils.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include "platform/values/Exception.h"
#include "platform/values/ParseNumber.h"
#include "platform/values/Utf16.h"

namespace zarn::ConvertUtils {

std::string IntToStrWithSuffix(int value) {
    // Negative numbers take this way too, so they are written in full.
    if (value <= 9999) return IntToStr(value);
    // Rounds to the nearest tenth of a thousand, halves up: 12350 gives 123 + 1 = 124, hence
    // "12.4K". Adding the carry after the division keeps values near the largest int from
    // overflowing.
    const int tenths = value / 100 + (value % 100 >= 50);
    return fmt::format("{}.{}K", tenths / 10, tenths % 10);
}

std::string ToHexString(std::span<const std::uint8_t> bytes) {
    return fmt::format("{:02x}", fmt::join(bytes, ""));
}

std::string ToHexString(std::string_view text) { return ToHexString(BytesOf(text)); }

std::string FromHexString(std::string_view hexString) {
    std::string text;
    for (std::size_t i = 0; i + 1 < hexString.size(); i += 2) {
        const std::optional<std::uint8_t> byte = ParseNumber<std::uint8_t>(hexString.substr(i, 2), 16);
        if (!byte) throw FormatException("The text holds a character that is no hexadecimal digit");
        text += static_cast<char>(*byte);
    }
    return text;
}

std::string ToFormatHexString(std::string_view text) {
    return fmt::format("Hex[{}]{{{}}}", Utf16Length(text), text);
}

std::string ToBase64String(std::span<const std::uint8_t> bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // OpenSSL ends it with a zero
    // The call returns the length without the closing zero, so this cuts it off: two bytes need a
    // buffer of 5 and leave 4 characters.
    text.resize(EVP_EncodeBlock(reinterpret_cast<std::uint8_t*>(text.data()), bytes.data(),
                                static_cast<int>(bytes.size())));
    return text;
}

std::string ToBase64String(std::string_view text) { return ToBase64String(BytesOf(text)); }

std::string FromBase64String(std::string_view base64String) {
    // OpenSSL decodes "=" as zero bits wherever it stands.
    const std::size_t digits = std::min(base64String.find('='), base64String.size());
    const std::size_t padding = base64String.size() - digits;
    std::string text(base64String.size() / 4 * 3, '\0');
    const int length = EVP_DecodeBlock(reinterpret_cast<std::uint8_t*>(text.data()),
                                       BytesOf(base64String).data(), static_cast<int>(base64String.size()));
    // OpenSSL itself refuses a length that is no multiple of four. The other two checks refuse
    // "Y===" and a "=" with digits behind it, as in "Y=Jj".
    if (length < 0 || padding > 2 || base64String.find_first_not_of('=', digits) != base64String.npos) {
        throw FormatException("The text is not in Base64");
    }
    // The decoded length counts the bytes that padding stands for: "YWI=" gives 3, less 1 for the
    // "=", which leaves "ab".
    text.resize(length - padding);
    return text;
}

std::string ToFormatBase64String(std::string_view text) {
    return fmt::format("Base64[{}]{{{}}}", Utf16Length(text), text);
}

}  // namespace zarn::ConvertUtils
