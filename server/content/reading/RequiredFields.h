#pragma once
#include <initializer_list>
#include <string_view>

namespace zarn::server {

/// The fields that each record of that class has to fill, as code uses them without asking whether anything
/// is there.
std::initializer_list<std::string_view> RequiredFieldsOf(std::string_view className);

}  // namespace zarn::server
