#include "platform/tasks/Task.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Waits.h"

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
    for (int i = 0; i < 7; ++i) m_loop.RunFrame(16ms);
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

TEST_F(TaskTest, WaitingForAnyLeavesTheOthersRunning) {
    const Task<int> first = WhenAny([&] {
        std::vector<Task<>> tasks;
        tasks.push_back(Steps({}));
        tasks.push_back([]() -> Task<> { co_await NextFrame(); }());
        return tasks;
    }());
    m_loop.RunFrame(16ms);
    EXPECT_EQ(first.Result(), 1);
    for (int i = 0; i < 8; ++i) m_loop.RunFrame(16ms);
    EXPECT_EQ(m_log.back(), "end");
}

}  // namespace
}  // namespace zarn
