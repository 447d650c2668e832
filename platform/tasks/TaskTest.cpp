#include "platform/tasks/Task.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/tasks/AsyncQueue.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Waits.h"
#include "platform/values/Failures.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class TaskTest : public testing::Test {
 protected:
    /// A task that notes its steps.
    Task<> Steps(CancellationToken token) {
        m_log.push_back("start");
        try {
            co_await NextFrame(token);
            m_log.push_back("next frame");
            co_await Delay(100ms, token);
            m_log.push_back("end");
        } catch (const OperationCanceledException&) {
            m_log.push_back("cancelled");
            throw;
        }
    }

    FrameLoop m_loop;
    std::vector<std::string> m_log;
};

TEST_F(TaskTest, RunsAtOnceUpToItsFirstWait) {
    const Task<> task = Steps({});
    EXPECT_THAT(m_log, ElementsAre("start"));
    m_loop.RunFrame(16ms);
    EXPECT_THAT(m_log, ElementsAre("start", "next frame"));
    m_loop.RunFrames(7, 16ms);
    EXPECT_TRUE(task.IsDone());
    EXPECT_FALSE(task.Failure());
}

TEST_F(TaskTest, CancellingResumesTheWaitersInsideTheCall) {
    CancellationTokenSource source;
    const Task<> task = Steps(source.Token());
    source.Cancel();
    EXPECT_THAT(m_log, ElementsAre("start", "cancelled"));
    EXPECT_THROW(task.Result(), OperationCanceledException);
}

TEST_F(TaskTest, WhoCatchesFailuresLetsACancellationPass) {
    const auto wait = [this](CancellationToken token) -> Task<> {
        try {
            co_await NextFrame(std::move(token));
        } catch (const std::exception&) {
            m_log.push_back("failed");
        }
    };
    CancellationTokenSource source;
    const Task<> task = wait(source.Token());
    source.Cancel();
    EXPECT_THAT(m_log, ElementsAre());
    EXPECT_THROW(task.Result(), OperationCanceledException);
}

TEST_F(TaskTest, ACancelledTokenEndsAWaitBeforeItBegins) {
    CancellationTokenSource source;
    source.Cancel();
    EXPECT_TRUE(Steps(source.Token()).IsDone());
}

TEST_F(TaskTest, ASourceEndsItsTaskOnce) {
    TaskCompletionSource<int> source;
    const Task<int> doubled = [](Task<int> task) -> Task<int> { co_return 2 * co_await task; }(source.Task());
    EXPECT_TRUE(source.TrySetResult(21));
    EXPECT_FALSE(source.TrySetResult(5));
    EXPECT_FALSE(source.TrySetCanceled());
    EXPECT_EQ(doubled.Result(), 42);
}

TEST_F(TaskTest, AnOwnerLivesUntilItsForgottenTaskHasUnwound) {
    struct Owner {
        explicit Owner(std::vector<std::string>& log) : Log(log) {}
        ~Owner() { Log.push_back("owner gone"); }
        Task<> Work(CancellationToken token) {
            try {
                co_await NextFrame(token);
            } catch (const OperationCanceledException&) {
                Log.push_back("unwound");
            }
        }
        std::vector<std::string>& Log;
    };
    CancellationTokenSource source;
    auto owner = std::make_shared<Owner>(m_log);
    Forget(owner->Work(source.Token()), owner);
    owner.reset();
    source.Cancel();
    EXPECT_THAT(m_log, ElementsAre("unwound", "owner gone"));
}

TEST_F(TaskTest, CancellingAWaitLeavesTheTaskRunning) {
    CancellationTokenSource source;
    const Task<> work = Steps({});
    const Task<> wait = WithCancellation(work, source.Token());
    source.Cancel();
    EXPECT_THROW(wait.Result(), OperationCanceledException);
    m_loop.RunFrames(9, 16ms);
    EXPECT_TRUE(work.IsDone());
    EXPECT_EQ(m_log.back(), "end");
}

TEST_F(TaskTest, ASourceIsCancelledAfterItsTimeUnlessItIsDisposedOf) {
    CancellationTokenSource kept, disposed;
    kept.CancelAfter(50ms, FrameClock::Game);
    disposed.CancelAfter(50ms, FrameClock::Game);
    disposed.Dispose();
    m_loop.SetTimeScale(0);
    m_loop.RunFrame(100ms);
    EXPECT_FALSE(kept.IsCancellationRequested()) << "game time stands still";
    m_loop.SetTimeScale(1);
    m_loop.RunFrame(100ms);
    EXPECT_TRUE(kept.IsCancellationRequested());
    EXPECT_FALSE(disposed.IsCancellationRequested());
}

