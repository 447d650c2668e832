#pragma once
#include "client/connector/EstablishConnection.h"
#include "client/connector/MessageWaiter.h"

namespace zarn {
class IGUIManagedWindowHandle;
}

namespace zarn::net {

/// What all restores share, whatever messages they use: see CSAbstractSessionRestore.
class CSSessionRestoreBase : public AbstractConnectorState {
 public:
    NESTED_ENUM(States, Failed, ReconnectionWait, ConnectionSend, SessionRestoreSend, Pause)

    SessionRestoreReason Reason() const { return m_reason; }
    std::string StateToString() const override { return EnumText(m_state); }

 protected:
    CSSessionRestoreBase(const RecordType& requestClass, const RecordType& answerClass,
                         SessionRestoreReason reason, Completed onCompleted,
                         std::shared_ptr<IClientEventsService> clientEventsService,
                         std::optional<CryptographyInfo> cryptographyInfo);

    /// Gives a session up that is restored again and again while nothing else comes through. False where it
    /// has failed.
    virtual bool CheckEmptySessionRestore();
    virtual NetworkAddress ServerAddress() const = 0;
    virtual int GetSessionRestoreAttemptCount() const = 0;
    /// For the log.
    virtual std::string GetFailedErrorDescription() const = 0;
    virtual bool ConnectorStateErrorIsWarning(ConnectorStateErrors error) const;
    virtual std::shared_ptr<AbstractConnectorState> CreateSessionRestoreAnswerReceiver(
        Completed onRequestCompleted, RequestFailedDelegate onRequestFailed) = 0;
    virtual std::shared_ptr<IGUIManagedWindowHandle> WaitingWindowShowImpl() = 0;
    /// Tells the player. The state stays on the stack, doing nothing, until this replaces it.
    virtual void ReloginWindowShowImpl(ConnectorStateErrors error, const std::string& specifyingError) = 0;

    /// Restores that bring nothing are counted from the next one on.
    void CancelCheckingEmptySessionRestore();
    /// Begins again, with all its attempts.
    void ToRetry();

    void OnStart() override;
    void OnEnd() override;
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;

 private:
    void Connect();
    void OnConnectionFailed(ConnectorStateErrors error, NetworkSocketErrors socketErrorCode);
    void OnRequestFailed(ConnectorStateErrors error);
    void CheckInternet(ConnectorStateErrors error);
    void ToIterationFailed(ConnectorStateErrors error, std::string_view specifyingError = "");
    void ToCompleted();
    void ToFailed(ConnectorStateErrors error, std::string_view specifyingError = "");
    void CloseWaitingWindow();

    const RecordType &m_requestClass, &m_answerClass;
    const SessionRestoreReason m_reason;
    const Completed m_onCompleted;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const std::optional<CryptographyInfo> m_cryptographyInfo;

    States m_state = States::ConnectionSend;
    std::int64_t m_disconnectedTime = 0;
    int m_numberConnectionAttempts = 0;
    std::shared_ptr<IGUIManagedWindowHandle> m_waitingWindowHandle;
    ConnectorStateErrors m_error = ConnectorStateErrors::None;
};

/// Passes a pause, a return or the end of the application on to the server.
void TellServerOfApplicationEvent(AbstractClientNetworkConnector& connector, ApplicationEvent appEvent);

/// Connects again and asks the server, with a TRequest, to attach the new connection to the old session. The
/// connection then sends again what the server has not confirmed.
template <class TRequest, class TAnswer>
class CSAbstractSessionRestore : public CSSessionRestoreBase {
 public:
    /// `onCompleted` may be absent. Without credentials the connection has no opening exchange and no cipher.
    CSAbstractSessionRestore(SessionRestoreReason reason, Completed onCompleted,
                             std::shared_ptr<IClientEventsService> clientEventsService,
                             std::optional<CryptographyInfo> cryptographyInfo)
        : CSSessionRestoreBase(TRequest::Record, TAnswer::Record, reason, std::move(onCompleted),
                               std::move(clientEventsService), std::move(cryptographyInfo)) {}

 protected:
    /// Sends the request in its SendRequest.
    class CSAbstractSessionRestoreAnswerReceiver : public CSAbstractMessageWaiterEventer<TAnswer> {
     public:
        CSAbstractSessionRestoreAnswerReceiver(SessionRestoreReason reason, Completed onCompleted,
                                               RequestFailedDelegate onFailed)
            : CSAbstractMessageWaiterEventer<TAnswer>(std::move(onCompleted), std::move(onFailed)),
              m_reason(reason) {}
        SessionRestoreReason Reason() const { return m_reason; }

     protected:
        /// What a refusal means.
        virtual ConnectorStateErrors SessionRestoreAnswerDenied(TAnswer& answer) = 0;

        ConnectorStateErrors DoMessageReceived(TAnswer& answer) override {
            return answer.Confirm() ? ConnectorStateErrors::Success : SessionRestoreAnswerDenied(answer);
        }
        void OnApplicationEvent(ApplicationEvent appEvent) override {
            TellServerOfApplicationEvent(this->NetworkConnector(), appEvent);
        }

     private:
        const SessionRestoreReason m_reason;
    };
};

}  // namespace zarn::net
