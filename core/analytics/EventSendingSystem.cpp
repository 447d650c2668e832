/*
 * Connects the error handler and the event service to one sender each, and decides which server
 * both senders use. The address starts as the stored one or else the built-in one, is replaced
 * through InitializeAddress, and falls back to the built-in one when sending keeps failing.
 * SetAddress changes the address and both URLs together, so errors and events go to the same
 * server. Initialize needs the system to be owned by a shared_ptr already, since the failure
 * callbacks hold it weakly.
 */
#include "core/analytics/EventSendingSystem.h"

#include "core/analytics/EventSerializer.h"
#include "core/analytics/SendEventHelper.h"
#include "core/parameters/ParamNames.h"
#include "core/reports/ErrorSerializer.h"
#include "core/xml/XmlUtils.h"
#include "platform/device/Preferences.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

constexpr const char* kLastSuccess = "LastSuccessEventServiceAddress";

/// The address outlives a crash only when it is written at once.
void SavePreferences() {
    HVSafeInvoke([] { Preferences::Current().Save(); });
}

}  // namespace

void SendingErrorsConfig::DataParts(DataFields& data) {
    data("CompleteIgnoreErrors", CompleteIgnoreErrors);
    data("SubstringsForGroupedErrors", SubstringsForGroupedErrors);
    data("ExpectedErrors", ExpectedErrors);
}

EventSendingSystem::EventSendingSystem(const std::filesystem::path& dataFolder,
                                       std::function<ClientFacts()> client,
                                       ServerAddressWithSecure builtInAddress)
    : EventSendingSystem(dataFolder, std::move(client), std::move(builtInAddress),
                         std::make_shared<HttpDataSender<ErrorData>>(&ErrorSerializer::Serialize),
                         std::make_shared<HttpDataSender<EventData>>(&EventSerializer::Serialize)) {}

// The handler and the service get the same senders that are kept here, so a URL set later reaches
// them too. Members are initialized in the order of their declaration, so ErrorHandler and Events
// must be declared before the two senders, whose initializers move the pointers away.
EventSendingSystem::EventSendingSystem(const std::filesystem::path& dataFolder,
                                       std::function<ClientFacts()> client,
                                       ServerAddressWithSecure builtInAddress, Sender<ErrorData> errorSender,
                                       Sender<EventData> eventSender)
    : ErrorHandler(std::make_shared<zarn::ErrorHandler>(
          dataFolder,
          std::make_shared<ContextInfoCollector>(std::make_shared<ContextInfoCollectorDefault>(client)),
          errorSender)),
      Events(std::make_shared<ClientEventsService>(eventSender, client)),
      m_builtInAddress(std::move(builtInAddress)),
      m_errorSender(std::move(errorSender)),
      m_eventSender(std::move(eventSender)) {}

void EventSendingSystem::Initialize() {
    // The system owns the senders and they own this callback, so a strong pointer would form a
    // cycle and keep all of them alive. A failure that arrives after the system is gone does
    // nothing.
    const auto onFailed = [weak = weak_from_this()](WWWResourceDownloadingResult result, int attempt) {
        if (const auto self = weak.lock()) self->OnSendDataFailed(result, attempt);
    };
    m_errorSender->OnSendDataFailed = onFailed;
    m_eventSender->OnSendDataFailed = onFailed;

    const auto config = HVSafeInvoke(
        [] { return BuiltInResources::Current().Load<SendingErrorsConfig>(SendingErrorsConfig::NAME); },
        nullptr);
    // The lists are handed over before the handler is initialized, so they apply from its start.
    // Without a config the handler runs without them.
    if (config) {
        ErrorHandler->AddIgnoreErrors(config->CompleteIgnoreErrors);
        ErrorHandler->AddExpectedErrors(config->ExpectedErrors);
        ErrorHandler->SetSubstringsForGroupedErrors(config->SubstringsForGroupedErrors);
    }
    ErrorHandler->Initialize();
    // Logged only now and not where loading failed, so that the handler is initialized by then.
    if (!config) HVLogger::Error("EventSendingSystem.Initialize::Failed to load SendingErrorsConfig");
    Events->Initialize();
    SendEventHelper::Initialize(Events);
    InitializeAddressDefault();
}

