#pragma once
#include <optional>

#include "core/logging/FileLogger.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

/// Keeps the log file of the run, where there is to be one: phones of players have none. The argument
/// "-logName run7" names it.
class FileLoggerComponent : public IInitializable, public IDisposable {
 public:
    static constexpr std::string_view SET_LOG_NAME_ARG_NAME = "-logName";

    void Initialize() override;
    void Dispose() override { m_fileLogger.reset(); }

 private:
    std::optional<FileLogger> m_fileLogger;
};

}  // namespace zarn
