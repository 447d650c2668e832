/*
 * Keeps the advertisement services by id and passes session and show calls on to the current one.
 * The first service added becomes current, and ChangeAdsService moves the role to another that was
 * added before. Without a current service, opening and closing only write a log line, and a show
 * answers PluginDisabled.
 */
#include "client/phone/ads/AdsProvider.h"

namespace zarn {

void HVAdsProvider::AddService(std::shared_ptr<IHVAdsService> service) {
    const std::string id = service->ServiceId();
    // A second service with the same id is refused and the first one stays.
    if (!m_services.try_emplace(id, service).second)
        return m_logger->Error(AdsLine("HVAdsProvider::AddService ads service with id {} already added", id));
    if (m_currentAdsService) return;
    // A plain pointer is enough, as the map shares ownership of the service.
    m_currentAdsService = service.get();
    m_logger->Debug(AdsLine("HVAdsProvider::AddService ads service {} set as current", id));
    AdsServiceChanged.Raise();
}

void HVAdsProvider::ChangeAdsService(const std::string& serviceId) {
    const auto found = m_services.find(serviceId);
    if (found == m_services.end())
        return m_logger->Error(
            AdsLine("HVAdsProvider::ChangeAdsService ads service with id {} not found", serviceId));
    if (found->second.get() == m_currentAdsService) return;
    // There is a current service here, since the map cannot hold one before AddService has set it.
    // The old one is closed before listeners hear of the new one.
    m_currentAdsService->Close();
    m_currentAdsService = found->second.get();
    AdsServiceChanged.Raise();
}

void HVAdsProvider::OpenAdsSession() {
    if (m_currentAdsService) return m_currentAdsService->OpenAdSession();
    m_logger->Debug(AdsLine("HVAdsProvider::OpenAdsSession ads service not initialized"));
}

void HVAdsProvider::CloseAdsSession() {
    if (m_currentAdsService) return m_currentAdsService->CloseAdSession();
    m_logger->Debug(AdsLine("HVAdsProvider::CloseAdsSession ads service not initialized"));
}

Task<HVAdShowResult> HVAdsProvider::ShowAdsAsync(HVAdShowParams parameters) {
    if (!m_currentAdsService)
        co_return HVAdShowResult{HVAdShowStatus::PluginDisabled, "Current ads service not initialized"};
    const HVAdShowResult result = co_await m_currentAdsService->ShowAdsAsync(parameters);
    m_logger->Debug(AdsLine("HVAdsProvider::ShowAdsAsync ads showed with result: {}", result.ToString()));
    co_return result;
}

}  // namespace zarn
