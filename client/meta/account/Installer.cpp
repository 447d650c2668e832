/*
 * Connects messages from the server with the account's data sources and with the dialog about a
 * reached currency limit. UseAccountNews registers plain functions whose first parameter selects
 * the message and whose other parameters name the services they need. For a limit, ExplainLimit
 * checks the currency, takes the wait from TimeUntilDailyReset and lets Explain write the dialog;
 * failures on that path are logged there.
 */
#include "client/meta/account/Installer.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/AccountDataUpdater.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/messages/OnNews.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::account {
namespace {

// Returns the time to the next reset even if the account's date is out of date, on the assumption
// that resets are 24 hours apart.
TimeSpan TimeUntilDailyReset(const Account& account, const ITimeSource& time) {
    constexpr TimeSpan kDay = std::chrono::days(1);
    const TimeSpan left = account.NextDate - time.GetDateTimeNow();
    // A date 25 hours past gives -25 h, then -1 h, then 23 h. The last remainder turns a full day
    // into 0 when the date lies an exact number of days back.
    return left >= TimeSpan(0) ? left : (left % kDay + kDay) % kDay;
}

// Expects a currency with a daily limit and throws for others before a dialog appears;
// ExplainLimit catches that.
void Explain(const Currency& currency, TimeSpan wait, IDialogWindowUIService& dialogs) {
    using Ids = LocalizationStringIds;
    // The server does not say when a week or a month begins.
    if (currency.LimitType != CurrencyLimitTypeEnum::DAY)
        throw ArgumentOutOfRangeException(fmt::format("LimitType: {}", currency.LimitType));
    const std::string name =
        fmt::format("{}<sprite name=\"{}\">", Localized(currency.Name), currency.Icon.Str());
    dialogs.ShowMessage(
        Localized(Ids::DAY_CURRENCY_LIMIT_HAS_REACHED, name),
        Localized(Ids::TODAY_CURRENCY_WONT_BE_ACCRUED, name, GUIUtils::FormatLocalizedTime(wait)));
}

/// Tells the player that a currency cannot be earned any more today, and for how long.
void ExplainLimit(const CurrencyLimitNotification& news, const AccountDataSource& account,
                  const ShopDictionaryDataSource& shop, const ITimeSource& time,
                  IDialogWindowUIService& dialogs) {
    // The lookup, the time calculation and the dialog are all inside the try, so a standard
    // exception from any of them ends in the log and not in the code that delivers messages.
    try {
        if (news.CurrencyId != Currency::ID_BATTLE_PASS_POINT)
            throw HVException(fmt::format("{0} handling not implemented for currency with id {1}",
                                          "CurrencyLimitNotification", news.CurrencyId));
        // Both arguments are worked out before Explain looks at the kind of limit, so the account
        // and the shop dictionary must be loaded in either case.
        Explain(*shop.CurrenciesDictionary()[news.CurrencyId], TimeUntilDailyReset(*account.Account(), time),
                dialogs);
    } catch (const std::exception&) {
        // The test of the limit matches the beginning of this text, so the two have to change
        // together, whatever the function is called.
        HVLogger::Exception("CurrencyLimitNotificationHandler.LimitNotificationHandler",
                            {{CEParamNameS::Message, news.ToString()}}, std::current_exception());
    }
}

}  // namespace

void UseAccountNews(Container& scene) {
    scene.BindInterfacesTo<AccountDataUpdater>();
    net::OnNews(scene, &ExplainLimit);
    // The account source is taken by mutable reference because the table is replaced inside the
    // account it holds.
    net::OnNews(scene, [](StatisticsChangeNotification& news, AccountDataSource& account) {
        account.Account()->ModeStatisticsByFaction = news.ModeStatisticsByFaction;
    });
    net::OnNews(scene, [](SetAccountRating& news, PersistentLeaguesRepository& leagues) {
        leagues.SetAccountRating(news);
    });
    net::OnNews(scene, [](SetAccountFeatures& news, PersistentFeaturePacksRepository& packs) {
        packs.SetData(news.EnabledFeatures);
    });
}

}  // namespace zarn::account
