/*
 * Holds the player's scroll counts and scroll experience in two observable dictionaries keyed by
 * scroll id. The account fills both when it is ready, messages then overwrite single entries, and
 * a reset empties them.
 */
#include "client/data/army/PersistentAccountScrollsRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/AccountNotifications.h"

namespace zarn {
namespace {

void SetAll(ReactiveDictionary<int, int>& numbers, const Map<Ref<ScrollType>, int>& changed) {
    // Numbers are totals, not differences, and no entry is removed: {7: 2, 8: 5} changed by {7: 0}
    // becomes {7: 0, 8: 5}.
    for (const auto& [scroll, number] : changed) numbers.Set(scroll->Id, number);
}

}  // namespace

PersistentAccountScrollsRepository::PersistentAccountScrollsRepository(
    std::shared_ptr<AccountDataSource> account)
    : IAsyncDataSource({.OnPostReset =
                            [this] {
                                m_scrollsCount.Clear();
                                m_scrollsExperience.Clear();
                            }}),
      m_account(std::move(account)) {}

void PersistentAccountScrollsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_account);
}

void PersistentAccountScrollsRepository::OnDataReady() {
    const AccountScrolls& scrolls = *m_account->Account()->Scrolls;
    SetAll(m_scrollsCount, scrolls.ScrollAmount);
    SetAll(m_scrollsExperience, scrolls.ScrollXp);
    // Comes last, so that those waiting for this source find both dictionaries filled.
    SetDataReady();
}

void PersistentAccountScrollsRepository::OnSetAccountScrolls(const SetAccountScrolls& message) {
    SetAll(m_scrollsCount, message.Scrolls);
}

void PersistentAccountScrollsRepository::OnSetScrollsXp(const SetAccountScrollXp& message) {
    m_scrollsExperience.Set(message.ScrollId, message.ScrollXp);
}

}  // namespace zarn
