/*
 * Runs tweens and sequences in a real frame loop, mostly in frames of a quarter of a second, and
 * compares where a box stands after each frame. Times and distances are chosen so that the
 * expected places are plain numbers. The fixture sets up loop, scenes and tweens anew for each of
 * its tests; the ease tests at the end call the curves directly and need none of that.
 */
#include "platform/motion/Tween.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/motion/TransformTweens.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/Waits.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class TweenTest : public testing::Test {
 protected:
    float X() const { return m_box.GetTransform().LocalPosition().x; }
    void SetX(float x) { m_box.GetTransform().SetLocalPosition({x, 0, 0}); }
    Ref<Tween> Move(float to, Seconds duration, TweenSettings settings = {}) {
        // Linear unless a test asks for another ease, so that equal frames give equal steps.
        if (settings.Ease.IsDefault()) settings.Ease = Ease::Linear;
        return MoveLocalTo(m_box.GetTransform(), Axis::X, to, duration, std::move(settings));
    }
    /// Runs frames of a quarter of a second and notes where the box is after each.
    std::vector<float> Frames(int count) {
        std::vector<float> places;
        for (int i = 0; i < count; ++i) {
            m_loop.RunFrame(250ms);
            places.push_back(X());
        }
        return places;
    }

    // The order of these members matters: Tweens adds its callbacks to the current loop when it is
    // built, so the loop must come before it and outlive it.
    FrameLoop m_loop{FrameLoop::RealTime::Frames};
    Scenes m_scenes;
    Tweens m_tweens;
    SceneObject& m_box = SceneObject::Create("Box");
};

TEST_F(TweenTest, GoesToItsEndFromWhereTheObjectIsWhenItStarts) {
    // The box is moved to 4 after the tween is made but during its delay, and the tween still
    // starts from 4. Frames 1 and 2 use up the delay, then 4 units in 4 frames lead to 8.
    const Ref<Tween> tween = Move(8, 1s, {.Delay = 500ms});
    SetX(4);
    EXPECT_THAT(Frames(7), ElementsAre(4, 4, 5, 6, 7, 8, 8));
    EXPECT_FALSE(tween->IsActive());
    // Count takes in playing tweens only, so the completed one no longer counts although it is
    // still held here.
    EXPECT_EQ(m_tweens.Count(), 0);
}

TEST_F(TweenTest, RoundsRestartGoBackOrGoOn) {
    // A round lasts two frames. The end of a round already shows the start of the next, so Restart
    // gives 0 in frame 2 and reaches 4 only at the very end. ThereAndBack ends at 4 because its
    // third round goes forwards again, and Incremental adds 4 per round up to 12.
    struct {
        LoopKind Loop;
        std::vector<float> Places;
    } cases[]{{LoopKind::Restart, {2, 0, 2, 0, 2, 4}},
              {LoopKind::ThereAndBack, {2, 4, 2, 0, 2, 4}},
              {LoopKind::Incremental, {2, 4, 6, 8, 10, 12}}};
    for (const auto& [loop, places] : cases) {
        SetX(0);
        Move(4, 500ms, {.Loops = 3, .Loop = loop});
        EXPECT_EQ(Frames(6), places);
        // A sequence does the same with what is in it.
        SetX(0);
        NewSequence({.Loops = 3, .Loop = loop})->Append(Move(4, 500ms));
        EXPECT_EQ(Frames(6), places);
    }
}

TEST_F(TweenTest, RunsOnItsClock) {
    const Ref<Tween> game = Move(4, 1s),
                     unscaled = ScaleTo(m_box.GetTransform(), {3, 3, 3}, 1s,
                                        {.Ease = Ease::Linear, .Clock = FrameClock::Unscaled});
    const Ref<Tween> real = RotateBy(m_box.GetTransform(), {0, 90, 0}, 1s, {.Clock = FrameClock::Real});
    // Stops the game clock only. The scale still goes from 1 to 3 and is at 2 after half a second,
    // while the box stays at 0.
    m_loop.SetTimeScale(0);
    EXPECT_THAT(Frames(2), ElementsAre(0, 0));
    EXPECT_FLOAT_EQ(m_box.GetTransform().LocalScale().x, 2);
    Frames(2);
    EXPECT_TRUE(game->IsPlaying());
    EXPECT_FALSE(unscaled->IsActive());
    EXPECT_FALSE(real->IsActive());
    EXPECT_NEAR(m_box.GetTransform().LocalEulerAngles().y, 90, 0.01);
}

