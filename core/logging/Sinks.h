#pragma once
#include "core/logging/HVLogger.h"

namespace zarn {

/// Entries below this level stay off the console; the log file and the reports still get them.
void SetConsoleLevel(DebugLevel level);

/// Where entries go unless another sink is set: to the events of the logger and to the console. Long ones are
/// printed in numbered pieces, since system logs cut long lines.
class MobileDebug : public AbstractDebug {
 public:
    void Log(const LogEntry& entry) override;
};

/// Tells the events of the logger and a console that takes lines of any length; it prints no stack traces.
class EngineDebug : public AbstractDebug {
 public:
    void Log(const LogEntry& entry) override;
};

/// Only prints.
class EngineEditorDebug : public AbstractDebug {
 public:
    void Log(const LogEntry& entry) override;
};

class DummyDebug : public AbstractDebug {
 public:
    void Log(const LogEntry&) override {}
};

}  // namespace zarn
