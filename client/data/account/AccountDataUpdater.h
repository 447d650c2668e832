/*
 * Declares a listener that holds the message service and three repositories and does nothing until
 * Initialize is called. Its subscriptions live from that call until disposal.
 */
#pragma once
#include <memory>

#include "core/tasks/Disposable.h"

namespace zarn {

// Forward declarations are enough here, since the header only stores shared pointers; the source
// file includes the full types whose methods it calls.
class PersistentCardsRepository;
class PersistentCurrencyRepository;
class ResearchedMilestoneElementsRepository;
namespace net {
class IServerMessagesService;
}

/// Belongs to the main scene, and brings the server's news of currencies, cards and talents to their keepers.
class AccountDataUpdater : public IInitializable, public DisposableWithCts {
 public:
    AccountDataUpdater(std::shared_ptr<net::IServerMessagesService> messages,
                       std::shared_ptr<PersistentCurrencyRepository> currencies,
                       std::shared_ptr<PersistentCardsRepository> cards,
                       std::shared_ptr<ResearchedMilestoneElementsRepository> talents)
        : m_messages(std::move(messages)),
          m_currencies(std::move(currencies)),
          m_cards(std::move(cards)),
          m_talents(std::move(talents)) {}

    void Initialize() override;

 private:
    // Shared ownership keeps the service and the repositories alive for as long as the handlers,
    // which reach them through this object, may run.
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<PersistentCurrencyRepository> m_currencies;
    const std::shared_ptr<PersistentCardsRepository> m_cards;
    const std::shared_ptr<ResearchedMilestoneElementsRepository> m_talents;
};

}  // namespace zarn
