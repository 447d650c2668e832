/*
 * Keeps purchase contexts in a map by id and writes them out as one JSON array after a save or a
 * removal. The derived class supplies the stored text through Load() when it is built and takes
 * new text through SaveInternal(). Age is measured in server time, at loading and again at each
 * lookup, while the limit on the number of items applies to what is written.
 */
#include "client/phone/billing/PurchaseContextStore.h"

#include "core/json/Json.h"
#include "platform/device/Preferences.h"

namespace zarn {

HVPurchaseAdditionalInfoStore::HVPurchaseAdditionalInfoStore(
    int storePeriodInDays, int maxItemsCount, std::shared_ptr<HVPackagesLoggerAdapter> logger,
    std::shared_ptr<HVBillingServiceConfiguration> configuration)
    : m_storePeriod(storePeriodInDays),
      m_maxItemsCount(maxItemsCount),
      m_logger(std::move(logger)),
      m_configuration(std::move(configuration)) {}

bool HVPurchaseAdditionalInfoStore::IsValid(const Item& item) const {
    // The limit itself is already too old: with a period of 7 days, an item exactly 7 days old is
    // dropped and one a millisecond younger is kept.
    return item.PurchaseTimestamp >
           (m_configuration->ServerDateTimeNow() - m_storePeriod).ToUnixMilliseconds();
}

void HVPurchaseAdditionalInfoStore::Load(std::string_view text) {
    if (text.empty()) return;
    try {
        for (const JSON& stored : JSON::parse(text)) {
            // An item without a timestamp gets 0 and so fails the age check, while one without an
            // Id throws and ends the loading. Items added before that stay.
            Item item{stored.at("Id"), stored.value("PurchaseTimestamp", std::int64_t{0}), {}};
            if (!IsValid(item)) continue;
            const auto context = stored.find("AdditionalInfo");
            if (context == stored.end() || context->is_null()) {
                m_logger->Warning("HVPurchaseAdditionalInfoStore::Load() Ignore data for " + item.Id +
                                  ". AdditionalInfo == null");
                continue;
            }
            context->get_to(item.AdditionalInfo);
            AddLoaded(std::move(item));
        }
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
}

void HVPurchaseAdditionalInfoStore::AddLoaded(Item item) {
    // Inserts a copy, because item is still needed below. If an id occurs twice, the later
    // timestamp wins: 100 then 200 leaves 200, and 200 then 100 also leaves 200.
    const auto [present, isNew] = m_items.try_emplace(item.Id, item);
    if (present->second.PurchaseTimestamp < item.PurchaseTimestamp) present->second = std::move(item);
}

void HVPurchaseAdditionalInfoStore::SavePurchaseAdditionalInfo(const std::string& id,
                                                               const PurchaseContext& additionalInfo) {
    if (additionalInfo.empty()) return RemovePurchaseAdditionalInfo(id);
    // Replaces the former context and takes a new timestamp, so the storage period starts again.
    m_items[id] = {id, m_configuration->ServerDateTimeNow().ToUnixMilliseconds(), additionalInfo};
    Save();
}

std::optional<PurchaseContext> HVPurchaseAdditionalInfoStore::GetPurchaseAdditionalInfo(
    const std::string& id) const {
    const auto found = m_items.find(id);
    // An expired item counts as absent but is not erased, as this method is const.
    if (found == m_items.end() || !IsValid(found->second)) return std::nullopt;
    return found->second.AdditionalInfo;
}

void HVPurchaseAdditionalInfoStore::RemovePurchaseAdditionalInfo(const std::string& id) {
    if (m_items.erase(id) > 0) Save();
}

void HVPurchaseAdditionalInfoStore::Save() {
    // Sorted by time, so the first entry is the oldest: with a limit of 2 and times 10, 20 and 30,
    // the item of 10 is left out. A multimap keeps items that share a millisecond. The pointers
    // lead into m_items, which must not change meanwhile.
    std::multimap<std::int64_t, const Item*> byTime;
    for (const auto& [id, item] : m_items) byTime.emplace(item.PurchaseTimestamp, &item);
    while (byTime.size() > m_maxItemsCount) byTime.erase(byTime.begin());
    JSON stored = JSON::array();
    for (const auto& [time, item] : byTime)
        stored.push_back(
            {{"Id", item->Id}, {"PurchaseTimestamp", time}, {"AdditionalInfo", item->AdditionalInfo}});
    // After a failure here the change still holds in memory for this run.
    try {
        SaveInternal(stored.empty() ? "" : stored.dump());
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
}

HVPurchaseAdditionalInfoStoreLocalPrefs::HVPurchaseAdditionalInfoStoreLocalPrefs(
    std::string keyName, int storePeriodInDays, int maxItemsCount,
    std::shared_ptr<HVPackagesLoggerAdapter> logger,
    std::shared_ptr<HVBillingServiceConfiguration> configuration)
    : HVPurchaseAdditionalInfoStore(storePeriodInDays, maxItemsCount, std::move(logger),
                                    std::move(configuration)),
      m_keyName(std::move(keyName)) {
    // Done here and not in the base constructor, which runs before m_keyName is set.
    Load(Preferences::Current().GetText(m_keyName));
}

void HVPurchaseAdditionalInfoStoreLocalPrefs::SaveInternal(const std::string& text) {
    Preferences& preferences = Preferences::Current();
    if (text.empty()) {
        preferences.Delete(m_keyName);
    } else {
        preferences.SetText(m_keyName, text);
    }
    preferences.Save();  // the phone may end the game while the store's window is open
}

}  // namespace zarn
