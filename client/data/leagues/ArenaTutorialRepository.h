#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

class MissionDictionaryDataSource;
class PersistentMissionsProgressRepository;

/// Before the first battle in the arena there is one against the computer, a mission for each faction. Having
/// won either is enough, and so are rules that lack one.
class ArenaTutorialRepository final : public IAsyncDataSource,
                                      public IInitializable,
                                      public DisposableWithCts {
 public:
    static constexpr int TUTORIAL_LIGHT_ARENA_OLD_MISSION_ID = 790;  // still counts where it was won
    static constexpr int TUTORIAL_LIGHT_ARENA_MISSION_ID = 791;
    static constexpr int TUTORIAL_DARK_ARENA_MISSION_ID = 792;

    ArenaTutorialRepository(std::shared_ptr<MissionDictionaryDataSource> missions,
                            std::shared_ptr<PersistentMissionsProgressRepository> progress)
        : m_missions(std::move(missions)), m_progress(std::move(progress)) {}
    void Initialize() override;

    // Null where the rules lack them.

    const Ref<MissionDescription>& ArenaLightTutorialMission() const { return m_light; }
    const Ref<MissionDescription>& ArenaDarkTutorialMission() const { return m_dark; }
    IReadOnlyReactiveProperty<bool>& IsTutorialFinished() const { return m_isTutorialFinished; }

 private:
    void OnDataReady();
    bool IsMissionComplete(const Ref<MissionDescription>& mission) const;
    void OnMissionProgressChanged(const MissionDescription& mission, int progress);

    const std::shared_ptr<MissionDictionaryDataSource> m_missions;
    const std::shared_ptr<PersistentMissionsProgressRepository> m_progress;
    Ref<MissionDescription> m_light, m_dark;
    ReactiveProperty<bool> m_isTutorialFinished;
};

}  // namespace zarn
