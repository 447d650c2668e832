#pragma once
#include "client/connector/ConnectorState.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {
class IGUIManagedWindowHandle;
class IHVHttpClient;
}  // namespace zarn

namespace zarn::net {

class InternetConnectionChecker;

ENUM(CheckInternetAvailableResult, WasAvailableAndAvailableNow, WasNotAvailableButAvailableNow)
using InternetAvailableDelegate = std::function<void(CheckInternetAvailableResult)>;

/// Whether the player's own connection was to blame, and not the server.
constexpr bool WasAway(CheckInternetAvailableResult result) {
    return result == CheckInternetAvailableResult::WasNotAvailableButAvailableNow;
}

/// Looks for the internet by downloading the list of servers from one content host after the other: the first
/// bytes are proof enough.
class CSCheckOldInternetAvailable : public AbstractConnectorState {
 public:
    /// The callback runs once the internet is there, and not at all without it.
    explicit CSCheckOldInternetAvailable(InternetAvailableDelegate onInternetAvailable);
    ~CSCheckOldInternetAvailable() override;

    std::string StateToString() const override { return fmt::format("Wait ({})", AddressDescription()); }

 protected:
    void OnStart() override { BeginAttempt(0); }
    void OnEnd() override { DropRequests(); }
    void Update() override;
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    void BeginAttempt(std::size_t index);
    virtual void SendRequest();
    virtual void DropRequests();
    /// No host has answered.
    virtual void OnPassFailed(ConnectorStateErrors error) { ToFailed(error); }
    virtual void ToCompleted();
    virtual void ToFailed(ConnectorStateErrors error);
    void Report();

    std::int64_t m_sendRequestTime = 0;
    CheckInternetAvailableResult m_checkResult = CheckInternetAvailableResult::WasAvailableAndAvailableNow;

 private:
    void OnAttemptFailed(ConnectorStateErrors error);
    std::string AddressDescription() const;

    InternetAvailableDelegate m_onInternetAvailable;
    std::size_t m_index = 0;
    std::string m_url;
    std::unique_ptr<IHVHttpClient> m_httpClient;
};

/// Asks a public host first, and then the content hosts. It never fails: without the internet it shows a
/// dialog, and looks again when the player has closed that.
class CSCheckInternetAvailable : public CSCheckOldInternetAvailable {
 public:
    static constexpr int MAX_ITERATIONS_COUNT = 3;
    static constexpr int ITERATION_TIME_OUT = 1000;

    explicit CSCheckInternetAvailable(InternetAvailableDelegate onInternetAvailable);
    ~CSCheckInternetAvailable() override;

    /// Set, also to the same value, when there is a verdict.
    ReactiveProperty<bool> IsInternetAvailable;

 private:
    enum class CheckingMethod { New, Old };

    void Update() override;
    void SendRequest() override;
    void DropRequests() override;
    void OnPassFailed(ConnectorStateErrors error) override;
    void ToCompleted() override;
    void ToFailed(ConnectorStateErrors error) override;
    void WatchPublicHost();
    void OnEnd() override;
    void OnDialogClosed();
    void CloseWaitingWindow();
    void BeginAgain();

    CheckingMethod m_checkingMethod = CheckingMethod::New;
    int m_iterationsCount = 0;
    std::unique_ptr<InternetConnectionChecker> m_internetAvailabilityChecker;
    std::shared_ptr<IGUIManagedWindowHandle> m_waitingWindowHandle;
};

}  // namespace zarn::net