void EventSendingSystem::Dispose() {
    // The reverse of Initialize: the static helper lets go first, so nothing is sent through it to
    // a disposed service.
    SendEventHelper::Initialize({});
    Events->Dispose();
    ErrorHandler->Dispose();
}

// The Source parameter in the log tells which of the two addresses was taken.
void EventSendingSystem::InitializeAddressDefault() {
    const auto lastSuccess = LoadLastSuccessEventServiceAddress();
    SetAddress("EventSendingSystem::Set default Event Service address",
               lastSuccess.value_or(m_builtInAddress),
               {{CEParamNameS::Source, lastSuccess ? "LastSuccess" : "BuiltIn"}});
}

void EventSendingSystem::InitializeAddressBuiltIn() {
    SetAddress("EventSendingSystem::Set built-in Event Service address", m_builtInAddress);
}

void EventSendingSystem::InitializeAddress(const ServerRegion& region, std::string_view domain,
                                           bool isSecure) {
    // The domain has to match exactly. A region without it throws, and the address in use stays as
    // it was.
    const auto found = std::ranges::find(region.Events, domain, &ServerAddress::Domain);
    if (found == region.Events.end()) {
        throw InvalidOperationException(
            fmt::format("The region {} has no event service in the domain '{}'", region.Name, domain));
    }
    InitializeAddress({*found, isSecure});
}

void EventSendingSystem::InitializeAddress(const ServerAddressWithSecure& address) {
    // SetAddress makes the same check, but returning here also spares the write to the
    // preferences.
    if (address == m_address) return;
    SetAddress("EventSendingSystem::Set new Event Service address", address);
    StoreLastSuccessEventServiceAddress(address);
}

void EventSendingSystem::SetAddress(const std::string& message, const ServerAddressWithSecure& address,
                                    ParamsPairList parameters) {
    if (address == m_address) return;
    // Put in front, so that the address leads the log entry and what the caller gave, such as
    // Source, follows.
    parameters.insert(parameters.begin(), {{CEParamNameS::ServerAddress, address.Address},
                                           {CEParamNameB::IsSecure, address.IsSecure}});
    HVLogger::Info(message, parameters);
    m_address = address;
    m_errorSender->SetUrl(HVHttpUtils::ConstructUrl(address.Address, "public/error", address.IsSecure));
    m_eventSender->SetUrl(
        HVHttpUtils::ConstructUrl(address.Address, "public/event/client", address.IsSecure));
}

// Called for both senders. Attempt 1 changes nothing; from attempt 2 on, a result other than
// Failed or NotDetermined brings back the built-in address. A second call does no harm, as setting
// the same address and deleting a missing entry both return early.
void EventSendingSystem::OnSendDataFailed(WWWResourceDownloadingResult result, int attempt) {
    const bool isOurFault = result == WWWResourceDownloadingResult::Failed ||
                            result == WWWResourceDownloadingResult::NotDetermined;
    if (attempt < 2 || isOurFault) return;
    InitializeAddressBuiltIn();
    // Without this the next start would begin with the address that has just failed.
    DeleteLastSuccessEventServiceAddress();
}

// Gives nothing both when no address is stored and when the stored one cannot be read, so the
// caller takes the built-in one. An unreadable entry stays until it is overwritten or deleted.
std::optional<ServerAddressWithSecure> EventSendingSystem::LoadLastSuccessEventServiceAddress() {
    if (!Preferences::Current().Has(kLastSuccess)) return std::nullopt;
    try {
        return XmlUtils::DeserializeFromString<ServerAddressWithSecure>(
            Preferences::Current().GetText(kLastSuccess));
    } catch (...) {
        HVLogger::Exception("The address of the event service is not readable", std::current_exception());
        return std::nullopt;
    }
}

void EventSendingSystem::StoreLastSuccessEventServiceAddress(const ServerAddressWithSecure& address) {
    Preferences::Current().SetText(kLastSuccess, XmlUtils::SerializeToString(address));
    SavePreferences();
}

void EventSendingSystem::DeleteLastSuccessEventServiceAddress() {
    // Spares a save of the preferences each time that sending fails with nothing stored.
    if (!Preferences::Current().Has(kLastSuccess)) return;
    Preferences::Current().Delete(kLastSuccess);
    SavePreferences();
}

}  // namespace zarn
