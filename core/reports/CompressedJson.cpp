/*
 * Turns JSON into compressed bytes and back: writing serializes and then deflates, while reading
 * inflates up to a fixed limit before it parses.
 */
#include "core/reports/CompressedJson.h"

#include "core/reports/ErrorSerializer.h"
#include "core/text/ConvertUtils.h"
#include "platform/compression/Deflate.h"

namespace zarn {

using ConvertUtils::BytesOf;

std::string CompressedJson::Write(const JSON& object) {
    std::vector<std::uint8_t> compressed;
    Deflate(BytesOf(JsonUtils::Serialize(object)), compressed);
    return {compressed.begin(), compressed.end()};
}

JSON CompressedJson::Read(std::string_view bytes) {
    std::vector<std::uint8_t> text;
    try {
        Inflate(BytesOf(bytes), text, UNZIPPED_BUFFER_MAX_CAPACITY);
    } catch (const CompressionException&) {
        throw ErrorSerializerIgnoreException("Error while unzipping of error data", std::current_exception());
    }
    // Valid DEFLATE data can hold no text at all; it is refused here, so the parser is not handed
    // an empty string.
    if (text.empty()) throw ErrorSerializerIgnoreException("Empty unzipped buffer");
    return JsonUtils::Deserialize({reinterpret_cast<const char*>(text.data()), text.size()});
}

}  // namespace zarn
