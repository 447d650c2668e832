/*
 * Joins the attribution service to the analytics adapters and to the application's start and pause
 * events. Analytics calls come in through IAnalyticsAdapter, while the installation id and
 * GetAttributionInfo serve the code that asks which campaign brought the player. Battle and
 * session ids are not overridden, so the empty base methods take them.
 */
#pragma once
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/phone/PhoneKeys.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/logging/PackagesLogger.h"
#include "platform/device/Analytics.h"
#include "platform/injection/Container.h"

namespace zarn {

/// The service that knows which campaign brought the player, and counts events and purchases for it.
class AttributionAdapter : public IAnalyticsAdapter, public IInitializable, public EventListener {
 public:
    using Interfaces = Types<IAnalyticsAdapter>;

    AttributionAdapter(std::shared_ptr<ApplicationEventDispatcher> applicationEventDispatcher,
                       std::shared_ptr<PhoneKeys> keys, std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_applicationEventDispatcher(std::move(applicationEventDispatcher)),
          m_keys(std::move(keys)),
          m_logger(std::move(logger)) {}

    // Must run before the application's start event, or the first Connect is missed and waits for
    // a return from a pause.
    void Initialize() override;
    void SendCustomEvent(const std::string& eventName, const AnalyticsParams& parameters) override;
    void SendPurchaseEvent(const HVPurchaseInfo& purchaseInfo) override;
    void UpdateAccountId(int accountId) override;

    /// Absent until the first frame.
    const Text& InstallationId() const { return m_installationId; }
    /// The answer may come several times, or never.
    void GetAttributionInfo(std::function<void(const IAttribution::Info&)> callback) const;

 private:
    void Connect();
    // Going into a pause needs nothing; coming back connects again.
    void OnPause(bool isPaused) {
        if (!isPaused) Connect();
    }

    const std::shared_ptr<ApplicationEventDispatcher> m_applicationEventDispatcher;
    const std::shared_ptr<PhoneKeys> m_keys;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    // Set by Connect and not replaced afterwards.
    Text m_installationId;
};

}  // namespace zarn
