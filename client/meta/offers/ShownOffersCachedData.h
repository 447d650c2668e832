#pragma once
#include <memory>
#include <set>

namespace zarn {
class ClientPrefs;
}

namespace zarn::offers {

/// Remembers on this device, for all of its accounts, whose windows the player has been shown.
class ShownOffersCachedData {
 public:
    using Ids = std::set<int>;

    explicit ShownOffersCachedData(std::shared_ptr<ClientPrefs> prefs) : m_prefs(std::move(prefs)) {}

    /// None where the list is damaged.
    Ids LoadShownOffers() const;
    void SaveShownOffers(const Ids& offerIds) const;

 private:
    const std::shared_ptr<ClientPrefs> m_prefs;
};

}  // namespace zarn::offers
