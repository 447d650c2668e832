#pragma once
#include "shared/protocol/economy/FeaturePacks.h"

// What the logon asks of features of the main scene. It does without any that the application has not bound.

namespace zarn {

enum class FactionEnum : int;

class IPersistentSelectedFactionRepository {
 public:
    virtual ~IPersistentSelectedFactionRepository() = default;
    virtual void ForceSetFactionWithoutNotify(FactionEnum faction) = 0;
};

class IPersistentFeaturePacksRepository {
 public:
    virtual ~IPersistentFeaturePacksRepository() = default;
    virtual void SetData(const Map<FeaturePackEffectEnum, Ref<FeaturePackData>>& packs) = 0;
};

}  // namespace zarn
