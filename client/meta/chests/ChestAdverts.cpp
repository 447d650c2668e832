#include "client/meta/chests/ChestAdverts.h"

#include "client/meta/chests/ChestOpenView.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"

namespace zarn::chests {
namespace {

using Ids = LocalizationStringIds;

struct Offer {
    AdsType Type;
    Ids Title, Description;
};
constexpr Offer kOffers[] = {{AdsType::CHEST_CARDS, Ids::ADS_CARD_TITLE, Ids::ADS_CARD_DESCRIPTION},
                             {AdsType::CHEST_GOLD, Ids::COINS, Ids::MAIN_CURRENCY}};

}  // namespace

Task<> ChestOpenAdsService::OfferAsync(ChestOpenView& window, Rewards rewards, CancellationToken token) {
    for (const Offer& offer : kOffers) {
        const auto reward = rewards.find(offer.Type);
        const auto advert = m.Adverts->GetAdsInfo(offer.Type);
        if (reward == rewards.end() || !advert ||
            m.Adverts->GetAdsAvailableState(offer.Type) != ads::AdsAvailableState::Available)
            co_return;

        const ProductItem& item = *reward->second.ProductItem;
        const AdsChestOpenRewardView& place = *co_await window.AddAdvertAsync(
            reward->second, *m.Cards,
            rewards::CommonRewardsUtils::GetPrefixForChestReward(item) + std::to_string(item.Amount),
            {.UseRichHint = true,
             .TitleText = Localized(offer.Title),
             .DescriptionText = Localized(offer.Description)},
            /*isCoins=*/offer.Type == AdsType::CHEST_GOLD, token);
        for (bool isWatched = false; !isWatched;) {
            co_await place.WaitForPressAsync(token);
            isWatched = co_await ShowAdsAsync(*advert);
            token.ThrowIfCancellationRequested();
        }
        co_await place.ShowFinalRewardAsync(token);
        token.ThrowIfCancellationRequested();
    }
}

/// Whoever takes the rewards while it is being confirmed has watched it all the same.
Task<bool> ChestOpenAdsService::ShowAdsAsync(const ads::ClientAdsInfo& advert) const {
    try {
        co_return co_await m.Shows->ShowAsync(advert, Cts.Token());
    } catch (const std::exception&) {
        HVLogger::Exception("ChestOpenAdsRewardController::ShowAdsAsync:", std::current_exception());
        co_return false;
    }
}

}  // namespace zarn::chests
