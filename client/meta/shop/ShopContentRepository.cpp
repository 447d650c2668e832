/*
 * Gathers the goods the shop can show, by group, and remembers which sales the player has seen.
 * Update builds a new map from active offers and the daily ones, drops empty groups, sorts the
 * rest and compares the result with the last map. Only a difference, or the first run, is
 * announced. Sales that were not there before go to the repository of new content, which leaves
 * out the viewed ones and keeps those in the prefs. That list must be loaded before the first
 * Update.
 */
#include "client/meta/shop/ShopContentRepository.h"

#include <sstream>

#include "client/app/config/ClientPrefs.h"
#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/data/shop/OffersData.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/shop/DailySalesRepository.h"
#include "core/time/TimeSource.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/values/ParseNumber.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::shop {
namespace {

/// Whether cards that show the one show the other, too.
bool AreSame(const ShopGoodsData& one, const ShopGoodsData& other) {
    // Compares the goods by pointer, so a reloaded offer counts as a change even with equal
    // contents.
    return one.ClientGoods == other.ClientGoods && one.View == other.View;
}

ShopContentRepository::Group AllOf(const ShopContentRepository::Groups& groups) {
    ShopContentRepository::Group all;
    for (const auto& [type, group] : groups) all.insert(all.end(), group.begin(), group.end());
    return all;
}

}  // namespace

void ShopNewContentRepository::Initialize() {
    try {
        Load();
    } catch (...) {
        // Load inserts ids as it reads: if the second part is damaged, the first is already in.
        // Half a list is dropped, and its sales count as unseen again.
        m_viewed.clear();
        HVLogger::Exception("ShopNewContentRepository::Load", std::current_exception());
    }
    // Set after a failure too, because the shop's content waits for it.
    SetDataReady();
}

void ShopNewContentRepository::Load() {
    std::istringstream saved(m_prefs->GetKey(PrefKeysS::SalePresetsIds));
    // An empty string gives no parts, so without saved sales the set stays empty.
    for (std::string part; std::getline(saved, part, SEPARATOR);) {
        const std::optional<int> id = ParseNumber<int>(part);
        if (!id) throw HVException("The list of viewed sales is damaged");
        m_viewed.insert(*id);
    }
}

void ShopNewContentRepository::Save() const {
    // Load splits at SEPARATOR, so the comma here has to agree with it.
    m_prefs->SetKey(PrefKeysS::SalePresetsIds, fmt::format("{}", fmt::join(m_viewed, ",")));
    m_prefs->Save();
}

void ShopNewContentRepository::AddNewSalePreset(int salePresetId) {
    if (!m_viewed.contains(salePresetId)) m_new.insert(salePresetId);
    m_newCount = static_cast<int>(m_new.size());
}

// Changes memory only; MarkAllAsViewed does the saving.
void ShopNewContentRepository::MarkAsViewed(int salePresetId) {
    m_new.erase(salePresetId);
    m_viewed.insert(salePresetId);
    m_newCount = static_cast<int>(m_new.size());
}

void ShopNewContentRepository::MarkAllAsViewed() {
    m_viewed.merge(m_new);
    // merge leaves behind the ids that were already viewed, so the rest is cleared.
    m_new.clear();
    m_newCount = 0;
    Save();  // a phone may end the game without a word
}

// Forgets the sale altogether, so that it counts as new if it goes and is offered again.
void ShopNewContentRepository::Remove(int salePresetId) {
    m_new.erase(salePresetId);
    m_viewed.erase(salePresetId);
    m_newCount = static_cast<int>(m_new.size());
}

void ShopContentRepository::Initialize() {
    const auto update = [this] { Update(); };
    // The first subscription shows the offers without waiting for the daily ones and the adverts,
    // the second runs Update again when those are there as well.
    SubscribeToAllDataReady(update, Cts.Token(), m.Offers, m.New, m.Looks, m.Packs);
    SubscribeToAllDataReady(update, Cts.Token(), m.Offers, m.New, m.Looks, m.Packs, m.Dailies, m.Ads);
    Subscriptions += m.Offers->OffersTimeChanged.Subscribe([this] {
        // Before the first Update some sources may not be ready yet.
        if (IsReady()) Update();
    });
}

ShopContentRepository::Group ShopContentRepository::ShopGoods() const { return AllOf(m_shopGoodsByGroup); }

