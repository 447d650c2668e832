#pragma once
#include <atomic>
#include <mutex>
#include <string>
#include <string_view>

namespace zarn {

/// A file that is written on a background thread shared by all of them, so that whoever writes never waits
/// for the disk. The text is in the file a moment later, at the latest when this object is gone, when the
/// process ends, or when it crashes (see CrashReports).
class BackgroundFile {
 public:
    /// Takes over an open file descriptor.
    explicit BackgroundFile(int descriptor);
    ~BackgroundFile();
    BackgroundFile(const BackgroundFile&) = delete;

    /// Any thread may write; the texts of one call stay together.
    void Write(std::string_view text, std::string_view more = {}, std::string_view last = {});

    /// Returns when all that was written to any file is in it, or after a second. Safe in a signal handler.
    static void FlushAll() noexcept;

 private:
    friend class BackgroundWriter;
    /// Called by one thread at a time.
    void WritePending();

    int m_descriptor;
    std::mutex m_lock;
    std::string m_pending;
    std::string m_writing;
};

}  // namespace zarn
