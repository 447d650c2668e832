#pragma once
#include "client/phone/billing/BillingService.h"

namespace zarn {

/// Keeps the context of the last purchase of each product for some days, also over a restart. Its failures
/// are logged: a purchase goes on without its context.
class HVPurchaseAdditionalInfoStore {
 public:
    virtual ~HVPurchaseAdditionalInfoStore() = default;
    virtual HVPurchaseAdditionalInfoSource AdditionalInfoSource() const = 0;

    /// An empty context only removes the former one.
    void SavePurchaseAdditionalInfo(const std::string& id, const PurchaseContext& additionalInfo);
    std::optional<PurchaseContext> GetPurchaseAdditionalInfo(const std::string& id) const;
    void RemovePurchaseAdditionalInfo(const std::string& id);

 protected:
    HVPurchaseAdditionalInfoStore(int storePeriodInDays, int maxItemsCount,
                                  std::shared_ptr<HVPackagesLoggerAdapter> logger,
                                  std::shared_ptr<HVBillingServiceConfiguration> configuration);

    void Load(std::string_view text);
    /// Empty where nothing is left to keep.
    virtual void SaveInternal(const std::string& text) = 0;

 private:
    struct HVPurchaseAdditionalInfoStoreItem {
        std::string Id;
        std::int64_t PurchaseTimestamp = 0;  // server time, in milliseconds since 1970
        PurchaseContext AdditionalInfo;
    };
    using Item = HVPurchaseAdditionalInfoStoreItem;

    bool IsValid(const Item& item) const;
    void AddLoaded(Item item);
    void Save();

    const std::chrono::days m_storePeriod;
    const std::size_t m_maxItemsCount;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    const std::shared_ptr<HVBillingServiceConfiguration> m_configuration;
    std::map<std::string, Item> m_items;
};

class HVPurchaseAdditionalInfoStoreLocalPrefs final : public HVPurchaseAdditionalInfoStore {
 public:
    HVPurchaseAdditionalInfoStoreLocalPrefs(std::string keyName, int storePeriodInDays, int maxItemsCount,
                                            std::shared_ptr<HVPackagesLoggerAdapter> logger,
                                            std::shared_ptr<HVBillingServiceConfiguration> configuration);
    HVPurchaseAdditionalInfoSource AdditionalInfoSource() const override {
        return HVPurchaseAdditionalInfoSource::LocalPrefs;
    }

 private:
    void SaveInternal(const std::string& text) override;

    const std::string m_keyName;
};

}  // namespace zarn
