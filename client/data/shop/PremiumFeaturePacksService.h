#pragma once
#include <optional>
#include <vector>

#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {

class MetaDictionaryDataSource;
class PersistentFeatureToggleRepository;

/// Reads from the rules which packs come with the premium one.
class PremiumFeaturePacksService {
 public:
    PremiumFeaturePacksService(std::shared_ptr<MetaDictionaryDataSource> types,
                               std::shared_ptr<PersistentFeatureToggleRepository> features)
        : m_types(std::move(types)), m_features(std::move(features)) {}

    /// In the order in which they are shown, without those whose feature is off. What the rules lack is
    /// logged.
    std::vector<Ref<FeaturePackType>> GetPremiumFeaturePacks() const;
    std::optional<Array<int>> TryGetEffectValueInFeaturePackInPremium(FeaturePackEffectEnum effect) const;

 private:
    Ref<FeaturePackType> FindPremium() const;
    Ref<FeaturePackType> TryGetFeaturePackType(int id) const;
    bool IsPackUnsupported(const FeaturePackType& pack) const;

    const std::shared_ptr<MetaDictionaryDataSource> m_types;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_features;
};

}  // namespace zarn
