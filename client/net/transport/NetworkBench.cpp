/*
 * Measures a client and a server that talk over loopback in one process: how long a request and
 * its answer take, and how much processor time a connection uses while nothing is asked. Both
 * benchmarks log in before their loop, so that connecting does not count.
 */
#include <benchmark/benchmark.h>

#include <ctime>

#include "client/net/testing/TestClient.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::net {
namespace {

const Bytes kKey{1, 2, 3, 4, 5, 6, 7, 8};

Ref<Message> Answer(UniversalDebugRequest& request) {
    const auto answer = New<UniversalDebugAnswer>();
    answer->Message = request.Command;
    return answer;
}

/// A request and its answer over loopback, encrypted, from the sending to the listener.
void RequestAndAnswer(benchmark::State& state) {
    const Silence silence;
    LocalServer server;
    server.SetSessionKey(kKey);
    server.Answer<UniversalDebugRequest>(&Answer);
    TestClient client(server);
    client.Login(kKey);
    const auto request = New<UniversalDebugRequest>();
    request->Command = "{}";
    std::vector<double> times;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        client.Ask<UniversalDebugAnswer>(request);
        times.push_back(
            std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
    }
    // Puts only the middle time in its place, which spares a full sort; of four times it is the
    // third smallest.
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    state.counters["median_us"] = times[times.size() / 2];
}
BENCHMARK(RequestAndAnswer)->UseRealTime()->Unit(benchmark::kMicrosecond);

/// The processor time that an idle connection takes, both ends of it, in parts of a second.
void Idle(benchmark::State& state) {
    const Silence silence;
    LocalServer server;
    TestClient client(server);
    client.Login();
    // Counts the processor time of all threads in the process, so the sleep itself adds next to
    // nothing.
    const std::clock_t before = std::clock();
    for (auto _ : state) std::this_thread::sleep_for(std::chrono::seconds(1));
    state.counters["processor"] =
        static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC / static_cast<double>(state.iterations());
}
BENCHMARK(Idle)->UseRealTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn::net
