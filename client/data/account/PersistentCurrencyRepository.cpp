#include "client/data/account/PersistentCurrencyRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "core/collections/DictionaryUtils.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"

namespace zarn {
namespace {

/// In the order in which their observers hear of a change.
constexpr int kShownCurrencies[] = {Currency::ID_SOFT,
                                    Currency::ID_HARD,
                                    Currency::ID_SCROLL_BOOK,
                                    Currency::ID_ARENA_TICKET,
                                    Currency::ID_ARENA_POINTS,
                                    Currency::ID_ARENA_POINTS_LIGHT,
                                    Currency::ID_ARENA_POINTS_DARK,
                                    Currency::ID_BATTLE_PASS_POINT,
                                    Currency::ID_COMMON_RUNES,
                                    Currency::ID_RARE_RUNES,
                                    Currency::ID_EPIC_RUNES,
                                    Currency::VPR_LIGHT,
                                    Currency::VPR_DARK};

constexpr int kSpendableCurrencies[] = {Currency::ID_SOFT, Currency::ID_HARD, Currency::ID_COMMON_RUNES,
                                        Currency::ID_RARE_RUNES, Currency::ID_EPIC_RUNES};

}  // namespace

PersistentCurrencyRepository::PersistentCurrencyRepository(std::shared_ptr<AccountDataSource> account)
    : IAsyncDataSource({.OnPostReset = [this] { ForgetSession(); }}), m_account(std::move(account)) {}

void PersistentCurrencyRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnAccountReady(); }, Cts.Token(), m_account);
}

void PersistentCurrencyRepository::OnAccountReady() {
    if (IsReady()) return;  // the messages since the login know more than the account
    const AccountBalance& balance = *m_account->Account()->Balance;
    Store(balance.Currency);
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
    ResetPreviousSoftCurrencyValue();
    ResetPreviousHardCurrencyValue();
    Publish();
}

void PersistentCurrencyRepository::SetLimitCurrency(const Amounts& counts, const Amounts& limits) {
    for (const auto& [currency, count] : counts) m_currencyLimitCollection.Set(currency->Id, count);
    for (const auto& [currency, limit] : limits) {
        if (const Limit* old = m_currencyLimitInfo.Find(currency->Id))
            m_currencyLimitInfo.Set(currency->Id, {limit, old->Type});
    }
}

bool PersistentCurrencyRepository::CheckCurrencyBalance(const Currency& costType, int costValue,
                                                        int amount) const {
    if (std::ranges::count(kSpendableCurrencies, costType.Id) > 0) {
        return AmountOf(costType.Id).Value() >= std::int64_t{costValue} * amount;
    }
    HVLogger::Error("PersistentCurrencyRepository.CheckCurrencyBalance::Unknown CostType",
                    {{CEParamNameI::CurrencyId, costType.Id}});
    return false;
}

void PersistentCurrencyRepository::Store(const Amounts& amounts) {
    for (const auto& [currency, amount] : amounts) m_currencyCollection.Set(currency->Id, amount);
}

/// A currency that the account does not list is 0, also after a change of accounts.
void PersistentCurrencyRepository::Publish() {
    for (const int id : kShownCurrencies) m_amounts[id] = GetValueExSafe(m_currencyCollection, id, 0);
}

void PersistentCurrencyRepository::ForgetSession() {
    m_currencyCollection.Clear();
    m_currencyLimitCollection.Clear();
    m_currencyLimitInfo.Clear();
}

}  // namespace zarn
