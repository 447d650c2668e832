#pragma once
#include <map>
#include <memory>

#include "core/time/TimeSource.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {

/// Keeps feature packs from outliving their time.
class FeaturePackUpdateService {
 public:
    using Packs = Map<FeaturePackEffectEnum, Ref<FeaturePackData>>;

    explicit FeaturePackUpdateService(std::shared_ptr<ITimeSource> timeSource)
        : m_timeSource(std::move(timeSource)) {}

    Packs FilterActiveFeaturePacks(const Packs& packs);
    /// Whether one of those that the last filtering let through has expired since, or one that it dropped may
    /// be valid: a logon brings the packs before the server's time, and the device's own can be ahead.
    bool NeedToUpdateFeaturePack() const;
    /// Of those packs, unless they last for ever; in seconds since 1970.
    const std::map<FeaturePackEffectEnum, int>& ExpireFeaturePackTimeDictionary() const { return m_expiries; }

    int GetCurrentUnixTimeInSecond() const;

 private:
    const std::shared_ptr<ITimeSource> m_timeSource;
    std::map<FeaturePackEffectEnum, int> m_expiries;
    int m_filteredAt = 0;
};

}  // namespace zarn
