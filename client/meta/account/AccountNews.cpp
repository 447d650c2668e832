/*
 * Turns messages from the server into changes of the client's account data or into a dialog for
 * the player. The container creates the handlers that UseAccountNews binds, and in Initialize each
 * of those defined here subscribes to one kind of message. Two of them pass the content on to a
 * data source or repository; the third checks whether a currency limit can be explained, works out
 * the wait until the reset and shows it. A limit that cannot be explained ends as a log entry
 * instead of a dialog.
 */
#include "client/meta/account/AccountNews.h"

#include "client/app/data/account/AccountDataUpdater.h"
#include "client/app/data/account/PersistentCardsRepository.h"
#include "client/app/data/account/PersistentCurrencyRepository.h"
#include "client/app/data/shop/FeaturePacksRepository.h"
#include "client/app/data/sources/DictionaryDataSources.h"
#include "client/app/data/sources/SessionDataSources.h"
#include "client/app/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/gui/texts/Localization.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/gui/texts/TimeAndNumberTexts.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::account {
namespace {

// Hands the list of enabled features from the message to the repository as it stands, without
// comparing it with the former one.
class SetAccountFeaturesHandler final : public IInitializable, public DisposableWithCts {
 public:
    SetAccountFeaturesHandler(std::shared_ptr<net::IServerMessagesService> messages,
                              std::shared_ptr<PersistentFeaturePacksRepository> packs)
        : m_messages(std::move(messages)), m_packs(std::move(packs)) {}

    void Initialize() override {
        // The callback holds a bare pointer to this handler, so the subscription must not outlive
        // it; the token is what ties the two together.
        m_messages->Subscribe<SetAccountFeatures>(
            [this](SetAccountFeatures& news) { m_packs->SetData(news.EnabledFeatures); }, Cts.Token());
    }

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<PersistentFeaturePacksRepository> m_packs;
};

/// Keeps the player's own results up to date.
class AccountMessagesHandler final : public IInitializable, public DisposableWithCts {
 public:
    AccountMessagesHandler(std::shared_ptr<net::IServerMessagesService> messages,
                           std::shared_ptr<AccountDataSource> account)
        : m_messages(std::move(messages)), m_account(std::move(account)) {}

    void Initialize() override {
        const auto handle = [this](StatisticsChangeNotification& news) {
            // The whole table is replaced, not merged, so a faction that is absent from the
            // message is absent from the account afterwards.
            m_account->Account()->ModeStatisticsByFaction = news.ModeStatisticsByFaction;
        };
        m_messages->Subscribe<StatisticsChangeNotification>(handle, Cts.Token());
    }

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<AccountDataSource> m_account;
};

/// Tells the player that a currency cannot be earned any more today, and for how long.
class CurrencyLimitNotificationHandler final : public IInitializable, public DisposableWithCts {
 public:
    CurrencyLimitNotificationHandler(std::shared_ptr<net::IServerMessagesService> messages,
                                     std::shared_ptr<AccountDataSource> account,
                                     std::shared_ptr<ShopDictionaryDataSource> currencies,
                                     std::shared_ptr<IDialogWindowUIService> dialogs,
                                     std::shared_ptr<ITimeSource> time)
        : m_messages(std::move(messages)),
          m_account(std::move(account)),
          m_currencies(std::move(currencies)),
          m_dialogs(std::move(dialogs)),
          m_time(std::move(time)) {}

    void Initialize() override {
        m_messages->Subscribe<CurrencyLimitNotification>(
            [this](CurrencyLimitNotification& news) { LimitNotificationHandler(news); }, Cts.Token());
    }

 private:
    // The boundary for failures: whatever standard exception Explain throws is logged with the
    // text of the message and goes no further, so an unsuitable notification does not disturb the
    // code that delivers messages.
    void LimitNotificationHandler(const CurrencyLimitNotification& notification) const {
        try {
            Explain(notification.CurrencyId);
        } catch (const std::exception&) {
            // The exception pointer keeps the type that was really thrown, although the catch
            // names the base class.
            HVLogger::Exception("CurrencyLimitNotificationHandler.LimitNotificationHandler",
                                {{CEParamNameS::Message, notification.ToString()}}, std::current_exception());
        }
    }

    // Throws before any dialog is shown if the currency or its kind of limit is not covered, so
    // the caller has to catch.
    void Explain(int currencyId) const {
        using Ids = LocalizationStringIds;
        // The id is checked ahead of the lookup, so the dictionary is asked for battle pass points
        // and nothing else. A limit on another currency becomes a log entry.
        if (currencyId != Currency::ID_BATTLE_PASS_POINT)
            throw HVException(fmt::format("{0} handling not implemented for currency with id {1}",
                                          "CurrencyLimitNotification", currencyId));
        // The entry is dereferenced at once, so the shop dictionary has to be loaded and contain
        // this currency by the time the message arrives.
        const Currency& currency = *m_currencies->CurrenciesDictionary()[currencyId];
        // The server does not say when a week or a month begins.
        if (currency.LimitType != CurrencyLimitTypeEnum::DAY)
            throw ArgumentOutOfRangeException(fmt::format("LimitType: {}", currency.LimitType));
        // Name and icon are joined into one argument, so a translation can place them together
        // anywhere in its sentence.
        const std::string name =
            fmt::format("{}<sprite name=\"{}\">", Localized(currency.Name), currency.Icon.Str());
        m_dialogs->ShowMessage(Localized(Ids::DAY_CURRENCY_LIMIT_HAS_REACHED, name),
                               Localized(Ids::TODAY_CURRENCY_WONT_BE_ACCRUED, name,
                                         GUIUtils::FormatLocalizedTime(TimeUntilDailyReset())));
    }

    // The account may still hold a reset date that has passed. The method then assumes a reset
    // every 24 hours and returns the time to the next one; a date ahead is used as it is.
    TimeSpan TimeUntilDailyReset() const {
        constexpr TimeSpan kDay = std::chrono::days(1);
        const TimeSpan left = m_account->Account()->NextDate - m_time->GetDateTimeNow();
        // The remainder of a negative span is negative, hence the added day: 30 hours ago gives
        // -30 h, then -6 h, then 18 h. The second remainder matters for exact multiples: -24 h
        // gives 0, then 24 h, and finally 0 instead of a full day.
        return left >= TimeSpan(0) ? left : (left % kDay + kDay) % kDay;
    }

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    // The source is kept rather than the account, so each calculation reads the account that is
    // current when the message comes.
    const std::shared_ptr<AccountDataSource> m_account;
    const std::shared_ptr<ShopDictionaryDataSource> m_currencies;
    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
    const std::shared_ptr<ITimeSource> m_time;
};

}  // namespace

// The handlers are bound by their interfaces, as nobody asks for them by class. They do nothing
// until Initialize has subscribed them.
void UseAccountNews(Container& scene) {
    scene.BindInterfacesTo<AccountDataUpdater>();
    scene.BindInterfacesTo<AccountMessagesHandler>();
    scene.BindInterfacesTo<CurrencyLimitNotificationHandler>();
    scene.BindInterfacesTo<SetAccountFeaturesHandler>();
}

}  // namespace zarn::account
