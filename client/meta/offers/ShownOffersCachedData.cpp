/*
 * Keeps the ids of shown offers as a JSON list under one key of the preferences, writing the whole
 * set each time.
 */
#include "client/meta/offers/ShownOffersCachedData.h"

#include "client/app/config/ClientPrefs.h"
#include "core/json/Json.h"
#include "core/logging/HVLogger.h"

namespace zarn::offers {

ShownOffersCachedData::Ids ShownOffersCachedData::LoadShownOffers() const {
    const std::string saved = m_prefs->GetKey(PrefKeysS::ShownOffers);
    if (saved.empty()) return {};
    try {
        return JSON::parse(saved).get<Ids>();
    } catch (...) {
        // Reached both for text that is not JSON and for JSON of another shape. The damaged value
        // stays until the next save.
        HVLogger::Exception("ActiveOffersRepository::LoadShownOffers", std::current_exception());
        return {};
    }
}

void ShownOffersCachedData::SaveShownOffers(const Ids& offerIds) const {
    m_prefs->SetKey(PrefKeysS::ShownOffers, offerIds.empty() ? "" : JSON(offerIds).dump());
    m_prefs->Save();
}

}  // namespace zarn::offers