void ShopContentRepository::Update() {
    Groups goods;
    AddOffers(goods);
    // The index creates the daily group even if nothing is added to it; the next line removes it
    // then.
    if (m.Dailies->IsReady()) AddDailies(goods[ShopGroupType::DailyOffers]);
    std::erase_if(goods, [](const auto& group) { return group.second.empty(); });
    // Goods of which neither stands before the other keep the order in which they were added.
    for (auto& [type, group] : goods) std::ranges::stable_sort(group, &ShopGoodsData::StandsBefore);

    // Order counts as well: the same goods in another order are a change.
    const bool isNew = !std::ranges::equal(goods, m_shopGoodsByGroup, [](const auto& one, const auto& other) {
        return one.first == other.first && std::ranges::equal(one.second, other.second, &AreSame);
    });
    // Must run before the move below, as it compares with the old content.
    if (isNew) MarkNewSales(goods);
    m_shopGoodsByGroup = std::move(goods);
    // The first run is announced even if the shop is empty, otherwise those who wait for it would
    // never start.
    if (isNew || !IsReady()) SetDataReady();
}

/// Whatever was not there before, unless the player has seen it earlier.
void ShopContentRepository::MarkNewSales(const Groups& goods) const {
    std::set<std::string> known;
    for (const ShopGoodsData& data : ShopGoods()) known.insert(data.Identifier());
    for (const ShopGoodsData& data : AllOf(goods)) {
        if (const Ref<SalePreset> preset = data.ClientGoods->SalePreset();
            preset && !known.contains(data.Identifier()))
            m.New->AddNewSalePreset(preset->Id);
    }
}

void ShopContentRepository::AddOffers(Groups& goods) const {
    const DateTime now = m.Time->GetDateTimeNow();
    for (const auto& [offerId, views] : m.Looks->AllShopLoadedGoods()) {
        const std::shared_ptr<ClientOffer> offer = m.Offers->TryGetActiveClientOffer(offerId);
        if (!offer) continue;
        // Views and goods are paired by index, and the shorter list sets the end: three views and
        // two goods give two cells. Goods that are skipped do not shift the pairs after them.
        for (std::size_t i = 0; i < std::min(views.size(), offer->ClientGoods.size()); ++i) {
            const std::shared_ptr<ClientGoods>& one = offer->ClientGoods[i];
            if (!CanGroupBeShown(views[i].Group) || one->IsExpired(now) || one->IsSoldOut()) continue;
            goods[views[i].Group].push_back({views[i].View, one, views[i].Group, offer->BeginTime});
        }
    }
}

/// The server's order is that of the day. Without adverts their cell is missing, and no other is small for
/// it.
void ShopContentRepository::AddDailies(Group& dailies) const {
    const bool hasAds =
        m.Ads->GetAdsAvailableState(AdsType::DAILY_CHEST) != ads::AdsAvailableState::Unavailable;
    for (const std::shared_ptr<ClientGoods>& goods : m.Dailies->DailyOffers()->Dailies) {
        const bool costsAdvert = GoodsUtils::IsPaidWith(*goods, Currency::ID_ADS);
        if (costsAdvert && !hasAds) continue;
        // With an advert on offer the free goods get the small cell; without one they keep their
        // own template.
        const bool isSmall = hasAds && GoodsUtils::IsPaidWith(*goods, Currency::ID_FREE);
        const std::string name = costsAdvert ? ADS_SLOT_TEMPLATE
                                 : isSmall   ? SMALL_SLOT_TEMPLATE
                                             : goods->TemplateName.Str();
        SceneObject* const cell = BuiltInResources::Current().LoadTemplate(name);
        goods::ClientGoodsView* const view = cell ? cell->GetComponent<goods::ClientGoodsView>() : nullptr;
        // Goods whose template cannot be loaded or has no goods view are left out.
        if (view) dailies.push_back({view, goods, ShopGroupType::DailyOffers});
    }
}

bool ShopContentRepository::CanGroupBeShown(ShopGroupType group) const {
    // Only the premium group has conditions, and it needs both the feature and its pack.
    return group != ShopGroupType::Premium ||
           (m.Features->IsFeatureEnabled(CommonFeature::PREMIUM_BASE) &&
            m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::PremiumShopGroup));
}

}  // namespace zarn::shop
