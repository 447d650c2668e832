#include "client/connector/Connector.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/connector/ParamNames.h"
#include "client/gui/windows/ManagedWindow.h"
#include "client/net/ParamNames.h"
#include "core/app/ApplicationUtils.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

template <class Call>
void CallState(AbstractConnectorState& state, std::string_view method, Call call) {
    try {
        call();
    } catch (...) {
        HVLogger::Exception(
            fmt::format("Exception during call of ConnectorState.{}", method),
            {{CEParamNameS::State, AbstractClientNetworkConnector::ConnectorStateToStringSafe(state)}},
            std::current_exception());
    }
}

}  // namespace

const std::shared_ptr<ActiveNetworkConnector>& ActiveConnector() {
    static const auto active = std::make_shared<ActiveNetworkConnector>();
    return active;
}

void AbstractClientNetworkConnector::OnCreated() {
    ActiveNetworkConnector& active = *ActiveConnector();
    if (active.Value()) {
        HVLogger::ErrorFmt("{}.OnCreated::ClientContext.ActiveNetworkConnector != null (networkConnector={})",
                           ShortTypeName(), active.Value()->ShortTypeName());
    }
    active = std::static_pointer_cast<AbstractClientNetworkConnector>(shared_from_this());
    UpdateActivity();
}

void AbstractClientNetworkConnector::OnFirstFrame() {
    m_isReloadingState = false;
    ListenToNetwork();
    if (IUIWindowManager* const windows = WindowManager()) {
        windows->OnEndlessCycle.Add(this, &AbstractClientNetworkConnector::OnEndlessCycle);
    }
}

void AbstractClientNetworkConnector::OnUpdate() {
    std::exchange(m_endedStates, {}).clear();
    if (!m_isReloadingState && TooLongSessionInactivity()) {
        HVLogger::Info("AbstractClientNetworkConnector::Update reached inactivity timeout");
        ToReloading(LogoutReason::TimeDiscrepancy);
        m_isReloadingState = true;
        return;
    }
    ProcessNetworkEvents();
    if (m_applicationStatus != ApplicationEvent::Resume) return;
    if (const State state = ActiveConnectorState()) {
        CallState(*state, "Update", [&] {
            state->KeepAsking();
            state->Update();
        });
    }
}

void AbstractClientNetworkConnector::OnDestroyed() {
    m_isDestroying = true;
    m_networkEvents = {};
    ActiveNetworkConnector& active = *ActiveConnector();
    if (active.Value().get() != this) {
        HVLogger::ErrorFmt(
            "{}.OnDestroyed::ClientContext.ActiveNetworkConnector != this (networkConnector={})",
            ShortTypeName(), active.Value() ? active.Value()->ShortTypeName() : "null");
    }
    active = nullptr;
    ConnectorStatesClear();
    OnApplicationEvent.Clear();
    OnSessionEvent.Clear();
}

void AbstractClientNetworkConnector::OnCreatedNetwork() {
    m_sessionStatus = SessionEventType::SessionRestorationFailed;
    ListenToNetwork();
}

void AbstractClientNetworkConnector::ListenToNetwork() {
    if (m_isDestroying) return;
    m_networkEvents = Network().NetworkEvent.Subscribe(
        [waiting = m_waitingEvent](NetworkEventType type, NetworkSocketErrors code) {
            waiting->Offer(type, code);
        });
}

void AbstractClientNetworkConnector::WaitingEvent::Offer(NetworkEventType type, NetworkSocketErrors code) {
    const std::scoped_lock lock(Lock);
    if (type <= Type) return;
    Type = type;
    SocketErrorCode = code;
}

void AbstractClientNetworkConnector::OnNetworkEvent(NetworkEventType eventType,
                                                    NetworkSocketErrors socketErrorCode) {
    m_waitingEvent->Offer(eventType, socketErrorCode);
}

NetworkSocketErrors AbstractClientNetworkConnector::LastSocketErrorCode() const {
    const std::scoped_lock lock(m_waitingEvent->Lock);
    return m_waitingEvent->SocketErrorCode;
}

void AbstractClientNetworkConnector::ProcessNetworkEvents() {
    const NetworkEventType eventType = [this] {
        const std::scoped_lock lock(m_waitingEvent->Lock);
        return std::exchange(m_waitingEvent->Type, NetworkEventType::None);
    }();
    if (eventType == NetworkEventType::None) return;

    SendSessionEvent(SessionEventType::NetworkError);
    const State state = ActiveConnectorState();
    if (!state) return HVLogger::Error("ProcessNetworkEvents::ActiveConnectorState is null");
    HVLogger::Info(
        fmt::format("{}.OnNetworkEvent(eventType={})", state->ShortTypeName(), eventType),
        {{CEParamNameI::CurrentTick, TimeUtils::GetMilliTicks()},
         {CEParamNameI::LastReceivedMessageTick, Network().Dispatcher().LastReceivedMessageTime()}});
    CallState(*state, "OnNetworkEvent", [&] { state->OnNetworkEvent(eventType); });
}

