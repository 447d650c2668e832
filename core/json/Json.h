#pragma once
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace zarn {

/// A JSON value whose members keep the order in which they were first set.
using JSON = nlohmann::ordered_json;

namespace JsonUtils {

/// The text that the event service gets: without white space, in plain ASCII, fractions with one to seven
/// decimals.
std::string Serialize(const JSON& value);

/// The object that the text holds. Anything else, a cut-off text too, gives an object without members.
JSON Deserialize(std::string_view text);

/// The member as text: empty when it is missing or null.
std::string ToString(const JSON& object, std::string_view fieldName);

/// The object that is the member; a missing one is added. Another kind of value throws InvalidCastException.
JSON& ToJSON(JSON& object, std::string_view fieldName);

/// The texts of a list, one for each member; none when there is no list.
std::vector<std::string> ToArray(const JSON& object, std::string_view fieldName);

}  // namespace JsonUtils
}  // namespace zarn
