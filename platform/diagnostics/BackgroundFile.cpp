#include "platform/diagnostics/BackgroundFile.h"

#include <semaphore.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <ctime>
#include <thread>
#include <vector>

#include "platform/diagnostics/CrashReports.h"

namespace zarn {
namespace {

constexpr long kNanosecondsPerMillisecond = 1'000'000;
constexpr long kNanosecondsPerSecond = 1'000'000'000;
/// How long texts are collected before they are written together.
constexpr long kRoundNanoseconds = 20 * kNanosecondsPerMillisecond;

void WriteAll(int descriptor, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = write(descriptor, text.data(), text.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return;  // a full disk or a closed console: the text has nowhere else to go
        text.remove_prefix(written);
    }
}

}  // namespace

/// The thread behind all background files. It writes in rounds, and it is never taken down: destructors that
/// run at the very end may still log.
class BackgroundWriter {
 public:
    static BackgroundWriter& Instance() {
        static BackgroundWriter& instance = *new BackgroundWriter;
        return instance;
    }

    void Add(BackgroundFile& file) {
        const std::lock_guard lock(m_lock);
        m_files.push_back(&file);
    }
    void Remove(BackgroundFile& file) {
        const std::lock_guard lock(m_lock);
        std::erase(m_files, &file);
        file.WritePending();
    }
    void WriteRound() {
        const std::lock_guard lock(m_lock);
        for (BackgroundFile* file : m_files) file->WritePending();
    }

    // What FlushAll uses: nothing but atomic numbers and the semaphore.
    static inline std::atomic<bool> s_running = false;
    /// The process is ending and the thread may be gone any moment: texts are written by their callers.
    static inline std::atomic<bool> s_ending = false;
    static inline std::atomic<unsigned> s_rounds = 0;
    static inline sem_t s_wake;

 private:
    BackgroundWriter() {
        sem_init(&s_wake, 0, 0);
        sigset_t all, before;
        sigfillset(&all);
        pthread_sigmask(SIG_SETMASK, &all, &before);  // signals are for the threads of the program
        std::thread([this] { Run(); }).detach();
        pthread_sigmask(SIG_SETMASK, &before, nullptr);
        s_running = true;
        CrashReports::WatchSignals();
        std::atexit([] {
            s_ending = true;
            Instance().WriteRound();
        });
    }

    void Run() {
        for (;;) {
            timespec until;
            clock_gettime(CLOCK_MONOTONIC, &until);
            until.tv_nsec += kRoundNanoseconds;
            until.tv_sec += until.tv_nsec / kNanosecondsPerSecond;
            until.tv_nsec %= kNanosecondsPerSecond;
            sem_clockwait(&s_wake, CLOCK_MONOTONIC, &until);
            WriteRound();
            ++s_rounds;
        }
    }

    std::mutex m_lock;
    std::vector<BackgroundFile*> m_files;
};

BackgroundFile::BackgroundFile(int descriptor) : m_descriptor(descriptor) {
    BackgroundWriter::Instance().Add(*this);
}

BackgroundFile::~BackgroundFile() {
    BackgroundWriter::Instance().Remove(*this);
    close(m_descriptor);
}

void BackgroundFile::Write(std::string_view text, std::string_view more, std::string_view last) {
    {
        const std::lock_guard lock(m_lock);
        m_pending.append(text).append(more).append(last);
    }
    if (BackgroundWriter::s_ending) BackgroundWriter::Instance().WriteRound();
}

void BackgroundFile::WritePending() {
    {
        const std::lock_guard lock(m_lock);
        m_writing.swap(m_pending);
    }
    WriteAll(m_descriptor, m_writing);
    m_writing.clear();
}

void BackgroundFile::FlushAll() noexcept {
    if (!BackgroundWriter::s_running) return;
    // The round under way may have passed a file already; the next one sees everything.
    const unsigned first = BackgroundWriter::s_rounds;
    for (int i = 0; i < 1000 && BackgroundWriter::s_rounds - first < 2; ++i) {
        sem_post(&BackgroundWriter::s_wake);
        const timespec pause{.tv_sec = 0, .tv_nsec = kNanosecondsPerMillisecond};
        nanosleep(&pause, nullptr);
    }
}

}  // namespace zarn
