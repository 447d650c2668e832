#pragma once
#include "client/battle/logic/ClientBattleContext.h"
#include "platform/injection/Container.h"
#include "platform/scene/Component.h"

namespace zarn::view {

enum class AICommandLoggerType : int;
class GAICustomSettings;

HV_EXCEPTION(InconsistentFeaturesException, HVException,
             "Holmvik.Zarn.Scenes.Battle.InconsistentFeaturesException");

/// Makes a running battle of what the scenes before have left in the context. It stands on the screen's
/// object and begins by itself, in the scene's first frame.
class BattleStarter final : public Component {
 public:
    static constexpr int FIRST_MISSION_ID = 1;

    /// Plays the running replay again from that tick. It is ignored for a second after the last time.
    void ReplayStartFromTick(int tick);
    /// Gives all sides the version of the rules that the settings force, or else the newest.
    void ApplySettingsFromGAIToBattle(Battle& battle, const GAICustomSettings& settings) const;

 private:
    using Info = InitializationBattleInfo;

    void OnFirstFrame() override;
    template <class T>
    std::shared_ptr<T> Get() const {
        return Services().Resolve<T>();
    }
    Container& Services() const;

    /// A failure of the steps leads out of the battle.
    Task<> Guard(Task<> steps, CancellationToken token);
    Task<> Initiate(CancellationToken token);
    void PrepareScene();
    void CheckFeatures(const Battle& battle) const;
    Task<> StartLogicAndAllowUserToPlay(CancellationToken token);

    Info& BattleInitialize(int startReplayFromTick);
    void LoadReplay(int startFromTick);
    void TakeBattleOfContext();
    void SetUpLogs(const Info& info);
    void BattleInitializeSnapshot(Battle& battle);

    // ReplayRestart.cpp
    Task<> RestartReplayFromTickAsync(int tick, CancellationToken token);
    Task<> ReplayStartingFromTickAsync(int tick, CancellationToken token);

    AICommandLoggerType m_logMode{};
    bool m_isRestarting = false;
};

}  // namespace zarn::view
