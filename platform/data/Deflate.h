#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace zarn {

/// Compresses bytes as a bare DEFLATE stream, without the headers of zlib or gzip.
std::string Deflate(std::string_view bytes);

/// The bytes that such a stream holds. Throws FormatException for anything else, and for more than `maxSize`
/// bytes.
std::string Inflate(std::string_view stream, std::size_t maxSize);

}  // namespace zarn
