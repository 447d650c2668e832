#pragma once
#include <exception>
#include <filesystem>
#include <functional>
#include <string>

namespace zarn {

/// What a crash leaves behind: the background files are complete, and a report with the calls that led there
/// is kept in a folder, for the next run to find.
class CrashReports {
 public:
    /// Completes the background files when a fatal signal comes. The first of them calls this.
    static void WatchSignals();
    /// Leaves reports too, from now on. The folder is made when it is missing.
    static void Watch(const std::filesystem::path& folder);
    /// Gives each report of earlier runs to the action, oldest first, and deletes it then.
    static void Process(const std::filesystem::path& folder,
                        const std::function<void(const std::string&)>& action);

    /// The listener gets an exception that nobody caught, on its thread, before the process ends. Such an end
    /// leaves no report: telling about it is the listener's job.
    using Listener = std::function<void(const std::exception_ptr& failure)>;
    static void SetUnhandledListener(Listener listener);
};

}  // namespace zarn
