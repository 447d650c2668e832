#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {
class MissionDictionaryDataSource;
}

namespace zarn::settings {

/// The battles in which a device is measured, one for each faction.
class TechMissionsRepository final : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    explicit TechMissionsRepository(std::shared_ptr<MissionDictionaryDataSource> missions)
        : m_missions(std::move(missions)) {}

    void Initialize() override;

    /// Throws while the missions are not there, and HVKeyNotFoundException for a faction without one.
    const Ref<MissionDescription>& GetMissionByTypeAndFaction(SinglePlayerMissionTypeEnum type,
                                                              FactionEnum faction) const;
    static bool IsMissionTechnical(SinglePlayerMissionTypeEnum type) {
        return type == SinglePlayerMissionTypeEnum::TEST_FPS;
    }

 private:
    void OnDataReady();

    using Key = std::pair<FactionEnum, SinglePlayerMissionTypeEnum>;
    const std::shared_ptr<MissionDictionaryDataSource> m_missions;
    std::map<Key, Ref<MissionDescription>> m_missionsDictionary;
};

}  // namespace zarn::settings
