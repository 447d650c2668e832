#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/logging/CallSite.h"
#include "core/logging/HVException.h"
#include "core/tasks/CtsUtils.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/TaskUtils.h"
#include "core/tasks/TimerFactory.h"
#include "core/testing/TestLog.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/tasks/AsyncQueue.h"
#include "platform/tasks/Waits.h"

namespace zarn::TaskUtils {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class TasksTest : public testing::Test {
 protected:
    template <class Failure>
    static Task<> Failing(Failure failure) {
        co_await NextFrame();
        throw failure;
    }
    void RunFrames(int count) { m_loop.RunFrames(count, 100ms); }

    TestLog m_log;
    FrameLoop m_loop{FrameLoop::RealTime::Frames};
};

TEST_F(TasksTest, FailuresOfForgottenTasksAreLogged) {
    HVForget([]() -> Task<> { co_return; }());
    HVForget(Failing(OperationCanceledException("a")));
    HVForgetWithCancelling(Failing(OperationCanceledException("b")));
    HVForgetWithCancelling(Failing(FormatException("c")));
    RunFrames(1);
    EXPECT_THAT(m_log.Entries, ElementsAre("E OperationCanceledException", "E FormatException"));
}

TEST_F(TasksTest, AFailureIsLoggedAsThatOfItsCaller) {
    struct Places final : TestLog {
        void Log(const LogEntry& entry) override { Files.emplace_back(SourceFile(entry.Where)); }
        std::vector<std::string> Files;
    } places;
    HVSafeInvoke([] { throw FormatException("x"); });
    HVSafeInvoke([](int) { throw FormatException("x"); }, 1);
    HVSafeInvoke([]() -> int { throw FormatException("x"); }, 7);
    HVForget(Failing(FormatException("x")));
    HVForgetWithCancelling(Failing(FormatException("x")));
    RunFrames(1);
    EXPECT_THAT(places.Files, testing::AllOf(testing::SizeIs(5), testing::Each("core/tasks/TasksTest.cpp")));
}

TEST_F(TasksTest, AFailingCallbackDoesNotReachItsCaller) {
    int sum = 0;
    HVSafeInvoke([&](int a, int b) { sum = a + b; }, 1, 2);
    EXPECT_EQ(sum, 3);
    HVSafeInvoke(std::function<void()>());
    HVSafeInvoke([] { throw FormatException("x"); });
    EXPECT_EQ(HVSafeInvoke([]() -> int { throw FormatException("x"); }, 7, "reading"), 7);
    EXPECT_EQ(HVSafeInvoke(std::function<int()>(), 7), 7);
    EXPECT_EQ(HVSafeInvoke([] { return 5; }, 7), 5);
    EXPECT_THAT(m_log.Entries, ElementsAre("E FormatException", "E Caught an exception :> FormatException"));

    EXPECT_TRUE(HVSafeInvokeNextFrame(std::function<void(int)>(), 1).IsDone());
    const Task<> later = HVSafeInvokeNextFrame([&](int value) { sum = value; }, 9);
    EXPECT_EQ(sum, 3);
    RunFrames(1);
    EXPECT_EQ(sum, 9);
}

TEST_F(TasksTest, ACallbackEndsAWait) {
    SharedCompletion<> operation;
    const auto start = [&](SharedCompletion<> completion) { operation = completion; };

    const Task<> completed = FromCallback(start);
    operation->TrySetResult();
    EXPECT_TRUE(completed.IsDone());
    EXPECT_FALSE(completed.Failure());

    const Task<> endless = FromCallback(start, {}, 0);
    const SharedCompletion<> endlessOperation = operation;
    const Task<> late = FromCallback(start, {}, 500);
    m_loop.SetTimeScale(0);
    RunFrames(10);
    EXPECT_FALSE(late.IsDone());
    m_loop.SetTimeScale(1);
    RunFrames(6);
    ASSERT_TRUE(late.IsDone());
    try {
        late.Result();
        FAIL();
    } catch (const HVTimeoutException& timeout) {
        EXPECT_EQ(timeout.Parameters().ToString(), "TimeoutMs=500");
    }
    EXPECT_FALSE(endless.IsDone());

    CancellationTokenSource source;
    const Task<> cancelled = FromCallback(start, source.Token());
    source.Cancel();
    EXPECT_THROW(cancelled.Result(), OperationCanceledException);
}

TEST_F(TasksTest, ACompletionSourceHasALimitInRealTime) {
    m_loop.SetTimeScale(0);
    const auto [late, limit] = CreateTcsAndCtsWithTimeout<int>({}, 500);
    RunFrames(6);
    EXPECT_THROW(late->Task().Result(), HVTimeoutException);

    CancellationTokenSource source;
    source.Cancel();
    const auto [cancelled, noLimit] = CreateTcsAndCtsWithTimeout<int>(source.Token());
    EXPECT_THROW(cancelled->Task().Result(), OperationCanceledException);
}

TEST_F(TasksTest, StreamsAreHandledUntilTheTokenIsCancelled) {
    CancellationTokenSource source;
    ReactiveProperty<int> property(1);
    std::vector<int> seen, handled;
    HVSubscribe(property.AsObservable(), [&](int value) { seen.push_back(value); }, source.Token());
    HVSubscribeAwaitWithCancelling(
        property.AsObservable(),
        [&](int value, CancellationToken token) -> Task<> {
            handled.push_back(value);
            co_await NextFrame(token);
        },
        source.Token());
    property = 2;  // comes while the first one is handled
    RunFrames(1);
    property = 3;
    source.Cancel();
    property = 4;
    RunFrames(1);
    EXPECT_THAT(seen, ElementsAre(1, 2, 3));
    EXPECT_THAT(handled, ElementsAre(1, 3));
    EXPECT_TRUE(m_log.Entries.empty());
}

TEST_F(TasksTest, SequencesLoseNothingUntilAFailure) {
    CancellationTokenSource source;
    AsyncQueue<int> queue;
    std::vector<int> handled;
    HVSubscribeAwait(
        queue.ReadAll(source.Token()),
        [&](int value, CancellationToken token) -> Task<> {
            handled.push_back(value);
            co_await NextFrame(token);
            if (value == 2) throw FormatException("x");
        },
        source.Token());
    for (const int value : {1, 2, 3}) queue.Write(value);
    RunFrames(5);
    EXPECT_THAT(handled, ElementsAre(1, 2));
    EXPECT_THAT(m_log.Entries, ElementsAre("E FormatException"));
}

TEST_F(TasksTest, TimersRepeatUntilTheyAreDisposedOf) {
    ReactiveTimerFactory factory;
    int frames = 0, times = 0;
    Subscription everyFrame = factory.Create(1, [&] { ++frames; });
    const Subscription everyTime = factory.Create(250ms, [&] { ++times; });
    RunFrames(3);
    everyFrame.Dispose();
    RunFrames(5);
    EXPECT_EQ(frames, 3);
    EXPECT_GE(times, 2);
}

class Service : public DisposableWithCts, public Named {
 public:
    TYPE_NAME("Holmvik.Service")
    explicit Service(std::vector<std::string>& log) : m_log(log) {
        HVForget([](Service& self) -> Task<> {
            try {
                co_await NextFrame(self.Cts.Token());
            } catch (const OperationCanceledException&) {
                self.m_log.push_back("cancelled");
            }
        }(*this));
    }
    void Use() const { ThrowIfDisposed(); }

