/*
 * Declares an updater that works through coroutines, each taking a cancellation token, with two
 * const helpers that answer without changing the object. The collaborators come in one struct that
 * is moved into a const member, so they stay the same for the object's life.
 */
#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Constructor.h"

namespace zarn {
class BattlePassRepository;
class ITimeSource;
class PersistentEntranceRewardsScalesRepository;
class PersistentFeatureToggleRepository;
class QuestsRepository;
}  // namespace zarn

namespace zarn::ads {
class ShowAdsUIService;
}  // namespace zarn::ads

namespace zarn::net {
class IServerMessagesService;
}  // namespace zarn::net

namespace zarn::daily {

/// Asks the server for the new day when the old one is over. What is new then comes as news.
class CentralizedMechanicUpdater final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentEntranceRewardsScalesRepository> Scales;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<BattlePassRepository> Pass;
        std::shared_ptr<QuestsRepository> Quests;
        // The one need declared Optional and not as a plain shared pointer, so code that uses it
        // has to allow for its absence.
        Optional<ads::ShowAdsUIService> Adverts;
    };

    explicit CentralizedMechanicUpdater(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    Task<> UpdateEachDayAsync(CancellationToken token);
    bool IsDayOver() const;
    Task<> UpdateAllScalesAsync(CancellationToken token);
    Task<> NextAnnouncement(CancellationToken token) const;
    Task<> UpdateDailyMechanicsAsync(CancellationToken token);
    List<int> CollectQuestGroupIds() const;

    const Needs m;
};

}  // namespace zarn::daily
