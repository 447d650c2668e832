#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace zarn {

/// Where the platform reports failures that have no caller to reach: a handler that threw, a task that nobody
/// awaits. The logger installs itself here; until then they are written to the standard error stream.
using FailureHook = std::function<void(const std::exception_ptr& failure, std::string_view context)>;

/// Returns the hook that was in force.
FailureHook SetFailureHook(FailureHook hook);

void ReportFailure(const std::exception_ptr& failure, std::string_view context);

/// Calls `action` and reports what it throws, so that one failing handler does not stop the others.
template <class Action>
void Guarded(std::string_view context, Action&& action) {
    try {
        action();
    } catch (...) {
        ReportFailure(std::current_exception(), context);
    }
}

}  // namespace zarn
