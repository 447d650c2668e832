#pragma once
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/analytics/ClientEvents.h"

namespace zarn::net {

/// Tells the event service of the installation: in every run, until it has once accepted that. The acceptance
/// may come long after the logon.
class InstallationEventSender {
 public:
    explicit InstallationEventSender(std::shared_ptr<IClientEventsService> clientEventsService)
        : m_clientEventsService(std::move(clientEventsService)) {}

    void TrySendInstallationEvent();

 private:
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    bool m_hasSentInCurrentSession = false;
    Subscription m_acceptance;
};

/// Tells the analytics whether the internet answered fast enough to play.
class CheckInternetEventSender {
 public:
    static constexpr int MINIMAL_PLAYABLE_PING = 200;

    explicit CheckInternetEventSender(std::shared_ptr<AnalyticsAdaptersMediator> analyticsAdaptersMediator)
        : m_analyticsAdaptersMediator(std::move(analyticsAdaptersMediator)) {}

    void SendCheckInternetEvent(int pingTime) const;

 private:
    const std::shared_ptr<AnalyticsAdaptersMediator> m_analyticsAdaptersMediator;
};

}  // namespace zarn::net
