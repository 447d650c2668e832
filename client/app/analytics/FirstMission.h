#pragma once
#include <cstdint>
#include <memory>

#include "core/analytics/ClientEvents.h"
#include "platform/values/Enum.h"

// The first mission of a player who has just installed the game.

namespace zarn {

ENUM(FirstMissionPlayingState, NotPlayed, Started, Finished, Completed)
ENUM(BattleFinishResult, Win, Lose)

/// How far the player got with it, which is kept between runs.
class FirstMissionUtils {
 public:
    /// No account has been used on this device.
    static bool IsFirstGameRun();
    /// Whether the mission of the player's faction comes with the application and can be read. From then on
    /// this is no first run any more.
    static bool PrepareFirstMissionPlaying(bool isSecondTestGroup);
    static void ResetFirstMissionState() { s_firstMissionState = false; }

    // The state goes on by one step, or to its end. Anything else changes nothing.

    static void TrySetStartedState() { TrySetState(FirstMissionPlayingState::Started); }
    static void TrySetFinishedState(int missionId, bool isWin);
    static void TrySetCompletedState() { TrySetState(FirstMissionPlayingState::Completed); }

 private:
    static bool TrySetState(FirstMissionPlayingState state);

    static inline bool s_firstMissionState = false;
};

/// Measures how long the player waited for the mission, without the time spent on the terms of use.
class FirstMissionEventSender {
 public:
    explicit FirstMissionEventSender(std::shared_ptr<IClientEventsService> clientEventsService)
        : m_clientEventsService(std::move(clientEventsService)) {}

    void LoadingStarted();
    void TermDialogWindowsOpened();
    void TermDialogWindowsClosed();
    /// Called at the start of every battle; only the first one counts.
    void FirstMissionStarted();

 private:
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    std::int64_t m_startLoadingTime = 0, m_showAgreeDialogWindowsTime = 0, m_closeAgreeDialogWindowsTime = 0;
    bool m_isFirstMission = false;
};

}  // namespace zarn
