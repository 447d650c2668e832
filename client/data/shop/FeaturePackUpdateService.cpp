/*
 * Splits packs by the clock into those still valid and the rest, and tells when that split must be
 * made again. FilterActiveFeaturePacks leaves behind the time it ran at and the ends of the packs
 * it kept. NeedToUpdateFeaturePack compares both with the present time.
 */
#include "client/data/shop/FeaturePackUpdateService.h"
#include "client/data/ParamNames.h"

namespace zarn {

auto FeaturePackUpdateService::FilterActiveFeaturePacks(const Packs& packs) -> Packs {
    const int now = m_filteredAt = GetCurrentUnixTimeInSecond();
    m_expiries.clear();
    Packs active{Present};
    for (const auto& [effect, pack] : packs) {
        if (!pack) {
            HVLogger::Error(
                "FeaturePackUpdateService.FilterActiveFeaturePacks::Failed to filter active feature pack",
                {{CEParamNameS::FeaturePackType, effect}});
        } else if (pack->ExpireType == FeaturePackExpireEnum::Infinite) {
            active.Add(effect, pack);
        } else if (now < pack->ExpireDate) {
            active.Add(effect, pack);
            m_expiries[effect] = pack->ExpireDate;
        }
    }
    return active;
}

bool FeaturePackUpdateService::NeedToUpdateFeaturePack() const {
    const int now = GetCurrentUnixTimeInSecond();
    // The first test catches a clock that was set back: filtered at 200, asked again at 50. A pack
    // ending at 101 is reported from 102 on.
    return now < m_filteredAt ||
           std::ranges::any_of(m_expiries, [now](const auto& expiry) { return expiry.second < now; });
}

int FeaturePackUpdateService::GetCurrentUnixTimeInSecond() const {
    return static_cast<int>(m_timeSource->GetDateTimeNow().ToUnixMilliseconds() / 1000);
}

}  // namespace zarn
