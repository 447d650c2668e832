#pragma once
#include <mutex>

#include "client/app/resources/IResourceConnection.h"
#include "client/app/utils/DataStorage.h"
#include "client/connector/ConnectorState.h"
#include "client/net/transport/Network.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/Component.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn {
class IDialogWindowUIService;
class IUIWindowManager;
enum class LoadingWindowType : int;
class UILoadingWindow;
class UIWaitingWindow;
}  // namespace zarn

namespace zarn::net {

ENUM(ApplicationLastStatusType, None = -1, Resumed, Deactivated, Paused, Quit)
ENUM(SessionEventType, NetworkError, SessionStartRestoration, SessionRestorationFailed, SessionRestored)
ENUM(DataStorageKey, SessionRestoration, GSXMLCache)
ENUM(ServerType, Main, Battle)

/// Keeps the client connected to the server of its scene. It holds a stack of states and gives the top one
/// the frames, the events of the connection and those of the application. What a state or a subscriber throws
/// is logged. Main thread only.
class AbstractClientNetworkConnector : public Component, public IResourceConnection {
 public:
    using State = std::shared_ptr<AbstractConnectorState>;

    AbstractClientNetworkConnector() = default;
    AbstractClientNetworkConnector(const AbstractClientNetworkConnector&) = delete;

    Event<ApplicationEvent> OnApplicationEvent;
    Event<SessionEventType> OnSessionEvent;
    Event<AbstractConnectorState&> OnStateStarted, OnStateActivated, OnStateDeactivated, OnStateEnded;

    // What each scene answers for itself.

    virtual net::Network& Network() = 0;
    virtual net::ServerType ServerType() const = 0;
    /// `onCompleted` runs when the session is there again.
    virtual void ToSessionRestore(SessionRestoreReason reason, Completed onCompleted) = 0;
    void ToSessionRestore(SessionRestoreReason reason) { ToSessionRestore(reason, nullptr); }
    /// Back to a fresh login.
    virtual void ToReloading(LogoutReason reason) = 0;
    virtual void SendMessageLogoutRequest(LogoutReason reason) = 0;

    virtual IDialogWindowUIService& DialogWindowUIService() = 0;
    // Null where the scene has none.
    virtual IUIWindowManager* WindowManager() = 0;
    virtual UIWaitingWindow* WaitingWindow() = 0;
    virtual UILoadingWindow* CreateLoadingWindow(LoadingWindowType type) = 0;

    // In milliseconds.
    virtual int SendMessageTimeout() const = 0;
    virtual int ReceiveMessageTimeout() const = 0;
    virtual int ReceiveMessageTimeoutInactivity() const = 0;
    virtual int LongReceiveMessageTimeout() const = 0;
    virtual std::int64_t LastActivityTime() const { return m_lastPauseActivityTime; }

    // The stack. States and subscribers may call these from within them; the state that comes to lie on top
    // is activated when the outermost call ends.

    /// Throws AssertException for a state that is running.
    void ConnectorStateAdd(State state);
    /// The state below `prev` is not activated in between.
    void ConnectorStateNext(AbstractConnectorState& prev, State next);
    void ConnectorStateClose(AbstractConnectorState& state);
    void ConnectorStatesClear();
    /// Null where there is none.
    State ActiveConnectorState() const {
        return m_isDestroying || m_connectorStates.empty() ? nullptr : m_connectorStates.back();
    }
    std::string ConnectorsToString() const;
    static std::string ConnectorStateToStringSafe(const AbstractConnectorState& state);

    // The connection and its session.

