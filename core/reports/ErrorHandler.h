#pragma once
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "core/logging/HVLogger.h"
#include "core/reports/DataRecorderToFile.h"
#include "core/reports/DataSender.h"
#include "core/reports/ErrorFactory.h"
#include "platform/diagnostics/Console.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

/// Makes a report of every error: of those that are logged, of exceptions that nobody caught, of what the
/// platform writes to the console, and of crashes of earlier runs. A report carries the log lines since the
/// previous one, is kept on the device, and is sent to the event service.
class ErrorHandler : public IInitializable,
                     public IDisposable,
                     public std::enable_shared_from_this<ErrorHandler> {
 public:
    static constexpr int LOG_MESSAGE_COUNT_MAX = 200;
    /// More errors than these are not reported in one run.
    static constexpr int ERROR_MESSAGE_COUNT_MAX = 30;

    using Sender = IDataSender<ErrorData>;

    /// Reports and crashes are kept in subfolders of the data folder.
    ErrorHandler(const std::filesystem::path& dataFolder, std::shared_ptr<IContextInfoCollector> contextInfo,
                 std::shared_ptr<Sender> sender);

    /// Begins to listen, and sends what earlier runs left.
    void Initialize() override;
    /// Ends that; reports that are not sent yet stay on the device.
    void Dispose() override;

    void SetSenderUrl(const std::string& url) { m_sender->SetUrl(url); }

    /// Raised with every error that counts and with its log lines, on the thread that has logged it.
    SharedEvent<const PushedError&, const std::vector<std::string>&> OnError;

    // Texts that come with the application. They are set before other threads log.

    /// What the platform writes is dropped if it contains one of these.
    void AddIgnoreErrors(const std::vector<std::string>& texts);
    /// What the platform writes is marked as expected if it contains one of these.
    void AddExpectedErrors(const std::vector<std::string>& texts);
    /// A short message that has all characters of such a text, in their order, is replaced by it: reports
    /// that differ in details only are then grouped.
    void SetSubstringsForGroupedErrors(std::vector<std::string> texts) { m_groups = std::move(texts); }

 private:
    void PushLogMessage(std::string_view message);
    void PushErrorMessage(const PushedError& error);
    /// None when this run has reported enough.
    std::optional<int> NextErrorIndex();
    ErrorPosition TakeHistory(const PushedError& error, int errorIndex);
    std::string GroupOf(std::string_view messageShort) const;

    void HandleEngineLog(LogType type, std::string_view message);
    void HandleException(const std::exception_ptr& failure);
    void ProcessCrashReports();

    const std::filesystem::path m_crashFolder;
    const ErrorFactory m_errorFactory;
    const std::shared_ptr<Sender> m_sender;
    DataRecorderToFile m_recorder;
    std::vector<std::string> m_ignoreErrors, m_expectedErrors, m_groups;

    std::atomic<int> m_errorMessageCount = 0;
    std::mutex m_historyLock;
    std::deque<std::string> m_logHistory;
    int m_logEventIndex = -1;  // of the last line, counted over the whole run

    CompositeDisposable m_subscriptions;
};

}  // namespace zarn
