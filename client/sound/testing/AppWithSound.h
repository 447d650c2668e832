#pragma once
#include "client/app/config/DeviceSound.h"
#include "client/app/shell/SceneUtils.h"
#include "client/app/testing/TestApp.h"
#include "client/sound/PersistentSoundSystem.h"
#include "client/sound/SoundBanks.h"
#include "client/sound/SoundEventType.h"
#include "platform/device/Files.h"

namespace zarn {

/// For tests: a client with the game's own sounds, and no device to hear them on.
struct AppWithSound : TestApp {
    explicit AppWithSound(bool waits = true) {
        Platform.Resources.AddFolder(InstallationFolder() / "client/resources");
        Services.Bind<HVPackagesLoggerAdapter>().FromInstance(std::make_shared<HVPackagesLoggerAdapter>());
        Services.Bind<PersistentDeviceSoundRepository>();
        UseSoundSystem(Services);
        UseAudioEngine(Services);
        Services.Start();
        if (waits) AwaitSounds();
    }

    ISoundSystem& Sound() { return Get<ISoundSystem>(); }
    std::vector<std::string> Playing() const { return Platform.Audio.Playing(); }

    void AwaitSounds() {
        do {
            std::this_thread::yield();
            Platform.Loop.RunFrame(Seconds(0));
        } while (!Sound().GetSoundSystemState() || !Platform.Audio.AreAllBanksLoaded() ||
                 Platform.Audio.AreSoundsLoading() ||
                 !Get<AudioEngineMasterBanksLoader>().AllMasterBanksLoaded().Value());
    }
    /// Loads an empty scene of that name.
    void Enter(ZarnScene scene) {
        Platform.Scenes.Register(SceneUtils::GetSceneName(scene), [](Scene&) {});
        Platform.Scenes.Load(SceneUtils::GetSceneName(scene));
        AwaitSounds();
    }
    void Pass(Seconds time) {
        constexpr Seconds kFrame{0.05};
        Platform.Loop.RunFrames(std::lround(time / kFrame), kFrame);
    }
};

}  // namespace zarn
