/*
 * Sends two analytics signals of the early start: the installation event, repeated on later
 * launches until one was reported as sent, and the result of the ping check.
 */
#include "client/logon/steps/LogonEvents.h"

#include "client/app/config/ClientPrefs.h"
#include "client/logon/ParamNames.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "core/app/NativeUtils.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/Application.h"

namespace zarn::net {

void InstallationEventSender::TrySendInstallationEvent() {
    // The stored key is tested first, then the exchange returns false on the first call and true
    // afterwards, so one session sends at most one event.
    if (ClientPrefs::Instance().GetKey(PrefKeysB::LaunchedBefore, false) ||
        std::exchange(m_hasSentInCurrentSession, true))
        return;
    const DeviceFacts& device = Application::Current().Device;
    m_clientEventsService->SendStartEvent(ClientEventName::Installation,
                                          {{CEParamNameD::InstallationDate, HVNativeUtils::GetInstallTime()},
                                           {CEParamNameS::EngineVersion, device.EngineVersion},
                                           {CEParamNameS::InstallerName, device.InstallerName},
                                           {CEParamNameS::InstallMode, device.InstallMode}});
    // The key is saved only on the report that the event was sent. Without that report, the next
    // launch tries again.
    m_acceptance = m_clientEventsService->OnEventSent().Subscribe([](const EventData& event) {
        if (event.Type != ClientEventName::Installation) return;
        ClientPrefs::Instance().SetKey(PrefKeysB::LaunchedBefore, true);
        ClientPrefs::Instance().Save();
    });
}

void CheckInternetEventSender::SendCheckInternetEvent(int pingTime) const {
    // Despite its name, the constant is the highest ping that still passes; a ping equal to it
    // counts as complete. The error event carries no measured value.
    if (pingTime > MINIMAL_PLAYABLE_PING)
        return m_analyticsAdaptersMediator->SendCustomEvent(
            AnalyticsEventType::System_0_Initialization_Ping_Error);
    AnalyticsParams parameters;
    parameters.Add(AnalyticsParamNameI::MillisecondsCount, pingTime);
    m_analyticsAdaptersMediator->SendCustomEvent(AnalyticsEventType::System_1_Initialization_Ping_Complete,
                                                 parameters);
}

}  // namespace zarn::net
