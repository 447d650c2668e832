/*
 * Helpers for sets of ids that do not depend on the type of the cached entity, so the cache
 * template can share them.
 */
#include "client/data/HVEntitiesCache.h"
#include "client/data/ParamNames.h"

#include <fmt/ranges.h>

namespace zarn {

std::string HVEntitiesCacheUtils::IdsText(const Set<int>& ids) {
    return fmt::format("[{}]", fmt::join(ids, ", "));
}

bool HVEntitiesCacheUtils::CompareIds(const Set<int>& idsInRequest, const Set<int>& idsInAnswer,
                                      std::string_view errorMessage) {
    // A set holds no duplicates, so equal counts and every requested id found mean equal sets. {1}
    // against {1, 2} fails by the count alone.
    if (idsInRequest.Count() == idsInAnswer.Count() &&
        std::ranges::all_of(idsInRequest, [&](int id) { return idsInAnswer.Contains(id); })) {
        return true;
    }
    HVLogger::Error(fmt::format("HVEntitiesCacheUtils.CompareIds::{}", errorMessage),
                    {{CEParamNameS::IdsInRequest, IdsText(idsInRequest)},
                     {CEParamNameS::IdsInAnswer, IdsText(idsInAnswer)}});
    return false;
}

}  // namespace zarn
