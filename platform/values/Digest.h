#pragma once
#include <string>
#include <string_view>

namespace zarn {

/// The SHA-256 digest of the bytes, as 64 lower-case hexadecimal digits.
std::string Sha256(std::string_view bytes);
/// The 16 bytes of the MD5 digest.
std::string Md5(std::string_view bytes);

}  // namespace zarn
