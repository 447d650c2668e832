/*
 * Keeps the player's currency amounts in a collection by id and publishes the shown ones as
 * observable properties. The account fills both at login; later messages go through Store and then
 * Publish. In between, the previous soft and hard amounts are captured, from which the screen
 * counters roll. Earned counts and limits are kept apart from the amounts.
 */
#include "client/data/account/PersistentCurrencyRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/account/CurrencyIconsConfig.h"
#include "core/collections/DictionaryUtils.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"

namespace zarn {

// The base calls ForgetSession after a reset, so that the next login starts from empty
// collections.
PersistentCurrencyRepository::PersistentCurrencyRepository(std::shared_ptr<AccountDataSource> account)
    : IAsyncDataSource({.OnPostReset = [this] { ForgetSession(); }}), m_account(std::move(account)) {}

void PersistentCurrencyRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnAccountReady(); }, Cts.Token(), m_account);
}

void PersistentCurrencyRepository::OnAccountReady() {
    if (IsReady()) return;  // the messages since the login know more than the account
    const AccountBalance& balance = *m_account->Account()->Balance;
    Store(balance.Currency);
    // Taken from the new amounts and before Publish, so that at login the counters have no
    // difference to roll through.
    m_previousSoft = GetValueExSafe(m_currencyCollection, int{Currency::ID_SOFT}, 0);
    m_previousHard = GetValueExSafe(m_currencyCollection, int{Currency::ID_HARD}, 0);
    Publish();
    for (const auto& [currency, limit] : balance.LimitCurrency) {
        m_currencyLimitInfo.Set(currency->Id, {limit->LimitCurrency, limit->LimitType});
        m_currencyLimitCollection.Set(currency->Id, limit->CountCurrency);
    }
    SetDataReady();
}

void PersistentCurrencyRepository::SetAccountCurrency(const Amounts& amounts) {
    Store(amounts);
    // The order matters: these two read the published properties, which still hold the old amounts
    // until Publish. Going from 100 to 70, the previous value becomes 100 and the property then
    // 70; after Publish both would be 70.
    ResetPreviousSoftCurrencyValue();
    ResetPreviousHardCurrencyValue();
    Publish();
}

void PersistentCurrencyRepository::SetLimitCurrency(const Amounts& counts, const Amounts& limits) {
    for (const auto& [currency, count] : counts) m_currencyLimitCollection.Set(currency->Id, count);
    for (const auto& [currency, limit] : limits) {
        // Only the number changes; the period type from the login is kept, since the message does
        // not carry one.
        if (const Limit* old = m_currencyLimitInfo.Find(currency->Id))
            m_currencyLimitInfo.Set(currency->Id, {limit, old->Type});
    }
}

bool PersistentCurrencyRepository::CheckCurrencyBalance(const Currency& costType, int costValue,
                                                        int amount) const {
    const auto currency = CurrencyIconsConfig::Of(costType.Id);
    // The product is computed in 64 bits: a cost of 50,000 times 50,000 is 2,500,000,000, which
    // would overflow a 32-bit int and could pass as affordable.
    if (currency && currency->IsSpendable)
        return AmountOf(costType.Id).Value() >= std::int64_t{costValue} * amount;
    HVLogger::Error("PersistentCurrencyRepository.CheckCurrencyBalance::Unknown CostType",
                    {{CEParamNameI::CurrencyId, costType.Id}});
    return false;
}

void PersistentCurrencyRepository::Store(const Amounts& amounts) {
    for (const auto& [currency, amount] : amounts) m_currencyCollection.Set(currency->Id, amount);
}

/// A currency that the account does not list is 0, also after a change of accounts.
void PersistentCurrencyRepository::Publish() {
    // Holding the table in a local keeps its rows alive while the loop assigns properties and
    // observers react.
    const auto currencies = CurrencyIconsConfig::Current();
    for (const CurrencyIconsConfigData& currency : currencies->Datas) {
        const int id = currency.CurrencyId;
        if (currency.IsShown) m_amounts[id] = GetValueExSafe(m_currencyCollection, id, 0);
    }
}

// The properties in m_amounts are left in place, because callers hold references to them. They
// show their last values until the next Publish, which sets shown currencies that are now absent
// to 0.
void PersistentCurrencyRepository::ForgetSession() {
    m_currencyCollection.Clear();
    m_currencyLimitCollection.Clear();
    m_currencyLimitInfo.Clear();
}

}  // namespace zarn
