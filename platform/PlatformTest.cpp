/*
 * Runs the whole platform as the program would: a scene with a component that notes its events, a
 * pause, a quit, a reload and the teardown. Further tests cover a second instance and a data
 * folder that cannot be written.
 */
#include "platform/Platform.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::ElementsAre;

std::vector<std::string> g_noted;

/// Follows the application from a scene, and uses the services around it while it ends.
class Follower : public Component {
 protected:
    void OnApplicationPause(bool paused) override { g_noted.push_back(paused ? "paused" : "resumed"); }
    void OnApplicationQuit() override { g_noted.push_back("quit"); }
    void OnDestroyed() override {
        // Uses services during destruction, which works only while the platform still holds them.
        Preferences::Current().SetInt("Ended", 1);
        Forget(Phone::Current().Permissions().Request("late"));
        g_noted.push_back("destroyed in " + Scenes::Current().Active().Name);
    }
};

TEST(PlatformTest, ThePartsFindEachOtherFromTheFirstFrameToTheLast) {
    const TestFolder folder;
    {
        Platform platform("test", folder.Path, FrameLoop::RealTime::Frames);
        platform.Scenes.Register("Main",
                                 [](Scene&) { SceneObject::Create("follower").AddComponent<Follower>(); });
        platform.Containers.Load("Main");
        platform.Loop.RunFrame();
        platform.Application.SetPaused(true);
        // Repeats the state already set, so no second "paused" is noted.
        platform.Application.SetPaused(true);
        platform.Application.SetPaused(false);
        platform.Application.Quit();
        // Loading again destroys the first follower; the second one goes when the block ends the
        // platform, hence two "destroyed" entries.
        platform.Containers.Load("Main");
        platform.Loop.RunFrame();
    }
    EXPECT_THAT(g_noted, ElementsAre("paused", "resumed", "quit", "destroyed in Main", "destroyed in Main"));
    // A new object reads the file, so the value set during teardown must have reached the disk.
    EXPECT_EQ(Preferences(folder.Path / "preferences").GetInt("Ended"), 1);
}

TEST(PlatformTest, ASecondOneIsRefused) {
    const TestFolder folder;
    const Platform first("test", folder.Path);
    EXPECT_THROW(Platform("test", folder.Path), InvalidOperationException);
}

TEST(PlatformTest, RunsWithADataFolderThatTakesNothing) {
    const TestFolder folder;
    // A plain file stands where a parent folder is needed, so the data folder cannot be created
    // and preferences live in memory alone.
    WriteFile(folder.Path / "file", "");
    Platform platform("test", folder.Path / "file" / "data");
    platform.Preferences.SetInt("Number", 1);
    platform.Loop.RunFrame();
    EXPECT_EQ(platform.Preferences.GetInt("Number"), 1);
}

}  // namespace
}  // namespace zarn
