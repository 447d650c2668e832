/*
 * Turns an event into compressed JSON and back. Serialize writes the parameters, type and category
 * together with a flag for the build, which Deserialize does not read. Both directions share the
 * member names below, so a change to one of them makes bytes written earlier unreadable.
 */
#include "core/analytics/EventSerializer.h"

#include "core/app/ApplicationUtils.h"
#include "core/reports/CompressedJson.h"
#include "core/reports/ErrorSerializer.h"

namespace zarn {
namespace {

constexpr const char* PARAM_NAME_OBFUSCATION_STATE = "ObfuscationState";
constexpr const char* PARAM_NAME_PARAMETERS = "Parameters";
constexpr const char* PARAM_NAME_EVENT_TYPE = "EventType";
constexpr const char* PARAM_NAME_EVENT_CATEGORY = "EventCategory";

// Throws for a name the enum does not have, as value() does on an empty optional; Deserialize
// relies on that.
template <NamedEnum E>
E ReadName(const JSON& object, const char* member) {
    return EnumFromName<E>(JsonUtils::ToString(object, member)).value();
}

}  // namespace

std::string EventSerializer::Serialize(const EventData& event) {
    JSON object = JSON::object();
    object[PARAM_NAME_OBFUSCATION_STATE] = ApplicationUtils::IsObfuscated() ? 1 : 0;
    object[PARAM_NAME_PARAMETERS] = JsonParamsPairSerializer::SerializeToJson(event.Parameters);
    object[PARAM_NAME_EVENT_TYPE] = EnumText(event.Type);
    object[PARAM_NAME_EVENT_CATEGORY] = EnumText(event.Category);
    return CompressedJson::Write(object);
}

EventData EventSerializer::Deserialize(std::string_view bytes) {
    // Whatever fails here, be it decompression, a missing member or an unknown name, leaves as one
    // exception type with the cause inside.
    try {
        JSON object = CompressedJson::Read(bytes);
        return {
            ReadName<ClientEventName>(object, PARAM_NAME_EVENT_TYPE),
            ReadName<ClientEventCategory>(object, PARAM_NAME_EVENT_CATEGORY),
            JsonParamsPairSerializer::DeserializeFromJson(JsonUtils::ToJSON(object, PARAM_NAME_PARAMETERS))};
    } catch (const std::exception&) {
        throw ErrorSerializerIgnoreException("Error while deserializing of event data",
                                             std::current_exception());
    }
}

}  // namespace zarn
