#pragma once
#include <filesystem>

namespace zarn {

/// Draws the picture of every map of the content into the folder, and writes the catalog that names them.
void WriteMinimaps(const std::filesystem::path& folder);

}  // namespace zarn
