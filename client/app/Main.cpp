#include <cstdio>
#include <string>
#include <string_view>
#include <thread>

#include "client/app/DemoScreen.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/UiTree.h"
#include "platform/window/Window.h"

using namespace zarn;

namespace {

constexpr int kWidth = 1280, kHeight = 720;
constexpr Seconds kFrame{1.0 / 60};

/// All that a screen needs, with or without a window.
struct App {
    FrameLoop Loop;
    zarn::Screen Screen{kWidth, kHeight};
    zarn::Input Input;
    zarn::Scenes Scenes;
    zarn::Resources Resources;
    EventSystem Events;

    void SendFocus(bool focused) { Scenes.SendFocus(focused); }
    void SendPause(bool paused) { Scenes.SendPause(paused); }
};

int SavePicture(const std::string& path) {
    App app;
    DemoScreen& screen = DemoScreen::Create();
    screen.List().ScrollTo(3, 0, 0.4f);
    screen.ShowDialog(true);
    app.Loop.RunFrame();
    Picture picture(kWidth, kHeight);
    Painter painter(picture);
    DrawUi(painter);
    picture.SavePng(path);
    return 0;
}

int RunWindow() {
    App app;
    Window window("Zarn", app.Screen, app.Input);
    window.FocusChanged.Add(&app, &App::SendFocus);
    window.Paused.Add(&app, &App::SendPause);
    DemoScreen::Create();

    std::optional<Picture> picture;
    const Subscription draws = app.Loop.Add(FramePoint::Draw, FrameOrder::Last, [&] {
        const int width = app.Screen.Width(), height = app.Screen.Height();
        if (!picture || picture->Width() != width || picture->Height() != height)
            picture.emplace(width, height);
        Painter painter(*picture);
        DrawUi(painter);
        window.Show(*picture);
    });
    auto last = std::chrono::steady_clock::now();
    while (window.TakeEvents()) {
        std::this_thread::sleep_until(last + std::chrono::duration_cast<std::chrono::nanoseconds>(kFrame));
        const auto now = std::chrono::steady_clock::now();
        app.Loop.RunFrame(std::min<Seconds>(now - last, Seconds(0.1)));
        last = now;
    }
    app.Scenes.SendQuit();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count == 1) return RunWindow();
        if (count == 3 && std::string_view(arguments[1]) == "--picture") return SavePicture(arguments[2]);
        std::fputs(
            "Usage: run [--picture FILE]\nWith --picture the screen is drawn into a PNG file, without a "
            "window.\n",
            stderr);
        return 2;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\nrun --picture FILE draws the screen without a window.\n", failure.what());
        return 1;
    }
}
