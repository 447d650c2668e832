#pragma once
#include "platform/diagnostics/Console.h"
#include "platform/values/Enum.h"
#include "platform/values/Exception.h"

namespace zarn {

ENUM(DebugLevel, Debug, Config, Info, Warning, Error, Critical, Fatal)

/// What the error capture does with an error: DoNotStore sends it without keeping it on disk, IsExpected
/// marks it for the event service.
FLAGS(DebugOptions, None = 0, DoNotStore = 1, IsExpected = 2, DoNotAddStackTrace = 4, IncludeNativeLogs = 8)

namespace DebugLevelExtensions {

/// The letter that stands for the level in a log line.
inline char GetLevelName(DebugLevel level) {
    constexpr std::string_view kLetters = "DGIWECF";
    const auto index = static_cast<std::size_t>(level);
    if (index >= kLetters.size()) throw ArgumentException(fmt::format("Illegal level {}", index));
    return kLetters[index];
}

inline DebugLevel LogTypeToDebugLevel(LogType type) {
    switch (type) {
        case LogType::Error:
        case LogType::Assert:
        case LogType::Exception:
            return DebugLevel::Error;
        case LogType::Warning:
            return DebugLevel::Warning;
        case LogType::Log:
            return DebugLevel::Debug;
    }
    throw ArgumentException("Illegal type " + EnumText(type));
}

}  // namespace DebugLevelExtensions
}  // namespace zarn
