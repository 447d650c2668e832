#pragma once
#include <atomic>
#include <source_location>
#include <string>
#include <string_view>

#include "core/logging/DebugLevel.h"
#include "core/logging/HVAsserter.h"
#include "core/logging/Thrown.h"
#include "core/parameters/ParamsPairList.h"
#include "platform/reactive/SharedEvent.h"

namespace zarn {

/// What is known of an error besides its message: options for the error capture, or the domain it belongs to.
struct ErrorTraits {
    ErrorTraits(DebugOptions options = DebugOptions::None) : Options(options) {}
    template <class T>
        requires std::convertible_to<const T&, std::string_view>
    ErrorTraits(const T& domainName) : DomainName(ToText(domainName)) {}

    DebugOptions Options = DebugOptions::None;
    Text DomainName;
};

struct LogEntry {
    DebugLevel Level;
    std::string_view Message;
    std::source_location Where;

    // Only from DebugLevel::Error on.
    std::string_view MessageShort{};
    const ParamsPairList* Parameters = nullptr;
    const ErrorTraits* Traits = nullptr;
};

/// An error on its way to those who keep and report it.
struct PushedError {
    DebugLevel Level;
    std::string_view Message;
    std::string_view MessageShort;
    const ParamsPairList& Arguments;
    std::string_view FormattedTime;
    std::string_view StackTrace;
    std::string_view CurrentMethod;
    const ErrorTraits& Traits;
};

/// Where the entries of the logger go.
class AbstractDebug {
 public:
    virtual ~AbstractDebug() = default;
    /// Entries below it are dropped before anything is done for them.
    virtual DebugLevel LogLevelMinimum() const { return DebugLevel::Debug; }
    virtual void Log(const LogEntry& entry) = 0;
};

/// The log of the client. Any thread may write; an entry that nobody wants costs a comparison.
///
///     HVLogger::Info("Shop opened");
///     HVLogger::Warning("Download failed", {{CEParamNameS::Url, url}}, exception);
///     HVLogger::Exception("Download failed", std::current_exception());
///
/// Errors become reports, which are grouped by the message: keep it fixed and put details into the
/// parameters.
class HVLogger : public HVAsserter {
    using Parameters = const ParamsPairList&;
    using Where = std::source_location;

 public:
    static void Debug(const LogText& message, Parameters parameters = {}, const Thrown& exception = {}) {
        Write(DebugLevel::Debug, message, parameters, exception);
    }
    static void Debug(const LogText& message, const Thrown& exception) { Debug(message, {}, exception); }

    static void Config(const LogText& message) { Write(DebugLevel::Config, message, {}, {}); }

    static void Info(const LogText& message, Parameters parameters = {}, const Thrown& exception = {}) {
        Write(DebugLevel::Info, message, parameters, exception);
    }
    static void Info(const LogText& message, const Thrown& exception) { Info(message, {}, exception); }

    static void Warning(const LogText& message, Parameters parameters = {}, const Thrown& exception = {}) {
        Write(DebugLevel::Warning, message, parameters, exception);
    }
    static void Warning(const LogText& message, const Thrown& exception) { Warning(message, {}, exception); }

    static void Error(const LogText& message, Parameters parameters = {}, const ErrorTraits& traits = {}) {
        WriteError(DebugLevel::Error, message, parameters, traits);
    }
    static void Error(const LogText& message, std::string_view messageShort, DebugOptions options = {}) {
        WriteError(DebugLevel::Error, message, {}, options, messageShort);
    }

    static void Exception(const Thrown& exception, const ErrorTraits& traits = {},
                          Where where = Where::current()) {
        WriteException(DebugLevel::Error, {"", where}, {}, exception, traits);
    }
    static void Exception(const LogText& message, const Thrown& exception, const ErrorTraits& traits = {}) {
        WriteException(DebugLevel::Error, message, {}, exception, traits);
    }
    static void Exception(const LogText& message, Parameters parameters, const Thrown& exception,
                          const ErrorTraits& traits = {}) {
        WriteException(DebugLevel::Error, message, parameters, exception, traits);
    }
    static void Exception(const LogText& message, std::string_view messageShort, const Thrown& exception) {
        WriteException(DebugLevel::Error, message, {}, exception, {}, messageShort);
    }

