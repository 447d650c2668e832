#include "platform/device/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <system_error>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

[[noreturn]] void Fail(const std::filesystem::path& path) {
    throw std::system_error(errno, std::generic_category(), path.string());
}

class OpenFile {
 public:
    OpenFile(const std::filesystem::path& path, int flags, Readers readers = Readers::Everybody)
        : m_path(path),
          m_file(open(path.c_str(), flags | O_CLOEXEC, readers == Readers::Owner ? 0600 : 0644)) {
        if (m_file < 0) Fail(path);
    }
    ~OpenFile() { close(m_file); }
    OpenFile(const OpenFile&) = delete;

    void Write(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t count = write(m_file, bytes.data(), bytes.size());
            if (count < 0 && errno != EINTR) Fail(m_path);
            bytes.remove_prefix(std::max<ssize_t>(count, 0));
        }
    }
    /// Makes sure that a power cut finds everything on the disk.
    void Flush() {
        if (fsync(m_file) != 0) Fail(m_path);
    }

 private:
    const std::filesystem::path& m_path;
    const int m_file;
};

}  // namespace

const std::filesystem::path& InstallationFolder() {
    static const std::filesystem::path found = [] {
        const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
        for (auto folder = program.parent_path(); folder.has_relative_path(); folder = folder.parent_path()) {
            if (std::filesystem::is_directory(folder / "client/resources")) return folder;
        }
        throw IOException("No folder above " + program.string() + " holds client/resources");
    }();
    return found;
}

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes;
    for (char chunk[16'384]; file.read(chunk, sizeof chunk), file.gcount() > 0;)
        bytes.append(chunk, file.gcount());
    if (!file.is_open() || file.bad()) return std::nullopt;
    return bytes;
}

std::optional<std::string> ReadFileIfThere(const std::filesystem::path& path) {
    std::optional<std::string> bytes = ReadFile(path);
    std::error_code error;
    const bool isMissing = !bytes && !std::filesystem::exists(path, error) && !error;
    if (!bytes && !isMissing) throw IOException("Reading " + path.string() + " failed");
    return bytes;
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes, Readers readers) {
    const std::filesystem::path folder = path.has_parent_path() ? path.parent_path() : ".";
    const std::filesystem::path draft = path.string() + ".new";
    try {
        std::filesystem::create_directories(folder);
        {
            OpenFile file(draft, O_WRONLY | O_CREAT | O_TRUNC, readers);
            file.Write(bytes);
            file.Flush();
        }
        std::filesystem::rename(draft, path);
        OpenFile(folder, O_RDONLY).Flush();
    } catch (const std::system_error& reason) {
        std::error_code ignored;
        std::filesystem::remove(draft, ignored);  // a full disk needs the room
        throw IOException("Writing " + path.string() + " failed: " + reason.what(), std::current_exception());
    }
}

}  // namespace zarn
