#pragma once
#include <filesystem>
#include <string>

#include "platform/assets/Assets.h"
#include "platform/audio/AudioEngine.h"
#include "platform/device/Application.h"
#include "platform/device/Preferences.h"
#include "platform/device/SimulatedPhone.h"
#include "platform/http/Http.h"
#include "platform/input/UserInput.h"
#include "platform/motion/Tweens.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/SceneContainers.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/EventSystem.h"
#include "platform/window/Screen.h"

namespace zarn {

/// Everything that the client stands on, begun and ended in the right order. The program has one; a test that
/// needs more than a few of the parts makes its own:
///
///     Platform platform("test", folder, FrameLoop::RealTime::Frames);
///     platform.Containers.Load("MainScene");
///     platform.Loop.RunFrame();
struct Platform {
    Platform(std::string name, const std::filesystem::path& dataFolder,
             FrameLoop::RealTime realTime = FrameLoop::RealTime::Steady)
        : Loop(realTime), Application(std::move(name), dataFolder) {}
    /// Objects and services end while everything is still there that they may use for it.
    ~Platform() {
        for (const auto& scene : Scenes.Loaded()) Scenes.Clear(*scene);
        Containers.Root().Dispose();
        Scenes.Clear(Scenes.Survivors());
    }

    /// Cameras, colliders, the server time and more belong to the process: two players are two processes.
    struct OnlyOne {
        OnlyOne() {
            if (zarn::Scenes::Exists())
                throw InvalidOperationException("A process can hold only one client at a time");
        }
    } Check;

    FrameLoop Loop;
    zarn::Screen Screen{1280, 720};
    UserInput Input;
    zarn::Scenes Scenes;
    BuiltInResources Resources;
    EventSystem Events;
    zarn::Tweens Tweens;
    AudioEngine Audio;
    zarn::Http Http;
    zarn::Application Application;
    zarn::Preferences Preferences{Application.DataFolder / "preferences"};
    SimulatedPhone Phone;
    zarn::Assets Assets{Application.CacheFolder / "assets"};
    SceneContainers Containers;
};

}  // namespace zarn
