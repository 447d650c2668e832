/*
 * Binds the services, windows and icons of the daily calendars into the scene's container, and
 * connects the server's news to them. The windows, the icons and the queue bind themselves through
 * functions of their own.
 */
#include "client/meta/daily/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/quests/QuestsRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/daily/EntranceRewardUtils.h"
#include "client/meta/daily/EntranceRewards.h"
#include "client/meta/daily/NextDay.h"
#include "client/meta/rewards/windows/ChestPreview.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/net/messages/OnNews.h"
#include "core/time/TimeSource.h"

namespace zarn::daily {
void UseDailyRewards(Container& scene) {
    scene.BindInterfacesAndSelfTo<EntranceRewardsRepository>();
    scene.Bind<EntranceRewardsMessagesHandler>();
    // AskAsync and UpdateAllScalesAsync wait for this same message. Both calendars and the time of
    // the next update are handed over in one call, so they come from the same news.
    net::OnNews(scene, [](SetAccountEntrance& news, PersistentEntranceRewardsScalesRepository& scales) {
        scales.OnEntranceRewardsChanged({news.AccountEntrance14, news.AccountEntrance30, news.UpdateDate});
    });
    scene.BindInterfacesTo<CentralizedMechanicUpdater>();
    scene.Bind<EntranceRewardUtils>();
    UseStarterWindow(scene);
    UseMonthlyWindow(scene);
    UseCalendarIcons(scene);
    UseEntranceRewardsQueue(scene);
}

}  // namespace zarn::daily
