#pragma once
#include <string>
#include <string_view>

#include "core/json/Json.h"
#include "core/logging/HVException.h"
#include "core/reports/ErrorData.h"

namespace zarn {

HV_EXCEPTION(ErrorSerializerException, HVException, "ErrorSerializerException");
/// The data is damaged in a way that is to be expected, as by a write that was cut short.
HV_EXCEPTION(ErrorSerializerIgnoreException, ErrorSerializerException, "ErrorSerializerIgnoreException");

/// Parameter lists as JSON objects.
namespace JsonParamsPairSerializer {

/// Numbers and truth values become such; the name of a date gets a "$" in front.
JSON SerializeToJson(const ParamsPairList& parameters);
/// Members that are lists or objects are left out.
ParamsPairList DeserializeFromJson(const JSON& object);

inline std::string SerializeToJsonString(const ParamsPairList& parameters) {
    return JsonUtils::Serialize(SerializeToJson(parameters));
}
inline ParamsPairList DeserializeFromJsonString(std::string_view text) {
    return DeserializeFromJson(JsonUtils::Deserialize(text));
}

}  // namespace JsonParamsPairSerializer

/// Reports as they are sent to the event service and kept on the device: a JSON object of their parameters
/// and log lines, compressed.
namespace ErrorSerializer {

/// Goes up when older readers would not understand a stored report.
inline constexpr std::uint8_t SerializationVersion = 1;

std::string Serialize(const ErrorData& error);
/// Throws ErrorSerializerIgnoreException.
ErrorData Deserialize(std::string_view bytes);

}  // namespace ErrorSerializer
}  // namespace zarn
