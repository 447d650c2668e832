#pragma once
#include <functional>
#include <memory>
#include <string>

#include "client/net/messages/ConnectorStateErrors.h"
#include "platform/reactive/Event.h"
#include "platform/tasks/Cancellation.h"
#include "platform/values/Named.h"
#include "shared/wire/frames/NetworkErrors.h"

namespace zarn {
enum class DialogFate : int;
struct DialogWindowContent;
enum class DomainEnum : int;
class IDialogWindowUIService;
}  // namespace zarn

namespace zarn::net {

class AbstractClientNetworkConnector;
class Network;

ENUM(ApplicationEvent, Pause, Resume, Quit)
ENUM(InternalConnectorState, None, Started, Activated, Deactivated, Ended)

using Completed = std::function<void()>;
using RequestFailedDelegate = std::function<void(ConnectorStateErrors)>;

/// A step of a connector. It ends by closing itself and then calling back; the connector keeps an ended
/// state alive until its next frame, so the state may go on after `Close`. Times are milli ticks.
class AbstractConnectorState : public Named,
                               public EventListener,
                               public std::enable_shared_from_this<AbstractConnectorState> {
 public:
    /// Once the state has been added.
    AbstractClientNetworkConnector& NetworkConnector() const;
    net::Network& Network() const;
    InternalConnectorState InternalState() const { return m_internalState; }
    /// Whether it is on top.
    bool IsActive() const;
    /// Added, and not ended.
    bool IsRunning() const {
        return m_internalState != InternalConnectorState::None &&
               m_internalState != InternalConnectorState::Ended;
    }

    virtual std::string ToString() const;
    virtual bool IsBackground() const { return false; }
    virtual std::string StateToString() const = 0;

 protected:
    virtual void OnStart() {}
    virtual void OnEnd() {}
    virtual void OnActivate() {}
    virtual void OnDeactivate() {}
    // Only the active state gets these.
    virtual void Update() = 0;
    virtual void OnNetworkEvent(NetworkEventType eventType) = 0;
    virtual void OnApplicationEvent(ApplicationEvent appEvent) = 0;

    /// Makes a state and adds it to the connector.
    template <std::derived_from<AbstractConnectorState> State, class... Arguments>
    std::shared_ptr<State> Add(Arguments&&... arguments) {
        auto state = std::make_shared<State>(std::forward<Arguments>(arguments)...);
        Add(state);
        return state;
    }
    void Add(std::shared_ptr<AbstractConnectorState> state);
    void Close();

    /// A callback for children and dialogs, which does nothing once this state has ended.
    template <class Function>
    auto WhileRunning(Function function) {
        return [state = weak_from_this(), function]<class... Arguments>(Arguments&&... arguments) {
            if (const auto alive = state.lock(); alive && alive->IsRunning()) {
                function(std::forward<Arguments>(arguments)...);
            }
        };
    }
    template <class State, class... Arguments>
    auto WhileRunning(void (State::*function)(Arguments...)) {
        return WhileRunning([self = static_cast<State*>(this), function](Arguments... arguments) {
            (self->*function)(std::forward<Arguments>(arguments)...);
        });
    }
    /// For the state's tasks: cancelled when it ends, before OnEnd.
    CancellationToken EndToken();

    /// Shows a dialog whose answer the state waits for. It is on the screen while the state is active, comes
    /// again where somebody else has closed it or put another in its place, and goes with the state.
    void Ask(std::function<void(IDialogWindowUIService&)> show);
    /// That dialog is one with a single way on: an error where the content has a number, else a message.
    void Explain(DialogWindowContent content, DomainEnum domain, Completed onContinue);
    /// Takes the dialog back.
    void StopAsking();

    /// "CSLogin.ToFailed::error=Denied"
    void LogFailure(ConnectorStateErrors error) const;
    void LogIllegalError(ConnectorStateErrors error) const;
    /// "Wait (3 sec)" while the state is active, from the first second on.
    std::string WaitingSince(std::int64_t startTime) const;

 private:
    friend class AbstractClientNetworkConnector;

    void KeepAsking();
    void HideQuestion();

    AbstractClientNetworkConnector* m_networkConnector = nullptr;
    InternalConnectorState m_internalState = InternalConnectorState::None;
    std::unique_ptr<CancellationTokenSource> m_end;
    std::function<void(IDialogWindowUIService&)> m_question;  // until it is answered
    std::shared_ptr<const DialogFate> m_shownQuestion;
};

/// A state that lies below all others and is driven by its own listeners and tasks only.
class CSAbstractBackground : public AbstractConnectorState {
 public:
    bool IsBackground() const final { return true; }
    std::string StateToString() const override { return "Wait"; }

 private:
    void OnActivate() final { LogUnsupported("OnActivate"); }
    void OnDeactivate() final { LogUnsupported("OnDeactivate"); }
    void OnNetworkEvent(NetworkEventType) final { LogUnsupported("OnNetworkEvent"); }
    void OnApplicationEvent(ApplicationEvent) final { LogUnsupported("OnApplicationEvent"); }
    void Update() final;
    void LogUnsupported(std::string_view method) const;
};

}  // namespace zarn::net
