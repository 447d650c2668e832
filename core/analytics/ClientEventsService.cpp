/*
 * Builds client events out of the caller's parameters and the facts about the client, and queues
 * them with the sender. The public send methods end in Send, which adds the set of the category,
 * then the session, then replaces secret values, and only then shares the event. Initialize
 * connects the sender's reports to OnEventSent and listens for low memory; Dispose cuts both
 * again.
 */
#include "core/analytics/ClientEventsService.h"

#include "core/logging/HVLogger.h"
#include "core/memory/LowMemory.h"
#include "core/memory/MemoryInfo.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/values/EnumUtils.h"
#include "platform/device/Preferences.h"

namespace zarn {
namespace {

using enum ClientEventCategory;

std::string NameOf(ClientEventName name) { return GetNamedEnum(name, "Unknown"); }

// Serves the Common and the Disputable category. AddWithReplace lets the client's own fact win
// over a value that the caller gave under the same key.
void AddCommonParameters(ParamsPairList& parameters, const ClientFacts& client) {
    parameters.AddWithReplace(CEParamNameI::AccountIdLast, client.AccountIdLast);
    parameters.AddWithReplace(CEParamNameS::Platform, client.Platform);
    parameters.AddWithReplace(CEParamNameS::ClientBundleVersion, client.ClientBundleVersion);
    parameters.AddWithReplace(CEParamNameI::ClientBuildNumber, client.ClientBuildNumber);
    parameters.AddWithReplace(CEParamNameD::Time, DateTime::UtcNow());
    parameters.AddWithReplace(CEParamNameS::Duid, client.Duid);
    parameters.AddWithReplace(CEParamNameS::Adid, client.Adid);
    parameters.AddWithReplace(CEParamNameS::DeviceModel, client.DeviceModel);
    parameters.AddWithReplace(CEParamNameS::ClientBuildType, client.ClientBuildType);
    parameters.AddWithReplace(CEParamNameS::InstanceType, client.IsBattleServer ? "BATTLE" : "PLAYER");
    parameters.AddWithReplace(CEParamNameS::SystemLanguage, client.SystemLanguage);
    parameters.AddWithReplace(CEParamNameS::GameLanguage, client.GameLanguage);
    parameters.AddWithReplace(CEParamNameS::CountryDevice, client.CountryDevice);
    parameters.AddWithReplace(CEParamNameS::AnalyticsDuid, client.AnalyticsDuid);
}

// Differs from the common set in three places: it has the installation date, but neither the build
// type nor the instance type.
void AddStartParameters(ParamsPairList& parameters, const ClientFacts& client) {
    parameters.AddWithReplace(CEParamNameI::AccountIdLast, client.AccountIdLast);
    parameters.AddWithReplace(CEParamNameD::Time, DateTime::UtcNow());
    parameters.AddWithReplace(CEParamNameS::Adid, client.Adid);
    parameters.AddWithReplace(CEParamNameI::ClientBuildNumber, client.ClientBuildNumber);
    parameters.AddWithReplace(CEParamNameS::ClientBundleVersion, client.ClientBundleVersion);
    parameters.AddWithReplace(CEParamNameS::DeviceModel, client.DeviceModel);
    parameters.AddWithReplace(CEParamNameS::Duid, client.Duid);
    parameters.AddWithReplace(CEParamNameD::InstallationDate, client.InstallationDate);
    parameters.AddWithReplace(CEParamNameS::Platform, client.Platform);
    parameters.AddWithReplace(CEParamNameS::SystemLanguage, client.SystemLanguage);
    parameters.AddWithReplace(CEParamNameS::GameLanguage, client.GameLanguage);
    parameters.AddWithReplace(CEParamNameS::CountryDevice, client.CountryDevice);
    parameters.AddWithReplace(CEParamNameS::AnalyticsDuid, client.AnalyticsDuid);
}

void AddSocialParameters(ParamsPairList& parameters, const ClientFacts& client) {
    parameters.AddWithReplace(CEParamNameI::AccountIdLast, client.AccountIdLast);
    parameters.AddWithReplace(CEParamNameD::Time, DateTime::UtcNow());
    parameters.AddWithReplace(CEParamNameS::InstanceType, client.IsBattleServer ? "BATTLE" : "PLAYER");
}

// Takes the parameters by value, so the event type added for the log does not get into the event
// itself.
void ReportUnauthorized(ParamsPairList parameters, ClientEventName name) {
    parameters.Add(CEParamNameS::EventType, NameOf(name));
    HVLogger::Error(
        "SendEventHelper.AddSessionRelatedParameter::the event was generated before authorization, but this "
        "is not allowed for this type of event",
        parameters);
}

void AddSessionParameters(ParamsPairList& parameters, const ClientFacts& client, ClientEventName name,
                          bool isAllowedBeforeLogin) {
    // Account ids count from 1; 0 or less means that nobody is logged in.
    const bool isLoggedIn = client.AccountId >= 1;
    parameters.AddWithReplace(CEParamNameB::IsWasAuthorized, isLoggedIn);
    if (isLoggedIn) {
        parameters.AddWithReplace(CEParamNameI::AccountId, client.AccountId);
        parameters.AddWithReplace(CEParamNameS::SessionId, client.SessionId);
    } else if (!isAllowedBeforeLogin) {
        // The event is not dropped: it goes on with the account -1 and a marker for the session,
        // and an error is logged. An event that is allowed before the login gets neither of the
        // two and no error.
        parameters.AddWithReplace(CEParamNameI::AccountId, -1);
        parameters.AddWithReplace(CEParamNameS::SessionId, "Unknown:ClientIsNotAuthorized");
        ReportUnauthorized(parameters, name);
    }
    // Does not depend on the login; a battle server without a battle adds nothing.
    if (client.IsBattleServer && !client.BattleId.empty()) {
        parameters.AddWithReplace(CEParamNameS::BattleId, client.BattleId);
    }
}

}  // namespace

void ClientEventsService::Initialize() {
    // Captures the shared event and not the service, so a report that is still running keeps alive
    // what it raises.
    m_sender->OnEventSent = [onEventSent = m_onEventSent](const EventDataRef& event) {
        HVLogger::Debug("SendEventHelper.OnEventSendingHandler::Sended event " + NameOf(event->Type));
        onEventSent->Raise(*event);
    };
    // This handler does capture the service, so Dispose has to run before the service is
    // destroyed.
    m_lowMemory = PersistentLowMemoryHandler::LowMemoryEvent().Subscribe(
        [this] { HVSafeInvoke([this] { SendLowMemory(); }); });
}

void ClientEventsService::Dispose() {
    m_lowMemory.Dispose();
    m_sender->OnEventSent = nullptr;
}

// Goes out as a common BillingRequest, with the billing name as a parameter. Being common, it is
// reported as an error when sent before the login.
void ClientEventsService::SendBillingEvent(ClientEventBillingName name, std::string_view message,
                                           std::string_view errorMessage, ParamsPairList parameters) {
    parameters.Add(CEParamNameS::EventName, name);
    parameters.Add(CEParamNameS::Message, message);
    parameters.Add(CEParamNameS::Error, errorMessage);
    SendCommonEvent(ClientEventName::BillingRequest, std::move(parameters));
}

void ClientEventsService::Send(ClientEventCategory category, ClientEventName name,
                               ParamsPairList parameters) {
    // Asked once, so that all parameters of an event describe the same state of the client.
    const ClientFacts client = m_client();
    if (category == Start) {
        AddStartParameters(parameters, client);
    } else if (category == Social) {
        AddSocialParameters(parameters, client);
    } else {
        AddCommonParameters(parameters, client);
    }
    // The only step in which Disputable differs from Common: it may happen before the login.
    AddSessionParameters(parameters, client, name, category == Start || category == Disputable);
    // Has to follow all additions, so that the caller's values and the client's facts both pass
    // through it, and to precede the log and the sender, which get the replaced values. The
    // session id alone keeps its value.
    for (ParamsPair& pair : parameters) {
        if (pair.Key != CEParamNameS::SessionId.Key) pair.Value = pair.ValueWithoutSecrets();
    }

    HVLogger::Info(
        fmt::format("SendEventHelper.SendEventMessage::Event {} was added to sending queue", NameOf(name)),
        parameters);
    // The parameters are moved into the event here, so the log above has to come first.
    m_sender->SendData(std::make_shared<EventData>(name, category, std::move(parameters)));
}

void ClientEventsService::SendLowMemory() {
    const MemoryInfo memory = MemoryInfo::GetMemoryInfo();
    const int total = memory.TotalInMb(), available = memory.AvailableInMb();
    const int threshold = memory.ThresholdInMb();
    // Disputable, because memory can run low before the login too, and that is no error.
    SendDisputableEvent(ClientEventName::LowMemory,
                        {{CEParamNameI::MemoryAvailable, available},
                         {CEParamNameI::MemoryTotal, total},
                         {CEParamNameI::MemoryThreshold, threshold},
                         {CEParamNameS::GameSessionId, m_client().GameSessionId},
                         {CEParamNameS::Scene, Preferences::Current().GetText("AppLastScene")}});
    HVLogger::InfoFmt("HandleLowMemory() Total: {}Mb Available: {}Mb Threshold: {}Mb", total, available,
                      threshold);
}

}  // namespace zarn
