#pragma once
#include <functional>
#include <string_view>

#include "platform/reactive/SharedEvent.h"
#include "platform/values/Enum.h"

namespace zarn {

/// What kind of message the platform writes about itself.
ENUM(LogType, Error, Assert, Warning, Log, Exception)

/// The log of the operating system, as far as this program writes to it: the standard error stream.
class Console {
 public:
    /// For whoever keeps a log of their own. The text is followed by a line break.
    static void Print(std::string_view text);

    using Listener = std::function<void(LogType type, std::string_view message)>;
    /// For code below the logger, and for the logger's own failures: prints the message and passes it to the
    /// listener, on the same thread.
    static void Report(LogType type, std::string_view message);
    /// Raised with every report, for whoever only watches.
    static SharedEvent<LogType, std::string_view>& Reported();
    /// Returns the listener that was in force. Meant for the start and the end of the program.
    static Listener SetListener(Listener listener);
};

}  // namespace zarn
