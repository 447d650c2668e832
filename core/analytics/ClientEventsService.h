#pragma once
#include <functional>

#include "core/analytics/ClientEvents.h"
#include "core/reports/ContextInfo.h"
#include "core/reports/DataSender.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

/// Adds to every event what its category asks for, and hands it to the sender. No secret leaves the
/// client but the session id, by which the event service knows the player. It also sends an event when the
/// device runs out of memory.
class ClientEventsService : public IClientEventsService, public IInitializable, public IDisposable {
 public:
    using Sender = IDataSender<EventData>;

    /// `client` is asked on the thread that sends an event.
    ClientEventsService(std::shared_ptr<Sender> sender, std::function<ClientFacts()> client)
        : m_sender(std::move(sender)), m_client(std::move(client)) {}

    void Initialize() override;
    void Dispose() override;

    SharedEvent<const EventData&>& OnEventSent() override { return *m_onEventSent; }

    void SendCommonEvent(ClientEventName name, ParamsPairList parameters) override {
        Send(ClientEventCategory::Common, name, std::move(parameters));
    }
    void SendStartEvent(ClientEventName name, ParamsPairList parameters) override {
        Send(ClientEventCategory::Start, name, std::move(parameters));
    }
    void SendSocialEvent(ClientEventName name, ParamsPairList parameters) override {
        Send(ClientEventCategory::Social, name, std::move(parameters));
    }
    void SendDisputableEvent(ClientEventName name, ParamsPairList parameters) override {
        Send(ClientEventCategory::Disputable, name, std::move(parameters));
    }
    void SendBillingEvent(ClientEventBillingName name, std::string_view message,
                          std::string_view errorMessage, ParamsPairList parameters) override;

 private:
    void Send(ClientEventCategory category, ClientEventName name, ParamsPairList parameters);
    void SendLowMemory();

    const std::shared_ptr<Sender> m_sender;
    const std::function<ClientFacts()> m_client;
    const std::shared_ptr<SharedEvent<const EventData&>> m_onEventSent =
        std::make_shared<SharedEvent<const EventData&>>();
    Subscription m_lowMemory;
};

}  // namespace zarn