TEST_F(TweenTest, MovesAtItsStepOfTheFrame) {
    std::vector<float> places;
    const auto note = [this, &places] { places.push_back(X()); };
    const Subscription early = m_loop.Add(FramePoint::LateUpdate, FrameOrder::Scene, note);
    const Subscription late = m_loop.Add(FramePoint::AfterLateUpdate, FrameOrder::Scene, note);
    Move(4, 1s, {.Step = TweenStep::LateUpdate});
    Frames(2);
    // In each frame the first note is taken before the tween's late update and the second after
    // it: 0 and 1, then 1 and 2.
    EXPECT_THAT(places, ElementsAre(0, 1, 1, 2));
    m_tweens.KillAll(TargetOf(m_box));

    const Ref<Tween> byHand = Move(4, 1s, {.Step = TweenStep::Manual});
    EXPECT_THAT(Frames(2), ElementsAre(2, 2));
    // Frames leave a manual tween alone. Half of its second, advanced by hand, leads from 2
    // halfway to 4.
    byHand->Advance(500ms);
    EXPECT_EQ(X(), 3);
}

TEST_F(TweenTest, WithoutATimeItLandsInTheNextUpdate) {
    // Making the tween does not move the box yet, even without a duration; the next update does. A
    // negative duration acts the same way.
    Move(3, 0s);
    EXPECT_EQ(X(), 0);
    EXPECT_THAT(Frames(1), ElementsAre(3));
    Move(-3, -2s);
    EXPECT_THAT(Frames(1), ElementsAre(-3));
}

TEST_F(TweenTest, ASequencePlacesItsParts) {
    std::string log;
    const auto say = [&log](char letter) { return [&log, letter] { log += letter; }; };
    SceneObject& other = SceneObject::Create("Other");
    const Ref<Sequence> sequence = NewSequence();
    // On the line of time: a at 0, both moves from 0, the longer one until 1 s, the pause until
    // 1.25 s, then c and the move back until 1.5 s. The interval follows the longer of the joined
    // moves, not the one appended before it.
    sequence->Append(say('a'))
        .Append(Move(4, 500ms, {.OnComplete = say('b')}))
        .Join(MoveLocalTo(other.GetTransform(), Axis::X, 8, 1s, {.Ease = Ease::Linear}))
        .AppendInterval(250ms)
        .Append(say('c'))
        .Append(Move(0, 250ms));
    EXPECT_EQ(sequence->Length(), 1.5s);

    EXPECT_THAT(Frames(2), ElementsAre(2, 4));
    EXPECT_EQ(other.GetTransform().LocalPosition().x, 4);
    EXPECT_EQ(log, "ab");
    EXPECT_THAT(Frames(4), ElementsAre(4, 4, 4, 0));
    EXPECT_EQ(log, "abc");
    EXPECT_FALSE(sequence->IsActive());
    // Adding is refused from the first move on, so also after the end.
    EXPECT_THROW(sequence->AppendInterval(1s), InvalidOperationException);
}

TEST_F(TweenTest, AJoinedTweenStartsWithTheOneBeforeAfterItsDelay) {
    // The move waits until 0.5 s and ends at 0.75 s. The joined scale starts at 0.5 s too, so it
    // is still 1 after two frames and complete after the third.
    NewSequence()
        ->Append(Move(4, 250ms, {.Delay = 500ms}))
        .Join(ScaleTo(m_box.GetTransform(), {2, 2, 2}, 250ms));
    Frames(2);
    EXPECT_EQ(m_box.GetTransform().LocalScale().x, 1);
    EXPECT_THAT(Frames(1), ElementsAre(4));
    EXPECT_EQ(m_box.GetTransform().LocalScale().x, 2);
}

TEST_F(TweenTest, SequencesGoThereAndBackThroughTheirParts) {
    std::string log;
    const Ref<Sequence> sequence = NewSequence({.Loops = kEndless, .Loop = LoopKind::ThereAndBack});
    sequence->Append(Move(4, 500ms)).Append([&log] { log += 'x'; }).Append(Move(2, 250ms));
    // A round lasts 0.75 s. The way back passes 4 again at 1 s and reaches 0 at 1.5 s.
    EXPECT_THAT(Frames(7), ElementsAre(2, 4, 2, 4, 2, 0, 2));
    // The callback runs once on the way there, at 0.5 s, and once on the way back, at 1 s.
    EXPECT_EQ(log, "xx");
}

TEST_F(TweenTest, AnEndlessPartRunsOnInASequence) {
    const Ref<Sequence> sequence = NewSequence();
    sequence->Append(Move(2, 500ms, {.Loops = kEndless}));
    EXPECT_THAT(Frames(5), ElementsAre(1, 0, 1, 0, 1));
    // Without an end of its own, the part is led to the end of its current round, which is 2.
    sequence->Complete();
    EXPECT_EQ(X(), 2);
    EXPECT_FALSE(sequence->IsActive());
}

TEST_F(TweenTest, SequencesInASequenceKeepTheirOwnTime) {
    // A hand that taps for ever, and a glow that begins half a second later.
    SceneObject& glow = SceneObject::Create("Glow");
    const Ref<Sequence> taps = NewSequence({.Loops = kEndless, .Loop = LoopKind::ThereAndBack});
    taps->Append(Move(4, 500ms)).AppendInterval(250ms);
    const Ref<Sequence> glows = NewSequence({.Delay = 500ms, .Loops = kEndless});
    glows->Append(MoveLocalTo(glow.GetTransform(), Axis::X, 2, 250ms)).AppendInterval(250ms);
    // The clock of the outermost sequence counts: the inner ones keep the game clock in their
    // settings, which stands still here, and move all the same.
    const Ref<Sequence> all = NewSequence({.Clock = FrameClock::Unscaled});
    all->Insert(0s, taps).Insert(0s, glows);
    m_loop.SetTimeScale(0);

    std::vector<float> glowing;
    // The taps hold 4 from 0.5 s to 1 s, as the pause is passed in both directions, and are back
    // at 0 after 1.5 s. The glow waits for 0.5 s, then reaches 2 and starts again at 0 in turn.
    for (const float place : {2, 4, 4, 4, 2, 0, 2}) {
        EXPECT_THAT(Frames(1), ElementsAre(place));
        glowing.push_back(glow.GetTransform().LocalPosition().x);
    }
    EXPECT_THAT(glowing, ElementsAre(0, 0, 2, 0, 2, 0, 2));
    // A tween belongs to one sequence at most.
    EXPECT_THROW(NewSequence()->Append(taps), InvalidOperationException);
}

TEST_F(TweenTest, AnEaseOfASequenceSpreadsTheWhole) {
    // The ease bends the time of the whole second. After a quarter it stands at 0.0625 s, an
    // eighth of the first move, hence 0.5; after three quarters it stands at 0.5625 s, an eighth
    // of the second move, hence 4.5.
    NewSequence({.Ease = Ease::InQuad})->Append(Move(4, 500ms)).Append(Move(8, 500ms));
    EXPECT_THAT(Frames(4), ElementsAre(0.5, 2, 4.5, 8));
}

TEST_F(TweenTest, KilledItStaysCompletedItJumpsRewoundItGoesBack) {
    std::string log;
    const auto say = [&log](char letter) { return [&log, letter] { log += letter; }; };
    SetX(1);
    Ref<Tween> tween = Move(5, 1s, {.OnComplete = say('k')});
    Frames(1);
    // Killing does not call OnComplete, which is why no k turns up in the log below.
    tween->Kill();
    EXPECT_THAT(Frames(1), ElementsAre(2));

    const Ref<Sequence> sequence = NewSequence();
    sequence->Append(Move(6, 1s)).Append(say('c')).Append(Move(10, 1s)).Append(say('d'));
    Frames(1);
    // Completing runs through both parts, so both callbacks are called in their order.
    sequence->Complete();
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(log, "cd");

    // Back to 2, where the box was before the sequence, and at rest until Play.
    sequence->Rewind();
    EXPECT_THAT(Frames(2), ElementsAre(2, 2));
    sequence->Play();
    EXPECT_THAT(Frames(1), ElementsAre(3));

    m_tweens.KillAll(TargetOf(m_box));  // the sequence has no owner, what is in it has
    EXPECT_TRUE(sequence->IsPlaying());
    sequence->Kill();
    tween = Move(7, 1s);
    Frames(2);
    // The last tween began at 3 and had come to 5. Rewinding puts the box back and pauses the
    // tween.
    m_tweens.RewindAll(TargetOf(m_box));
    EXPECT_EQ(X(), 3);
    EXPECT_FALSE(tween->IsPlaying());
}

