#pragma once
#include <mutex>
#include <string>
#include <vector>

#include "core/logging/HVLogger.h"

namespace zarn {

/// For tests: takes what is logged while it exists, each entry as its level's letter and its message; from
/// errors on that is the short message, which groups reports.
class TestLog : public AbstractDebug {
 public:
    TestLog() : m_previous(HVLogger::SetInstance(*this)) {}
    ~TestLog() override { HVLogger::SetInstance(m_previous); }

    void Log(const LogEntry& entry) override {
        const bool isError = entry.Level >= DebugLevel::Error;
        const std::lock_guard lock(m_lock);
        Entries.push_back(fmt::format("{} {}", DebugLevelExtensions::GetLevelName(entry.Level),
                                      isError ? entry.MessageShort : entry.Message));
    }

    /// The entries so far, while other threads may still log.
    std::vector<std::string> Copy() {
        const std::lock_guard lock(m_lock);
        return Entries;
    }

    std::vector<std::string> Entries;

 private:
    AbstractDebug& m_previous;
    std::mutex m_lock;
};

}  // namespace zarn
