/*
 * Compresses and unpacks raw DEFLATE data with zlib, appending to a vector that the caller owns.
 * Both directions set up a z_stream, leave its release to a Closing object and let Run turn the
 * coder until it answers something other than Z_OK. The limit covers the whole output, including
 * bytes that were there before the call.
 */
#include "platform/compression/Deflate.h"

#include <fmt/format.h>
#include <zlib.h>

namespace zarn {
namespace {

constexpr int kRaw = -MAX_WBITS;
constexpr std::size_t kChunk = 4096;

/// Runs the coder until it has nothing more to say; returns its last word.
template <class Step>
int Run(z_stream& stream, std::span<const std::uint8_t> input, std::vector<std::uint8_t>& output,
        std::size_t maxSize, Step step) {
    stream.next_in = const_cast<Bytef*>(input.data());
    stream.avail_in = static_cast<uInt>(input.size());
    int result = Z_OK;
    while (result == Z_OK) {
        const std::size_t size = output.size();
        // Room doubles from 4096 bytes on but ends one byte above the limit, so that a result that
        // is too large shows itself. With an empty output and maxSize 5000 the sizes are 4096,
        // then 5001.
        output.resize(std::min(size + std::max(kChunk, size), maxSize + 1));
        stream.next_out = output.data() + size;
        stream.avail_out = static_cast<uInt>(output.size() - size);
        result = step(stream);
        output.resize(output.size() - stream.avail_out);
        if (output.size() > maxSize) {
            throw CompressionException(fmt::format("The data holds more than {} bytes", maxSize));
        }
    }
    return result;
}

struct Closing {
    z_stream& Stream;
    int (*Close)(z_stream*);
    ~Closing() { Close(&Stream); }
};

}  // namespace

void Deflate(std::span<const std::uint8_t> input, std::vector<std::uint8_t>& output) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kRaw, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw CompressionException("The compressor does not start");
    }
    // Run may throw, and zlib's own memory has to be freed then too.
    const Closing closing{stream, &deflateEnd};
    Run(stream, input, output, output.max_size() - 1, [](z_stream& s) { return deflate(&s, Z_FINISH); });
}

void Inflate(std::span<const std::uint8_t> input, std::vector<std::uint8_t>& output, std::size_t maxSize) {
    z_stream stream{};
    if (inflateInit2(&stream, kRaw) != Z_OK) throw CompressionException("The decompressor does not start");
    const Closing closing{stream, &inflateEnd};
    const int result =
        Run(stream, input, output, maxSize, [](z_stream& s) { return inflate(&s, Z_NO_FLUSH); });
    // Input that is cut off ends the loop with Z_BUF_ERROR, as zlib can make no more progress;
    // only Z_STREAM_END means that the data was complete.
    if (result != Z_STREAM_END) throw CompressionException("The compressed data is damaged");
}

}  // namespace zarn
