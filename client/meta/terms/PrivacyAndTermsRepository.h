#pragma once
#include <memory>

#include "platform/reactive/Event.h"

namespace zarn {
class AccountDataSource;
class ClientPrefs;
class IClientEventsService;
}  // namespace zarn

namespace zarn::terms {

/// Whether this account has accepted the terms of use on this device. The server is not asked.
class PrivacyAndTermsRepository {
 public:
    PrivacyAndTermsRepository(std::shared_ptr<IClientEventsService> events,
                              const std::shared_ptr<AccountDataSource>& account,
                              std::shared_ptr<ClientPrefs> prefs);

    bool IsTermsAccepted() const { return m_isTermsAccepted; }
    void MarkTermsAccepted();
    /// After every write, when it is saved.
    Event<> UpdatedEvent;
    /// The notice of the terms goes at that. It also comes for a player who has no mission to load.
    Event<> FirstMissionLoadingStarted;

 private:
    void Store(bool isAccepted);

    const std::shared_ptr<IClientEventsService> m_events;
    const std::shared_ptr<ClientPrefs> m_prefs;
    const int m_accountId;
    bool m_isTermsAccepted;
};

}  // namespace zarn::terms
