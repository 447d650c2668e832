#include "client/meta/preview/PreviewUnitAnimation.h"

#include <gtest/gtest.h>

#include "client/app/testing/TestApp.h"
#include "platform/animation/Animation.h"

namespace zarn::preview {
namespace {

TEST(PreviewUnitAnimationTest, AGestureComesAfterTheRoundsOfTheIdle) {
    TestApp app{FrameLoop::RealTime::Frames};
    SceneObject& unit = SceneObject::Create("Unit");
    unit.SetActive(false);
    Animation& animation = unit.AddComponent<Animation>();
    for (const auto& [name, length] : {std::pair{"idle", 1.25f}, {"yawn", 2.25f}})
        animation.AddClip(std::make_shared<AnimationClip>(AnimationClip{name, length, {}, {}, {}}));
    auto& preview = unit.AddComponent<PreviewUnitAnimation>();
    preview.SubIdles = {{"yawn", 1}};
    preview.LeastIdleLoops = 3;
    unit.SetActive(true);

    std::string seen;
    app.Platform.Loop.RunFrames(10, Seconds(0.05));
    for (int second = 0; second < 7; ++second) {
        seen += animation.IsPlaying("yawn") ? 'y' : animation.IsPlaying("idle") ? 'i' : '-';
        app.Platform.Loop.RunFrames(20, Seconds(0.05));
    }
    EXPECT_EQ(seen, "iiiyyii");
}

}  // namespace
}  // namespace zarn::preview
