#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// Texts of numbers and bytes. Malformed hexadecimal or Base64 texts throw FormatException.
namespace zarn::ConvertUtils {

inline std::string IntToStr(int value) { return std::to_string(value); }
/// "12.3K" from 10000 on.
std::string IntToStrWithSuffix(int value);

inline std::span<const std::uint8_t> BytesOf(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

std::string ToHexString(std::span<const std::uint8_t> bytes);
std::string ToHexString(std::string_view text);
/// A last digit without a partner is left out.
std::string FromHexString(std::string_view hexString);
/// "Hex[3]{abc}"
std::string ToFormatHexString(std::string_view text);

std::string ToBase64String(std::span<const std::uint8_t> bytes);
std::string ToBase64String(std::string_view text);
std::string FromBase64String(std::string_view base64String);
/// "Base64[3]{abc}"
std::string ToFormatBase64String(std::string_view text);

constexpr int ToInt(bool value) { return value; }
constexpr std::int8_t ToSByte(bool value) { return value; }

}  // namespace zarn::ConvertUtils
