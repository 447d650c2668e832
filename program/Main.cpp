#include <cstdio>
#include <string>
#include <string_view>
#include <thread>

#include "client/app/ProjectInstaller.h"
#include "client/app/analytics/StatisticsCollection.h"
#include "client/art/ModelSheet.h"
#include "client/demo/DemoScreen.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/DebugUtils.h"
#include "core/logging/Sinks.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/ui/UiTree.h"
#include "platform/window/Window.h"
#include "program/Options.h"
#include "program/SampleBattle.h"

using namespace zarn;

namespace {

constexpr const char* kName = "zarn";

void AddResources(Platform& platform) {
    platform.Resources.AddFolder(InstallationFolder() / "client/resources");
}

void StartServices(Container& services) {
    DebugUtils::SetMainThread(std::this_thread::get_id());
    ApplicationUtils::ClassInitiate();
    ApplicationUtils::InstallerName = Application::Current().Device.InstallerName;
    Application::Current().KeepsScreenAwake = true;
    InstallProject(services);
    services.Start();
    services.Resolve<StatisticsCollection>()->LogClientInfo();
}

void ShowDemo(Platform& platform) {
    DemoScreen& screen = DemoScreen::Create();
    screen.List().ScrollTo(3, 0, 0.4f);
    screen.ShowDialog(true);
    platform.Loop.RunFrame();
}

int SavePicture(Platform& platform, const Options& options) {
    if (options.Battle) {
        StartServices(platform.Containers.Root());
        OpenSampleBattle(platform, *options.Battle);
        ShowSampleBattleAt(platform, options.Tick);
    } else {
        ShowDemo(platform);
    }
    Picture picture(platform.Screen.Width(), platform.Screen.Height());
    Painter painter(picture);
    DrawScreen(painter);
    WriteFile(*options.Picture, picture.EncodePng());
    return 0;
}

int RunWindow(Platform& platform, const Options& options) {
    Window window("Zarn", platform.Screen, platform.Input);
    platform.Audio.UseDevice();
    StartServices(platform.Containers.Root());
    Application& application = platform.Application;
    window.FocusChanged.Add(&application, &Application::SetFocus);
    window.Paused.Add(&application, &Application::SetPaused);
    options.Battle ? OpenSampleBattle(platform, *options.Battle) : void(DemoScreen::Create());

    const Subscription draws = platform.Loop.Add(FramePoint::Draw, FrameOrder::Last, [&] { window.Draw(); });
    auto last = std::chrono::steady_clock::now();
    while (!application.IsQuitting()) {
        if (!window.TakeEvents()) application.Quit();
        const std::chrono::nanoseconds frame(1'000'000'000 / std::max(application.TargetFrameRate, 1));
        std::this_thread::sleep_until(last + frame);
        const auto now = std::chrono::steady_clock::now();
        platform.Loop.RunFrame(std::min<Seconds>(now - last, Seconds(0.1)));
        last = now;
    }
    return 0;
}

int Run(const Options& options) {
    if (options.ShowsHelp) {
        fmt::print("{}", Options::kUsage);
        return 0;
    }
    if (!options.IsVerbose) SetConsoleLevel(DebugLevel::Warning);
    Platform platform(kName, options.DataFolder.value_or(Application::DefaultDataFolder(kName)));
    AddResources(platform);
    if (options.ModelSheet) {
        WriteFile(*options.ModelSheet, art::DrawModelSheet().EncodePng());
        return 0;
    }
    return options.Picture ? SavePicture(platform, options) : RunWindow(platform, options);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run(Options::Parse({arguments + 1, arguments + count}));
    } catch (const UsageException& failure) {
        fmt::print(stderr, "{}\n\n{}", failure.what(), Options::kUsage);
        return 2;
    } catch (const NoDisplayException& failure) {
        fmt::print(stderr, "{}\n./run --picture FILE draws the screen without a window.\n", failure.what());
        return 1;
    } catch (const std::exception& failure) {
        fmt::print(stderr, "{}\n", failure.what());
        return 1;
    }
}
