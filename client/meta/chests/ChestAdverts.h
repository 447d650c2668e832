#pragma once
#include "client/meta/ads/AdsServices.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "core/tasks/Disposable.h"

namespace zarn::chests {

class ChestOpenView;

/// Offers more out of an open chest for watching adverts: first cards, then crowns.
class ChestOpenAdsService final : public DisposableWithCts {
 public:
    using Rewards = std::map<AdsType, rewards::CommonRewardData>;
    struct Needs {
        std::shared_ptr<ads::AdsRepository> Adverts;
        std::shared_ptr<ads::ShowAdsUIService> Shows;
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
    };

    explicit ChestOpenAdsService(Needs needs) : m(std::move(needs)) {}

    /// One after the other, until there is nothing more to offer or the window is done with the chest.
    Task<> OfferAsync(ChestOpenView& window, Rewards rewards, CancellationToken token);
    bool IsShowing() const { return m.Shows->IsShowing(); }

 private:
    /// Says whether it was watched.
    Task<bool> ShowAdsAsync(const ads::ClientAdsInfo& advert) const;

    const Needs m;
};

}  // namespace zarn::chests
