/*
 * Turns strings into bare DEFLATE streams and back with zlib, returning a new string each time.
 * Compression is done in a single call into a buffer of sufficient size; unpacking grows its
 * result step by step, since the stream does not tell its size beforehand. In both, a unique_ptr
 * frees zlib's state on every way out.
 */
#include "platform/data/Deflate.h"

#include <zlib.h>

#include <algorithm>
#include <memory>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

constexpr int kBareStream = -MAX_WBITS;

Bytef* Input(std::string_view bytes) {
    return reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));  // zlib only reads it
}

}  // namespace

std::string Deflate(std::string_view bytes) {
    constexpr int kMemoryLevel = 8;
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kBareStream, kMemoryLevel,
                     Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, &deflateEnd);
    // deflateBound gives the most that this input can need, so one call with Z_FINISH completes
    // the stream; total_out then cuts off the unused rest.
    std::string result(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = Input(bytes);
    stream.avail_in = bytes.size();
    stream.next_out = reinterpret_cast<Bytef*>(result.data());
    stream.avail_out = result.size();
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    return result;
}

std::string Inflate(std::string_view bytes, std::size_t maxSize) {
    z_stream stream{};
    if (inflateInit2(&stream, kBareStream) != Z_OK) throw std::bad_alloc();
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);
    stream.next_in = Input(bytes);
    stream.avail_in = bytes.size();
    std::string result;
    int status = Z_OK;
    while (status == Z_OK) {
        const std::size_t size = result.size();
        if (size > maxSize) throw FormatException("The compressed data is larger than allowed");
        // One byte more than allowed may be unpacked, to tell a full result from one too large.
        // With maxSize 20000 the steps are 16384 and 3617 bytes, 20001 together.
        result.resize(size + std::min<std::size_t>(maxSize + 1 - size, 16384));
        stream.next_out = reinterpret_cast<Bytef*>(result.data() + size);
        stream.avail_out = result.size() - size;
        status = inflate(&stream, Z_NO_FLUSH);
        result.resize(result.size() - stream.avail_out);
    }
    if (status != Z_STREAM_END) throw FormatException("The compressed data is damaged");
    // The stream can end in the same step that yields the extra byte; the loop's own check is not
    // reached then.
    if (result.size() > maxSize) throw FormatException("The compressed data is larger than allowed");
    return result;
}

}  // namespace zarn
