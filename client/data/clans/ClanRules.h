#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn {

class ClanConfigurationDataSource;
class PersistentFeaturePacksRepository;
class PersistentFeatureToggleRepository;
class PersistentLeaguesRepository;

/// The prices and limits of clans, as the server has sent them with the logon.
class PersistentClanConfigurationModel final : public IAsyncDataSource,
                                               public IInitializable,
                                               public DisposableWithCts {
 public:
    explicit PersistentClanConfigurationModel(std::shared_ptr<ClanConfigurationDataSource> configuration);
    void Initialize() override;

    // Both throw until the model is ready.
    const ClanConfiguration& Rules() const;
    /// Where the server names none, it is ours.
    std::string ClanNameRegexPattern() const;

    /// How many players ask to join the player's clan.
    ReactiveProperty<int> CurrentCallCount;

 private:
    const std::shared_ptr<ClanConfigurationDataSource> m_configuration;
};

ENUM(ClansAvailableState, NotAvailable, NotEnoughLeague, Available)

/// Whether clans are open to the player.
class PersistentClansAvailableRepository final : public IAsyncDataSource,
                                                 public IInitializable,
                                                 public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
    };

    explicit PersistentClansAvailableRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Throws until the repository is ready.
    ClansAvailableState GetClansAvailableState() const;

 private:
    const Needs m;
};

/// Until when the player, who has left a clan, may not ask to join another.
class PlayerClanCallBlockedTimeModel {
 public:
    explicit PlayerClanCallBlockedTimeModel(std::shared_ptr<ITimeSource> time) : m_time(std::move(time)) {}

    Event<> CallsBlockedDateChanged;

    void SetCallsBlockedUntil(DateTime date);
    /// Never below 0.
    TimeSpan GetLeftBlockedTime() const;

 private:
    const std::shared_ptr<ITimeSource> m_time;
    DateTime m_callsBlockedUntil;
    int m_accountId = 0;  // who has left a clan; the next one on this device has not
};

}  // namespace zarn
