#include <cstdio>
#include <string>
#include <string_view>
#include <thread>

#include "client/app/ProjectInstaller.h"
#include "client/app/analytics/StatisticsCollection.h"
#include "client/demo/DemoScreen.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/DebugUtils.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/ui/UiTree.h"
#include "platform/window/Window.h"

using namespace zarn;

namespace {

constexpr const char* kName = "zarn";
constexpr const char* kResourceFolder = "client/resources";

int SavePicture(const std::string& path) {
    Platform platform(kName, Application::DefaultDataFolder(kName));
    platform.Resources.AddFolder(kResourceFolder);
    DemoScreen& screen = DemoScreen::Create();
    screen.List().ScrollTo(3, 0, 0.4f);
    screen.ShowDialog(true);
    platform.Loop.RunFrame();
    Picture picture(platform.Screen.Width(), platform.Screen.Height());
    Painter painter(picture);
    DrawScreen(painter);
    WriteFile(path, picture.EncodePng());
    return 0;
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

int RunWindow() {
    Platform platform(kName, Application::DefaultDataFolder(kName));
    platform.Resources.AddFolder(kResourceFolder);
    StartServices(platform.Containers.Root());
    Application& application = platform.Application;
    Window window("Zarn", platform.Screen, platform.Input);
    window.FocusChanged.Add(&application, &Application::SetFocus);
    window.Paused.Add(&application, &Application::SetPaused);
    DemoScreen::Create();

    std::optional<Picture> picture;
    const Subscription draws = platform.Loop.Add(FramePoint::Draw, FrameOrder::Last, [&] {
        const int width = platform.Screen.Width(), height = platform.Screen.Height();
        if (!picture || picture->Width() != width || picture->Height() != height) {
            picture.emplace(width, height);
        }
        Painter painter(*picture);
        DrawScreen(painter);
        window.Show(*picture);
    });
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

}  // namespace

int main(int count, char** arguments) {
    try {
        const std::string_view first = count > 1 ? arguments[1] : "";
        if (first == "--picture" && count == 3) return SavePicture(arguments[2]);
        if (!first.starts_with("--")) return RunWindow();
        std::fputs(
            "Usage: ./run [-eventService HOST] [-logName NAME]\n"
            "       ./run --picture FILE\n"
            "Reports and events go to the event service of that host. With --picture the screen is drawn\n"
            "into a PNG file, without a window.\n",
            stderr);
        return 2;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n./run --picture FILE draws the screen without a window.\n", failure.what());
        return 1;
    }
}
