/*
 * Indexes the card types by id and keeps the player's count for each, starting from the account's
 * balance. Server messages later pass through the same SetAccountCards that fills the counts at
 * login.
 */
#include "client/data/account/PersistentCardsRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "core/collections/DictionaryUtils.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn {

void PersistentCardsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_cards, m_account);
}

void PersistentCardsRepository::OnDataReady() {
    m_allCards = IndexById(m_cards->CardTypes());
    // SetAccountCards only overwrites the types it is given, so counts from an earlier account
    // have to be removed here.
    m_cardsCollection.Clear();
    SetAccountCards(m_account->Account()->Balance->CardAmounts);
    SetDataReady();
}

int PersistentCardsRepository::GetCardsCountForUpgrade(const UpgradeLevel& upgradeLevel) const {
    // A level without a card, or a card the player has never had, counts as 0.
    return upgradeLevel.Card ? GetValueExSafe(m_cardsCollection, upgradeLevel.Card->Id, 0) : 0;
}

void PersistentCardsRepository::SetAccountCards(const Map<Ref<CardType>, int>& cards) {
    // Counts are totals, not differences: a message with 9 makes the count 9.
    for (const auto& [card, count] : cards) m_cardsCollection.Set(card->Id, count);
}

}  // namespace zarn
