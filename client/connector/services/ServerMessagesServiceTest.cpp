/*
 * Drives the message service against a scripted server and checks who gets which answer, how long
 * a wait lasts and how it ends. The server echoes the command of a request as the text of its
 * answer, so a test can tell by the text whose answer it holds. Requests made through Messages
 * pass through the service under test, while those sent on Client.Connection or by Client.Ask go
 * around it and bring answers it did not ask for. The tests change the state of the session, the
 * connector or the internet, let frames run, and then look at the task, the count of the waiting
 * window or the log of the connector.
 */
#include "client/connector/services/ServerMessagesService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/connector/testing/TestSession.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

Ref<UniversalDebugRequest> Request(std::string text) {
    const auto request = New<UniversalDebugRequest>();
    request->Command = std::move(text);
    return request;
}

// The protected base lets the test bodies, which are classes derived from this one, use the
// members of the session directly. It is built before the constructor body runs, so the server is
// there to be given its answers.
class ServerMessagesServiceTest : public testing::Test, protected TestSession {
 protected:
    ServerMessagesServiceTest() {
        Server.Answer<UniversalDebugRequest>(
            [asked = 0](UniversalDebugRequest& request) mutable -> Ref<Message> {
                // Null means that no answer is sent, which leaves the caller waiting until
                // something else ends the wait.
                if (request.Command == "silence") return nullptr;
                const auto answer = New<UniversalDebugAnswer>();
                answer->Message = request.Command;
                // The counter moves only for "unavailable", because && stops at any other command.
                // The first such request makes it 1 and is refused, the second makes it 2 and is
                // confirmed. It lives in the handler, so a new fixture starts again from 0.
                answer->Status = request.Command == "unavailable" && ++asked == 1
                                     ? ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE
                                     : ConfirmationMessage::STATUS_CONFIRMED;
                return answer;
            });
    }
};

TEST_F(ServerMessagesServiceTest, GivesTheAnswerAndHoldsTheWaitingWindowUntilThen) {
    const auto isSecond = [](UniversalDebugAnswer& answer) { return answer.Message == "second"; };
    const auto task = Messages->SendAndReceiveAsync<UniversalDebugAnswer>(Request("first"), {}, isSecond);
    // Sent around the service, so the window count stays at 1. The answer "first" comes too, but
    // the predicate refuses it and the wait goes on to "second".
    Client.Connection.SendMessageAsync(Request("second"));
    EXPECT_EQ(Window->Count, 1);
    EXPECT_EQ(RunToEnd(task)->Message, "second");
    EXPECT_EQ(Window->Count, 0);
}

TEST_F(ServerMessagesServiceTest, EveryRequestGetsItsOwnAnswer) {
    std::vector<std::string> answers;
    // Hears the answers that reach the client even when their caller has given up, which shows
    // what was really sent.
    const Subscription listening = Client.Connection.Dispatcher().Subscribe<UniversalDebugAnswer>(
        [&answers](UniversalDebugAnswer& answer) { answers.push_back(answer.Message.Str()); });
    CancellationTokenSource first, third;
    const auto ask = [this](const char* text, CancellationToken token = {}) {
        return Messages->SendAndReceiveAsync<UniversalDebugAnswer>(Request(text), std::move(token));
    };
    // Declarators are initialised from left to right, so the requests queue up as 1, 2, 3, 4.
    // Without a predicate they take turns: "1" goes out and the others wait.
    const auto sent = ask("1", first.Token()), second = ask("2"), waiting = ask("3", third.Token()),
               fourth = ask("4");
    // "1" is already on its way, so its turn must last until its answer has passed, or "2" would
    // be given the answer "1". "3" is still waiting and just drops out of the queue.
    first.Cancel();
    third.Cancel();
    EXPECT_THROW(sent.Result(), OperationCanceledException);
    EXPECT_THROW(waiting.Result(), OperationCanceledException);
    EXPECT_EQ(RunToEnd(second)->Message, "2");
    EXPECT_EQ(RunToEnd(fourth)->Message, "4");
    EXPECT_THAT(answers, ElementsAre("1", "2", "4"));  // the third was never asked for
}

TEST_F(ServerMessagesServiceTest, AnAnswerThatComesTooLateIsNotTakenForThatOfTheNextRequest) {
    const auto ask = [this](const char* text) {
        return Messages->SendNotMandatoryAndReceiveAsync<UniversalDebugAnswer>(Request(text), {}, nullptr,
                                                                               5s);
    };
    EXPECT_THROW(RunToEnd(ask("silence")), HVTimeoutException);
    // Plays the overdue answer to "silence": it has the same class and comes before that of
    // "next". The turn still held for "silence" has to use it up.
    Client.Connection.SendMessageAsync(Request("late"));
    EXPECT_EQ(RunToEnd(ask("next"))->Message, "next");
}

