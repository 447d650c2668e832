#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/clans/ClientPublicClan.h"
#include "core/tasks/Disposable.h"

namespace zarn {

class PersistentClansAvailableRepository;
class PersistentFeatureToggleRepository;
class PublicClanDataSource;

/// The player's clan was to be changed while there is none.
HV_EXCEPTION(ClanUpdateException, HVException, "ClanUpdateException");

/// Knows the player's own clan, for those who only look at it.
class IPersistentPlayerClanRepository : public IAsyncDataSource {
 public:
    using IAsyncDataSource::IAsyncDataSource;

    Event<> ClanLeft;

    /// Null for none, and before the data is there.
    virtual std::shared_ptr<ClientPublicClan> GetClientPlayerClanSafe() const = 0;
};

/// Follows PublicClanDataSource: to join or leave a clan is to set that. It is set ready again at every
/// change that is not told by the clan's own members.
class PersistentPlayerClanRepository final : public IPersistentPlayerClanRepository,
                                             public IInitializable,
                                             public DisposableWithCts {
 public:
    using Interfaces = Types<IAsyncDataSource, IPersistentPlayerClanRepository>;

    PersistentPlayerClanRepository(std::shared_ptr<PublicClanDataSource> publicClan,
                                   std::shared_ptr<PersistentClansAvailableRepository> clansAvailable)
        : IPersistentPlayerClanRepository({.Resettable = false}),
          m_publicClan(std::move(publicClan)),
          m_clansAvailable(std::move(clansAvailable)) {}
    void Initialize() override;

    bool IsPlayerInClan() const { return m_playerClan != nullptr; }
    /// Whether the clan's own screen has all that it shows.
    bool IsClientClanContainsExtendedInfo() const;
    std::shared_ptr<ClientPublicClan> GetClientPlayerClanSafe() const override { return m_playerClan; }
    /// Throws until the repository is ready.
    std::shared_ptr<ClientPublicClan> GetClientPlayerClan() const;

    /// Throws where the player has a clan already.
    void JoinClan(const PublicClanInfo& clan);
    /// Also makes the clan where there is none.
    void UpdatePlayerClan(const PublicClanDetailedInfo& info);
    void ReduceParticipantsAmount(int amount);
    // These throw ClanUpdateException without a clan.
    void UpdateClanName(const Text& name);
    void UpdateClanEmblem(const ClanIcon& emblem);
    void UpdateClanSettings(const Text& description, int minJoinDivision, LocaleEngineEnum language,
                            bool clanIsOpenedForJoin);

 private:
    void OnDataReady();
    ClientPublicClan& ClanToUpdate(std::string_view what) const;

    const std::shared_ptr<PublicClanDataSource> m_publicClan;
    const std::shared_ptr<PersistentClansAvailableRepository> m_clansAvailable;
    std::shared_ptr<ClientPublicClan> m_playerClan;
    Ref<PublicClanInfo> m_record;  // of which it was made
};

/// Follows the name of the player's own clan.
class PersistentClanActualNameRepository : public IInitializable, public DisposableWithCts {
 public:
    PersistentClanActualNameRepository(std::shared_ptr<IPersistentPlayerClanRepository> clanRepository,
                                       std::shared_ptr<PersistentFeatureToggleRepository> featureToggles)
        : m_clanRepository(std::move(clanRepository)), m_featureToggles(std::move(featureToggles)) {}
    void Initialize() override;

    /// Absent without a clan.
    ReactiveProperty<Text> ClanNameText;

 private:
    void DisposeInternal() override;
    void OnDataReady();
    void OnClanLeft();

    const std::shared_ptr<IPersistentPlayerClanRepository> m_clanRepository;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_featureToggles;
    Subscription m_name, m_leaving;
};

}  // namespace zarn
