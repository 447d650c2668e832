#pragma once
#include "client/app/config/SceneHandOver.h"
#include "client/battle/entry/connector/BattleConnector.h"
#include "client/gui/windows/DialogWindowUIService.h"

// The states that lead out of a battle, or out of its loading.

namespace zarn::view {

/// The server has ended the battle; the logic plays its last ticks.
class CSBattleEndingWaiter final : public BattleConnectorState {
 public:
    CSBattleEndingWaiter(int lastWorkingTick, MainStartMode startMode)
        : m_lastWorkingTick(lastWorkingTick), m_startMode(startMode) {}
    std::string StateToString() const override { return "Run"; }

 private:
    void OnStart() override;
    void OnEnd() override { m_lateAnswers = {}; }
    void Update() override;
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    bool HasEndedEarly() const;
    /// The server may never have given the last ticks out.
    bool StandsStill();

    const int m_lastWorkingTick;
    const MainStartMode m_startMode;
    int m_lastSeenTick = -1;
    Seconds m_sinceThen{0};
    Subscription m_lateAnswers;
};

/// Says why the battle cannot be played, and leaves when the player has read it.
class CSBattleStartingFailed final : public BattleConnectorState {
 public:
    CSBattleStartingFailed(DialogWindowContent dialogWindowContent, LogoutReason logoutReason,
                           DomainEnum domain = DomainEnum::BATTLE_JOIN)
        : m_dialogWindowContent(std::move(dialogWindowContent)),
          m_logoutReason(logoutReason),
          m_domain(domain) {}
    std::string StateToString() const override { return m_isShown ? "Wait" : "Initialize"; }

 private:
    void Update() override;

    const DialogWindowContent m_dialogWindowContent;
    const LogoutReason m_logoutReason;
    const DomainEnum m_domain;
    bool m_isShown = false;
};

/// Whether the next login is to lead back into the battle.
enum class StoredBattle { Delete, Keep };

/// Stops the logic, says goodbye to the server, and goes to the logout scene behind a loading screen.
class CSBattleFinish final : public BattleConnectorState {
 public:
    NESTED_ENUM(States, BattleStop, WaitStop, PreClosed, Closed)

    /// Without a reason the server is told nothing.
    CSBattleFinish(MainStartMode mainStartMode, LogoutReason logoutReason,
                   StoredBattle storedBattle = StoredBattle::Delete);
    std::string StateToString() const override { return EnumText(m_state); }

 private:
    void OnStart() override;
    void OnEnd() override { m_lateAnswers = {}; }
    void Update() override;

    void StopBattle();
    bool ShowLoadingWindow();
    void WaitForLoadingWindow();
    void SwitchScene();

    const MainStartMode m_mainStartMode;
    const LogoutReason m_logoutReason;
    States m_state = States::BattleStop;
    std::int64_t m_startWaitingTime = 0;
    bool m_isCompleted = false;  // the loading screen covers everything
    Subscription m_lateAnswers;
};

/// Chooses the tip of the next loading screen.
void SetNewBattleTip(Container& services);

}  // namespace zarn::view
