/*
 * Keeps one process-wide hook for failures and passes reports to it.
 */
#include "platform/values/Failures.h"

#include <fmt/format.h>

#include <cstdio>
#include <utility>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

FailureHook& CurrentHook() {
    // Made on the first call, so a report during the start-up of another source file already finds
    // a working hook.
    static FailureHook hook = [](const std::exception_ptr& failure, std::string_view context) {
        fmt::print(stderr, "{}: {}\n", context, DescribeException(failure));
    };
    return hook;
}

}  // namespace

FailureHook SetFailureHook(FailureHook hook) { return std::exchange(CurrentHook(), std::move(hook)); }

void ReportFailure(const std::exception_ptr& failure, std::string_view context) {
    CurrentHook()(failure, context);
}

}  // namespace zarn