TEST_F(ServerMessagesServiceTest, NobodyWaitsForHisTurnWhenTheSessionIsLost) {
    const auto task = Messages->SendAndReceiveAsync<UniversalDebugAnswer>(Request("silence"), {});
    const auto next = Messages->SendAndReceiveAsync<UniversalDebugAnswer>(Request("next"), {});
    // The second request holds the window too, although it has not been sent and is only waiting
    // for its turn.
    EXPECT_EQ(Window->Count, 2);
    Connector->OnSessionEvent.Raise(SessionEventType::SessionRestorationFailed);
    RunFrame();
    EXPECT_THROW(task.Result(), OperationCanceledException);
    EXPECT_THROW(next.Result(), OperationCanceledException);
    EXPECT_EQ(Window->Count, 0);
}

TEST_F(ServerMessagesServiceTest, AsksAgainWhenTheServiceWasUnavailable) {
    // The caller sees only the second, confirmed answer; the refused one makes the service repeat
    // the request.
    const auto task =
        Messages->SendNotMandatoryAndReceiveAsync<UniversalDebugAnswer>(Request("unavailable"), {});
    EXPECT_TRUE(RunToEnd(task)->Confirm());
}

TEST_F(ServerMessagesServiceTest, AMandatoryAnswerThatDoesNotComeLeadsBackToTheLogin) {
    const auto task =
        Messages->SendAndReceiveAsync<UniversalDebugAnswer>(Request("silence"), {}, nullptr, 5s);
    // The timeout itself does not reach the caller of a mandatory request. It is dealt with by the
    // steps in the log and replaced by a cancellation.
    EXPECT_THROW(RunToEnd(task), OperationCanceledException);
    EXPECT_THAT(Connector->Log, ElementsAre("restore MessageWasNotReceivedTooLong", "dialog 2426",
                                            "reload ConnectionTroubles"));
}

TEST_F(ServerMessagesServiceTest, AnAnswerAndWhatFollowsItMayComeBeforeAnybodySeesThatTheSessionIsBack) {
    Connector->SetSessionStatus(SessionEventType::NetworkError);
    // The captured pointer lives in the lambda and not in the coroutine, so the lambda has to be a
    // named variable that outlives the task.
    const auto ask = [this]() -> Task<std::string> {
        const auto answer =
            co_await Messages->SendNotMandatoryAndReceiveAsync<UniversalDebugAnswer>(Request("early"), {});
        // Begins to listen only after the first answer has been handed over, so "next" must not
        // slip by in between.
        const auto next = co_await Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({});
        co_return answer->Message.Str() + ", " + next->Message.Str();
    };
    const Task<std::string> task = ask();
    Client.Connection.SendMessageAsync(Request("next"));
    // An assertion that leaves the test, so that no result is asked of a task that has not
    // finished.
    ASSERT_TRUE(Client.WaitUntil([&task] { return task.IsDone(); }));
    EXPECT_EQ(task.Result(), "early, next");
}

TEST_F(ServerMessagesServiceTest, ASessionEventGivesAnAnswerMoreTime) {
    const auto task = Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}, nullptr, 5s);
    for (int i = 0; i < 40; ++i) RunFrame();
    Connector->OnSessionEvent.Raise(SessionEventType::SessionRestored);
    // The wait is now 130 frames old, 90 of them since the event. These numbers matter: 130 frames
    // must outlast the 5 seconds and 90 must not, or the check says nothing about the added time.
    for (int i = 0; i < 90; ++i) RunFrame();
    EXPECT_FALSE(task.IsDone());
    EXPECT_THROW(RunToEnd(task), HVTimeoutException);
    EXPECT_THAT(Connector->Log, ElementsAre());  // the session has just been restored
}

TEST_F(ServerMessagesServiceTest, NoTimeRunsOutWhileNoAnswerCanCome) {
    const auto pause = [this](bool isAway) { isAway ? Connector->OnPause() : Connector->OnResume(); };
    const auto restore = [this](bool isAway) {
        // The event goes ahead of the change of status. Disconnected on its own ends a wait, as
        // the next test shows, but here the waits must survive because a restoration has begun.
        Connector->SendSessionEvent(isAway ? SessionEventType::SessionStartRestoration
                                           : SessionEventType::SessionRestored);
        Internet->Status =
            isAway ? MonitorConnectionStatus::Disconnected : MonitorConnectionStatus::Connected;
    };
    for (const std::function<void(bool)>& interrupt : {std::function<void(bool)>(pause), {restore}}) {
        const auto asked = Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}, nullptr, 5s);
        interrupt(true);
        // One wait begins before the interruption and one during it; the time away may count
        // against neither.
        const auto askedMeanwhile = Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}, nullptr, 5s);
        for (int i = 0; i < 400; ++i) RunFrame();
        interrupt(false);
        for (int i = 0; i < 40; ++i) RunFrame();
        EXPECT_FALSE(asked.IsDone() || askedMeanwhile.IsDone());
        // Plain receives take no turns, so this single answer completes both waits.
        Client.Connection.SendMessageAsync(Request("at last"));
        EXPECT_EQ(RunToEnd(asked)->Message, "at last");
        EXPECT_EQ(RunToEnd(askedMeanwhile)->Message, "at last");
    }
}

