/*
 * Keeps the player's answer to the terms both in memory and in the preferences, under the
 * account's id. The constructor reads it, and later changes go through Store, which writes, saves
 * and then tells the listeners.
 */
#include "client/meta/terms/PrivacyAndTermsRepository.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/SessionDataSources.h"
#include "core/analytics/ClientEvents.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/protocol/account/Account.h"

namespace zarn::terms {

// The members are initialized in the order of their declaration, and the answer is read through
// m_prefs and m_accountId, so both must stay declared before it. The parameter `prefs` is already
// empty by then.
PrivacyAndTermsRepository::PrivacyAndTermsRepository(std::shared_ptr<IClientEventsService> events,
                                                     const std::shared_ptr<AccountDataSource>& account,
                                                     std::shared_ptr<ClientPrefs> prefs)
    : m_events(std::move(events)),
      m_prefs(std::move(prefs)),
      m_accountId(account->Account()->Id),
      m_isTermsAccepted(m_prefs->GetKey(m_accountId, PrefKeysB::TermsAccepted, false)) {
    // Older builds kept one answer for the whole device. It cannot be that of an account that is new.
    if (!m_isTermsAccepted && !ClientContext::IsNewProfileAdded)
        Store(m_prefs->GetKey(PrefKeysB::TermsAccepted, false));
}

void PrivacyAndTermsRepository::MarkTermsAccepted() {
    Store(true);
    m_events->SendStartEvent(ClientEventName::AgreementAccept);
}

void PrivacyAndTermsRepository::Store(bool isAccepted) {
    m_isTermsAccepted = isAccepted;
    m_prefs->SetKey(m_accountId, PrefKeysB::TermsAccepted, isAccepted);
    m_prefs->Save();
    HVSafeInvoke([this] { UpdatedEvent.Raise(); });
}

}  // namespace zarn::terms
