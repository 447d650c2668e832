/*
 * Holds the player's campaign and the two services around it: one fills the data source, the other
 * reads it and sends an event. They don't call each other but meet in AttributionDataSource, whose
 * readiness starts the second. Both also wait for the account data.
 */
#pragma once
#include <optional>

#include "client/app/sources/SessionDataSources.h"
#include "client/phone/analytics/AttributionAdapter.h"
#include "core/analytics/ClientEvents.h"

namespace zarn {

// The campaign's id and name come from an answer that had both members. AdNetwork and
// AdvertisingId are empty where the answer lacked them.
struct AttributionData {
    Text CampaignId, CampaignName, AdNetwork, AdvertisingId;
};

/// Which campaign brought the player. Reading throws until it is ready.
class AttributionDataSource : public IAsyncDataSource {
 public:
    AttributionDataSource() : IAsyncDataSource({.Resettable = false}) {}

    const Text& InstallationId() const;
    /// None where the service could not tell.
    const std::optional<zarn::AttributionData>& AttributionData() const;
    // Makes the source ready even without attribution data, so that those who wait for it go on
    // after the request service has given up.
    void SetData(Text installationId, std::optional<zarn::AttributionData> attributionData);

 private:
    // The id that the request was made with, handed over together with its answer.
    Text m_installationId;
    std::optional<zarn::AttributionData> m_attributionData;
};

/// Asks the service after each logon, and gives up after too many bad answers.
class AttributionDataRequestService : public IInitializable, public DisposableWithCts {
 public:
    AttributionDataRequestService(std::shared_ptr<AttributionDataSource> source,
                                  std::shared_ptr<AttributionAdapter> adapter,
                                  std::shared_ptr<AccountDataSource> account,
                                  std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_source(std::move(source)),
          m_adapter(std::move(adapter)),
          m_account(std::move(account)),
          m_logger(std::move(logger)) {}

    void Initialize() override;

 private:
    void Request();
    // The count belongs to one request and is raised here for each bad answer that is not the
    // last.
    void OnAnswer(const IAttribution::Info& info, const Text& installationId, int& attempts);

    const std::shared_ptr<AttributionDataSource> m_source;
    const std::shared_ptr<AttributionAdapter> m_adapter;
    const std::shared_ptr<AccountDataSource> m_account;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
};

/// Tells our own event service of the campaign, once in a run.
class PersistentAttributionDataRepository : public IInitializable, public DisposableWithCts {
 public:
    PersistentAttributionDataRepository(std::shared_ptr<AttributionDataSource> source,
                                        std::shared_ptr<AccountDataSource> account,
                                        std::shared_ptr<IClientEventsService> events,
                                        std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_source(std::move(source)),
          m_account(std::move(account)),
          m_events(std::move(events)),
          m_logger(std::move(logger)) {}

    void Initialize() override;

 private:
    void SendAttributionDataEvent();

    const std::shared_ptr<AttributionDataSource> m_source;
    const std::shared_ptr<AccountDataSource> m_account;
    const std::shared_ptr<IClientEventsService> m_events;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    // Kept in memory only, and guards against a second event when the sources report ready again.
    bool m_eventSended = false;
};

}  // namespace zarn
