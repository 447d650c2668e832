#include "client/meta/frame/connector/MainConnector.h"

#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/battle/entry/handover/ResumptionBattleInfo.h"
#include "client/battle/entry/matching/ReplayBattleStarter.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/frame/connector/ReadyToActWaiters.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/time/ClockSkip.h"
#include "platform/scene/Scenes.h"
#include "server/game/Player.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/history/BattleHistory.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/HostAddress.h"

namespace zarn::frame {
namespace {

using namespace std::chrono_literals;
using Context = view::ClientBattleContext;
using Ids = LocalizationStringIds;
using server::Connection;

class MainConnectorTest : public TestMainScene {
 protected:
    using TestMainScene::TestMainScene;

    static ClientMainNetworkConnector* Connector() {
        const auto all = Scenes::Current().Active().GetComponents<ClientMainNetworkConnector>();
        return all.empty() ? nullptr : all.front();
    }
    static bool IsRunning() {
        const auto state = Connector() ? Connector()->ActiveConnectorState() : nullptr;
        return state && state->StateToString() == "Run";
    }

    /// The next message of that class goes to `handle` in place of the server. The flag tells when it has.
    template <class T>
    std::shared_ptr<std::atomic<bool>> AtNext(std::function<bool(Connection&, T&)> handle) {
        const auto hasCome = std::make_shared<std::atomic<bool>>();
        const std::scoped_lock lock(m_traps->Lock);
        m_traps->Waiting[&T::Record] = [=](Connection& connection, Message& message) {
            const bool isDealtWith = handle(connection, static_cast<T&>(message));
            *hasCome = true;
            return isDealtWith;
        };
        Interfere({.OnMessage = [traps = m_traps](Connection& connection, Message& message) {
            const std::scoped_lock lock(traps->Lock);
            const auto trap = traps->Waiting.extract(&message.recordType());
            return trap && trap.mapped()(connection, message);
        }});
        return hasCome;
    }
    template <class T>
    auto Watch() {
        return AtNext<T>([](Connection&, T&) { return false; });
    }
    template <class T>
    auto CutAt() {
        return AtNext<T>([](Connection& connection, T&) { return connection.Cut(), true; });
    }
    void CutConnection() {
        CutAt<ClientResumeNotification>();
        Connector()->SendMessageClientResumeNotification();
    }
    void CutAndRestore() {
        const auto restore = Watch<SessionRestoreRequest>();
        CutConnection();
        Expect("restored session", [&] { return *restore && IsRunning(); });
    }
    /// Without them the client would take its connection for lost once a minute.
    void ExpectPing() {
        Expect("ping", [answer = Watch<Ping>()] { return answer->load(); }, 30s);
    }

    /// As on another device, which has not stored the battle.
    void LogOnDuringBattle() {
        StartClient([] {
            InstallMainScene();
            view::ResumptionBattleInfoUtils::Delete();
        });
    }
    void ExpectProposal() {
        Expect("proposal", [] { return IsInMain() && Find("button_cancel"); });
    }
    void BeginDuel() {
        StartAtMainScreen();
        Tap("Pvp");
        ExpectBattle();
    }

    static Ref<GoToBattleProposal> Proposal(const char* battleId) {
        const auto& content = server::Content::Standard();
        const auto proposal = New<GoToBattleProposal>();
        proposal->Description = New<BattleMissionDescription>(
            battleId, content.Find<MissionDescription>(content.IdOf<MissionDescription>("duel")));
        proposal->HostAddresses = {New<HostAddress>("127.0.0.1", 1)};
        proposal->Started = proposal->Incompatible = true;
        return proposal;
    }
    void ProposeAtNextReadiness(const char* battleId) {
        AtNext<ReadyToActRequest>([battleId](Connection& connection, ReadyToActRequest& request) {
            connection.Named->Accept(request);
            connection.Named->Send(Proposal(battleId));
            return true;
        });
    }

