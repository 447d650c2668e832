/*
 * Keeps the academy's share of the missions for its screen. Initialize subscribes to the
 * dictionary, OnDataReady fills the list and reports readiness, and the two getters hand out
 * copies, so callers cannot change what is kept here.
 */
#pragma once
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/locations/LocationConverter.h"

namespace zarn::academy {

/// The academy's missions, in the order of the rules.
class AcademyMissionsRepository final : public IAcademyMissionsRepository,
                                        public IAsyncDataSource,
                                        public IInitializable,
                                        public DisposableWithCts {
 public:
    using Interfaces = Types<IAcademyMissionsRepository, IAsyncDataSource>;

    AcademyMissionsRepository(std::shared_ptr<MissionDictionaryDataSource> missions,
                              std::shared_ptr<PersistentMissionsProgressRepository> progress)
        : m_missions(std::move(missions)), m_progress(std::move(progress)) {}
    void Initialize() override;

    /// None before it is ready.
    List<Ref<MissionDescription>> AcademyMissions() const override { return m_academyMissions; }
    /// Those that are open to the player.
    List<Ref<MissionDescription>> GetAvailableMissions() const;

 private:
    // Rebuilds the whole list; the order of the dictionary is kept.
    void OnDataReady();

    const std::shared_ptr<MissionDictionaryDataSource> m_missions;
    // Asked anew by GetAvailableMissions, so a mission unlocked meanwhile appears without a
    // rebuild.
    const std::shared_ptr<PersistentMissionsProgressRepository> m_progress;
    // Holds locked missions too.
    List<Ref<MissionDescription>> m_academyMissions{Present};
};

}  // namespace zarn::academy
