/*
 * Listens to the logger and keeps the entries that should count as errors of a test run. Both
 * feeds, errors and plain log lines, end in HandleLog, which filters them by the two
 * configurations, stores what is left in a bounded list and repeats it in the log as a warning.
 * The list is shared between the threads that log and the code that reads it, so it is touched
 * under m_lock. A configuration that fails validation is replaced by null, and the filters treat
 * null as having no entries.
 */
#include "client/tools/automation/ErrorCapture.h"

#include "core/analytics/EventSendingSystem.h"
#include "platform/automation/AutomationServer.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"
#include "platform/values/Letters.h"

namespace zarn::tools {
namespace {

// Written before each repeated entry and searched for in HandleLog, which knows its own output by
// it.
constexpr std::string_view kReport = "Message from log: ";

const BuiltInResources::Registration kConfig = BuiltInResources::Asset(
    ZarnCustomErrorProviderConfig::NAME, [] { return std::make_shared<ZarnCustomErrorProviderConfig>(); });

bool ContainsAny(std::string_view message, const std::vector<std::string>& texts) {
    return std::ranges::any_of(texts, [message](const std::string& text) { return message.contains(text); });
}

bool HasBlank(const std::vector<std::string>& texts) {
    return std::ranges::any_of(texts, [](const std::string& text) { return Trim(text).empty(); });
}

// Trimming lets a configured text match without its outer spaces, and turns a blank one into an
// empty one.
void ReadTexts(DataFields& data, std::string_view name, std::vector<std::string>& texts) {
    data(name, texts);
    for (std::string& text : texts) text = Trim(text);
}

}  // namespace

void ZarnCustomErrorProviderConfig::ErrorInfo::DataParts(DataFields& data) {
    data("Text", Text);
    data("StackTrace", StackTrace);
    Text = Trim(Text);
    StackTrace = Trim(StackTrace);
}

void ZarnCustomErrorProviderConfig::DataParts(DataFields& data) {
    data("DoNotFailTestsErrors", DoNotFailTestsErrors);
    ReadTexts(data, "FailTestsIfLogContains", FailTestsIfLogContains);
    data("SendingCustomErrorToAutomationClient", SendingCustomErrorToAutomationClient);
    data("SendingCustomErrorToCi", SendingCustomErrorToCi);
    data("IgnoreAutomationMessage", IgnoreAutomationMessage);
    ReadTexts(data, "DialogWindowsTextsForSkip", DialogWindowsTextsForSkip);
}

ZarnCustomErrorProvider::ZarnCustomErrorProvider(
    std::shared_ptr<const ZarnCustomErrorProviderConfig> config,
    std::shared_ptr<const SendingErrorsConfig> sendingErrorsConfig)
    : m_config(std::move(config)), m_sendingErrorsConfig(std::move(sendingErrorsConfig)) {
    ValidateConfig();
}

// One blank text discards its whole configuration, not just the entry, because an empty text is
// contained in every message. The two configurations are judged apart, so one may go while the
// other stays. Texts are trimmed again here, as a configuration built in code has not passed
// through DataParts.
void ZarnCustomErrorProvider::ValidateConfig() {
    if (m_config && std::ranges::any_of(m_config->DoNotFailTestsErrors,
                                        [](const auto& error) { return Trim(error.Text).empty(); })) {
        m_config = nullptr;
        HVLogger::Error(
            "HVCustomErrorProvider.ValidateConfig::One of text error in DoNotFailTestsErrors is empty. "
            "This is not permissible");
    } else if (m_config && HasBlank(m_config->FailTestsIfLogContains)) {
        m_config = nullptr;
        HVLogger::Error(
            "HVCustomErrorProvider.ValidateConfig::One of text log message in FailTestsIfLogContains is "
            "empty. This is not permissible");
    }
    if (m_sendingErrorsConfig && HasBlank(m_sendingErrorsConfig->CompleteIgnoreErrors)) {
        m_sendingErrorsConfig = nullptr;
        HVLogger::Error(
            "ZarnCustomErrorProvider.ValidateConfig::One of text error in CompleteIgnoreErrors is empty. "
            "This is not permissible");
    }
}

// Call it once: a second call would add another pair of subscriptions, and an error would then be
// kept twice. The handlers hold a weak pointer, so they do not prolong the provider's life, and
// lock() keeps it alive while an entry is handled.
void ZarnCustomErrorProvider::Start() {
    m_listening += HVLogger::OnErrorPushed().Subscribe([weak = weak_from_this()](const PushedError& error) {
        if (const auto self = weak.lock()) self->HandleLog(error.Message, error.StackTrace, true);
    });
    m_listening += HVLogger::OnLogPushed().Subscribe([weak = weak_from_this()](std::string_view line) {
        if (const auto self = weak.lock()) self->HandleLog(line, "", false);
    });
}

void ZarnCustomErrorProvider::HandleLog(std::string_view message, std::string_view stackTrace, bool isError) {
    // This has to come first. The warning at the end returns through OnLogPushed, and if it
    // repeats a text such as "lost the way", it would be captured and reported again without end.
    if (message.contains(kReport)) return;  // by this function
    if (!isError && !IsInBlackList(message)) return;
    if (IsIgnoredError(message, stackTrace)) return;
    if (!m_config || m_config->SendingCustomErrorToAutomationClient) {
        // The lock covers the list alone and is released before the warning below is logged.
        const std::lock_guard lock(m_lock);
        // At 300 entries the oldest makes room for the new one.
        if (m_errors.size() == kMostErrors) m_errors.pop_front();
        m_errors.push_back(
            {fmt::format("{}.{}", AutomationServer::kUnknownError, message), std::string(stackTrace)});
    }
    if (!m_config || m_config->SendingCustomErrorToCi)
        HVLogger::Warning(fmt::format("{}{}", kReport, message));
}

bool ZarnCustomErrorProvider::IsInBlackList(std::string_view message) const {
    return m_config && ContainsAny(message, m_config->FailTestsIfLogContains);
}

// The first list needs both parts to fit, the second just the message. Plain log lines arrive with
// an empty stack trace, so an entry that names one does not fit them.
bool ZarnCustomErrorProvider::IsIgnoredError(std::string_view message, std::string_view stackTrace) const {
    const auto fits = [&](const ZarnCustomErrorProviderConfig::ErrorInfo& error) {
        return message.contains(error.Text) && stackTrace.contains(error.StackTrace);
    };
    return (m_config && std::ranges::any_of(m_config->DoNotFailTestsErrors, fits)) ||
           (m_sendingErrorsConfig && ContainsAny(message, m_sendingErrorsConfig->CompleteIgnoreErrors));
}

bool ZarnCustomErrorProvider::IsNeedSendError(std::string_view command) const {
    if (!m_isNeedSend || GetAllCustomError().empty()) return false;
    // The command must equal an excluded name entirely; a part of it is not enough.
    return !m_config || std::ranges::count(m_config->IgnoreAutomationMessage, command) == 0;
}

// Returns a copy made under the lock, so the caller can walk through it while other threads go on
// logging.
std::vector<ZarnCustomErrorProvider::CustomError> ZarnCustomErrorProvider::GetAllCustomError() const {
    const std::lock_guard lock(m_lock);
    return {m_errors.begin(), m_errors.end()};
}

void ZarnCustomErrorProvider::ClearCustomError() {
    const std::lock_guard lock(m_lock);
    m_errors.clear();
}

}  // namespace zarn::tools
