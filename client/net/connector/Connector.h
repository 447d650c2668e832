#pragma once
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/transport/Network.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/values/Enum.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::net {

ENUM(ApplicationEvent, Pause, Resume, Quit)
ENUM(SessionEventType, NetworkError, SessionStartRestoration, SessionRestorationFailed, SessionRestored)

/// A step of a connector.
class AbstractConnectorState {
 public:
    virtual ~AbstractConnectorState() = default;
};

/// The step that finds out whether the device reaches the internet.
class CSCheckInternetAvailable : public AbstractConnectorState {
 public:
    /// Set, also to the same value, when there is a verdict.
    ReactiveProperty<bool> IsInternetAvailable;
};

/// Keeps the client connected to the server of the scene: what the request service and the late-message
/// checks need of it.
class AbstractClientNetworkConnector {
 public:
    virtual ~AbstractClientNetworkConnector() = default;

    virtual net::Network& Network() = 0;
    virtual IDialogWindowUIService& DialogWindowUIService() = 0;

    virtual SessionEventType SessionStatus() const = 0;
    virtual ApplicationEvent ApplicationStatus() const = 0;
    Event<ApplicationEvent> OnApplicationEvent;
    Event<SessionEventType> OnSessionEvent;
    Event<AbstractConnectorState&> OnStateStarted;

    virtual void ToSessionRestore(SessionRestoreReason reason) = 0;
    /// Back to a fresh login.
    virtual void ToReloading(LogoutReason reason) = 0;

    // In milliseconds.
    virtual std::int64_t LastActivityTime() const = 0;
    virtual int ReceiveMessageTimeout() const = 0;
    virtual int ReceiveMessageTimeoutInactivity() const = 0;
    virtual int LongReceiveMessageTimeout() const = 0;
};

/// The connector of the current scene; none between scenes.
using ActiveNetworkConnector = ReactiveProperty<std::shared_ptr<AbstractClientNetworkConnector>>;

}  // namespace zarn::net