    static void Critical(const LogText& message, DebugOptions options = {}) {
        WriteError(DebugLevel::Critical, message, {}, options);
    }
    static void Critical(const LogText& message, Parameters parameters, DebugOptions options = {}) {
        WriteError(DebugLevel::Critical, message, parameters, options);
    }
    static void Critical(const LogText& message, const Thrown& exception, DebugOptions options = {}) {
        WriteException(DebugLevel::Critical, message, {}, exception, options);
    }
    static void Critical(const LogText& message, Parameters parameters, const Thrown& exception,
                         DebugOptions options = {}) {
        WriteException(DebugLevel::Critical, message, parameters, exception, options);
    }

    static void Fatal(const LogText& message) { WriteError(DebugLevel::Fatal, message, {}, {}); }
    static void Fatal(const LogText& message, const Thrown& exception) {
        WriteException(DebugLevel::Fatal, message, {}, exception, {});
    }

    // With a format: the text is only made when somebody wants it.

    template <class... Arguments>
    static void DebugFmt(std::type_identity_t<LogFormat<Arguments...>> format,
                         const Arguments&... arguments) {
        if (IsDebugEnabled()) Debug({format.With(arguments...), format.Where});
    }
    template <class... Arguments>
    static void ConfigFmt(std::type_identity_t<LogFormat<Arguments...>> format,
                          const Arguments&... arguments) {
        if (IsConfigEnabled()) Config({format.With(arguments...), format.Where});
    }
    template <class... Arguments>
    static void InfoFmt(std::type_identity_t<LogFormat<Arguments...>> format, const Arguments&... arguments) {
        if (IsInfoEnabled()) Info({format.With(arguments...), format.Where});
    }
    template <class... Arguments>
    static void WarningFmt(std::type_identity_t<LogFormat<Arguments...>> format,
                           const Arguments&... arguments) {
        if (IsWarningEnabled()) Warning({format.With(arguments...), format.Where});
    }
    template <class... Arguments>
    static void ErrorFmt(std::type_identity_t<LogFormat<Arguments...>> format,
                         const Arguments&... arguments) {
        if (IsErrorEnabled()) Error({format.With(arguments...), format.Where});
    }

    static DebugLevel LogLevelMinimum() { return s_minimum.load(std::memory_order_relaxed); }
    static bool IsDebugEnabled() { return LogLevelMinimum() <= DebugLevel::Debug; }
    static bool IsConfigEnabled() { return LogLevelMinimum() <= DebugLevel::Config; }
    static bool IsInfoEnabled() { return LogLevelMinimum() <= DebugLevel::Info; }
    static bool IsWarningEnabled() { return LogLevelMinimum() <= DebugLevel::Warning; }
    static bool IsErrorEnabled() { return LogLevelMinimum() <= DebugLevel::Error; }
    static bool IsCriticalEnabled() { return LogLevelMinimum() <= DebugLevel::Critical; }
    static bool IsFatalEnabled() { return LogLevelMinimum() <= DebugLevel::Fatal; }

    /// Sends the entries elsewhere from now on and returns where they went; whoever listens to the events
    /// below goes on doing so. The sink must outlive its use.
    static AbstractDebug& SetInstance(AbstractDebug& sink);

    /// Raised on the thread that logs, for entries from DebugLevel::Error on.
    static SharedEvent<const PushedError&>& OnErrorPushed();
    /// Raised on the thread that logs, for entries below DebugLevel::Error, with the whole line.
    static SharedEvent<std::string_view>& OnLogPushed();

 private:
    static void Write(DebugLevel level, const LogText& message, Parameters parameters,
                      const Thrown& exception) {
        if (level >= LogLevelMinimum()) Compose(level, message, parameters, exception);
    }
    static void Compose(DebugLevel level, const LogText& message, Parameters parameters,
                        const Thrown& exception);
    static void WriteError(DebugLevel level, const LogText& message, Parameters parameters,
                           const ErrorTraits& traits, std::string_view messageShort = {});
    static void WriteException(DebugLevel level, const LogText& message, ParamsPairList parameters,
                               const Thrown& exception, const ErrorTraits& traits,
                               std::string_view messageShort = {});

    static inline std::atomic<DebugLevel> s_minimum = DebugLevel::Debug;
};

}  // namespace zarn
