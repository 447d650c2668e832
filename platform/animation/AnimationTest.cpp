/*
 * Plays short clips on one object and checks where it stands, which clips still play and which
 * events were called. Frames last a quarter second unless a test runs one by itself, and the clips
 * move one unit a second, so a place on x can be read as the time within the clip.
 */
#include "platform/animation/Animation.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

/// A clip in which the object goes from 0 to `length` on x, one unit in a second.
std::shared_ptr<AnimationClip> Walk(std::string name, float length, WrapMode wrap = WrapMode::Default) {
    // The track keeps its default path and property, so it moves the position of the animated
    // object itself. The curve runs from value 0 at time 0 to `length` at time `length`.
    auto clip = std::make_shared<AnimationClip>(std::move(name), length, wrap);
    clip->Tracks.push_back({.X = AnimationCurve::Linear(0, 0, length, length)});
    return clip;
}

// Joins the names of the events into one string, which shows both their order and how often they
// came.
class Listener final : public Component, public AnimationEventReceiver {
 public:
    bool OnAnimationEvent(const AnimationEvent& event) override {
        Log += event.Function;
        return true;
    }
    std::string Log;
};

class AnimationTest : public testing::Test {
 protected:
    void Frames(int count) { m_loop.RunFrames(count, 250ms); }
    float X() const { return m_unit.GetTransform().LocalPosition().x; }

    // Members are built from top to bottom, so the loop and the scenes exist before the object is
    // created, and outlive nothing that is made after them.
    FrameLoop m_loop;
    Scenes m_scenes;
    SceneObject& m_unit = SceneObject::Create("Unit");
    Animation& m_animation = m_unit.AddComponent<Animation>();
};

// The fourth frame reaches the end at 1 second. The object stays at 1 although the clip's time has
// gone back to 0.
TEST_F(AnimationTest, AClipPlaysToItsEndOnceAndIsRewound) {
    m_animation.AddClip(Walk("walk", 1));
    EXPECT_FALSE(m_animation.Play("swim"));
    EXPECT_TRUE(m_animation.Play("walk"));
    Frames(3);
    EXPECT_FLOAT_EQ(X(), 0.75);
    EXPECT_TRUE(m_animation.IsPlaying("walk"));
    Frames(1);
    EXPECT_FLOAT_EQ(X(), 1);
    EXPECT_FALSE(m_animation.IsPlaying());
    EXPECT_EQ(m_animation.Find("walk")->Time, 0);
}

TEST_F(AnimationTest, TheWrapModeSaysWhatFollows) {
    struct {
        WrapMode Wrap;
        float Place;
        bool IsPlaying;
    } cases[]{{WrapMode::Once, 1, false},
              {WrapMode::Loop, 0.5, true},
              {WrapMode::PingPong, 0.5, true},
              {WrapMode::ClampForever, 1, true}};
    m_animation.AddClip(Walk("walk", 1));
    for (const auto& [wrap, place, isPlaying] : cases) {
        // Some cases leave the clip playing. Stopping rewinds it, so that the next case starts
        // from 0 again.
        m_animation.Stop();
        m_animation.Find("walk")->Wrap = wrap;
        m_animation.Play("walk");
        Frames(6);
        EXPECT_FLOAT_EQ(X(), place);
        EXPECT_EQ(m_animation.IsPlaying("walk"), isPlaying);
    }
}

TEST_F(AnimationTest, ClipsOfALayerFadeOverAndQueue) {
    m_animation.AddClip(Walk("idle", 8));
    m_animation.AddClip(Walk("attack", 1));
    m_animation.AddClip(Walk("wave", 8)).Layer = 1;
    m_animation.Play("idle");
    m_animation.Play("wave");
    Frames(1);
    // Half a second is two frames: after the first both weights are 0.5, after the second idle has
    // stopped.
    m_animation.CrossFade("attack", 0.5f);
    m_animation.PlayQueued("idle");
    Frames(1);
    EXPECT_FLOAT_EQ(m_animation.Find("idle")->Weight, 0.5);
    EXPECT_FLOAT_EQ(m_animation.Find("attack")->Weight, 0.5);
    Frames(1);
    EXPECT_FALSE(m_animation.IsPlaying("idle"));
    EXPECT_TRUE(m_animation.IsPlaying("wave"));
    // Attack has now had four frames, its whole second.
    Frames(2);
    EXPECT_FALSE(m_animation.IsPlaying("attack"));
    EXPECT_FALSE(m_animation.IsPlaying("idle"));  // waits for the wave
    m_animation.Stop("wave");
    Frames(1);
    EXPECT_TRUE(m_animation.IsPlaying("idle"));

    // Wave is on layer 1 and idle on layer 0, so idle stops because of the mode, not the layer.
    m_animation.Play("wave", PlayMode::StopAll);
    EXPECT_FALSE(m_animation.IsPlaying("idle"));
}

