#include "program/DataFolder.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <system_error>
#include <utility>

#include "platform/device/Files.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

std::error_code ReasonOf(const IOException& failure) {
    try {
        std::rethrow_exception(failure.Cause());
    } catch (const std::system_error& reason) {
        return reason.code();
    }
}

/// Makes the folder where it is missing, and tells what keeps files from being written there: that is tried,
/// as a full disk says that it may be written to.
std::error_code TryForWriting(const fs::path& folder) {
    constexpr std::size_t kUsualSize = 64 << 10;
    // Another one may start in the same moment.
    const fs::path trial = folder / fmt::format("trial-{}", getpid());
    try {
        WriteFile(trial, std::string(kUsualSize, ' '));
        fs::remove(trial);
        return {};
    } catch (const IOException& failure) {
        return ReasonOf(failure);
    }
}

/// Only its owner can look into it.
fs::path MakeTemporaryFolder() {
    std::string name = fs::temp_directory_path() / "zarn-XXXXXX";
    if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), "No temporary folder");
    return name;
}

/// What cannot be read is left behind.
void CopyFiles(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::recursive_directory_iterator entry(from, fs::directory_options::skip_permission_denied, error);
    for (; entry != fs::recursive_directory_iterator(); entry.increment(error)) {
        if (!entry->is_regular_file(error)) continue;
        if (const auto bytes = ReadFile(*entry))
            WriteFile(to / entry->path().lexically_relative(from), *bytes);
    }
}

}  // namespace

// The other constructor comes first, so that the destructor runs even where the copying fails.
DataFolder::DataFolder(fs::path wanted, bool mayBeForgotten) : DataFolder() {
    m_path = std::move(wanted);
    const std::error_code error = TryForWriting(m_path);
    if (!error) return;
    const std::string reason =
        fmt::format("Nothing can be kept in {}: {}.", m_path.string(), error.message());
    if (!mayBeForgotten) throw IOException(reason);
    fmt::print(stderr, "{} This run will be forgotten.\n", reason);
    const fs::path original = std::exchange(m_path, MakeTemporaryFolder());
    m_isTemporary = true;
    CopyFiles(original, m_path);
}

void DataFolder::Claim() {
    m_claim = open((m_path / "claim").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (m_claim >= 0 && flock(m_claim, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        throw IOException(fmt::format(
            "{} is in use: another game runs in that folder. --data FOLDER gives this one its own.",
            m_path.string()));
    }
}

DataFolder::~DataFolder() {
    if (m_claim >= 0) close(m_claim);
    std::error_code ignored;
    if (m_isTemporary) fs::remove_all(m_path, ignored);
}

}  // namespace zarn
