/*
 * Forwards four kinds of server message to the repositories that hold the matching state.
 * Initialize registers one handler per message, each with the updater's own token, so disposing
 * the updater ends all four together. The handlers keep no state of their own.
 */
#include "client/data/account/AccountDataUpdater.h"

#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn {

void AccountDataUpdater::Initialize() {
    m_messages->Subscribe<SetAccountBalance>(
        [this](SetAccountBalance& news) { m_currencies->SetAccountCurrency(news.Currency); }, Cts.Token());
    m_messages->Subscribe<SetAccountCards>(
        [this](SetAccountCards& news) { m_cards->SetAccountCards(news.Cards); }, Cts.Token());
    m_messages->Subscribe<SetAccountBalanceLimit>(
        [this](SetAccountBalanceLimit& news) {
            // The message's LimitCurrency holds what has been earned so far and
            // NumberLimitCurrency the limits themselves, hence this argument order.
            m_currencies->SetLimitCurrency(news.LimitCurrency, news.NumberLimitCurrency);
        },
        Cts.Token());
    m_messages->Subscribe<SetAccountTalents>(
        [this](SetAccountTalents& news) { m_talents->ResetData(news.AccountTalents.get()); }, Cts.Token());
}

}  // namespace zarn
