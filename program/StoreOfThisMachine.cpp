#include "program/StoreOfThisMachine.h"

#include "client/phone/billing/BillingService.h"
#include "core/json/Json.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "server/content/Content.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn {
namespace {

/// Other machines than phones have no store, and so the client does not look for one.
struct StoreOfThisMachine final : HVBillingServiceConfiguration {
    bool IsBillingEnabled() const override { return true; }
};

template <class T>
void Offer(std::vector<StoreProduct>& catalog, const server::Content& content) {
    for (const Ref<T>& terms : content.All<T>()) {
        if (!terms->Real() || std::ranges::count(catalog, terms->Sku.Str(), &StoreProduct::Id) > 0) continue;
        const Text* const name = content.Texts().Find(terms->Name);
        catalog.push_back({.Id = terms->Sku.Str(),
                           .Title = name ? name->Str() : terms->Sku.Str(),
                           .PriceText = "$" + terms->CostReal.Str(),
                           .CurrencyCode = "USD",
                           .Price = std::stod(terms->CostReal.Str())});
    }
}

std::string Written(const std::vector<StoreProduct>& pending) {
    JSON kept = JSON::array();
    for (const StoreProduct& purchase : pending)
        kept.push_back(
            {{"Id", purchase.Id}, {"TransactionId", purchase.TransactionId}, {"Receipt", purchase.Receipt}});
    return kept.dump();
}

std::vector<StoreProduct> Read(const std::string& text, const std::vector<StoreProduct>& catalog) {
    std::vector<StoreProduct> pending;
    for (const JSON& kept : JSON::parse(text)) {
        const std::string id = kept.at("Id");
        const auto sold = std::ranges::find(catalog, id, &StoreProduct::Id);
        StoreProduct& purchase = pending.emplace_back(sold == catalog.end() ? StoreProduct{.Id = id} : *sold);
        purchase.TransactionId = kept.at("TransactionId");
        purchase.Receipt = kept.at("Receipt");
    }
    return pending;
}

/// Before it tries again to write on a full disk.
constexpr std::chrono::seconds kPause{1};

/// What is paid and not delivered stays when the process ends.
Subscription KeepPending(Platform& platform, SimulatedStore& store, const std::filesystem::path& file) {
    if (const auto kept = ReadFileIfThere(file)) store.Pending = Read(*kept, store.Catalog);
    using Clock = std::chrono::steady_clock;
    return platform.Loop.Add(
        FramePoint::EndOfFrame, FrameOrder::Last,
        [&store, file, last = Written(store.Pending), nextTry = Clock::time_point()]() mutable {
            std::string now = Written(store.Pending);
            if (now == last || Clock::now() < nextTry) return;
            nextTry = Clock::now() + kPause;
            WriteFile(file, now);
            last = std::move(now);
            nextTry = {};
        });
}

}  // namespace

Subscription OpenStoreOfThisMachine(Platform& platform, const std::filesystem::path& dataFolder) {
    SimulatedStore& store = platform.Phone.Store();
    Offer<Goods>(store.Catalog, server::Content::Standard());
    Offer<SalePreset>(store.Catalog, server::Content::Standard());
    store.AnswerTime = Seconds(1);
    platform.Containers.Root().Bind<HVBillingServiceConfiguration>().FromInstance(
        std::make_shared<StoreOfThisMachine>());
    return KeepPending(platform, store, dataFolder / "store");
}

}  // namespace zarn
