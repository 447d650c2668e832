#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace zarn {

/// The folder that holds `content/` and `client/resources/`: the nearest one above the running program,
/// wherever it was started from. Throws IOException where there is none.
const std::filesystem::path& InstallationFolder();

/// The bytes of a file; none when there is no such file or it cannot be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// The same for what must never be taken for missing, as it would then be written over: only a file that does
/// not exist gives none. Throws IOException for one that cannot be read.
std::optional<std::string> ReadFileIfThere(const std::filesystem::path& path);

enum class Readers { Everybody, Owner };

/// Writes a file, and the folders above it where they are missing. Whatever happens meanwhile, the file then
/// holds either the old bytes or the new ones. Throws IOException; its cause is the std::system_error that
/// tells a full disk from others.
void WriteFile(const std::filesystem::path& path, std::string_view bytes,
               Readers readers = Readers::Everybody);

}  // namespace zarn
