#pragma once
#include <string>
#include <string_view>

namespace zarn {

/// Prepares Arabic for a layout that knows only left to right: joins the letters, drops the marks over and
/// under them, and turns each line around. Digits stay as they are, and so do tags and placeholders.
std::string ShapeArabic(std::string_view text);

}  // namespace zarn
