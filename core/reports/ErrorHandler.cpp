/*
 * Turns errors from the log, the engine's console, unhandled exceptions and earlier crashes into
 * reports that are stored and sent. Ordinary log lines collect in a bounded history until the next
 * error takes them along. Console messages and crash texts are raised as HVLogger events, so they
 * take the same path as logged errors through PushErrorMessage, which numbers the error, has the
 * report built and hands it to the recorder and the sender. Once the sender tells that a report
 * was accepted, the recorder removes it. Initialize makes these connections, and Dispose ends the
 * subscriptions and closes the recorder.
 */
#include "core/reports/ErrorHandler.h"

#include "core/logging/CallSite.h"
#include "core/logging/EngineDebugHelpers.h"
#include "core/text/Secrets.h"
#include "core/text/StringUtils.h"
#include "platform/diagnostics/CrashReports.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

constexpr int kMessageLengthMax = 16383;
constexpr int kShortMessageLengthMax = 256;
/// How long a dying process waits for its last report to be written.
constexpr std::chrono::seconds kLastReportLimit{2};

/// For failures in here: an error in the log would lead straight back.
template <class Action>
void GuardedByConsole(const Action& action) {
    try {
        action();
    } catch (...) {
        Console::Report(LogType::Exception, Thrown(std::current_exception()).FullText());
    }
}

bool ContainsAny(std::string_view message, const std::vector<std::string>& texts) {
    return std::ranges::any_of(
        texts, [&](const std::string& text) { return StringUtils::Contains(message, text, true); });
}

/// The calls that led to a message on the console. It is called while the console passes that message on.
std::string CallsToConsole() {
    const std::string calls = EngineDebugHelpers::ExtractFormattedStackTrace(StackTrace::Here());
    // Keeps only the lines after the one that names Console:Report, so the trace begins with the
    // code that wrote the message. Without that line the result is empty, and HandleEngineLog
    // gives the method as "<unknown>".
    const std::size_t report = calls.find("zarn.Console:Report(");
    return report == calls.npos ? "" : calls.substr(calls.find('\n', report) + 1);
}

}  // namespace

ErrorHandler::ErrorHandler(const std::filesystem::path& dataFolder,
                           std::shared_ptr<IContextInfoCollector> contextInfo, std::shared_ptr<Sender> sender)
    : m_crashFolder(dataFolder / "Crashes"),
      m_errorFactory(std::move(contextInfo)),
      m_sender(std::move(sender)),
      m_recorder(dataFolder / "E") {}

// A shared_ptr must own this object before the call: otherwise weak_from_this is empty and the
// listeners would do nothing.
void ErrorHandler::Initialize() {
    // Another thread may be in a handler when this object goes, so a running one keeps it alive.
    const auto whileAlive = [weak = weak_from_this()](auto method) {
        return [weak, method](const auto&... arguments) {
            if (const auto self = weak.lock()) (self.get()->*method)(arguments...);
        };
    };
    m_subscriptions += HVLogger::OnLogPushed().Subscribe(whileAlive(&ErrorHandler::PushLogMessage));
    m_subscriptions += HVLogger::OnErrorPushed().Subscribe(whileAlive(&ErrorHandler::PushErrorMessage));
    m_sender->OnEventSent = [weak = weak_from_this()](const ErrorDataRef& error) {
        HVLogger::Debug("ErrorHandler.OnErrorSent::Sended error " + error->ErrorId);
        if (const auto self = weak.lock()) self->m_recorder.EventRemove(error);
    };
    Console::SetListener(whileAlive(&ErrorHandler::HandleEngineLog));
    CrashReports::SetUnhandledListener(whileAlive(&ErrorHandler::HandleException));

    // This comes after OnEventSent is set, because a stored report may be accepted soon after it
    // is passed on, and its file is removed only through that callback.
    m_recorder.Initiate([sender = m_sender](const ErrorDataRef& error) { sender->SendData(error); });
    // Crash texts arrive as error events, so the subscription above has to exist by now.
    ProcessCrashReports();
    CrashReports::Watch(m_crashFolder);
}

void ErrorHandler::Dispose() {
    // The subscriptions go first, so that later log events bring no new reports while the recorder
    // finishes its queues.
    m_subscriptions.Clear();
    m_recorder.Close();
}

void ErrorHandler::AddIgnoreErrors(const std::vector<std::string>& texts) {
    m_ignoreErrors.insert(m_ignoreErrors.end(), texts.begin(), texts.end());
}

void ErrorHandler::AddExpectedErrors(const std::vector<std::string>& texts) {
    m_expectedErrors.insert(m_expectedErrors.end(), texts.begin(), texts.end());
}

void ErrorHandler::PushLogMessage(std::string_view message) {
    // The line is shortened before the lock is taken, so other threads wait only for the change to
    // the history.
    std::string line = StringUtils::NormalizeStringLength(message, kMessageLengthMax);
    const std::lock_guard lock(m_historyLock);
    // At the limit the oldest line goes, but m_logEventIndex counts on, so the indexes of a report
    // still refer to the whole run.
    if (m_logHistory.size() >= LOG_MESSAGE_COUNT_MAX) m_logHistory.pop_front();
    m_logHistory.push_back(std::move(line));
    ++m_logEventIndex;
}

