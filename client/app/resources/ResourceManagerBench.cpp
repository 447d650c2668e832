/*
 * Measures how long frames of the main loop get while a large file travels from a local test
 * server into the cache. Each round builds its own application, server and manager, then runs
 * frames until the load is done and the file is on the disk. It keeps the longest frame by the
 * clock and by the processor time of the thread.
 */
#include <benchmark/benchmark.h>

#include <ctime>

#include "client/app/resources/ResourceManager.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestApp.h"
#include "core/testing/TestLog.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;

/// The processor time of this thread, which does not count what other programs take from it.
Milliseconds ThreadTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

TestHttpServer::Answer Serve(const std::string& file, const TestHttpServer::Request& request, bool inPieces) {
    std::size_t first = 0, last = 0;
    // Needs both ends of the range; "bytes=5-" yields one number and is answered with the whole
    // file.
    if (std::sscanf(request.Headers.Get("Range").c_str(), "bytes=%zu-%zu", &first, &last) != 2) {
        return {.Body = file, .SupportsRanges = inPieces};
    }
    // Both ends are included: "bytes=100-199" gives substr(100, 100).
    return {.Status = "206 Partial Content", .Body = file.substr(first, last - first + 1)};
}

/// 50 MB from the host into the cache, at 60 frames a second. No frame should take 16 ms.
void LargeDownload(benchmark::State& state) {
    const std::string file(50'000'000, 'x');
    // Hashed outside the loop, so it is not part of the measured time.
    const ResourceDescription description("large", false, ResourceHelper::GetBase64Md5(file));
    Milliseconds longest{}, longestWork{};
    for (auto _ : state) {
        TestLog log;
        TestApp app;
        TestHttpServer server;
        server.Handler = [&](const auto& request) { return Serve(file, request, state.range(0)); };
        ResourceManager resources(std::make_shared<SentEvents>());
        resources.ResourceRepositories = {server.Url("")};
        const auto load = resources.LoadByteResourceAsync({description, ResourceCategory::Battle}, {});
        const auto isStored = [&] { return exists(app.Folder.Path / "Resources/large"); };
        // The load ends before the cache has written the file, so a success also waits for it. A
        // failure stops at once, as no file would come.
        while (!load.IsDone() || (load.Result().IsSuccess() && !isStored())) {
            const auto start = std::chrono::steady_clock::now();
            const Milliseconds workBefore = ThreadTime();
            app.Platform.Loop.RunFrame();
            longest = std::max<Milliseconds>(longest, std::chrono::steady_clock::now() - start);
            // Kept apart from the longest time by the clock, so the two may come from different
            // frames.
            longestWork = std::max(longestWork, ThreadTime() - workBefore);
            // Counted from the start of the frame: after 4 ms of work about 12.7 ms are slept,
            // after 20 ms none.
            std::this_thread::sleep_until(start + std::chrono::microseconds(16'667));
        }
        if (!load.Result().IsSuccess()) state.SkipWithError("The download failed");
    }
    state.counters["longest frame, ms"] = longest.count();
    state.counters["its own work, ms"] = longestWork.count();
}
BENCHMARK(LargeDownload)
    ->ArgName("inPieces")
    ->Arg(1)
    ->Arg(0)
    ->Iterations(2)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn
