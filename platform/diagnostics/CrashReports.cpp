/*
 * Carries the record of a crash from a signal handler to a later run. WatchSignals installs one
 * handler for the fatal signals, and Watch prepares the path of the report in a static buffer,
 * because the handler may not allocate. In a crash the handler flushes the background files,
 * writes the report and puts back the earlier action, so that the process still ends as it would
 * have. A listener that has dealt with an uncaught exception turns the report off through
 * g_needsReport.
 */
#include "platform/diagnostics/CrashReports.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <vector>

#include "platform/device/Files.h"
#include "platform/diagnostics/BackgroundFile.h"
#include "platform/diagnostics/StackTrace.h"

namespace zarn {
namespace {

constexpr std::array kFatalSignals{SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
constexpr unsigned kSecondsToReport = 5;

// Empty until Watch has stored a path; while the first character is zero, the handler writes no
// report.
std::array<char, 4096> g_reportPath{};
// Parallel to kFatalSignals: the same index gives a signal and the action it had before.
std::array<struct sigaction, kFatalSignals.size()> g_before;
std::atomic<bool> g_crashing = false;
std::atomic<bool> g_needsReport = true;
CrashReports::Listener& UnhandledListener() {
    static auto& listener = *new CrashReports::Listener;
    return listener;
}

// From here on everything runs inside the signal handler: no allocation, no lock.

template <class... Arguments>
void WriteLine(int file, fmt::format_string<Arguments...> format, Arguments&&... arguments) {
    std::array<char, 512> line;
    // The result holds the full length, not the length stored: of a line of 700 characters 512 are
    // in the buffer, and the minimum below keeps the write within it.
    const auto result =
        fmt::format_to_n(line.data(), line.size(), format, std::forward<Arguments>(arguments)...);
    if (write(file, line.data(), std::min(result.size, line.size())) < 0) return;
}

void WriteReport(int signal) {
    const int file = open(g_reportPath.data(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return;
    WriteLine(file, "Signal {} ({})\n", signal, sigabbrev_np(signal));
    std::array<const void*, 64> addresses;
    const std::size_t count = StackTrace::Capture(addresses);
    for (const void* address : std::span(addresses).first(count)) {
        Dl_info info{};
        if (!dladdr(address, &info) || !info.dli_fname) continue;
        // The offset from the start of the module stays the same wherever it is loaded:
        // 0x7f0000001f1f in a module at 0x7f0000000000 gives +0x1f1f. The symbol stays mangled, as
        // demangling allocates.
        WriteLine(file, "{}+0x{:x} {}\n", info.dli_fname,
                  static_cast<const char*>(address) - static_cast<const char*>(info.dli_fbase),
                  info.dli_sname ? info.dli_sname : "");
    }
    close(file);
}

void OnFatalSignal(int signal, siginfo_t* info, void*) {
    if (g_crashing.exchange(true)) sleep(kSecondsToReport);  // another thread was first
    // Should this handler itself hang, the alarm ends the process.
    ::signal(SIGALRM, SIG_DFL);
    alarm(kSecondsToReport);
    BackgroundFile::FlushAll();
    if (g_needsReport && g_reportPath[0] != 0) WriteReport(signal);
    // What would have happened without this handler happens when it returns: a faulty instruction runs again,
    // any other signal has to be repeated.
    const auto place = std::ranges::find(kFatalSignals, signal) - kFatalSignals.begin();
    sigaction(signal, &g_before[place], nullptr);
    // The kernel gives a fault a positive code, while raise and abort lead to a negative one and
    // kill to 0. The repeated signal is blocked until this handler returns, and then meets the
    // action restored above.
    const bool isFault = info->si_code > 0;
    if (!isFault) raise(signal);
}

}  // namespace

void CrashReports::WatchSignals() {
    // Runs once, however many callers there are. A second installation would store OnFatalSignal
    // itself in g_before, and the handler would then restore itself.
    static const bool installed = [] {
        // A stack of its own lets the handler run when the main thread's is used up.
        static std::array<char, 65536> stack;
        const stack_t alternative{.ss_sp = stack.data(), .ss_flags = 0, .ss_size = stack.size()};
        stack_t before{};
        if (sigaltstack(nullptr, &before) == 0 && (before.ss_flags & SS_DISABLE)) {
            sigaltstack(&alternative, nullptr);
        }
        struct sigaction action{};
        action.sa_sigaction = &OnFatalSignal;
        action.sa_flags = SA_ONSTACK | SA_SIGINFO;
        sigemptyset(&action.sa_mask);
        for (std::size_t i = 0; i < kFatalSignals.size(); ++i) {
            sigaction(kFatalSignals[i], &action, &g_before[i]);
        }
        return true;
    }();
    static_cast<void>(installed);
}

void CrashReports::Watch(const std::filesystem::path& folder) {
    std::error_code ignored;  // without its folder a crash only leaves no report
    std::filesystem::create_directories(folder, ignored);
    const std::string path = (folder / fmt::format("{}_{}.crash", std::time(nullptr), getpid())).string();
    // The terminating zero has to fit too, so 4095 characters are the most. A longer path leaves
    // the buffer as it was.
    if (path.size() < g_reportPath.size()) std::memcpy(g_reportPath.data(), path.c_str(), path.size() + 1);
    WatchSignals();
}

void CrashReports::Process(const std::filesystem::path& folder,
                           const std::function<void(const std::string&)>& action) {
    if (std::error_code ignored; !std::filesystem::is_directory(folder, ignored)) return;
    std::vector<std::filesystem::path> reports;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".crash") reports.push_back(entry.path());
    }
    // Names begin with the time in seconds, so 1700000000_812.crash comes before
    // 1700000005_97.crash.
    std::ranges::sort(reports);
    for (const auto& report : reports) {
        action(ReadFile(report).value_or(""));
        // Deleted only after the action has returned: if it throws, this report and those after it
        // stay for another call.
        std::filesystem::remove(report);
    }
}

void CrashReports::SetUnhandledListener(Listener listener) {
    UnhandledListener() = std::move(listener);
    // The static makes this happen once, so `before` is the handler from outside and not this one;
    // later calls only exchange the listener.
    static const std::terminate_handler before = std::set_terminate([] {
        const std::exception_ptr failure = std::current_exception();
        if (failure && UnhandledListener()) {
            try {
                UnhandledListener()(failure);
                g_needsReport = false;
            } catch (...) {  // the signal that follows leaves a report instead
            }
        }
        before();
    });
}

}  // namespace zarn
