/*
 * Turns log calls into entries for one exchangeable sink: the text is composed with its
 * parameters, masked, and handed over on the calling thread. Entries for errors also carry a short
 * message, the parameters and the traits. An entry only points into the locals of the call, so a
 * sink must copy what it wants to keep.
 */
#include "core/logging/HVLogger.h"

#include "core/logging/EngineDebugHelpers.h"
#include "core/logging/HVException.h"
#include "core/logging/Sinks.h"
#include "core/text/Secrets.h"
#include "platform/values/Failures.h"

namespace zarn {
namespace {

// Nothing of the logger is ever taken down, as destructors at the very end may still log.

std::atomic<AbstractDebug*>& Sink() {
    // Made on first use, so that a static of another file can log before the statics here are set.
    static std::atomic<AbstractDebug*> sink = new MobileDebug;
    return sink;
}

void Send(const LogEntry& entry) { Sink().load(std::memory_order_acquire)->Log(entry); }

/// From the first moment on, failures that reach nobody are logged.
const FailureHook g_hookBefore =
    SetFailureHook([](const std::exception_ptr& failure, std::string_view context) {
        HVLogger::Exception(context, failure);
    });

}  // namespace

AbstractDebug& HVLogger::SetInstance(AbstractDebug& sink) {
    // Read once, so a sink that changes its level later must be set again to take effect.
    s_minimum = sink.LogLevelMinimum();
    return *Sink().exchange(&sink);
}

SharedEvent<const PushedError&>& HVLogger::OnErrorPushed() {
    static auto& event = *new SharedEvent<const PushedError&>;
    return event;
}

SharedEvent<std::string_view>& HVLogger::OnLogPushed() {
    static auto& event = *new SharedEvent<std::string_view>;
    return event;
}

// Write has checked the level already.
void HVLogger::Compose(DebugLevel level, const LogText& message, Parameters parameters,
                       const Thrown& exception) {
    std::string text =
        exception ? EngineDebugHelpers::FormatMessageAndException(message.Text, parameters, exception)
                  : EngineDebugHelpers::FormatMessageWithParameters(message.Text, parameters);
    MaskSecrets(text);
    Send({level, text, message.Where});
}

void HVLogger::WriteError(DebugLevel level, const LogText& message, Parameters parameters,
                          const ErrorTraits& traits, std::string_view messageShort) {
    if (level < LogLevelMinimum()) return;
    std::string text = EngineDebugHelpers::FormatMessageWithParameters(message.Text, parameters);
    MaskSecrets(text);
    // Null data means that no short message was given; a literal "" counts as given and stays
    // empty. The fallback is the text without its parameters.
    std::string shortText(messageShort.data() ? messageShort : message.Text);
    MaskSecrets(shortText);
    Send({level, text, message.Where, shortText, &parameters, &traits});
}

void HVLogger::WriteException(DebugLevel level, const LogText& message, ParamsPairList parameters,
                              const Thrown& exception, const ErrorTraits& traits,
                              std::string_view messageShort) {
    if (level < LogLevelMinimum()) return;
    std::string text = EngineDebugHelpers::FormatMessageAndException(message.Text, parameters, exception);
    MaskSecrets(text);
    std::string shortText = messageShort.data()
                                ? std::string(messageShort)
                                : EngineDebugHelpers::FormatShortMessageAndException(message.Text, exception);
    MaskSecrets(shortText);
    // Runs on the function's own copy and after the text is composed, so what it adds reaches the
    // sink but not the message.
    EngineDebugHelpers::ModifyExceptionParameters(parameters, exception);
    Send({level, text, message.Where, shortText, &parameters, &traits});
}

void HVAsserter::Fail(std::string_view message, std::string_view messageShort) {
    // Comes before the short message falls back to the message, so that both are filled.
    if (message.empty()) {
        message = "Exception of type 'Holmvik.Common.Core.Logging.AssertException' was thrown.";
    }
    throw AssertException(std::string(message), std::string(messageShort.empty() ? message : messageShort));
}

}  // namespace zarn
