#pragma once
#include <filesystem>
#include <memory>
#include <string_view>

namespace zarn {

class Picture;

/// A map of the content, with its first row at the bottom. Throws for a name that there is not.
std::shared_ptr<Picture> DrawMapFromAbove(std::string_view name);

/// Draws the picture of every map of the content into the folder, and writes the catalog that names them.
void WriteMinimaps(const std::filesystem::path& folder);

}  // namespace zarn
