#pragma once
#include <string>
#include <string_view>

#include "core/json/Json.h"

/// How reports and events travel and are stored: the JSON text as raw DEFLATE data.
namespace zarn::CompressedJson {

/// What holds more text is refused.
inline constexpr std::size_t UNZIPPED_BUFFER_MAX_CAPACITY = 524288;

std::string Write(const JSON& object);
/// Text that is no object gives one without members. Throws ErrorSerializerIgnoreException.
JSON Read(std::string_view bytes);

}  // namespace zarn::CompressedJson
