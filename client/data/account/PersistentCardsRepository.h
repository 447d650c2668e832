#pragma once
#include "client/app/sources/DictionaryDataSources.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveDictionary.h"

namespace zarn {

class AccountDataSource;

/// How many cards of each type the player has.
class PersistentCardsRepository : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    PersistentCardsRepository(std::shared_ptr<MetaDictionaryDataSource> cards,
                              std::shared_ptr<AccountDataSource> account)
        : m_cards(std::move(cards)), m_account(std::move(account)) {}

    void Initialize() override;

    const ById<CardType>& AllCards() const { return m_allCards; }
    /// By the ids of the types; for reading and observing only.
    ReactiveDictionary<int, int>& CardsCollection() { return m_cardsCollection; }
    int GetCardsCountForUpgrade(const UpgradeLevel& upgradeLevel) const;

    /// Types that are not named keep their counts.
    void SetAccountCards(const Map<Ref<CardType>, int>& cards);

 private:
    void OnDataReady();

    const std::shared_ptr<MetaDictionaryDataSource> m_cards;
    const std::shared_ptr<AccountDataSource> m_account;
    ById<CardType> m_allCards;
    ReactiveDictionary<int, int> m_cardsCollection;
};

}  // namespace zarn