TEST_F(TweenTest, EndsNormallyWhenItsObjectIsGone) {
    const Task<> move = Move(5, 1s)->Ended();
    SceneObject& owner = SceneObject::Create("Owner");
    const Task<> owned = NewSequence({.Loops = kEndless, .Owner = &owner})->AppendInterval(1s).Ended();
    // Has no owner, but ends because the object of its only part is gone.
    const Task<> emptied = NewSequence({.Loops = kEndless})->Append(Move(5, 1s)).Ended();
    Frames(1);
    m_box.Destroy();
    owner.DestroyNow();
    m_loop.RunFrame(250ms);
    EXPECT_TRUE(owned.IsDone());
    // Destroy takes effect later than the tweens' update of the next frame, so this wait needs one
    // frame more than the one whose owner went with DestroyNow.
    EXPECT_FALSE(move.IsDone());
    m_loop.RunFrame(250ms);
    for (const Task<>& task : {move, owned, emptied}) {
        ASSERT_TRUE(task.IsDone());
        EXPECT_FALSE(task.Failure());
    }
}

TEST_F(TweenTest, AWaitEndsWithItsTokenInsideTheCall) {
    // After one frame the box is at 1. Killing leaves it there, completing jumps to 4, and the
    // quiet kinds end the wait without a failure.
    struct {
        TweenCancel Cancel;
        float Place;
        bool IsCancelled;
    } cases[]{{TweenCancel::Kill, 1, true},
              {TweenCancel::Complete, 4, true},
              {TweenCancel::KillQuietly, 1, false},
              {TweenCancel::CompleteQuietly, 4, false}};
    for (const auto& [cancel, place, isCancelled] : cases) {
        SetX(0);
        CancellationTokenSource source;
        const Ref<Tween> tween = Move(4, 1s);
        const Task<> ended = tween->Ended(source.Token(), cancel);
        Frames(1);
        source.Cancel();
        // No frame runs between Cancel and this check: the wait must be over when the call
        // returns.
        EXPECT_TRUE(ended.IsDone());
        EXPECT_EQ(ended.Failure() != nullptr, isCancelled);
        EXPECT_EQ(X(), place);
        EXPECT_FALSE(tween->IsActive());
    }
}

TEST_F(TweenTest, EndsTogetherWithADelayOfTheSameLength) {
    // The box is a parameter and not a capture, since captures die with the temporary lambda while
    // the coroutine still runs.
    const Task<> delay = [](const Transform& box) -> Task<> {
        co_await Delay(1s);
        // In the fourth frame the delay resumes before the tweens move, so the box is still at 3.
        EXPECT_EQ(box.LocalPosition().x, 3);
    }(m_box.GetTransform());
    Move(4, 1s);
    Frames(4);
    EXPECT_TRUE(delay.IsDone());
    EXPECT_EQ(X(), 4);
}

TEST_F(TweenTest, WaitsAreAbandonedWithTheLoop) {
    Task<> waiting;
    {
        const Tweens inner;
        // The coroutine holds the tween and the tween holds what the coroutine waits for. Only the
        // end of `inner` breaks that circle, and the wait fails as abandoned.
        waiting = [](Ref<Tween> tween) -> Task<> { co_await tween->Ended(); }(Move(1, 1s));
    }
    ASSERT_TRUE(waiting.IsDone());
    EXPECT_THROW(waiting.Result(), AbandonedException);
}

