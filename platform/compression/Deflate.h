#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "platform/values/Exception.h"

// Raw DEFLATE data: no header, no checksum.

namespace zarn {

EXCEPTION(CompressionException, Exception);

/// Appends the compressed input to the output.
void Deflate(std::span<const std::uint8_t> input, std::vector<std::uint8_t>& output);

/// Appends what the input holds; bytes behind its end are ignored. Throws when it is damaged or cut off, and
/// when the output would grow beyond `maxSize`.
void Inflate(std::span<const std::uint8_t> input, std::vector<std::uint8_t>& output, std::size_t maxSize);

}  // namespace zarn