void ErrorHandler::PushErrorMessage(const PushedError& error) {
    // Beyond ERROR_MESSAGE_COUNT_MAX the error is dropped before it touches the history.
    const std::optional<int> errorIndex = NextErrorIndex();
    if (!errorIndex) return;
    ErrorPosition position = TakeHistory(error, *errorIndex);
    GuardedByConsole([&] {
        const std::string message = StringUtils::NormalizeStringLength(error.Message, kMessageLengthMax);
        // GroupOf sees the uncut text; the limit of 256 applies to what it returns.
        const std::string messageShort =
            StringUtils::NormalizeStringLength(GroupOf(error.MessageShort), kShortMessageLengthMax);
        const PushedError fitted{error.Level,         message,          messageShort,        error.Arguments,
                                 error.FormattedTime, error.StackTrace, error.CurrentMethod, error.Traits};
        const ErrorDataRef report = m_errorFactory.CreateError(fitted, std::move(position));
        // EventAdd precedes SendData, so that the recorder knows the report by the time its
        // acceptance leads to EventRemove. DoNotStore skips the file only.
        if (!HasFlag(error.Traits.Options, DebugOptions::DoNotStore)) m_recorder.EventAdd(report);
        m_sender->SendData(report);
        // Raised last, so a listener that throws can no longer keep the report from being stored
        // or sent.
        OnError.Raise(fitted, report->LogHistory);
    });
}

std::optional<int> ErrorHandler::NextErrorIndex() {
    int index = m_errorMessageCount;
    while (index < ERROR_MESSAGE_COUNT_MAX) {
        // A failed exchange loads the current count into index, and the loop then tests the limit
        // again. Threads thus get different numbers, and the count stops at the limit.
        if (m_errorMessageCount.compare_exchange_weak(index, index + 1)) return index;
    }
    return std::nullopt;
}

ErrorPosition ErrorHandler::TakeHistory(const PushedError& error, int errorIndex) {
    std::string line = StringUtils::NormalizeStringLength(
        fmt::format("{}{}", error.FormattedTime, error.Message), kMessageLengthMax);
    const std::lock_guard lock(m_historyLock);
    // The error counts as an event too. With m_logEventIndex at 10 and 3 lines in the history, it
    // becomes 11 and the first index is 11 - 3 = 8, so 8 to 11 covers the three lines and the
    // error's own.
    ++m_logEventIndex;
    ErrorPosition position{
        errorIndex,
        m_logEventIndex - static_cast<int>(m_logHistory.size()),
        m_logEventIndex,
        {std::move_iterator(m_logHistory.begin()), std::move_iterator(m_logHistory.end())}};
    position.LogHistory.push_back(std::move(line));
    // The moved-from strings still stand in the deque; clearing it lets the next error start with
    // the lines that follow this one.
    m_logHistory.clear();
    return position;
}

// Letter case is ignored in the comparison, but the group is returned in its own spelling. The
// first group that matches wins, and without a match the message stands for itself.
std::string ErrorHandler::GroupOf(std::string_view messageShort) const {
    const std::string lowered = ToLower(messageShort);
    for (const std::string& group : m_groups) {
        const std::string text = ToLower(group);
        if (StringUtils::FindIntersection(text, lowered) == text) return group;
    }
    return std::string(messageShort);
}

void ErrorHandler::HandleEngineLog(LogType type, std::string_view rawMessage) {
    std::string message(rawMessage);
    // Masking comes before every use, because the text goes on into the history or a report.
    MaskSecrets(message);
    const DebugLevel level = DebugLevelExtensions::LogTypeToDebugLevel(type);
    const std::string prefix = EngineDebugHelpers::GetFormattedTime(level);
    if (level < DebugLevel::Error) {
        HVLogger::OnLogPushed().Raise(fmt::format("{}{}", prefix, message));
        return;
    }
    // An ignored error raises no event, so it takes no number and leaves no line in the history.
    // This test also wins over the expected texts.
    if (ContainsAny(message, m_ignoreErrors)) return;
    const ErrorTraits traits =
        ContainsAny(message, m_expectedErrors) ? DebugOptions::IsExpected : DebugOptions::None;
    const std::string stackTrace = CallsToConsole();
    const std::string method = stackTrace.empty() ? "<unknown>" : stackTrace.substr(0, stackTrace.find('\n'));
    HVLogger::OnErrorPushed().Raise({level, message, message, {}, prefix, stackTrace, method, traits});
}

void ErrorHandler::HandleException(const std::exception_ptr& failure) {
    // Logging comes first, so that the report of this failure can be among those waited for below.
    HVLogger::Fatal("", failure);
    m_recorder.WaitUntilStored(kLastReportLimit);
}

void ErrorHandler::ProcessCrashReports() {
    // A failure is logged and goes no further, so Initialize still gets to watch the crash folder.
    try {
        CrashReports::Process(m_crashFolder, [](const std::string& text) {
            if (text.empty()) return;
            const std::string prefix = EngineDebugHelpers::GetFormattedTime(DebugLevel::Fatal);
            // The crash text is the message, while the fixed short message is the same for each
            // crash.
            HVLogger::OnErrorPushed().Raise(
                {DebugLevel::Fatal, text, "Crash Report", {}, prefix, "", "", {}});
        });
    } catch (...) {
        HVLogger::Critical("Process crash reports error", std::current_exception());
    }
}

}  // namespace zarn
