#include "platform/device/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <iterator>
#include <system_error>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

[[noreturn]] void Fail(const std::filesystem::path& path) {
    const std::system_error reason(errno, std::generic_category());
    throw IOException("Writing " + path.string() + " failed: " + reason.what(),
                      std::make_exception_ptr(reason));
}

/// Makes sure that a power cut finds the file, or the folder's entry for it, on the disk.
void Flush(const std::filesystem::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) Fail(path);
    const int result = fsync(file);
    close(file);
    if (result != 0) Fail(path);
}

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(file), {});
    if (!file.is_open() || file.bad()) return std::nullopt;
    return bytes;
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    std::error_code error;
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);
    const std::filesystem::path draft = path.string() + ".new";
    std::ofstream file(draft, std::ios::binary | std::ios::trunc);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    file.close();
    if (!file) Fail(path);
    Flush(draft);
    if (std::rename(draft.c_str(), path.c_str()) != 0) Fail(path);
    if (path.has_parent_path()) Flush(path.parent_path());
}

}  // namespace zarn
