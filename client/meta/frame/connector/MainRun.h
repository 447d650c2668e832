#pragma once
#include "client/meta/frame/connector/MainConnector.h"

namespace zarn::net {
class CSPeriodicTimeSynchronizer;
}

namespace zarn::frame {

/// The state in which the player uses the main scene: it hands out the server's messages, and watches the
/// connection.
class CSMainRun final : public CSMainState {
 public:
    std::string StateToString() const override { return "Run"; }

 private:
    void OnStart() override;
    void OnEnd() override;
    void OnActivate() override;
    void OnDeactivate() override;
    void Update() override;
    void OnNetworkEvent(net::NetworkEventType eventType) override;
    void ExplainAndRelogin(LogoutReason reason);

    std::shared_ptr<net::CSPeriodicTimeSynchronizer> m_periodicTimeSynchronizer;
};

}  // namespace zarn::frame