TEST_F(TweenTest, AFailingSetterEndsItsTweenOnly) {
    int reports = 0;
    const FailureHook hook =
        SetFailureHook([&reports](const std::exception_ptr&, std::string_view) { ++reports; });
    // The setter throws in the first frame. The tween is killed at once, so there is one report,
    // and the other tween goes on undisturbed.
    const Ref<Tween> bad = TweenAlong(
        m_box, [](SceneObject&) { return 0; }, [](SceneObject&, int) { throw Exception("no"); },
        [](int start, float) { return start; }, 1s);
    Move(4, 500ms);
    EXPECT_THAT(Frames(2), ElementsAre(2, 4));
    SetFailureHook(hook);
    EXPECT_FALSE(bad->IsActive());
    EXPECT_EQ(reports, 1);
}

TEST_F(TweenTest, SwingsAndJumpsComeToRest) {
    Transform& place = m_box.GetTransform();
    PunchScale(place, {0.1f, -0.1f, 0.1f}, 1s, 3, 0.25f);
    // With 3 half waves a sixth of a second is the first peak, faded to 5/6. A third later comes
    // the peak of the second, at half strength and a quarter elasticity.
    m_loop.RunFrame(Seconds(1.0 / 6));
    EXPECT_NEAR(place.LocalScale().x, 1 + 0.1 * 5 / 6, 1e-4);
    m_loop.RunFrame(Seconds(1.0 / 3));
    EXPECT_NEAR(place.LocalScale().x, 1 - 0.1 / 2 * 0.25, 1e-4);
    ShakeLocalPosition(place, {1, 1, 0}, 500ms, 100);
    // Progress 0.466 of 100 swings is 46.6, well inside a swing; at a whole number the offset
    // would be zero.
    m_loop.RunFrame(233ms);
    EXPECT_GT(glm::length(place.LocalPosition()), 0.01);
    EXPECT_EQ(place.LocalPosition().z, 0);
    Frames(2);
    EXPECT_EQ(place.LocalScale(), Vector3(1));
    EXPECT_EQ(place.LocalPosition(), Vector3(0));

    JumpTo(place, {4, 0, 0}, 0.5f, 2, 1s);
    MoveBy(place, {0, 0, 2}, 1s, {.Ease = Ease::Linear});
    Frames(1);
    // A quarter of the way is the top of the first of two jumps: 1 along, 0.5 up. MoveBy adds a
    // quarter of its 2 on top of that.
    EXPECT_NEAR(glm::length(place.LocalPosition() - Vector3(1, 0.5, 0.5)), 0, 1e-5);
}

TEST(EaseTest, EveryEaseBeginsAtTheStartAndEndsAtTheEnd) {
    // Goes by number up to InOutFlash, so an ease added behind it is covered only if the bound
    // moves along.
    for (int number = 1; number <= static_cast<int>(Ease::InOutFlash); ++number) {
        const EaseFunction ease{static_cast<Ease>(number)};
        EXPECT_NEAR(ease(0), 0, 1e-9) << number;
        EXPECT_NEAR(ease(1), 1, 1e-9) << number;
    }
    EXPECT_THROW(EaseFunction{static_cast<Ease>(36)}, ArgumentOutOfRangeException);
}

TEST(EaseTest, HasTheUsualShapes) {
    // Values follow from the formulas, for example 1 - 0.5³ = 0.875 for OutCubic and 1 - √(1 -
    // 0.36) = 0.2 for InCirc.
    struct {
        Ease Kind;
        double Time, Value;
    } cases[]{
        {Ease::Linear, 0.3, 0.3},          {Ease::InQuad, 0.5, 0.25},       {Ease::OutCubic, 0.5, 0.875},
        {Ease::InOutQuart, 0.25, 0.03125}, {Ease::OutBack, 0.5, 1.0876975}, {Ease::OutBounce, 0.5, 0.765625},
        {Ease::InSine, 0.5, 0.2928932},    {Ease::InCirc, 0.6, 0.2},        {Ease::OutExpo, 0.5, 0.96875}};
    for (const auto& [kind, time, value] : cases) EXPECT_NEAR(EaseFunction(kind)(time), value, 1e-6);
    EXPECT_NEAR(EaseFunction(AnimationCurve::Linear(0, 0, 1, 1))(0.3), 0.3, 1e-6);
}

}  // namespace
}  // namespace zarn
