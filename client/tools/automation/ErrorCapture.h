#pragma once
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "core/logging/HVLogger.h"

namespace zarn {
class DataFields;
struct SendingErrorsConfig;
}  // namespace zarn

namespace zarn::tools {

/// What testers have decided about errors; "Config/ZarnCustomErrorProviderConfig" may change it.
struct ZarnCustomErrorProviderConfig {
    static constexpr const char* NAME = "Config/ZarnCustomErrorProviderConfig";

    struct ErrorInfo {
        std::string Text, StackTrace;  // parts of them; an empty stack trace fits all
        void DataParts(DataFields& data);
    };

    std::vector<ErrorInfo> DoNotFailTestsErrors;
    std::vector<std::string> FailTestsIfLogContains;  // whatever the entry's level
    bool SendingCustomErrorToAutomationClient = true;
    bool SendingCustomErrorToCi = true;
    /// Commands whose answers never carry errors.
    std::vector<std::string> IgnoreAutomationMessage{"getServerVersion", "getScreenshot", "getPNGScreenshot",
                                                     "setServerLogging", "clearCustomErrors"};
    /// The common dialog closes by itself when it shows one of these.
    std::vector<std::string> DialogWindowsTextsForSkip;

    void DataParts(DataFields& data);
};

/// Keeps the client's errors for the driver of a test, and repeats them in the log for the report of the
/// whole run.
class ZarnCustomErrorProvider : public std::enable_shared_from_this<ZarnCustomErrorProvider> {
 public:
    /// Only the latest are kept.
    static constexpr std::size_t kMostErrors = 300;

    struct CustomError {
        std::string Text, StackTrace;
    };

    /// A configuration with a blank text, which would fit everything, is logged and does not count. Without
    /// one all errors are captured.
    ZarnCustomErrorProvider(std::shared_ptr<const ZarnCustomErrorProviderConfig> config,
                            std::shared_ptr<const SendingErrorsConfig> sendingErrorsConfig);
    void Start();

    /// Whether errors go along with the answers to the driver, who asks for it.
    void SetIsNeedSending(bool isNeeded) { m_isNeedSend = isNeeded; }
    bool IsNeedSendError(std::string_view command) const;
    std::vector<CustomError> GetAllCustomError() const;
    void ClearCustomError();

 private:
    void ValidateConfig();
    // On the thread that logs.
    void HandleLog(std::string_view message, std::string_view stackTrace, bool isError);
    bool IsInBlackList(std::string_view message) const;
    bool IsIgnoredError(std::string_view message, std::string_view stackTrace) const;

    std::shared_ptr<const ZarnCustomErrorProviderConfig> m_config;
    std::shared_ptr<const SendingErrorsConfig> m_sendingErrorsConfig;
    bool m_isNeedSend = false;
    mutable std::mutex m_lock;
    std::deque<CustomError> m_errors;
    CompositeDisposable m_listening;
};

}  // namespace zarn::tools
