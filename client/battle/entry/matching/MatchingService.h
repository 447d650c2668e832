#pragma once
#include "client/battle/entry/matching/GoToBattle.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/Observable.h"

namespace zarn {
class ClientRemoteParams;
struct JoinToPvpAnswer;
struct JoinToPvpRequest;
struct MatchingCancellationNotification;
class RichHintUIService;
}  // namespace zarn

namespace zarn::net {
class IPingHostsRepository;
}

namespace zarn::view {

ENUM(MatchingMode, Pvp1X1, PvpTeams, Pve, Arena, Competition)
ENUM(MatchingErrorIds, EXCEPTION_THROWED = 1, SERVICE_UNAVAILABLE, NOT_FOUND_AVAILABLE_BS_BY_BATTLE_LOGIC,
     TOO_OLD_BATTLE_LOGIC_LEVEL, TOO_NEW_BATTLE_LOGIC_LEVEL, MATCHING_OTHER_ERRORS,
     CANCEL_MATCHING_OTHER_ERRORS)

/// Which battle the player asks for.
struct MatchingParams {
    using Mission = Ref<zarn::MissionDescription>;

    view::MatchingMode MatchingMode{};
    bool CanBeCancelled = false;
    std::optional<FactionEnum> Faction = {};
    int CompetitionId = 0;
    Mission MissionDescription = {};
    std::optional<MissionPlayersConfigEnum> PlayersConfig = {};
    Text GAIName = {};

    bool IsPve() const { return MatchingMode == MatchingMode::Pve; }
    friend bool operator==(const MatchingParams&, const MatchingParams&) = default;

    static MatchingParams CreatePve(bool canBeCancelled, Mission mission);
    static MatchingParams CreatePveWithGai(bool canBeCancelled, Mission mission, Text gaiName);
    static MatchingParams CreatePvP(bool canBeCancelled, FactionEnum faction);
    static MatchingParams CreatePvPWithBot(bool canBeCancelled, FactionEnum faction);
    static MatchingParams CreatePvPWithBotWithGai(bool canBeCancelled, FactionEnum faction, Mission mission,
                                                  Text gaiName);
    /// The lobby has asked already: the client only waits.
    static MatchingParams CreatePvPTeams();
    static MatchingParams CreateArena(bool canBeCancelled, FactionEnum faction,
                                      MissionPlayersConfigEnum playersConfig);
    static MatchingParams CreateCompetition(FactionEnum faction, int competitionId);
};

/// How the matching stands, for the screens.
class MatchingStateModel {
 public:
    ReactiveProperty<std::optional<MatchingParams>> CurrentMatchingParams;
    Subject<DateTime> ReceivedBattleStartTime;
    Event<> FoundBattle;
    /// Of the matching that runs.
    std::shared_ptr<CancellationTokenSource> MatchingCancelCts;

    bool IsOnMatching() const { return MatchingCancelCts && !MatchingCancelCts->IsCancellationRequested(); }
    /// The opponents are found, and the call to the battle has not come yet.
    bool IsWaitWhileBattleStart() const { return m_isWaitWhileBattleStart; }

    void OnReceivedBattleStartTime(DateTime time);
    void OnBattleFound();
    void ClearMatchingMode();

 private:
    bool m_isWaitWhileBattleStart = false;
};

/// The server has ended the matching.
class HVMatchingCanceledException : public HVException {
 public:
    TYPE_NAME("Holmvik.Zarn.ZarnCommon.Exceptions.HVMatchingCanceledException")
    explicit HVMatchingCanceledException(const MatchingCancellationNotification& cancellation);
    const int Status;  // the cause
};
HV_EXCEPTION(HVMatchingAlreadyStartedException, HVException,
             "Holmvik.Zarn.ZarnCommon.Exceptions.HVMatchingAlreadyStartedException");

/// Asks the main server for a battle, and waits until it calls.
class MatchingService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<GoToBattleNotificationReactor> Reactor;
        std::shared_ptr<net::IPingHostsRepository> PingHosts;
        std::shared_ptr<MatchingStateModel> Model;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<ClientRemoteParams> RemoteParams;
    };

    explicit MatchingService(Needs needs);

    /// Ends with the call, or when the player has been told why none comes. It never throws.
    Task<> MatchForBattleAsync(MatchingParams matchingParams, CancellationToken token = {});
    /// The matching goes on where the server has found an opponent meanwhile.
    void CancelPvPMatching();
    void CancelMatchingIfActive();
    /// Shows the dialog that goes with the failure.
    void HandleExceptions(const std::exception_ptr& exception) const;

 private:
    Task<> MatchForBattleInternalAsync(MatchingParams matchingParams, CancellationToken token);
    Task<> SendJoinBattleRequestAsync(MatchingParams matchingParams, CancellationToken token);
    Task<Ref<JoinToPvpAnswer>> AskForOpponentsAsync(Ref<JoinToPvpRequest> request, CancellationToken token);
    Task<> CancelPvPMatchingAsync();
    void CancelMatchingToken();
    void HandleHVJoinBattleException(int status, bool isPve) const;
    void ShowError(LocalizationStringIds header, MatchingErrorIds id) const;

    const Needs m;
    const AnswerStatusErrorHandler m_answerStatusErrorHandler;
    Ref<MatchingCancellationNotification> m_matchingCancellationNotification;
    bool m_isMatching = false;     // also while the hosts are pinged
    bool m_isServerAsked = false;  // after that
};

/// For what the player cannot do during a matching: these say so, with a sound and a hint, and answer true.
class MatchingActionsBlocker {
 public:
    MatchingActionsBlocker(std::shared_ptr<MatchingStateModel> model,
                           std::shared_ptr<RichHintUIService> hints)
        : m_model(std::move(model)), m_hints(std::move(hints)) {}

    bool CheckIfActionIsBlockedWithFeedback() const;
    bool CheckIfActionIsBlockedWhenBattleStarting() const;

 private:
    bool Refuse(LocalizationStringIds reason) const;

    const std::shared_ptr<MatchingStateModel> m_model;
    const std::shared_ptr<RichHintUIService> m_hints;
};

}  // namespace zarn::view
