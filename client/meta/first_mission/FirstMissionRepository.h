#pragma once
#include "client/app/config/ClientPrefs.h"
#include "client/data/SmallModels.h"
#include "client/meta/campaign/CampaignMapRepository.h"

namespace zarn::first_mission {

/// Which mission a new player begins with, and whether it is due. It is ready once the server lets the player
/// act.
class FirstMissionRepository final : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<campaign::CampaignMapRepository> Campaign;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
        std::shared_ptr<ClientPrefs> Prefs;
        std::shared_ptr<PersistentMissionsProgressRepository> Progress;
        std::shared_ptr<PersistentClientFeatureToggleRepository> Toggles;
    };

    explicit FirstMissionRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Throws HVException where the campaign of the light faction has none.
    Ref<MissionDescription> FindFirstMissionDescription() const;
    /// Once on a device, and not for a player who has won it elsewhere.
    bool CanStartFirstMission(const Ref<MissionDescription>& mission) const;
    void SetFirstMissionStarted() const;

 private:
    const Needs m;
};

}  // namespace zarn::first_mission
