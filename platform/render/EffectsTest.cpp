/*
 * Steps particle systems, trails and lines through frames of a quarter of a second and compares
 * what is left, then draws one picture and reads its pixels. The fixed step lets the expected
 * numbers be worked out by hand. Settings made before the first call of Frames are in force at a
 * component's first update.
 */
#include <gtest/gtest.h>

#include "platform/render/Lines.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

class EffectsTest : public testing::Test {
 protected:
    void Frames(int count) { m_loop.RunFrames(count, 250ms); }

    FrameLoop m_loop;
    Scenes m_scenes;
    SceneObject& m_object = SceneObject::Create("Effect");
};

TEST_F(EffectsTest, ParticlesComeLiveAndEnd) {
    ParticleSystem& system = m_object.AddComponent<ParticleSystem>();
    system.Loops = false;
    system.Duration = 1;
    system.StartDelay = 0.5f;
    system.StartLifetime = 1;
    system.Emission.Rate = 8;
    system.Emission.Bursts = {{0, 3}};
    system.Shape.Radius = 0;
    struct Counter : EventListener {
        void Add() { ++Count; }
        int Count = 0;
    } stopped;
    system.Stopped.Add(&stopped, &Counter::Add);

    EXPECT_TRUE(system.IsPlaying());
    // The delay of 0.5 ends exactly with the second frame, and nothing is emitted until time has
    // passed beyond it.
    Frames(2);
    EXPECT_TRUE(system.Particles.empty());
    Frames(1);
    // A quarter of a second at rate 8 gives 2, and the burst at time 0 adds 3.
    EXPECT_EQ(system.Particles.size(), 5);
    Frames(1);
    EXPECT_EQ(system.Particles.size(), 7);
    EXPECT_EQ(system.Particles[0].Position, Vector3(0, 0, 1.25f));
    // The second of these frames reaches the duration of 1 and ends the emission. Its newborns
    // still have their whole second to live, which the next four frames use up.
    Frames(2);
    EXPECT_FALSE(system.IsPlaying());
    EXPECT_TRUE(system.IsAlive());
    EXPECT_EQ(stopped.Count, 0);
    Frames(4);
    EXPECT_FALSE(system.IsAlive());
    EXPECT_EQ(stopped.Count, 1);
    Frames(4);
    EXPECT_EQ(stopped.Count, 1);
}

TEST_F(EffectsTest, StoppingLetsParticlesRunOutAndClearingTakesThem) {
    ParticleSystem& system = m_object.AddComponent<ParticleSystem>();
    ParticleSystem& child =
        SceneObject::Create("Child", &m_object.GetTransform()).AddComponent<ParticleSystem>();
    system.MaxParticles = 4;
    child.PlaysOnCreation = false;
    Frames(4);
    EXPECT_EQ(system.Particles.size(), 4);
    EXPECT_FALSE(child.IsAlive());
    // The parent is already playing and goes on as it is; the call reaches the child.
    system.Play();
    Frames(1);
    EXPECT_EQ(child.Particles.size(), 2);
    system.Stop(false);
    EXPECT_FALSE(system.IsPlaying());
    EXPECT_TRUE(child.IsPlaying());
    system.Stop();
    Frames(1);
    EXPECT_TRUE(system.IsAlive());
    system.Clear();
    EXPECT_FALSE(system.IsAlive());
}

TEST_F(EffectsTest, ASystemThatIsStoppedAtOnceNeverPlays) {
    ParticleSystem& system = m_object.AddComponent<ParticleSystem>();
    // Comes before the first update, where the start would have happened, and withdraws it.
    // Enabling the object again asks for a new start.
    system.Stop();
    Frames(2);
    EXPECT_FALSE(system.IsAlive());
    m_object.SetActive(false);
    m_object.SetActive(true);
    Frames(1);
    EXPECT_TRUE(system.IsPlaying());
}

TEST_F(EffectsTest, ACopyOfAPlayingSystemBeginsAnew) {
    m_object.AddComponent<ParticleSystem>().Emission.Bursts = {{0, 5}};
    Frames(1);
    ParticleSystem& copy = *SceneObject::Copy(m_object).GetComponent<ParticleSystem>();
    EXPECT_TRUE(copy.Particles.empty());
    Frames(1);
    EXPECT_EQ(copy.Particles.size(), 7);
    EXPECT_EQ(copy.Object().GetComponents<Renderer>().size(), 1);
}

TEST_F(EffectsTest, ATrailFollowsItsObject) {
    TrailRenderer& trail = m_object.AddComponent<TrailRenderer>();
    trail.Time = 1;
    for (int i = 0; i < 8; ++i) {
        m_object.GetTransform().SetPosition({i, 0, 0});
        Frames(1);
    }
    // The points made at x = 4 to 7 are 0.75 to 0 seconds old; the one at 3 has just reached 1 and
    // is gone.
    EXPECT_EQ(trail.PointCount(), 4);
    EXPECT_EQ(trail.WorldBounds().Min().x, 4);
    Frames(4);
    // The last old point has run out, and an empty trail takes a new one even where its object
    // stands still.
    EXPECT_EQ(trail.PointCount(), 1);
    trail.Time = -1;
    Frames(1);
    EXPECT_EQ(trail.PointCount(), 0);
}

TEST_F(EffectsTest, AreDrawnAsDotsAndLines) {
    const Screen screen(200, 200);
    SceneObject::Create("Camera").AddComponent<Camera>().Background = {0, 0, 0};
    m_object.GetTransform().SetPosition({0, 0, 10});
    ParticleSystem& system = m_object.AddComponent<ParticleSystem>();
    system.Particles.push_back({.Size = Vector3(2), .Color = {1, 0, 0}});
    LineRenderer& line = SceneObject::Create("Line").AddComponent<LineRenderer>();
    line.Points = {{-3, 3, 10}, {3, 3, 10}};
    line.StartWidth = line.EndWidth = 0.5f;
    line.EndColor = {0, 0, 1};

    Picture picture(200, 200);
    Painter painter(picture);
    Camera::DrawAll(painter);
    // Rows count from the top, so the flip lets y grow upwards.
    const auto at = [&picture](int x, int y) { return ToColor(picture.Row(199 - y)[x]); };
    EXPECT_EQ(at(100, 100), (Color{1, 0, 0}));
    EXPECT_EQ(at(100, 130), (Color{0, 0, 0}));
    // Halfway along, the colour is the mean of the default start colour and blue.
    EXPECT_NEAR(at(100, 152).R, 0.5, 0.1);
    EXPECT_NEAR(at(100, 152).B, 1, 0.01);
}

}  // namespace
}  // namespace zarn