// After one second the clip is 1 away from its start. At weight 0.5 that adds 0.5 to the 10 at
// which the object rested.
TEST_F(AnimationTest, AdditiveClipsComeOnTopAndFadeOut) {
    m_animation.AddClip(Walk("shake", 8)).BlendMode = AnimationBlendMode::Additive;
    m_unit.GetTransform().SetLocalPosition({10, 0, 0});
    m_animation.Blend("shake", 0.5f, 0);
    Frames(4);
    EXPECT_FLOAT_EQ(X(), 10.5);
    // The fade takes exactly one frame, and reaching 0 stops the clip.
    m_animation.Blend("shake", 0, 0.25f);
    Frames(1);
    EXPECT_FALSE(m_animation.IsPlaying());
}

// A normalized time of 1 is second 4 of the clip. Neither stopping nor a further frame takes the
// sampled place away.
TEST_F(AnimationTest, SamplingShowsAFrameWithoutPlaying) {
    m_animation.AddClip(Walk("walk", 4));
    m_animation.Play("walk");
    m_animation.Find("walk")->SetNormalizedTime(1);
    m_animation.Sample();
    m_animation.Stop();
    EXPECT_FLOAT_EQ(X(), 4);
    Frames(1);
    EXPECT_FLOAT_EQ(X(), 4);
}

// The place to return to is the 10 from before the clip first moved the object, not 0, where the
// clip begins.
TEST_F(AnimationTest, RestingPutsThePartsBack) {
    m_unit.GetTransform().SetLocalPosition({10, 0, 0});
    m_animation.AddClip(Walk("walk", 4));
    m_animation.Play("walk");
    Frames(3);
    m_animation.Stop();
    m_animation.Rest();
    EXPECT_FLOAT_EQ(X(), 10);
}

// The name passed in belongs to the state that is being removed, so RemoveClip must not read it
// once that state is gone. Its length keeps the characters out of the small buffer inside the
// string in the common libraries.
TEST_F(AnimationTest, AClipIsRemovedByTheNameOfItsOwnState) {
    const AnimationState& walk = m_animation.AddClip(Walk("a walk with a name of some length", 1));
    m_animation.AddClip(Walk("wave", 1));
    m_animation.RemoveClip(walk.Name);
    ASSERT_EQ(m_animation.States().size(), 1u);
    EXPECT_EQ(m_animation.States().front()->Name, "wave");
}

TEST_F(AnimationTest, ACopyPlaysItsDefaultClipByItself) {
    m_animation.DefaultClip = Walk("walk", 8);
    m_animation.AddClip(m_animation.DefaultClip).Speed = 2;
    // The original is inactive while the frames run, so its x stays 0. The copy's 1 is two frames
    // at speed 2: 2 * 0.25 * 2.
    m_unit.SetActive(false);
    SceneObject& copy = SceneObject::Copy(m_unit);
    copy.SetActive(true);
    Frames(3);
    EXPECT_FLOAT_EQ(copy.GetTransform().LocalPosition().x, 1);
    EXPECT_EQ(X(), 0);
}

TEST_F(AnimationTest, ClipsCallTheComponentsOfTheirObject) {
    Listener& listener = m_unit.AddComponent<Listener>();
    const auto clip = Walk("walk", 1, WrapMode::Loop);
    clip->Events = {{0, "a"}, {0.5f, "b"}};
    m_animation.AddClip(clip);
    m_animation.Play("walk");
    Frames(1);
    EXPECT_EQ(listener.Log, "a");
    // From 0.25 to 2.25 the loop passes b at 0.5, a at 1, b at 1.5 and a at 2.
    m_loop.RunFrame(2s);
    EXPECT_EQ(listener.Log, "ababa");
    m_animation.Find("walk")->Wrap = WrapMode::PingPong;
    listener.Log.clear();
    // On the way there b lies at 0.5; on the way back it lies at 1.5 and a at 2.
    m_loop.RunFrame(1750ms);  // from 0.25 to the end and back
    EXPECT_EQ(listener.Log, "bba");
}

}  // namespace
}  // namespace zarn
