/*
 * Leads an animator through its states in frames of a quarter second, first with a controller and
 * then without. The frame counts include one in which a new state stands at time 0.
 */
#include "platform/animation/Animator.h"

#include <gtest/gtest.h>

#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

class AnimatorTest : public testing::Test {
 protected:
    void Frames(int count) { m_loop.RunFrames(count, 250ms); }
    bool IsIn(std::string_view state) const {
        return m_animator.CurrentState().ShortNameHash == AnimatorHash(state);
    }

    FrameLoop m_loop;
    Scenes m_scenes;
    Animator& m_animator = SceneObject::Create("Chest").AddComponent<Animator>();
};

TEST_F(AnimatorTest, FollowsTheTransitionsOfItsController) {
    const auto open = std::make_shared<AnimationClip>("open", 1.0f),
               idle = std::make_shared<AnimationClip>("idle", 2.0f);
    // Opening plays a clip of 1 second at speed 2, hence the length of 0.5 below.
    m_animator.Controller = std::make_shared<AnimatorController>(AnimatorController{
        {{"Closed", idle}, {"Opening", open, 2}, {"Open", idle}},
        {{"Closed", "Opening", "t_open"}, {"Opening", "Open"}, {"Open", "Closed", "stays", false, 0.5f}}});
    m_animator.SetBool("stays", true);
    EXPECT_TRUE(IsIn("Closed"));
    // Three seconds outlast the idle clip, but the way out of Closed waits for a trigger.
    Frames(12);
    EXPECT_TRUE(IsIn("Closed"));

    m_animator.SetTrigger("t_open");
    EXPECT_TRUE(IsIn("Closed"));
    Frames(1);
    EXPECT_TRUE(IsIn("Opening"));
    EXPECT_FLOAT_EQ(m_animator.CurrentState().Length, 0.5);
    // These frames bring Opening to 0 and 0.25; the next reaches 0.5 and its end.
    Frames(2);
    EXPECT_TRUE(IsIn("Opening"));
    Frames(1);
    EXPECT_TRUE(IsIn("Open"));

    m_animator.SetBool("stays", false);
    // The first frame starts the fade and the second brings it to 0.25 of 0.5 seconds.
    Frames(2);
    EXPECT_TRUE(IsIn("Open"));  // still fading
    Frames(1);
    EXPECT_TRUE(IsIn("Closed"));
    EXPECT_THROW(m_animator.Play("Broken"), ArgumentException);
}

TEST_F(AnimatorTest, WithoutAControllerEveryStateEndsInTime) {
    Frames(1);
    const int rest = m_animator.CurrentState().ShortNameHash;
    m_animator.SetTrigger("t_tap");
    Frames(1);
    EXPECT_TRUE(IsIn("t_tap"));
    Frames(3);
    EXPECT_EQ(m_animator.CurrentState().ShortNameHash, rest);
    m_animator.Play("Open");
    EXPECT_TRUE(IsIn("Open"));
    // At speed 0 the time stands still, so the state outlives its usual half second.
    m_animator.Speed = 0;
    Frames(8);
    EXPECT_TRUE(IsIn("Open"));
}

}  // namespace
}  // namespace zarn
