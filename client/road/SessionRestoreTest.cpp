/*
 * Breaks, pauses or corrupts the connection of a running client at chosen moments and checks
 * whether the session goes on or a new logon follows. What shall happen to a message is arranged
 * before the tap or the cut that causes it, because the hook must be in place when the message
 * arrives. The session id is copied at the start of a round and compared at its end: the same id
 * means a restore, another one a new logon. Dialogs are recognised by their button_action, and
 * tapping it is how the player answers them.
 */
#include "client/connector/Connector.h"
#include "client/road/testing/MainConnectionTest.h"

#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/LocalizationSystem.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/time/ClockSkip.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "shared/protocol/battle/BattleFlowMessages.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::frame {
namespace {

using namespace std::chrono_literals;
using Ids = LocalizationStringIds;

class SessionRestoreTest : public MainConnectionTest {};

class SlowMatchingTest : public MainConnectionTest {
 protected:
    // The base gets an hour here, far more than the test takes, so the opponent has to be the one
    // that the test brings itself.
    SlowMatchingTest() : MainConnectionTest(1h) {}
};

TEST_F(SlowMatchingTest, TheSessionOutlivesCutsWhileIdleAtARequestAndWhileMatching) {
    StartAtMainScreen();
    const std::string session = ClientContext::SessionId();
    CutAndRestore();

    // Arranged before the tap, which sends the request. Waiting for the flag proves that the cut
    // has hit the request and not a moment before or after it.
    const auto lost = CutAt<JoinToPvpRequest>();
    Tap("Pvp");
    Expect("lost request", [&] { return lost->load(); });
    Expect("matching", [] { return IsRunning() && Find("CancelMatching"); });
    // The opponent comes just when the client asks for its session back, so the battle begins
    // during the restore. The handler returns false, which leaves the request itself to the
    // server's usual answer.
    AtNext<SessionRestoreRequest>(
        [](Connection& connection, Message&) { return BringOpponent(connection), false; });
    CutConnection();
    ExpectBattle();
    Surrender();
    // The id has outlived three cuts: on the idle main screen, at the request and during matching.
    EXPECT_EQ(ClientContext::SessionId(), session);
}

TEST_F(SessionRestoreTest, ARestoreThatIsRefusedEndsInANewLogonAndIsExplainedWhereThatHelps) {
    using Answer = SessionRestoreAnswer;
    // This is no status of the answer but a mark that selects the other branch below, where the
    // refusal comes before any restore is asked for.
    constexpr int kRestartedServer = -1;  // it does not even greet
    const std::pair<int, std::optional<Ids>> kCases[] = {
        {Answer::STATUS_PAUSE_TIMEOUT, std::nullopt},
        {Answer::STATUS_CLIENT_RELOGINED, Ids::YOUR_GAME_ACCOUNT_IS_LAUNCHED_ON_ANOTHER_DEVICE},
        {Answer::STATUS_SESSION_WAS_NOT_FOUND, std::nullopt},
        {kRestartedServer, std::nullopt}};
    // The errors stand in the order of the cases: the first line comes from the session that was
    // not found, the other two from the restarted server. Whoever reorders the cases has to
    // reorder these too.
    ExpectedErrors =
        "Failed to restore a session on the main server (error=DeniedBySessionWasNotFound)\n"
        "The server has not confirmed WelcomeMessage (status=STATUS_UNREGISTERED (1))\n"
        "Failed to restore a session on the main server (error=CryptographyInitializationFailed, "
        "specifyingError=RsaDesPacketAnswer)\n";
    StartAtMainScreen();
    for (const auto& [status, explanation] : kCases) {
        SCOPED_TRACE(status);
        // Read again in each round, since the case before has ended in a new session.
        const std::string session = ClientContext::SessionId();
        if (status == kRestartedServer) {
            AtNext<GreetingMessage>([](Connection& connection, Message&) {
                using Welcome = WelcomeMessage;
                return connection.Send(*server::Refusal<Welcome>(Welcome::STATUS_UNREGISTERED)), true;
            });
        } else {
            // The status is copied into the handler, which runs later, when the request arrives.
            // Returning true says that the message has been answered here.
            AtNext<SessionRestoreRequest>([status](Connection& connection, Message&) {
                return connection.Send(*server::Refusal<Answer>(status)), true;
            });
        }
        CutConnection();
        // Without an explanation nothing is tapped, so the new logon has to come by itself.
        if (explanation) {
            Expect("explanation", [] { return Find("button_action"); });
            EXPECT_THAT(ShownTexts(), testing::Contains(Localized(*explanation)));
            Tap("button_action");
        }
        Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
    }
}

TEST_F(SessionRestoreTest, TheDialogOfALostSessionCanBeAnsweredWhileARequestWaits) {
    const auto refuseRestore = [this] {
        AtNext<SessionRestoreRequest>([](Connection& connection, Message&) {
            using Answer = SessionRestoreAnswer;
            return connection.Send(*server::Refusal<Answer>(Answer::STATUS_CLIENT_RELOGINED)), true;
        });
        CutConnection();
    };
    // Nothing is really sent: the connector is told of an unreadable message directly, which loses
    // the session without a cut.
    const auto sendRubbish = [] {
        Connector()->OnNetworkEvent(net::NetworkEventType::SerializationError, {});
    };
    StartAtMainScreen();
    // The first entry names the type for the whole list, since two different lambdas have none in
    // common.
    for (const std::function<void()>& loseSession : {std::function<void()>(refuseRestore), {sendRubbish}}) {
        const std::string session = ClientContext::SessionId();
        // The server's usual handling is skipped, so no matching follows and the client is still
        // waiting when its session is lost.
        const auto request = AtNext<JoinToPvpRequest>(
            [](Connection& connection, Message& request) { return connection.Named->Accept(request), true; });
        Tap("Pvp");
        Expect("request", [&] { return request->load(); });
        loseSession();
        Expect("explanation", [] { return Find("button_action"); });
        Tap("button_action");
        Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
        ExpectMainScreen();
    }
}

TEST_F(SessionRestoreTest, ARequestDuringALongLossLeavesNoRestoreBehind) {
    ExpectedErrors = testing::_;
    StartAtMainScreen();
    // The handlers keep the flag beyond this scope and may run on a server's thread, hence shared
    // and atomic.
    const auto isAway = std::make_shared<std::atomic<bool>>(true);
    // While the flag is set, web requests get a 503 and a message cuts its own connection. Once it
    // is cleared, both handlers stand aside and the servers answer as usual.
    Interfere(
        {.OnWebRequest = [isAway](const std::string&) -> std::optional<server::Interference::WebAnswer> {
             if (*isAway) return {{503, ""}};
             return {};
         },
         .OnMessage =
             [isAway](Connection& connection, Message&) {
                 if (*isAway) connection.Cut();
                 return isAway->load();
             }});
    // The cut needs a message to happen at, and this one provides it.
    Connector()->SendMessageClientResumeNotification();
    Expect("no internet", [] { return Find("button_action"); });
    Forget(Get<net::IServerMessagesService>().SendNotMandatoryAndReceiveAsync<GetInboxAnswer>(
        New<GetInboxRequest>(), {}, nullptr, 2000ms));  // the chat's poller has 35 s
    // Four seconds are more than the two that the request may take, so it expires while the dialog
    // is open. The dialog has to be there afterwards all the same.
    Skip(4s);
    Expect("no internet", [] { return Find("button_action"); });
    *isAway = false;
    Tap("button_action");
    Expect("play", &IsRunning);
}

TEST_F(SessionRestoreTest, ALossOfTheConnectionLeavesTheDialogThatThePlayerReads) {
    StartAtMainScreen();
    Servers->Within([](server::GameServer& server) {
        const auto text = New<ShowTextNotification>();
        text->Message = "Your money has gone back";
        server::Promise(server, ClientContext::AccountId(),
                        {.Type = ReactiveRewardTypes::REFUND, .Content = text});
    });
    Expect("refund", [] { return Find("button_action"); });
    // The connection is lost and restored beneath the open dialog. The tap that follows must still
    // reach it, and the queue can only end once it is answered.
    CutAndRestore();
    Tap("button_action");
    Expect("end of the queue",
           [this] { return !Get<queue::ReactiveRewardsStorage>().IsDequeuingNow().Value(); });
}

TEST_F(SessionRestoreTest, TheStartOfABattleMayComeWithAConnectionThatBreaksInAPause) {
    StartAtMainScreen();
    // Asked for anew at each use, as there may be no connector yet.
    const auto connector = [] { return net::ActiveConnector()->Value(); };
    bool isAway = false;
    // Looks at the state after everything else in the frame. The exchange stands last in the
    // condition, so the flag is set only once the state is reached, and the pause begins just
    // once.
    const Subscription pausing = Client->Loop.Add(FramePoint::EndOfFrame, FrameOrder::Last, [&] {
        const auto state = connector() ? connector()->ActiveConnectorState() : nullptr;
        if (!state || state->ShortTypeName() != "CSAppointStartBattleReceiver" || std::exchange(isAway, true))
            return;
        connector()->OnPause();
    });
    Tap("Pvp");
    // The battle's start has to have arrived during the pause before the connection breaks;
    // otherwise the test would only show an ordinary restore.
    Expect("start", [&] {
        return isAway && connector()->Network().LastReceivedMessageClass() == &ComplexBattleMessage::Record;
    });
    connector()->OnNetworkEvent(net::NetworkEventType::ConnectionError, {});
    connector()->OnResume();
    ExpectBattle();
    // A battle that has merely opened would not get beyond tick 100.
    Expect("battle that goes on", [] { return view::ClientBattleContext::CurrentTick() > 100; });
}

TEST_F(SessionRestoreTest, ARestartOfTheServersCancelsABattleAndIsNoCaseForSupport) {
    ExpectedErrors = "Failed to restore a session on the battle server (error=DeniedBySessionWasNotFound)\n";
    StartAtMainScreen();
    Tap("Pvp");
    ExpectBattle();
    // The new servers do not know the session of the battle, which gives the one expected error.
    RestartServers();
    Expect("explanation", [] { return Find("button_action"); });
    EXPECT_THAT(ShownTexts(), testing::Contains(Localized(Ids::BATTLE_CANCELED)));
    EXPECT_FALSE(Find("button_support"));
    Tap("button_action");
    ExpectMainScreen();
}

TEST_F(SessionRestoreTest, ABattleDoesNotOpenOverTheErrorThatCameDuringItsSlides) {
    // Started without waiting for the main screen, because the slides come before it.
    StartClient(&InstallMainScene);
    AcceptTerms();
    Expect("slides that everything else waits for", [] {
        return ClientContext::LoadingStatus().CurrentStateFullName() ==
               "ClientBattleLoadingStatus.SwitchToBattleScene";
    });
    RunFor(100ms);
    net::ActiveConnector()->Value()->OnNetworkEvent(net::NetworkEventType::SerializationError, {});
    Expect("explanation", [] { return Find("button_action"); });
    // A battle that opened over the dialog would do so within this second and take the button
    // away.
    RunFor(1s);
    ASSERT_TRUE(Find("button_action")) << "the battle has opened";
    Tap("button_action");
    ExpectMainScreen();
}

TEST_F(SessionRestoreTest, APauseEndsNeitherTheSessionNorTheDownloadOfALanguage) {
    StartAtMainScreen();
    const std::string session = ClientContext::SessionId();
    auto& localization = Get<PersistentLocalizationRepository>();
    const auto german =
        std::ranges::find(localization.EnabledLocales(), LocaleEngineEnum::Deutsch, &HolmvikLocale::Language);
    bool isDone = false;
    Get<ILocalizationUpdater>().UpdateLocalization(
        localization.GetResourceDescriptionForLocale(**german), [&] { isDone = true; },
        [](ConnectorStateErrors error) { ADD_FAILURE() << EnumText(error); }, *german);
    // The pause begins right after the download has been asked for, so that it falls into it.
    Client->Application.SetPaused(true);
    RunFor(1s);
    Client->Application.SetPaused(false);
    Expect("language", [&] { return isDone; });
    CutAndRestore();
    EXPECT_EQ(ClientContext::SessionId(), session);
}

TEST_F(SessionRestoreTest, OnlyAPauseOfMoreThanTwoMinutesEndsTheSession) {
    StartAtMainScreen();
    const std::string session = ClientContext::SessionId();
    // The clock is moved instead of waiting, so the pause costs no real time.
    const auto pauseFor = [](std::chrono::milliseconds time) {
        Connector()->OnPause();
        TimeUtils::Skip(time);
        Connector()->OnResume();
    };
    // Watched from before the pause, or the notification could be missed. The limit lies at 120 s:
    // 100 s keep the session, 121 s end it.
    const auto resumed = Watch<ClientResumeNotification>();
    pauseFor(100s);
    Expect("resumed session", [&] { return *resumed && IsRunning(); });
    EXPECT_EQ(ClientContext::SessionId(), session);
    pauseFor(121s);
    Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
}

}  // namespace
}  // namespace zarn::frame
