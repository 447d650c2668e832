#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "core/reports/ContextInfo.h"
#include "core/reports/ErrorData.h"

namespace zarn {

/// Where an error stands in the run.
struct ErrorPosition {
    int ErrorIndex = 0;
    /// The numbers of its log lines, counted over the whole run.
    int LogEventFirstIndex = 0, LogEventLastIndex = 0;
    std::vector<std::string> LogHistory;
};

HV_EXCEPTION(ErrorFactoryException, HVException,
             "Holmvik.Zarn.ZarnCommon.Analytics.EventSending.Errors.ErrorFactoryException");

/// Makes reports, and sees to it that they stay small enough to be sent.
class ErrorFactory {
 public:
    explicit ErrorFactory(std::shared_ptr<IContextInfoCollector> contextInfoCollector)
        : m_contextInfoCollector(std::move(contextInfoCollector)) {}

    /// Throws ErrorFactoryException.
    ErrorDataRef CreateError(const PushedError& error, ErrorPosition position) const;

 private:
    std::shared_ptr<IContextInfoCollector> m_contextInfoCollector;
};

}  // namespace zarn