 private:
    void DisposeInternal() override { m_log.push_back(IsDisposed() ? "disposed" : "alive"); }
    std::vector<std::string>& m_log;
};

TEST_F(TasksTest, AServiceEndsOnceWithItsWork) {
    std::vector<std::string> log;
    Service service(log);
    service.Use();
    service.Dispose();
    EXPECT_THAT(log, ElementsAre("cancelled", "disposed"));
    EXPECT_THROW(service.Dispose(), ObjectDisposedException);
    try {
        service.Use();
        FAIL();
    } catch (const ObjectDisposedException& failure) {
        EXPECT_THAT(failure.Message(), testing::HasSubstr("Holmvik.Service"));
    }
}

TEST_F(TasksTest, SourcesAreEndedAndReplaced) {
    OptionalCts cts;
    CtsUtils::CancelDisposeAndSetAsNull(cts);
    CtsUtils::CancelDisposeAndSetAsNew(cts);
    ASSERT_TRUE(cts);
    const CancellationToken first = cts->Token();
    const Subscription reset = first.Register([&] { cts.reset(); });
    CtsUtils::CancelDisposeAndSetAsNew(cts);
    EXPECT_TRUE(first.IsCancellationRequested());
    EXPECT_FALSE(cts->IsCancellationRequested());

    cts->Dispose();
    EXPECT_THROW(CancellationTokenSourceUtils::CancelAndDispose(cts), ObjectDisposedException);
    CancellationTokenSourceUtils::CancelAndDisposeSafe(cts);
    EXPECT_FALSE(cts);
    EXPECT_THAT(
        m_log.Entries,
        ElementsAre(testing::StartsWith("W Exception during cancel and dispose CancellationTokenSource")));
}

AsyncSequence<int> FrameByFrame() {
    for (int value = 1; value <= 3; ++value) {
        co_yield value;
        co_await NextFrame();
    }
    throw InvalidOperationException("No more values");
}

TEST(SequenceSubscriptionTest, GetsTheValuesUntilItEndsAndAFailureIsLogged) {
    FrameLoop loop;
    const TestLog log;
    std::vector<int> some, all;
    Subscription first = TaskUtils::HVSubscribe(FrameByFrame(), [&](int value) { some.push_back(value); });
    TaskUtils::HVSubscribe(FrameByFrame(), [&](int value) { all.push_back(value); }, CancellationToken());
    first.Dispose();
    loop.RunFrames(5);
    EXPECT_EQ(some, std::vector{1});
    EXPECT_EQ(all, (std::vector{1, 2, 3}));
    EXPECT_EQ(log.Entries.size(), 1);
}

}  // namespace
}  // namespace zarn::TaskUtils
