/*
 * Converts reports to compressed JSON and back. Only the parameters and the log lines are written;
 * the other fields of a report are rebuilt from parameters with fixed names, so a report that
 * lacks one of these cannot be read again. Parameters hold their values as text with a type, and
 * the JSON type, or a mark in the name of a date, carries that type through the round trip.
 */
#include "core/reports/ErrorSerializer.h"

#include <cmath>

#include "core/parameters/ParamNames.h"
#include "core/reports/CompressedJson.h"
#include "core/time/DateText.h"
#include "core/values/ParseLoosely.h"
#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

// JSON has no type for dates, so the name has to tell them from other texts.
constexpr char kDateMark = '$';
constexpr std::string_view kDatePattern = "yyyy.MM.dd HH:mm:ss";
constexpr const char* kLogHistory = "LogHistory";

// A value that does not fit its declared type is written as text and not lost, as when a number
// has been masked as "***".
JSON ToJson(const ParamsPair& pair) {
    if (pair.Type == ParamsPair::TYPE_INTEGER) {
        if (const auto number = ParseNumber<std::int64_t>(pair.Value)) return *number;
    }
    if (pair.Type == ParamsPair::TYPE_DOUBLE) {
        // JSON cannot express infinity or NaN, so these stay text.
        if (const auto number = ParseNumber<double>(pair.Value); number && std::isfinite(*number))
            return *number;
    }
    if (pair.Type == ParamsPair::TYPE_BOOLEAN) {
        if (const auto truth = ParseLoosely<bool>(pair.Value)) return *truth;
    }
    return pair.Value;
}

/// Reads the parameters that become fields of a report.
struct FieldReader {
    const ParamsPairList& Parameters;

    const std::string& Value(const std::string& name) const {
        const ParamsPair* pair = Parameters.TryGetParameter(name);
        if (!pair) {
            throw ErrorSerializerIgnoreException("Json key is not found in error data",
                                                 {{CEParamNameS::KeyName, name}});
        }
        return pair->Value;
    }
    const std::string& FilledText(const std::string& name) const {
        const std::string& value = Value(name);
        if (value.empty()) throw ErrorSerializerIgnoreException("Invalid json string value");
        return value;
    }
    // The value is text even if it was a JSON number, so it is parsed here once more.
    int Int(const std::string& name) const { return Check(name, "Int32", ParseNumber<int>(Value(name))); }
    DateTime Date(const std::string& name) const {
        return Check(name, "DateTime", ParseDate(Value(name), kDatePattern));
    }

 private:
    template <class T>
    T Check(const std::string& name, std::string_view kind, const std::optional<T>& value) const {
        if (value) return *value;
        throw ErrorSerializerIgnoreException(
            "Invalid json value",
            {{CEParamNameS::KeyName, name}, {CEParamNameS::Text, Value(name)}, {CEParamNameS::Class, kind}});
    }
};

// Needs eight parameters and leaves them in the list as well. The log lines are not among them;
// Deserialize adds those.
ErrorData FromParameters(ParamsPairList parameters) {
    const FieldReader fields{parameters};
    ErrorData error;
    error.ObfuscationState = static_cast<std::int8_t>(fields.Int("EpObfuscationState"));
    error.ErrorId = fields.FilledText("EpErrorId");
    error.Level = static_cast<DebugLevel>(fields.Int("EpErrorLevel"));
    error.ClientTime = fields.Date("EpClientTime");
    error.GameSessionId = fields.FilledText("CpGameSessionId");
    error.ErrorIndex = fields.Int("EpErrorIndex");
    error.BuildVersion = fields.FilledText("CpClientBundleVersion");
    error.Platform = fields.FilledText("CpPlatform");
    // Has to come last, as `fields` reads from this list until then.
    error.Parameters = std::move(parameters);
    return error;
}

}  // namespace

JSON JsonParamsPairSerializer::SerializeToJson(const ParamsPairList& parameters) {
    JSON object = JSON::object();
    for (const ParamsPair& pair : parameters) {
        // Of two parameters with the same name, the later one replaces the earlier.
        object[pair.Type == ParamsPair::TYPE_DATE ? kDateMark + pair.Key : pair.Key] = ToJson(pair);
    }
    return object;
}

ParamsPairList JsonParamsPairSerializer::DeserializeFromJson(const JSON& object) {
    ParamsPairList parameters;
    for (const auto& [name, value] : object.items()) {
        // For a name without any other character the search finds nothing; the minimum then gives
        // an empty key where substr would throw.
        const std::string key = name.substr(std::min(name.find_first_not_of(kDateMark), name.size()));
        // The log lines are a list in the same object and are passed over here.
        if (name.empty() || value.is_structured()) continue;
        if (value.is_string()) {
            const std::string& text = value.get_ref<const std::string&>();
            // A date needs both the mark and a text that fits the pattern. A marked text that is
            // no date becomes a string without its mark, and an unmarked date stays a string.
            const bool isDate = name.starts_with(kDateMark) && ParseDate(text, kDatePattern);
            parameters.emplace_back(key, text, isDate ? ParamsPair::TYPE_DATE : ParamsPair::TYPE_STRING);
        } else if (value.is_boolean()) {
            parameters.Add(key, value.get<bool>());
        } else if (value.is_number_float()) {
            parameters.Add(key, value.get<double>());
        } else if (value.is_number()) {
            parameters.Add(key, value.get<std::int64_t>());
        } else {
            // A null becomes an empty string, so its name is kept.
            parameters.emplace_back(key, "", ParamsPair::TYPE_STRING);
        }
    }
    return parameters;
}

std::string ErrorSerializer::Serialize(const ErrorData& error) try {
    JSON object = JsonParamsPairSerializer::SerializeToJson(error.Parameters);
    // Set after the parameters, so a parameter of this name would give way to the log lines.
    object[kLogHistory] = error.LogHistory;
    return CompressedJson::Write(object);
} catch (const std::exception&) {
    // The original failure travels along as the cause. This is not the "ignore" kind: failing to
    // write is unexpected, unlike reading damaged data.
    throw ErrorSerializerException("Error while serializing of error data", std::current_exception());
}

ErrorData ErrorSerializer::Deserialize(std::string_view bytes) {
    try {
        const JSON object = CompressedJson::Read(bytes);
        ErrorData error = FromParameters(JsonParamsPairSerializer::DeserializeFromJson(object));
        // Taken from the JSON object itself, since the parameter list has left it out.
        error.LogHistory = JsonUtils::ToArray(object, kLogHistory);
        return error;
    } catch (const std::exception&) {
        // Failures of decompression, parsing and missing fields all end up here, so callers meet a
        // single type of exception.
        throw ErrorSerializerIgnoreException("Error while deserializing of error data",
                                             std::current_exception());
    }
}

}  // namespace zarn
