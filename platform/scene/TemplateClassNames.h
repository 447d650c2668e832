#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace zarn {

/// The names by which template files know the classes of a namespace, such as "zarn::view".
std::vector<std::string> TemplateClassNames(std::string_view inNamespace);

}  // namespace zarn
