/*
 * Drives the motion helpers frame by frame and checks what happens when waits end, are cancelled
 * or lose their object. The fixture supplies the loop, scenes and tweens they run on, and a
 * counter for the actions. Time advances through Run, so no test waits for a real clock.
 */
#include "core/motion/MotionUtils.h"

#include <gtest/gtest.h>

#include "core/motion/EaseAnimator.h"
#include "platform/motion/Tweens.h"
#include "platform/scene/Scenes.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

class MotionUtilsTest : public testing::Test {
 protected:
    // A frame lasts 100 ms, so a delay of 300 ms needs about three.
    void Run(int frames) { m_loop.RunFrames(frames, 100ms); }

    // Declared first, so the loop is built before the scenes and tweens and destroyed after them.
    FrameLoop m_loop;
    Scenes m_scenes;
    Tweens m_tweens;
    CancellationTokenSource m_cancel;
    int m_calls = 0;
    std::function<void()> m_count = [this] { ++m_calls; };
};

TEST_F(MotionUtilsTest, ADelayedActionIsLostWithItsWaitUnlessItIsLossless) {
    const Task<> lossy = DelayedInvokeAsync(m_count, 300, m_cancel.Token());
    const Task<> lossless = LosslessDelayedInvokeAsync(m_count, 300, m_cancel.Token());
    Run(1);
    m_cancel.Cancel();
    // Cancelled after 100 of 300 ms: the lossless action runs at once, the other is dropped, and
    // both tasks report the cancellation.
    EXPECT_EQ(m_calls, 1);
    EXPECT_THROW(std::rethrow_exception(lossy.Failure()), OperationCanceledException);
    EXPECT_THROW(std::rethrow_exception(lossless.Failure()), OperationCanceledException);

    const Task<> first = DelayedInvokeAsync(m_count, 300);
    const Task<> second = LosslessDelayedInvokeAsync(m_count, 300);
    Run(2);
    // Nothing new after 200 ms; two more frames pass the 300 ms, and both actions raise the count
    // from 1 to 3.
    EXPECT_EQ(m_calls, 1);
    Run(2);
    EXPECT_EQ(m_calls, 3);
}

TEST_F(MotionUtilsTest, AnEffectIsShownForOnePlayThrough) {
    SceneObject& object = SceneObject::Create<RectTransform>("effect");
    ParticleSystem& system = object.AddComponent<ParticleSystem>();
    system.Loops = false;
    // Emission and the last particle take about 0.4 s together, well within the seven frames
    // below.
    system.Duration = system.StartLifetime = 0.2f;
    UiParticles& particles = object.AddComponent<UiParticles>();
    object.SetActive(false);

    const Task<> whole = ActiveAndPlayAsync(particles);
    Run(1);
    EXPECT_TRUE(object.IsActive());
    Run(6);
    EXPECT_TRUE(whole.IsDone());
    EXPECT_FALSE(object.IsActive());

    const Task<> cancelled = ActiveAndPlayAsync(particles, m_cancel.Token());
    m_cancel.Cancel();
    EXPECT_TRUE(cancelled.IsDone() && !cancelled.Failure());
    EXPECT_FALSE(object.IsActive());

    const Task<> destroyed = ActiveAndPlayAsync(particles);
    // The task has to notice the loss by itself in the next frame, and must not touch the object
    // afterwards.
    object.DestroyNow();
    Run(1);
    EXPECT_TRUE(destroyed.IsDone() && !destroyed.Failure());
}

TEST_F(MotionUtilsTest, TheBandOfLightIsMovedByATween) {
    ShineEffect& shine = SceneObject::Create<RectTransform>("shine").AddComponent<ShineEffect>();
    shine.EffectFactor = 0.5f;
    const Ref<Tween> tween = DOShine(shine, 1, 400ms);
    // Halfway through the 400 ms the value lies between start and end; after 600 ms it has to be
    // exactly the end value.
    Run(2);
    EXPECT_GT(shine.EffectFactor, 0.5f);
    EXPECT_LT(shine.EffectFactor, 1);
    Run(4);
    EXPECT_EQ(shine.EffectFactor, 1);
}

TEST_F(MotionUtilsTest, AnEasedMotionHasAText) {
    // The comparison is of the whole text, so it also fixes the order of the keys and the ease as
    // a number.
    const EaseAnimatorData data{2, {{"Fade", 0, 0.5f, Ease::Linear}}};
    EXPECT_EQ(JsonUtils::Serialize(data.ToJson()),
              R"({"Duration":2.0,"Animations":[{"Name":"Fade","StartTime":0.0,"EndTime":0.5,"Ease":1}]})");
}

}  // namespace
}  // namespace zarn