void AbstractClientNetworkConnector::NetworkDisconnect(NetworkDisconnectMode mode) {
    const NetworkState state = Network().State();
    if (state != NetworkState::None && state != NetworkState::Stopping) Network().Disconnect(mode);
}

void AbstractClientNetworkConnector::SendSessionEvent(SessionEventType sessionEvent) {
    if (sessionEvent == m_sessionStatus) return;
    m_sessionStatus = sessionEvent;
    if (sessionEvent == SessionEventType::SessionRestored) {
        Network().SessionRestored();
    } else {
        Network().SessionBroken();
    }
    OnSessionEvent.RaiseGuarded("A subscriber of the session's events", sessionEvent);
}

void AbstractClientNetworkConnector::OnApplicationFocus(bool focusStatus) {
    HVLogger::InfoFmt("OnApplicationFocus::focusStatus={}", focusStatus);
    if (!IsSaveApplicationLastStatusAllowed()) return;
    SaveApplicationLastStatus(focusStatus ? ApplicationLastStatusType::Resumed
                                          : ApplicationLastStatusType::Deactivated);
}

void AbstractClientNetworkConnector::OnApplicationPause(bool pauseStatus) {
    HVLogger::InfoFmt("OnApplicationPause::pauseStatus={}", pauseStatus);
    if (pauseStatus) ++ApplicationUtils::PauseCount;
    if (IsSaveApplicationLastStatusAllowed()) {
        SaveApplicationLastStatus(pauseStatus ? ApplicationLastStatusType::Paused
                                              : ApplicationLastStatusType::Resumed);
    }
    if (!IsApplicationEventAllowed()) return;
    if (m_applicationStatus == ApplicationEvent::Quit) {
        HVLogger::Error("OnApplicationPause was received after the application quit");
    } else if (pauseStatus) {
        OnPause();
    } else {
        OnResume();
    }
}

void AbstractClientNetworkConnector::OnApplicationQuit() {
    if (IsSaveApplicationLastStatusAllowed()) SaveApplicationLastStatus(ApplicationLastStatusType::Quit);
    if (!IsApplicationEventAllowed()) return;
    if (m_applicationStatus != ApplicationEvent::Quit) SendApplicationEvent(ApplicationEvent::Quit);
    NetworkDisconnect(NetworkDisconnectMode::Immediately);
}

void AbstractClientNetworkConnector::OnPause() {
    if (m_applicationStatus == ApplicationEvent::Resume) SendApplicationEvent(ApplicationEvent::Pause);
}

void AbstractClientNetworkConnector::OnResume() {
    if (m_applicationStatus == ApplicationEvent::Pause) SendApplicationEvent(ApplicationEvent::Resume);
}

void AbstractClientNetworkConnector::SendApplicationEvent(ApplicationEvent appEvent) {
    m_applicationStatus = appEvent;
    ProcessNetworkEvents();
    if (const State state = ActiveConnectorState()) {
        HVLogger::InfoFmt("{}.OnApplicationEvent(appEvent={})", state->ShortTypeName(), appEvent);
        CallState(*state, "OnApplicationEvent", [&] { state->OnApplicationEvent(appEvent); });
    } else {
        HVLogger::InfoFmt("SendApplicationEvent(appEvent={})", appEvent);
    }
    OnApplicationEvent.RaiseGuarded("A subscriber of the application's events", appEvent);
}

void AbstractClientNetworkConnector::SaveApplicationLastStatus(ApplicationLastStatusType status) {
    using enum ApplicationLastStatusType;
    const ApplicationLastStatusType old = s_applicationLastStatus;
    if (status == old || old == Quit || (status == Deactivated && old == Paused)) return;
    s_applicationLastStatus = status;

    ClientPrefs& prefs = ClientPrefs::Instance();
    if (status == None) {
        prefs.DeleteKey(PrefKeysI::AppLastStatus);
        prefs.DeleteKey(PrefKeysS::AppLastScene);
    } else {
        prefs.SetKey(PrefKeysI::AppLastStatus, status);
        prefs.SetKey(PrefKeysS::AppLastScene, EnumText(ClientContext::ActiveScene()));
    }
    prefs.Save();
}

void AbstractClientNetworkConnector::UpdateActivity() {
    m_lastPauseActivityTime = TimeUtils::GetMilliTicks();
}

bool AbstractClientNetworkConnector::ReachInactivityByPauseTimeout(std::int64_t timeout) const {
    return TimeUtils::GetMilliTicks() - m_lastPauseActivityTime > timeout;
}

void AbstractClientNetworkConnector::SendMessageClientPausedNotification() {
    UpdateActivity();
    Network().SendMessageAsync(New<ClientPausedNotification>());
}

void AbstractClientNetworkConnector::SendMessageClientResumeNotification() {
    UpdateActivity();
    Network().SendMessageAsync(New<ClientResumeNotification>());
}

}  // namespace zarn::net