 private:
    struct Traps {
        std::mutex Lock;
        std::map<const RecordType*, std::function<bool(Connection&, Message&)>> Waiting;
    };
    const std::shared_ptr<Traps> m_traps = std::make_shared<Traps>();
};

class SlowMatchingTest : public MainConnectorTest {
 protected:
    SlowMatchingTest() : MainConnectorTest(1h) {}
};

TEST_F(SlowMatchingTest, TheSessionOutlivesCutsWhileIdleAtARequestAndWhileMatching) {
    StartAtMainScreen();
    const std::string session = ClientContext::SessionId();
    CutAndRestore();

    const auto lost = CutAt<JoinToPvpRequest>();
    Tap("Pvp");
    Expect("lost request", [&] { return lost->load(); });
    Expect("matching", [] { return IsRunning() && Find("CancelMatching"); });
    AtNext<SessionRestoreRequest>(
        [](Connection& connection, Message&) { return BringOpponent(connection), false; });
    CutConnection();
    ExpectBattle();
    Surrender();
    EXPECT_EQ(ClientContext::SessionId(), session);
}

TEST_F(MainConnectorTest, ARestoreThatIsRefusedEndsInANewLogonAndIsExplainedWhereThatHelps) {
    using Answer = SessionRestoreAnswer;
    constexpr int kRestartedServer = -1;  // it does not even greet
    const std::pair<int, std::optional<Ids>> kCases[] = {
        {Answer::STATUS_PAUSE_TIMEOUT, std::nullopt},
        {Answer::STATUS_CLIENT_RELOGINED, Ids::YOUR_GAME_ACCOUNT_IS_LAUNCHED_ON_ANOTHER_DEVICE},
        {Answer::STATUS_SESSION_WAS_NOT_FOUND, Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM},
        {kRestartedServer, Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM}};
    ExpectedErrors =
        "Failed to restore a session on the main server (error=DeniedBySessionWasNotFound)\n"
        "Illegal error (error=DeniedBySessionWasNotFound)\n"
        "The server has not confirmed WelcomeMessage (status=STATUS_UNREGISTERED (1))\n"
        "Failed to restore a session on the main server (error=CryptographyInitializationFailed, "
        "specifyingError=RsaDesPacketAnswer)\n"
        "Illegal error (error=CryptographyInitializationFailed)\n";
    StartAtMainScreen();
    for (const auto& [status, explanation] : kCases) {
        SCOPED_TRACE(status);
        const std::string session = ClientContext::SessionId();
        if (status == kRestartedServer) {
            AtNext<GreetingMessage>([](Connection& connection, Message&) {
                using Welcome = WelcomeMessage;
                return connection.Send(*server::Refusal<Welcome>(Welcome::STATUS_UNREGISTERED)), true;
            });
        } else {
            AtNext<SessionRestoreRequest>([status](Connection& connection, Message&) {
                return connection.Send(*server::Refusal<Answer>(status)), true;
            });
        }
        CutConnection();
        if (explanation) {
            Expect("explanation", [] { return Find("button_action"); });
            EXPECT_THAT(ShownTexts(), testing::Contains(Localized(*explanation)));
            Tap("button_action");
        }
        Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
    }
}

TEST_F(MainConnectorTest, TheDialogOfALostSessionCanBeAnsweredWhileARequestWaits) {
    const auto refuseRestore = [this] {
        AtNext<SessionRestoreRequest>([](Connection& connection, Message&) {
            using Answer = SessionRestoreAnswer;
            return connection.Send(*server::Refusal<Answer>(Answer::STATUS_CLIENT_RELOGINED)), true;
        });
        CutConnection();
    };
    const auto sendRubbish = [] {
        Connector()->OnNetworkEvent(net::NetworkEventType::SerializationError, {});
    };
    StartAtMainScreen();
    for (const std::function<void()>& loseSession : {std::function<void()>(refuseRestore), {sendRubbish}}) {
        const std::string session = ClientContext::SessionId();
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

TEST_F(MainConnectorTest, OnlyAPauseOfMoreThanTwoMinutesEndsTheSession) {
    StartAtMainScreen();
    const std::string session = ClientContext::SessionId();
    const auto pauseFor = [](std::chrono::milliseconds time) {
        Connector()->OnPause();
        TimeUtils::Skip(time);
        Connector()->OnResume();
    };
    const auto resumed = Watch<ClientResumeNotification>();
    pauseFor(100s);
    Expect("resumed session", [&] { return *resumed && IsRunning(); });
    EXPECT_EQ(ClientContext::SessionId(), session);
    pauseFor(121s);
    Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
}

TEST_F(MainConnectorTest, ABattleThatIsMissingOrUnreadableEndsInANewLogon) {
    ExpectedErrors = testing::AllOf(testing::HasSubstr("Could not load battle from URL"),
                                    testing::HasSubstr("Can not unzip battle resource"));
    StartAtMainScreen();
    for (const int status : {404, 200}) {
        const std::string session = ClientContext::SessionId();
        Interfere({.OnWebRequest = [status](const std::string& path) {
            const server::Interference::WebAnswer rubbish{status, "no battle"};
            return path.contains("battles/") ? std::optional(rubbish) : std::nullopt;
        }});
        Tap("Pvp");
        Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
        ExpectMainScreen();
    }
}

TEST_F(MainConnectorTest, AnUnfinishedBattleIsProposedUntilThePlayerDeclines) {
    BeginDuel();
    const Text battleId = Context::Session.BattleId;
    LogOnDuringBattle();
    ExpectProposal();
    Tap("button_action");
    ExpectBattle();
    EXPECT_EQ(Context::Session.BattleId, battleId);

    LogOnDuringBattle();
    ExpectProposal();
    Tap("button_cancel");
    ExpectMainScreen();
    ExpectPing();
    LogOnDuringBattle();
    ExpectMainScreen();
}

TEST_F(MainConnectorTest, ThePlayerIsAskedAgainWhereTheConnectionBreaksDuringTheQuestion) {
    BeginDuel();
    const Text battleId = Context::Session.BattleId;
    LogOnDuringBattle();
    ExpectProposal();
    CutConnection();
    Expect("end of the question", [] {
        const bool hasEnded = !Find("button_cancel");
        // Only who writes notices at once that the other end is gone.
        if (!hasEnded) Connector()->SendMessageClientResumeNotification();
        return hasEnded;
    });
    ExpectProposal();
    Tap("button_action");
    ExpectBattle();
    EXPECT_EQ(Context::Session.BattleId, battleId);
}

TEST_F(MainConnectorTest, APauseOnTheWayFromTheLogonLeavesTheSession) {
    StartAtMainScreen();
    StartClient(&InstallMainScene);
    bool hasPaused = false;
    const Subscription pausing = Client->Loop.Add(FramePoint::EndOfFrame, FrameOrder::Last, [&] {
        const bool isLeaving = ClientContext::ActiveScene() == ZarnScene::Logon &&
                               ClientContext::LoadingStatus().CurrentStateName() == "Completed";
        if (!isLeaving || std::exchange(hasPaused, true)) return;
        const auto connector = ClientContext::ActiveNetworkConnector()->Value();
        connector->OnPause();
        connector->OnResume();
    });
    ExpectMainScreen();
    EXPECT_TRUE(hasPaused && IsRunning());
}

TEST_F(MainConnectorTest, ThePermissionToActMayComeWithAConnectionThatBreaksInAPause) {
    StartAtMainScreen();
    const auto request = AtNext<ReadyToActRequest>([](Connection& connection, ReadyToActRequest& request) {
        return connection.Named->Accept(request), true;
    });
    StartClient(&InstallMainScene);
    Expect("request", [&] { return request->load(); });
    AtNext<ClientPausedNotification>([](Connection& connection, ClientPausedNotification& pause) {
        connection.Named->Accept(pause);
        return connection.Named->Send(New<ReadyToActAnswer>()), true;
    });
    Connector()->OnPause();
    Expect("permission",
           [] { return Connector()->Network().LastReceivedMessageClass() == &ReadyToActAnswer::Record; });
    Connector()->OnNetworkEvent(net::NetworkEventType::ConnectionError, {});
    Connector()->OnResume();
    ExpectMainScreen();
    EXPECT_THAT(Connector()->ConnectorsToString(), testing::Not(testing::HasSubstr("Restore")));
}

TEST_F(MainConnectorTest, ABattleOfAnotherVersionIsDeclinedAfterAnErrorAndARefusedOneUnasked) {
    StartAtMainScreen();
    for (const char* refused : {"another", "old"}) {
        ProposeAtNextReadiness("old");
        const auto declined = AtNext<GoToBattleConfirmation>([](Connection&, GoToBattleConfirmation& answer) {
            EXPECT_FALSE(answer.Confirm);
            return false;
        });
        ClientMainContext::RefusedBattleId = refused;
        StartClient(&InstallMainScene);
        if (refused != std::string("old")) {
            Expect("incompatible battle", [] { return IsInMain() && Find("button_support"); });
            EXPECT_FALSE(*declined);
            Tap("button_action");
        }
        Expect("refusal", [&] { return *declined && IsRunning(); });
        EXPECT_TRUE(ClientMainContext::RefusedBattleId.IsEmpty());
    }
}

TEST_F(MainConnectorTest, AWaiterEndsWithTheAnswerOrWithAProposal) {
    StartAtMainScreen();
    int completions = 0;
    const auto wait = [&]<class Waiter>(std::type_identity<Waiter>) {
        const auto waiter = std::make_shared<Waiter>([&] { ++completions; }, [](ConnectorStateErrors) {});
        Connector()->ConnectorStateAdd(waiter);
        Expect("end of the wait", &IsRunning);
        return waiter->GoToBattleProposalMessage();
    };
    EXPECT_FALSE(wait(std::type_identity<CSMainSendRequestAndWaitReadyToActAnswer>()));

    ProposeAtNextReadiness("old");
    Connector()->Network().SendMessageAsync(New<ReadyToActRequest>());
    EXPECT_EQ(wait(std::type_identity<CSMainWaitReadyToActAnswer>())->Description->BattleId, "old");
    EXPECT_EQ(completions, 2);
}

TEST_F(MainConnectorTest, AfterABattleAndItsReplayTheSameSessionGoesOn) {
    BeginDuel();
    const std::string session = ClientContext::SessionId();
    const auto card = New<PublicBattleCard>();
    card->BattleId = Context::Session.BattleId;
    card->Description = Context::Session.Description->Mission;
    card->ReplayUrls = {fmt::format("{}/content/replays/{}.lgc", Servers->Address(), card->BattleId.Str())};
    const auto side = card->Sides.Add(New<PublicExtendedBattleSideHistory>());
    side->Side = side->Alliance = side->AccountId = 1;
    side->Faction = Context::Run.OwnSide.Faction;
    Expect("battle worth a replay", [] { return Context::CurrentTick() > 100; });
    card->Duration = Context::CurrentTick();
    Surrender();
    ExpectPing();
    ExpectMainScreen();

    const auto restore = AtNext<SessionRestoreRequest>([](Connection&, SessionRestoreRequest& request) {
        EXPECT_EQ(request.Reason, SessionRestoreReason::ReturnFromBattleReplay);
        return false;
    });
    const auto account = New<PublicAccount>(*server::NewAccount(1, "Tester", server::Content::Standard()));
    Connector()->Service<view::ReplayBattleStarter>()->StartBattle(card, {{1, account}}, side->Side);
    ExpectBattle();
    LeaveReplay();
    Expect("restored session", [&] { return *restore && IsRunning(); });
    ExpectMainScreen();

    Expect("call to a battle", [this] {
        // The marshal may come in between with his advice, and takes the tap.
        if (IsInMain() && Find("Pvp") && !Find("CancelMatching")) Tap("Pvp");
        return !IsInMain();
    });
    EXPECT_EQ(ClientContext::SessionId(), session);
}

TEST_F(MainConnectorTest, AReturnSurvivesANoticeOfTheOldConnectionButNotARefusal) {
    BeginDuel();
    const std::string session = ClientContext::SessionId();
    bool hasNoticed = false;
    const Subscription noticing = Client->Loop.Add(FramePoint::EndOfFrame, FrameOrder::Last, [&] {
        if (Connector() && !std::exchange(hasNoticed, true))
            Connector()->OnNetworkEvent(net::NetworkEventType::SocketError, {});
    });
    Surrender();
    Expect("return", &IsRunning);
    EXPECT_EQ(ClientContext::SessionId(), session);

    AtNext<ReturnFromBattleRequest>([](Connection& connection, Message&) {
        return connection.Send(ReturnFromBattleAnswer(ReturnFromBattleAnswer::STATUS_IS_SHUTDOWN)), true;
    });
    FightAndGiveUp();
    Expect("new session", [&] { return ClientContext::SessionId() != session && IsRunning(); });
}

}  // namespace
}  // namespace zarn::frame
