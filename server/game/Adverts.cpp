#include "server/game/Adverts.h"

#include "server/game/GameServer.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn::server {
namespace {

struct Offer {
    int RewardCount;
    std::function<bool(Player&, int objectId)> Bring;
};

/// It is filled while the program's static objects are made.
std::map<AdsType, Offer>& Offers() {
    static std::map<AdsType, Offer> offers;
    return offers;
}

const Feature kAdverts({
    .Switches = {CommonFeature::ADS_SYSTEM},
    .Configure =
        [](GameServer&, UserConfiguration& configuration) {
            for (const auto& [type, offer] : Offers()) {
                const Ref<AdsInfo> info = New<AdsInfo>();
                info->RewardCount = offer.RewardCount;
                configuration.AdsConfiguration->AdsInfoByType.Set(type, info);
            }
        },
});

const AnswerTo<AdsShownRequest> kShown([](Player& player, AdsShownRequest& request) {
    const auto offer = Offers().find(request.AdsType);
    if (offer == Offers().end()) return Refusal<AdsShownAnswer>(AdsShownAnswer::STATUS_INVALID_ADS);
    if (!offer->second.Bring(player, request.ObjectId))
        return Refusal<AdsShownAnswer>(AdsShownAnswer::STATUS_INVALID_OBJECT_ID);
    return New<AdsShownAnswer>();
});

}  // namespace

Advert::Advert(AdsType type, int rewardCount, std::function<bool(Player&, int objectId)> bring) {
    Offers()[type] = {rewardCount, std::move(bring)};
}

}  // namespace zarn::server
