#include "client/road/testing/Places.h"

#include <set>

#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/meta/captcha/CaptchaConfirmDialog.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/time/TimeSource.h"
#include "platform/injection/Container.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/chat/ChatRecords.h"

namespace zarn {
namespace {

using Ids = LocalizationStringIds;
using enum LocationType;

/// They come with something that has happened, or with what the player leads. An address opens the browser.
const std::set<LocationType> kNeedMore{BattlePassCollectAll,
                                       BattlePassRewardSelection,
                                       ChestOpen,
                                       ChestPreview,
                                       ClanEditEmblemWindow,
                                       ClanEditLanguageWindow,
                                       ClanEditMinJoinRankWindow,
                                       ClanEditNameWindow,
                                       ClanEditWindow,
                                       ClanInfoWindow,
                                       CommonReward,
                                       EntityOpen,
                                       EntranceRewardsReoccurring,
                                       InboxLetter,
                                       LeaguesScrollPreview,
                                       LeaguesTransfer,
                                       Lobby,
                                       LobbyInvite,
                                       LobbyKick,
                                       LobbyMapSelection,
                                       LobbyModeSelection,
                                       MainScreenQuest,
                                       MatchingNotifyWindow,
                                       MatchingSubscribeWindow,
                                       Offer,
                                       PaymentMethodWindow,
                                       PlayerClanCalls,
                                       PlayerClanInfo,
                                       PlayerClanParticipants,
                                       PostCombat,
                                       ProfileBattleModeFilter,
                                       Replay,
                                       TalentWindow,
                                       UniversalReward,
                                       Url};

}  // namespace

std::vector<LocationType> Places::All() const {
    const auto screens = m_scene.Resolve<ScreenDispatcher>();
    std::vector<LocationType> all;
    for (const auto& [name, number] : EnumNames(LocationType{}).Members()) {
        const LocationType place{number};
        if (screens->HasLocation(place) && !kNeedMore.contains(place)) all.push_back(place);
    }
    return all;
}

void Places::Open(LocationType place) const {
    const auto go = [&](std::shared_ptr<const IDataToGo> data = nullptr) {
        m_scene.Resolve<ScreenDispatcher>()->GoTo({place, std::move(data)});
    };
    const auto competition = [&] {
        const DateTime now = m_scene.Resolve<ITimeSource>()->GetDateTimeNow();
        const auto& all = m_scene.Resolve<PersistentCompetitionsRepository>()->ActiveCompetitions();
        return (*std::ranges::find_if(all, [now](const auto& one) { return one->IsOn(now); }))->CompetitionId;
    };
    switch (place) {
        case CaptchaConfirmWindow:
            return m_scene.Resolve<captcha::CaptchaConfirmDialogWindowUIService>()->Show(
                Ids::ARE_YOU_SURE_DISMISS_CLAN, nullptr, Ids::CLAN_FULL);
        case Chat:
            return go(std::make_shared<ChatDataToGo>(ChatTypeEnum::Common));
        case LocationType::Competition:
            return go(std::make_shared<CompetitionDataToGo>(competition()));
        case CompetitionRating:
            return go(std::make_shared<CompetitionRatingDataToGo>(competition(), 0));
        case EntityInfo:
            return go(std::make_shared<EntityInfoDataToGo>(
                m_scene.Resolve<BattleDictionaryDataSource>()->UnitTypesDictionary()[m_unit]));
        case OfferGoodsPreview:
            return go(std::make_shared<OfferGoodsPreviewDataToGo>(
                m_scene.Resolve<shop::ShopContentRepository>()->ShopGoods().at(0).ClientGoods));
        case RateUsWindow:
            return go(std::make_shared<RateUsWindowDataToGo>("", /*showNativeWindow=*/false));
        case LocationType::Profile:
            return m_scene.Resolve<IProfileShowDataService>()->ShowProfile(m_somebody);
        default:
            return go();
    }
}

bool Places::IsOpen(LocationType place) const {
    return m_scene.Resolve<ScreenDispatcher>()->IsLocationActive(place);
}

void Places::Close(LocationType place) const {
    const auto layer = m_scene.Resolve<UILayerStorage>()->GetUILayer(place);
    if (dynamic_cast<WindowUILayer*>(layer.get())) m_scene.Resolve<ScreenDispatcher>()->CloseWindow(place);
}

}  // namespace zarn
