#include <benchmark/benchmark.h>

#include <thread>

#include "client/ProjectInstaller.h"
#include "client/app/shell/SceneUtils.h"
#include "client/meta/MainInstaller.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/Sinks.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/testing/SecondProcess.h"
#include "platform/testing/TestFolder.h"
#include "server/StandIn.h"

namespace zarn::net {
namespace {

constexpr const char* kClientVariable = "ZARN_BENCH_CLIENT";
constexpr Seconds kPatience(30);

/// Does what the game does, its servers and its frame rate included, but draws nothing. The process ends as
/// soon as the main scene is there.
[[noreturn]] void RunAsClient(const std::filesystem::path& folder) {
    SetConsoleLevel(DebugLevel::Error);
    const server::StandIn servers(
        {.Folder = folder / "server", .TextIds = &EnumNames(LocalizationStringIds{})});
    Platform platform("bench", folder);
    platform.Resources.AddFolder(InstallationFolder() / "client/resources");
    InstallMainScene();
    UseServersAt(servers.Address());
    StartGame(platform.Containers.Root());
    for (auto last = std::chrono::steady_clock::now(); !SceneUtils::IsActiveScene(ZarnScene::Main);) {
        if (platform.Loop.Now(FrameClock::Real) > kPatience) std::_Exit(EXIT_FAILURE);
        std::this_thread::sleep_until(last + Seconds(1.0 / platform.Application.TargetFrameRate));
        const auto now = std::chrono::steady_clock::now();
        platform.Loop.RunFrame(now - std::exchange(last, now));
    }
    std::_Exit(EXIT_SUCCESS);
}

/// With an account and a warm cache. It should take less than a second and a half.
void ProcessStartToMainScene(benchmark::State& state) {
    const TestFolder folder;
    if (std::getenv(kClientVariable)) RunAsClient(folder.Path);
    const auto run = [&state] {
        SecondProcess client({"--benchmark_filter=ProcessStartToMainScene"},
                             {fmt::format("{}=1", kClientVariable)});
        if (client.Join() != 0) state.SkipWithError("The main scene was not reached");
    };
    run();
    for (auto _ : state) run();
}
BENCHMARK(ProcessStartToMainScene)->UseRealTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn::net
