/*
 * Writes JSON values as text, reads them back and gives access to single members. Writing goes
 * through Write, which calls itself by way of WriteObject and WriteList for nested values and
 * leaves strings and fractions to helpers. Reading never reports an error: a text that cannot be
 * used becomes an empty object. The access functions turn members into plain text through TextOf,
 * which falls back on Serialize for whatever has no simpler form.
 */
#include "core/json/Json.h"

#include <cmath>

#include "core/text/Numbers.h"
#include "core/text/ToText.h"
#include "platform/values/Exception.h"

namespace zarn::JsonUtils {
namespace {

/// Values that lie deeper are left out when a text is read, so that nobody can exhaust the stack with one.
constexpr int kMaxDepth = 100;

void Write(const JSON& value, std::string& text);

std::string Quoted(const std::string& value) {
    return JSON(value).dump(-1, ' ', true, JSON::error_handler_t::replace);
}

void WriteObject(const JSON& object, std::string& text) {
    // The first separator is the opening bracket, later ones are commas. An empty object never
    // enters the loop and so gets both brackets at the end.
    const char* separator = "{";
    for (const auto& [name, value] : object.items()) {
        text += separator + Quoted(name) + ":";
        Write(value, text);
        separator = ",";
    }
    text += object.empty() ? "{}" : "}";
}

void WriteList(const JSON& list, std::string& text) {
    const char* separator = "[";
    for (const JSON& value : list) {
        text += separator;
        Write(value, text);
        separator = ",";
    }
    text += list.empty() ? "[]" : "]";
}

void Write(const JSON& value, std::string& text) {
    if (value.is_object()) {
        WriteObject(value, text);
    } else if (value.is_array()) {
        WriteList(value, text);
    } else if (value.is_string()) {
        text += Quoted(value.get_ref<const std::string&>());
    } else if (value.is_number_float() && std::isfinite(value.get<double>())) {
        text += FractionText(value.get<double>());
    } else {
        // NaN and infinity also end up here, and the library writes them as null.
        text += value.dump();
    }
}

std::string TextOf(const JSON& value) {
    if (value.is_null()) return "";
    if (value.is_string()) return value.get<std::string>();
    if (value.is_boolean()) return ToStringNullable(value.get<bool>());
    if (value.is_number_float()) return ToStringNullable(value.get<double>());
    return Serialize(value);
}

}  // namespace

std::string Serialize(const JSON& value) {
    std::string text;
    Write(value, text);
    return text;
}

JSON Deserialize(std::string_view text) {
    const auto isInReach = [](int depth, JSON::parse_event_t, JSON&) { return depth <= kMaxDepth; };
    // A value that the callback refuses is dropped while the rest is kept. With false as the last
    // argument a syntax error gives a discarded value, which is no object, instead of an
    // exception.
    JSON value = JSON::parse(text, isInReach, false);
    return value.is_object() ? value : JSON::object();
}

std::string ToString(const JSON& object, std::string_view fieldName) {
    const auto member = object.find(fieldName);
    return member == object.end() ? "" : TextOf(*member);
}

JSON& ToJSON(JSON& object, std::string_view fieldName) {
    const auto member = object.find(fieldName);
    if (member == object.end()) return object[std::string(fieldName)] = JSON::object();
    // A null is returned as it is and becomes an object when the caller sets a member in it. The
    // reference holds only until another member is added to the parent, since ordered objects keep
    // their members in a vector.
    if (member->is_object() || member->is_null()) return *member;
    throw InvalidCastException(fmt::format("The member '{}' is not an object", fieldName));
}

std::vector<std::string> ToArray(const JSON& object, std::string_view fieldName) {
    std::vector<std::string> texts;
    const auto member = object.find(fieldName);
    if (member == object.end() || !member->is_array()) return texts;
    // A null in the list becomes an empty text, so positions stay the same.
    for (const JSON& value : *member) texts.push_back(TextOf(value));
    return texts;
}

}  // namespace zarn::JsonUtils
