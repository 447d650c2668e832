/*
 * Checks how the client's queues keep numbered messages in order while sessions break and are
 * restored. On the sending side a message gets its number, is kept until the server confirms it
 * and is sent again in a restored session, and its result object tells how far it has come. On the
 * receiving side the server's numbers must follow each other without gaps or repeats. The tests
 * drive the queues directly, without sockets or threads, so each order of events is exact.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/net/testing/TestClient.h"
#include "client/net/transport/ReceiverMessageQueue.h"
#include "client/net/transport/SenderMessageQueue.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/wire/frames/NetworkErrors.h"

namespace zarn::net {
namespace {

using Status = SendMessageAsyncResultStatus;
using testing::ElementsAre;

class SenderMessageQueueTest : public testing::Test {
 protected:
    using Result = std::shared_ptr<SendMessageAsyncResult>;

    template <class T>
    Result Send() {
        auto result = std::make_shared<SendMessageAsyncResult>();
        Queue.EnqueueMessage({New<T>(), result});
        return result;
    }
    /// Numbered, as most messages are.
    Result SendNumbered() { return Send<LogoutRequest>(); }
    /// The numbers of what the sender takes; -1 for a message without one.
    std::vector<int> Take() {
        std::vector<int> numbers;
        while (const auto info = Queue.GetMessage()) numbers.push_back(info->Message->ClientSequenceNumber);
        return numbers;
    }

    // Declared before the queue and therefore destroyed after it, so that what the queue logs at
    // its end is dropped as well.
    Silence m_silence;
    SenderMessageQueue Queue;
};

TEST_F(SenderMessageQueueTest, AConfirmationDeliversAllMessagesUpToIt) {
    Queue.SessionRestored();
    // A braced list is evaluated from left to right, so the results belong to the numbers 1, 2 and
    // 3 in this order.
    const Result results[] = {SendNumbered(), SendNumbered(), SendNumbered()};
    EXPECT_THAT(Take(), ElementsAre(1, 2, 3));
    Queue.SetConfirmedClientSequenceNumber(2);
    Queue.SetConfirmedClientSequenceNumber(2);
    // Stands for a message that confirms nothing: it neither throws nor takes back the
    // confirmation of 2.
    Queue.SetConfirmedClientSequenceNumber(Message::NOT_ENUMERATED_MESSAGE);
    EXPECT_EQ(results[0]->ResultStatus(), Status::Delivered);
    EXPECT_TRUE(results[1]->IsCompleted());
    EXPECT_EQ(results[2]->ResultStatus(), Status::Sent);
    EXPECT_FALSE(results[2]->IsCompleted());
}

TEST_F(SenderMessageQueueTest, ConfirmationsThatCannotBeTrueAreRefused) {
    Queue.SessionRestored();
    for (int i = 0; i < 4; ++i) SendNumbered();
    for (int i = 0; i < 3; ++i) Queue.GetMessage();
    Queue.SetConfirmedClientSequenceNumber(2);
    // 0 and 1 lie before the confirmed 2, and 4 is still waiting, as only three messages have been
    // taken.
    for (const int number : {0, 1, 4}) {
        EXPECT_THROW(Queue.SetConfirmedClientSequenceNumber(number), NetworkSerializationException) << number;
    }
}

TEST_F(SenderMessageQueueTest, WhatIsSentAgainMayBeConfirmedBeforeAllOfItIsWritten) {
    Queue.SessionRestored();
    const Result results[] = {SendNumbered(), SendNumbered(), SendNumbered()};
    Take();  // the server gets them all, but its confirmation is lost
    Queue.SessionBroken(Status::ConnectionError);
    Queue.SessionRestored();
    Queue.GetMessage();
    // Only message 1 has been taken again, yet 3 is a valid confirmation, since all three were
    // written in the first session. 2 and 3 are still sent again below, and confirming 3 once more
    // does no harm.
    Queue.SetConfirmedClientSequenceNumber(3);
    EXPECT_THAT(Take(), ElementsAre(2, 3));
    Queue.SetConfirmedClientSequenceNumber(3);
    for (const Result& result : results) EXPECT_EQ(result->ResultStatus(), Status::Delivered);
}

TEST_F(SenderMessageQueueTest, ABrokenSessionKeepsWhatIsNumberedAndWhatOpensTheNextOne) {
    Queue.SessionRestored();
    const Result written = SendNumbered();
    Queue.GetMessage();
    const Result numbered = SendNumbered(), greeting = Send<GreetingMessage>(), ping = Send<Ping>();
    Queue.SessionBroken(Status::SerializationError);
    Queue.SessionBroken(Status::ConnectionError);  // it is broken already
    // While the session is broken, a numbered message is kept for the next one, but an unnumbered
    // one fails at once.
    const Result late = SendNumbered(), latePing = Send<Ping>();

    for (const Result& kept : {written, numbered}) {
        // The first break decides the reason: the second one does not turn it into
        // ConnectionError.
        EXPECT_EQ(kept->ResultStatus(), Status::SerializationError);
        EXPECT_FALSE(kept->IsCompleted());
    }
    EXPECT_FALSE(late->IsCompleted());
    EXPECT_EQ(ping->ResultStatus(), Status::SerializationError);
    EXPECT_TRUE(ping->IsCompleted());
    EXPECT_EQ(latePing->ResultStatus(), Status::ConnectionError);
    EXPECT_TRUE(latePing->IsCompleted());

    // Without a session only the greeting is given out, for it is needed to open the next one.
    EXPECT_THAT(Take(), ElementsAre(-1));
    EXPECT_EQ(greeting->ResultStatus(), Status::Sent);
    Queue.SessionRestored();
    // The message that was already written comes first again under its old number 1, followed by
    // the two that waited.
    EXPECT_THAT(Take(), ElementsAre(1, 2, 3));
    EXPECT_EQ(written->ResultStatus(), Status::Sent);
}

TEST_F(SenderMessageQueueTest, ABreakWhileNothingWaitsTellsNobody) {
    Queue.SessionRestored();
    const Result written = SendNumbered();
    Queue.GetMessage();
    Queue.SessionBroken(Status::ConnectionError);
    // In contrast to the test before, the queue is empty at the break, and the message that was
    // written keeps its status.
    EXPECT_EQ(written->ResultStatus(), Status::Sent);
}

TEST_F(SenderMessageQueueTest, ClearKeepsTheNumbersOfWhatWasWrittenAndResetStartsAnew) {
    Queue.SessionRestored();
    SendNumbered();
    Queue.GetMessage();
    Queue.SetConfirmedClientSequenceNumber(1);
    const Result cleared = SendNumbered();
    SendNumbered();
    Queue.GetMessage();
    Queue.Clear();
    EXPECT_EQ(cleared->ResultStatus(), Status::Sent);
    const Result unconfirmed = SendNumbered();
    // Numbers 1 and 2 went to messages that were taken. The third was cleared while it waited and
    // used none up, so the next message gets 3.
    EXPECT_THAT(Take(), ElementsAre(3));
    Queue.SetConfirmedClientSequenceNumber(2);  // with an answer that was missed

    const Result waiting = SendNumbered();
    Queue.Reset();
    // Unlike Clear, Reset tells the results: both the message that was sent as 3 and the one still
    // waiting fail.
    for (const Result& failed : {unconfirmed, waiting}) {
        EXPECT_EQ(failed->ResultStatus(), Status::Failed);
        EXPECT_TRUE(failed->IsCompleted());
    }
    SendNumbered();
    EXPECT_THAT(Take(), ElementsAre());  // there is no session yet
    Queue.SessionRestored();
    EXPECT_THAT(Take(), ElementsAre(1));
}

TEST(SendMessageAsyncResultTest, TellsEveryChangeOnceUntilItIsCompleted) {
    const Silence silence;
    std::vector<Status> heard;
    SendMessageAsyncResult result([&heard](const SendMessageAsyncResult& changed) {
        heard.push_back(changed.ResultStatus());
        // A callback that throws must neither disturb the caller nor prevent later news.
        throw Exception("A careless callback");
    });
    result.Notify(Status::None);
    result.Notify(Status::Sent);
    result.Notify(Status::Sent);
    result.Complete(Status::Delivered);
    result.Complete(Status::Failed);
    result.Notify(Status::Sent);
    // None is the status it starts with, the second Sent changes nothing, and what comes after
    // Delivered is ignored. Two calls remain.
    EXPECT_THAT(heard, ElementsAre(Status::Sent, Status::Delivered));
}

TEST(ReceiverMessageQueueTest, TheServersNumbersFollowEachOther) {
    ReceiverMessageQueue queue;
    const auto add = [&queue](int number) {
        const auto message = New<Ping>();
        message->ServerSequenceNumber = number;
        queue.AddMessage(message);
    };
    // The first number, 5, may be any; -1 marks messages without a number, which do not interrupt
    // the sequence.
    for (const int number : {-1, 5, -1, 6}) add(number);
    EXPECT_THROW(add(8), NetworkSerializationException);
    EXPECT_THROW(add(6), NetworkSerializationException);
    // The refused 8 and the repeated 6 have left the last number as it was.
    EXPECT_EQ(queue.LastReceivedServerSequenceNumber(), 6);

    queue.DeleteNotEnumeratedMessages();
    std::vector<int> kept;
    while (const Ref<Message> message = queue.GetMessage()) kept.push_back(message->ServerSequenceNumber);
    EXPECT_THAT(kept, ElementsAre(5, 6));

    add(7);
    queue.ClearMessageQueue();
    EXPECT_EQ(queue.PeekMessage(), nullptr);
    // Clearing empties the queue but remembers number 7, so 1 is refused. Only Reset forgets the
    // sequence and lets it start anywhere.
    EXPECT_THROW(add(1), NetworkSerializationException);
    queue.Reset();
    add(1);
}

}  // namespace
}  // namespace zarn::net
