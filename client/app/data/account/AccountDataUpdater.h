#pragma once
#include <memory>

#include "core/tasks/Disposable.h"

namespace zarn {

class PersistentCardsRepository;
class PersistentCurrencyRepository;
namespace net {
class IServerMessagesService;
}

/// Belongs to the main scene, and brings the server's news of currencies and cards to their keepers.
class AccountDataUpdater : public IInitializable, public DisposableWithCts {
 public:
    AccountDataUpdater(std::shared_ptr<net::IServerMessagesService> messages,
                       std::shared_ptr<PersistentCurrencyRepository> currencies,
                       std::shared_ptr<PersistentCardsRepository> cards)
        : m_messages(std::move(messages)), m_currencies(std::move(currencies)), m_cards(std::move(cards)) {}

    void Initialize() override;

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<PersistentCurrencyRepository> m_currencies;
    const std::shared_ptr<PersistentCardsRepository> m_cards;
};

}  // namespace zarn
