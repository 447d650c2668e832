#include "client/meta/leagues/track/VprPointsModel.h"

#include "client/app/config/ClientPrefs.h"

namespace zarn::leagues {
namespace {

PrefKeysI KeyOf(FactionEnum faction) {
    if (faction == FactionEnum::LIGHT) return PrefKeysI::LastSeenVprPointsLight;
    if (faction == FactionEnum::DARK) return PrefKeysI::LastSeenVprPointsDark;
    throw ArgumentOutOfRangeException("faction");
}

}  // namespace

void VprPointsModel::Reinitialize(FactionEnum faction, int defaultRating) {
    Save();
    m_faction = faction;
    ActiveValue = LastSeenValue =
        static_cast<float>(m_clientPrefsService->GetKey(KeyOf(faction), defaultRating));
}

void VprPointsModel::SaveAndClear() {
    Save();
    m_faction.reset();
    ActiveValue = LastSeenValue = 0;
}

void VprPointsModel::Save() const {
    if (m_faction) m_clientPrefsService->SetKey(KeyOf(*m_faction), static_cast<int>(ActiveValue));
}

}  // namespace zarn::leagues
