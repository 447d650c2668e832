#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/logging/DebugLevel.h"
#include "core/parameters/ParamsPairList.h"
#include "platform/values/DateTime.h"

namespace zarn {

/// The report of one error. It does not change once it is made, so threads share it; two reports are the same
/// when they are the same object.
struct ErrorData {
    std::string ErrorId;
    DebugLevel Level = DebugLevel::Error;
    DateTime ClientTime;
    std::string GameSessionId;
    int ErrorIndex = 0;  // within the run
    std::string BuildVersion;
    std::string Platform;
    std::int8_t ObfuscationState = 0;
    /// What was logged with the error ("Arg" in front of the name), what was known of the client ("Cp"), and
    /// the error's own fields ("Ep").
    ParamsPairList Parameters;
    /// The lines since the previous error, the error's own last.
    std::vector<std::string> LogHistory;

    /// Whether a parameter of that name holds the id of a session with a server. The event service finds the
    /// server's logs by it, so it is the one secret that a report carries; the report's file goes without it.
    static bool IsSessionOfServer(std::string_view key);

    std::string ToString() const;
};

using ErrorDataRef = std::shared_ptr<const ErrorData>;

}  // namespace zarn
