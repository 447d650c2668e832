#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/shop/FeaturePackUpdateService.h"
#include "core/tasks/Disposable.h"

namespace zarn {

class AccountDataSource;

/// What the server has granted to the account. It is set ready again at every change, also when a pack
/// expires.
class PersistentFeaturePacksRepository final : public IAsyncDataSource,
                                               public IInitializable,
                                               public DisposableWithCts {
 public:
    using Packs = FeaturePackUpdateService::Packs;
    static constexpr Seconds OFFER_TIMERS_INTERVAL_SECOND{1};

    PersistentFeaturePacksRepository(std::shared_ptr<AccountDataSource> account,
                                     std::shared_ptr<FeaturePackUpdateService> filter)
        : m_account(std::move(account)), m_filter(std::move(filter)) {}
    void Initialize() override;

    // Both throw until it is ready.
    const Packs& FeaturePacks() const;
    bool IsFeaturePackEnabled(FeaturePackEffectEnum effect) const;

    /// Replaces all packs.
    void SetData(const Packs& packs);

 private:
    void DisposeInternal() override { m_expiryCheck.Dispose(); }
    void HandleSecondInterval();
    /// Leaves out what has expired.
    void Filter();

    const std::shared_ptr<AccountDataSource> m_account;
    const std::shared_ptr<FeaturePackUpdateService> m_filter;
    Packs m_granted, m_packs;  // all of them, and those that are valid now
    Subscription m_expiryCheck;
};

}  // namespace zarn