    /// The connection is a new one, or begins anew.
    void OnCreatedNetwork();
    /// Any thread may call it. Of the events between two frames the states get the gravest.
    void OnNetworkEvent(NetworkEventType eventType, NetworkSocketErrors socketErrorCode);
    NetworkSocketErrors LastSocketErrorCode() const;
    void NetworkDisconnect(NetworkDisconnectMode mode);
    SessionEventType SessionStatus() const { return m_sessionStatus; }
    /// Tells nobody.
    void SetSessionStatus(SessionEventType status) { m_sessionStatus = status; }
    /// Tells the connection and the subscribers, where it is a change.
    void SendSessionEvent(SessionEventType sessionEvent);
    /// What outlives a single state.
    zarn::DataStorage<DataStorageKey>& DataStorage() { return m_dataStorage; }

    ThreadSafeSerializationManagerV2& Deserializer() final { return Network().SerializationManager(); }

    // The application.

    ApplicationEvent ApplicationStatus() const { return m_applicationStatus; }
    bool IsApplicationPaused() const final { return m_applicationStatus != ApplicationEvent::Resume; }
    void OnPause();
    void OnResume();
    static ApplicationLastStatusType ApplicationLastStatus() { return s_applicationLastStatus; }
    /// Keeps it on the device, so that the next run can tell whether this one crashed.
    static void SaveApplicationLastStatus(ApplicationLastStatusType status);

    void UpdateActivity();
    /// Whether more than so many milliseconds have passed since one of the notifications below.
    bool ReachInactivityByPauseTimeout(std::int64_t timeout) const;
    void SendMessageClientPausedNotification();
    void SendMessageClientResumeNotification();

 protected:
    virtual bool IsSaveApplicationLastStatusAllowed() const { return true; }
    virtual bool IsApplicationEventAllowed() const { return true; }
    virtual bool TooLongSessionInactivity() { return false; }

    // Overrides call these.
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnUpdate() override;
    void OnDestroyed() override;
    void OnApplicationFocus(bool focusStatus) override;
    void OnApplicationPause(bool pauseStatus) override;
    void OnApplicationQuit() override;

 private:
    /// Shared with the connection's threads, which may still raise an event while the connector ends.
    struct WaitingEvent {
        void Offer(NetworkEventType type, NetworkSocketErrors code);

        std::mutex Lock;
        NetworkEventType Type = NetworkEventType::None;
        NetworkSocketErrors SocketErrorCode = NetworkSocketErrors::SOCKET_ERROR_FAILED;
    };
    class Operation;

    void InternalConnectorStateAdd(const State& state);
    bool InternalConnectorStateClose(AbstractConnectorState& state);
    void InternalTryConnectorStateActivate(const AbstractConnectorState& cause);
    void InternalTryConnectorStateDeactivate(const State& state);
    void Tell(AbstractConnectorState& state, void (AbstractConnectorState::*hook)(),
              Event<AbstractConnectorState&>& event);
    void End(AbstractConnectorState& state);

    void ListenToNetwork();
    void ProcessNetworkEvents();
    void SendApplicationEvent(ApplicationEvent appEvent);
    void OnEndlessCycle() { ToReloading(LogoutReason::Exception); }

    static inline ApplicationLastStatusType s_applicationLastStatus = ApplicationLastStatusType::None;
    ApplicationEvent m_applicationStatus = ApplicationEvent::Resume;
    SessionEventType m_sessionStatus = SessionEventType::SessionRestorationFailed;
    std::vector<State> m_connectorStates;  // the background ones first, the active one last
    std::vector<State> m_endedStates;      // of this frame
    bool m_wasActiveConnectorStateOperation = false;
    bool m_isDestroying = false;
    bool m_isReloadingState = false;
    const std::shared_ptr<WaitingEvent> m_waitingEvent = std::make_shared<WaitingEvent>();
    Subscription m_networkEvents;
    std::int64_t m_lastPauseActivityTime = 0;
    zarn::DataStorage<DataStorageKey> m_dataStorage;
};

/// The connector of the current scene; none between scenes.
using ActiveNetworkConnector = ReactiveProperty<std::shared_ptr<AbstractClientNetworkConnector>>;
const std::shared_ptr<ActiveNetworkConnector>& ActiveConnector();

}  // namespace zarn::net
