#pragma once
#include <string>

#include "client/app/config/Setting.h"
#include "client/app/sources/AsyncDataSource.h"

namespace zarn {

/// Hints that are shown until they have been used once on this device.
ENUM(SingleUseActivityType, BPInfoButtonPressed = 31, ArenaInfoButtonPressed = 32,
     QuickMarkersButtonPressed = 33)

class SingleUseActivityRepository {
 public:
    explicit SingleUseActivityRepository(std::shared_ptr<ClientPrefs> prefs) : m_prefs(std::move(prefs)) {}

    bool IsActivityUsed(SingleUseActivityType activityType) const {
        return m_prefs->GetKey(KeyOf(activityType), false);
    }
    void SetActivityUsed(SingleUseActivityType activityType);

 private:
    static PrefKeysB KeyOf(SingleUseActivityType activityType) {
        return static_cast<PrefKeysB>(activityType);
    }

    const std::shared_ptr<ClientPrefs> m_prefs;
};

/// The missions of the academy that have been looked at on this device.
class PersistentAcademyNewSystemRepository : public IAsyncDataSource, public IInitializable {
 public:
    explicit PersistentAcademyNewSystemRepository(std::shared_ptr<ClientPrefs> prefs)
        : IAsyncDataSource({.Resettable = false}), m_prefs(std::move(prefs)) {}

    void Initialize() override;

    bool IsMissionIdNew(int missionId) const;
    void MarkMissionAsViewed(int missionId);

 private:
    const std::shared_ptr<ClientPrefs> m_prefs;
    Set<int> m_viewedMissionsIds;
};

/// Whether the debug tools show their buttons.
struct PersistentDebugButtonsModel {
    explicit PersistentDebugButtonsModel(const std::shared_ptr<ClientPrefs>& prefs)
        : Enabled(prefs, PrefKeysB::DebugButtons, true) {}

    Setting<bool> Enabled;
};

struct PersistentBattleMapModel {
    /// Where the assets of the map that is being entered stand: "maps/ford/".
    std::string MapName;
};

/// Belongs to the main scene, and is ready once the server lets the player act there.
class PersistentMainReadyToActModel : public IAsyncDataSource {
 public:
    PersistentMainReadyToActModel() : IAsyncDataSource({.Resettable = false}) {}
};

}  // namespace zarn
