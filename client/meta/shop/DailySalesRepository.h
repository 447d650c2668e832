#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/tasks/Task.h"

namespace zarn {
struct DailyOffersData;
class ITimeSource;
class PersistentDailyOffersModel;
class PersistentFeaturePacksRepository;
}  // namespace zarn

namespace zarn::ads {
class ShowAdsUIService;
}

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::shop {

/// The offers of the day, which the server replaces at a fixed time when it is asked. Not ready for players
/// who do not have the feature yet.
class DailySalesRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    static constexpr Seconds kTimeout{35}, kPause{20};
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentDailyOffersModel> Model;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<ads::ShowAdsUIService> Adverts;
    };

    explicit DailySalesRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    const std::shared_ptr<const DailyOffersData>& DailyOffers() const;
    IReadOnlyReactiveProperty<bool>& HasAvailableFreeRewards() const { return m_hasAvailableFreeRewards; }
    /// Whether new ones are on their way. When the first try has failed, the shop goes on with the old ones.
    IReadOnlyReactiveProperty<bool>& IsDailyOffersUpdateInProgress() const {
        return m_isDailyOffersUpdateInProgress;
    }

 private:
    void OnDataReady();
    void RenewIfDue();
    bool IsDue() const;
    Task<> RenewAsync();
    Task<> RequestNewOffersAsync() const;

    const Needs m;
    ReactiveProperty<bool> m_hasAvailableFreeRewards, m_isDailyOffersUpdateInProgress;
    bool m_isRenewing = false;
};

}  // namespace zarn::shop
