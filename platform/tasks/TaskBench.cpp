#include <benchmark/benchmark.h>

#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Waits.h"
#include "platform/testing/AllocationCount.h"

namespace zarn {
namespace {

/// One frame of 10,000 tasks that wait for the next one.
void ResumeTasks(benchmark::State& state) {
    FrameLoop loop;
    CancellationTokenSource end;
    for (int i = 0; i < 10'000; ++i) {
        Forget(
            [](CancellationToken token) -> Task<> {
                for (;;) co_await NextFrame(token);
            }(end.Token()),
            nullptr, [](const std::exception_ptr&) {});
    }
    for (auto _ : state) loop.RunFrame();
    end.Cancel();
}
BENCHMARK(ResumeTasks)->Unit(benchmark::kMillisecond);

/// From the call to the end of a task that waits for one frame.
void StartAndEndTask(benchmark::State& state) {
    FrameLoop loop;
    const long before = g_allocationCount;
    for (auto _ : state) {
        const Task<> task = []() -> Task<> { co_await NextFrame(); }();
        loop.RunFrame();
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(g_allocationCount - before),
                                                       benchmark::Counter::kAvgIterations);
}
BENCHMARK(StartAndEndTask);

}  // namespace
}  // namespace zarn