TEST_F(ServerMessagesServiceTest, ALostInternetEndsAWaitAndACheckPausesIt) {
    const auto task = Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}, nullptr, 1s);
    Internet->Status = MonitorConnectionStatus::Verifying;
    for (int i = 0; i < 100; ++i) RunFrame();
    EXPECT_FALSE(task.IsDone());
    Internet->Status = MonitorConnectionStatus::Disconnected;
    EXPECT_THROW(task.Result(), HVConnectionBrokenDuringReceiveMessageException);
}

TEST_F(ServerMessagesServiceTest, SubscriptionsMissNothingAndEndWithTheirToken) {
    CancellationTokenSource end;
    std::vector<std::string> heard;
    const auto hear = [&heard](UniversalDebugAnswer& answer) { heard.push_back(answer.Message.Str()); };
    Messages->Subscribe<UniversalDebugAnswer>(hear, end.Token());
    Subscription second = Messages->SubscribeUsing<UniversalDebugAnswer>(
        hear, end.Token(), [](UniversalDebugAnswer& answer) { return answer.Message == "2"; });
    for (const char* text : {"1", "2", "3"}) Client.Connection.SendMessageAsync(Request(text));
    // Three answers for the first subscription and one for the second, which lets only "2"
    // through, make 4.
    RunUntil([&heard] { return heard.size() == 4; });
    EXPECT_THAT(heard, ElementsAre("1", "2", "2", "3"));

    // Dropping the subscription ends it before its token does, so the next "2" is heard once and
    // the count goes from 4 to 5.
    second = {};
    Client.Ask<UniversalDebugAnswer>(Request("2"));
    EXPECT_EQ(heard.size(), 5);
    end.Cancel();
    Client.Ask<UniversalDebugAnswer>(Request("2"));
    EXPECT_EQ(heard.size(), 5);
}

TEST_F(ServerMessagesServiceTest, ASubscriptionBegunWhileTheSessionIsDownMissesNothing) {
    *Active = nullptr;
    int heard = 0;
    Messages->Subscribe<UniversalDebugAnswer>([&heard](UniversalDebugAnswer&) { ++heard; }, {});
    Connector->SetSessionStatus(SessionEventType::NetworkError);
    *Active = Connector;
    // The test runs no frame of its own after the connector is back, so the subscription must
    // already be in place for the first of the five answers.
    for (int i = 0; i < 5; ++i) Client.Ask<UniversalDebugAnswer>(Request("in one frame"));
    EXPECT_EQ(heard, 5);
}

TEST_F(ServerMessagesServiceTest, WaitsForAConnector) {
    *Active = nullptr;
    const auto task = Messages->SendNotMandatoryAndReceiveAsync<UniversalDebugAnswer>(Request("late"), {});
    RunFrame();
    *Active = Connector;
    EXPECT_EQ(RunToEnd(task)->Message, "late");
}

TEST_F(ServerMessagesServiceTest, AMessageIsHandedOverEvenWhenItsCallerHasGone) {
    CancellationTokenSource gone;
    gone.Cancel();
    // The result would throw if the cancelled token counted here. Unlike a request that waits for
    // its turn, a plain send goes out regardless.
    Messages->SendAsync(Request("farewell"), gone.Token()).Result();
    std::string heard;
    const Subscription listening = Client.Connection.Dispatcher().Subscribe<UniversalDebugAnswer>(
        [&heard](UniversalDebugAnswer& answer) { heard = answer.Message.Str(); });
    RunUntil([&heard] { return !heard.empty(); });
    EXPECT_EQ(heard, "farewell");
}

TEST_F(ServerMessagesServiceTest, DisposingEndsEveryWait) {
    const auto task = Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({});
    // The cast is needed because disposal is reached through another interface. A wait already
    // begun is cancelled, while one begun afterwards is refused with a different exception.
    dynamic_cast<IDisposable&>(*Messages).Dispose();
    EXPECT_THROW(task.Result(), OperationCanceledException);
    EXPECT_THROW(Messages->ReceiveNotMandatoryAsync<UniversalDebugAnswer>({}).Result(),
                 ObjectDisposedException);
}

}  // namespace
}  // namespace zarn::net
