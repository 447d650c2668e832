/*
 * Declares a connector state that walks through server addresses, with an inner connection state
 * for each attempt. The callbacks of that inner state move it on, as Update does nothing. It ends
 * by calling onCompleted with the address that worked, or onFailed with the last error.
 */
#pragma once
#include "client/connector/EstablishConnection.h"

namespace zarn::net {

/// Opens the session at the first of the addresses at which that works. One without a host is left out.
class CSListBasedEstablishConnection : public AbstractConnectorState {
 public:
    CSListBasedEstablishConnection(std::vector<NetworkAddress> addresses, CryptographyInfo cryptographyInfo,
                                   std::shared_ptr<IClientEventsService> clientEventsService,
                                   std::function<void(const NetworkAddress&)> onCompleted,
                                   RequestFailedDelegate onFailed);

    std::string StateToString() const override {
        // The index starts at 0, so the second of three addresses shows as "Wait (2/3)".
        return fmt::format("Wait ({}/{})", m_index + 1, m_addresses.size());
    }

 private:
    void OnStart() override { TryAddress(0, ConnectorStateErrors::Failed); }
    void Update() override {}
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent) override {}

    void TryAddress(std::size_t index, ConnectorStateErrors lastError);
    void OnConnected();
    void OnConnectionFailed(ConnectorStateErrors error, NetworkSocketErrors);
    void Report(ConnectorStateErrors error);

    std::vector<NetworkAddress> m_addresses;
    const CryptographyInfo m_cryptographyInfo;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const std::function<void(const NetworkAddress&)> m_onCompleted;
    const RequestFailedDelegate m_onFailed;
    // Set by TryAddress before the attempt starts, since OnConnected and OnConnectionFailed read
    // it to tell which address the result belongs to.
    std::size_t m_index = 0;
};

}  // namespace zarn::net