TEST_F(TaskTest, ALinkedSourceFollowsEachOfItsTokens) {
    CancellationTokenSource one, other;
    auto linked = CancellationTokenSource::LinkedTo({one.Token(), other.Token()});
    auto disposed = CancellationTokenSource::LinkedTo({other.Token()});
    disposed.Dispose();
    other.Cancel();
    EXPECT_TRUE(linked.IsCancellationRequested());
    EXPECT_FALSE(disposed.IsCancellationRequested());
    EXPECT_TRUE(CancellationTokenSource::LinkedTo({one.Token(), other.Token()}).IsCancellationRequested());
}

TEST_F(TaskTest, ASequenceMakesEachValueWhenItIsAskedFor) {
    const auto count = [this](CancellationToken token) -> AsyncSequence<int> {
        for (int i = 1;; ++i) {
            m_log.push_back("make " + std::to_string(i));
            co_yield i;
            co_await NextFrame(token);
        }
    };
    CancellationTokenSource source;
    const Task<> loop = ForEach(count(source.Token()), [this](int i) -> Task<> {
        m_log.push_back("take " + std::to_string(i));
        co_await DelayFrames(2);
    });
    EXPECT_THAT(m_log, ElementsAre("make 1", "take 1"));
    m_loop.RunFrame(16ms);
    m_loop.RunFrame(16ms);
    EXPECT_EQ(m_log.size(), 2u) << "the first value is still being used";
    m_loop.RunFrame(16ms);
    EXPECT_THAT(m_log, ElementsAre("make 1", "take 1", "make 2", "take 2"));
    m_loop.RunFrame(16ms);
    m_loop.RunFrame(16ms);
    source.Cancel();
    EXPECT_THROW(loop.Result(), OperationCanceledException);
}

TEST_F(TaskTest, DroppingASequenceEndsItsMakerInTheMiddleOfAWait) {
    struct Mark {
        ~Mark() { Log.push_back("maker gone"); }
        std::vector<std::string>& Log;
    };
    const auto wait = [this]() -> AsyncSequence<int> {
        const Mark mark{m_log};
        co_yield 1;
        co_await NextFrame();
        co_yield 2;
    };
    auto sequence = std::make_unique<AsyncSequence<int>>(wait());
    const Task<> reader = [](AsyncSequence<int>& values) -> Task<> { co_await values.Next(); }(*sequence);
    EXPECT_TRUE(reader.IsDone());
    sequence.reset();
    EXPECT_THAT(m_log, ElementsAre("maker gone"));
    m_loop.RunFrame(16ms);
}

TEST_F(TaskTest, AQueueGivesOneReaderEverythingInOrder) {
    AsyncQueue<int> queue;
    queue.Write(1);
    const Task<> reader = ForEach(queue.ReadAll(), [this](int i) -> Task<> {
        m_log.push_back(std::to_string(i));
        co_await NextFrame();
    });
    queue.Write(2);
    queue.Write(3);
    EXPECT_THAT(m_log, ElementsAre("1"));
    m_loop.RunFrame(16ms);
    queue.Complete();
    EXPECT_FALSE(queue.Write(4));
    m_loop.RunFrame(16ms);
    EXPECT_THAT(m_log, ElementsAre("1", "2", "3"));
    EXPECT_FALSE(reader.IsDone());
    m_loop.RunFrame(16ms);
    EXPECT_TRUE(reader.IsDone());
}

TEST_F(TaskTest, ACancelledReaderLosesNothing) {
    AsyncQueue<int> queue;
    CancellationTokenSource source;
    const Task<std::optional<int>> first = queue.Read(source.Token());
    source.Cancel();
    EXPECT_THROW(first.Result(), OperationCanceledException);
    const Task<std::optional<int>> second = queue.Read();
    queue.Write(5);
    EXPECT_EQ(second.Result(), 5);
}

TEST_F(TaskTest, EveryWaiterGetsTheResult) {
    TaskCompletionSource<std::string> source;
    const auto wait = [&](Task<std::string> task) -> Task<> { m_log.push_back(co_await std::move(task)); };
    const CancellationTokenSource never;
    Forget(wait(source.Task()));
    Forget(wait(WithCancellation(source.Task(), never.Token())));
    Forget(wait(source.Task()));
    source.TrySetResult("answer");
    Forget(wait(source.Task()));
    EXPECT_THAT(m_log, ElementsAre("answer", "answer", "answer", "answer"));
}

TEST_F(TaskTest, AForgottenTaskReportsAFailureButNotItsCancellation) {
    int reports = 0;
    const Subscription restore([before = SetFailureHook([&](const std::exception_ptr&, std::string_view) {
                                    ++reports;
                                })] { SetFailureHook(before); });
    CancellationTokenSource source;
    Forget(Steps(source.Token()));
    source.Cancel();
    Forget(Steps(source.Token()));
    EXPECT_THAT(m_log, ElementsAre("start", "cancelled", "start", "cancelled"));
    EXPECT_EQ(reports, 0);

    const auto fail = []() -> Task<> {
        co_await NextFrame({});
        throw InvalidOperationException("Too late");
    };
    Forget(fail());
    m_loop.RunFrame(16ms);
    EXPECT_EQ(reports, 1);
}

}  // namespace
}  // namespace zarn
