/*
 * Runs the preview animation on unit models in a test app, in steps of 0.05 seconds, and checks
 * what the clips and joints then show. Both tests get their unit from CreateUnit, which leaves it
 * inactive, so settings can be changed before the first idle starts.
 */
#include "client/meta/preview/PreviewUnitAnimation.h"

#include <gtest/gtest.h>

#include "client/app/testing/TestApp.h"
#include "client/art/Models.h"
#include "client/meta/preview/ArmyPreviewEntityView.h"
#include "platform/animation/Animation.h"

namespace zarn::preview {
namespace {

SceneObject& CreateUnit(const char* model) {
    SceneObject& unit = SceneObject::Create("Unit");
    unit.SetActive(false);
    unit.AddComponent<ArmyPreviewEntityView>().SetModel(model);
    return unit;
}

TEST(PreviewUnitAnimationTest, AGestureComesAfterTheRoundsOfTheIdle) {
    TestApp app{FrameLoop::RealTime::Frames};
    SceneObject& unit = CreateUnit("Footman");
    auto& preview = *unit.GetComponent<PreviewUnitAnimation>();
    // Set before SetActive, which starts the first idle. The upper limit is left out of the range,
    // so with an IdleLoopsLimit of 4 the draw can only give 3.
    preview.LeastIdleLoops = 3;
    unit.SetActive(true);

    const Animation& clips = *unit.GetComponent<Animation>();
    std::vector<int> stretches{0};  // of idling and of gestures, in turn; frames
    for (int frame = 0; frame < 600; ++frame) {
        app.Platform.Loop.RunFrame(Seconds(0.05));
        ASSERT_TRUE(clips.IsPlaying()) << "frozen in frame " << frame;
        const bool isGesturing = clips.IsPlaying("SubIdle") || clips.IsPlaying("SubIdle2");
        // An odd number of stretches means the last one is idling, an even number that it is a
        // gesture.
        if (isGesturing != (stretches.size() % 2 == 0)) stretches.push_back(0);
        ++stretches.back();
    }
    ASSERT_GE(stretches.size(), 4u);
    EXPECT_NEAR(stretches[0] * 0.05, 3 * (clips.Find("Idle")->Length() - preview.FadeLength), 0.3);
}

TEST(PreviewUnitAnimationTest, WhoWaitsUnderWaterIsShownAfloat) {
    TestApp app{FrameLoop::RealTime::Frames};
    SceneObject& unit = CreateUnit("Lurker");
    unit.SetActive(true);
    for (int frame = 0; frame < 40; ++frame) app.Platform.Loop.RunFrame(Seconds(0.05));
    EXPECT_GT(art::FindJoint(unit, "Body")->LocalPosition().y, -0.1f);
}

}  // namespace
}  // namespace zarn::preview
