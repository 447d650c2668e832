/*
 * Reads single fields out of a JSON object and converts them loosely to the type asked for. Get
 * and GetArray look the field up with Field and pass its value, or each element, through Convert,
 * which answers with no value where it cannot convert. GetString builds on Get, while
 * GetInternalJSON hands out the field itself.
 */
#include "client/app/config/remote/CustomParamObjectBase.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "core/values/ParseLoosely.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

// In a JSON value that is no object, find gives end(), so the field counts as missing. A field
// that holds null is found, and Convert then gives it no value.
const JSON* Field(const JSON& json, std::string_view name) {
    const auto found = json.find(name);
    return found == json.end() ? nullptr : &*found;
}

template <class T>
std::optional<T> Convert(const JSON& value) {
    if (value.is_structured() || value.is_null()) return std::nullopt;
    if constexpr (std::same_as<T, std::string>) {
        return value.is_string() ? value.get<std::string>() : value.dump();
    } else {
        if (value.is_string()) return ParseLoosely<T>(value.get_ref<const std::string&>());
        if (value.is_boolean()) return static_cast<T>(value.get<bool>());
        // As a bool, 0 is false and any other number true, even 0.5. For whole numbers nearbyint
        // takes halves to the even neighbour in the default rounding mode: 2.5 becomes 2 and 3.5
        // becomes 4.
        if constexpr (std::same_as<T, bool> || std::floating_point<T>) {
            return static_cast<T>(value.get<double>());
        } else {
            // By way of the digits, which says whether the number fits.
            return ParseNumber<T>(value.is_number_float()
                                      ? fmt::format("{:.0f}", std::nearbyint(value.get<double>()))
                                      : value.dump());
        }
    }
}

}  // namespace

template <class T>
std::optional<T> CustomParamObjectBase::Get(const JSON& json, std::string_view fieldName,
                                            const std::function<bool(T)>& filter) {
    const JSON* field = Field(json, fieldName);
    const std::optional<T> value = field ? Convert<T>(*field) : std::nullopt;
    // The filter is asked only about a value that was converted; one it refuses looks the same as
    // a missing field.
    return value && filter && !filter(*value) ? std::nullopt : value;
}

template <class T>
std::optional<std::vector<T>> CustomParamObjectBase::GetArray(const JSON& json, std::string_view fieldName) {
    const JSON* field = Field(json, fieldName);
    if (!field) return std::nullopt;
    std::vector<T> values;
    if (!field->is_array()) return values;
    for (const JSON& item : *field) {
        const std::optional<T> value = Convert<T>(item);
        // One element that cannot be converted costs the whole list: [3, null] gives no value, not
        // [3].
        if (!value) return std::nullopt;
        values.push_back(*value);
    }
    return values;
}

// The templates are defined in this source, so other sources can link only against the types
// listed below. A further type needs its own line.
#define READERS(T)                                                                       \
    template std::optional<T> CustomParamObjectBase::Get(const JSON&, std::string_view,  \
                                                         const std::function<bool(T)>&); \
    template std::optional<std::vector<T>> CustomParamObjectBase::GetArray(const JSON&, std::string_view)
READERS(bool);
READERS(int);
READERS(std::int64_t);
READERS(std::uint64_t);
READERS(float);
READERS(std::string);

Text CustomParamObjectBase::GetString(const JSON& json, std::string_view fieldName) {
    const std::string text = Get<std::string>(json, fieldName).value_or("");
    return text.empty() ? Text() : Text(text);
}

// The result points into the caller's JSON and is valid only as long as that is.
const JSON* CustomParamObjectBase::GetInternalJSON(const JSON& json, std::string_view fieldName) {
    const JSON* field = Field(json, fieldName);
    return field && field->is_object() ? field : nullptr;
}

}  // namespace zarn
