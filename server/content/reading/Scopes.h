#pragma once
#include <optional>
#include <string_view>
#include <vector>

// Records hold many plain numbers that stand for something: a constant, a text, a kind of unit. The content
// writes names for them. A scope is a set of such names: "Text", a class of entities, or a set of constants.

namespace zarn::server {

inline constexpr std::string_view kTextScope = "Text";

/// The scope in which the names for a field's numbers are looked up; empty for a field that has none.
std::string_view ScopeOf(std::string_view className, std::string_view fieldName);

struct Constant {
    std::string_view Name;
    int Value;
};

/// The constants of a scope; null when it is no set of constants.
const std::vector<Constant>* FindConstants(std::string_view scope);

}  // namespace zarn::server
