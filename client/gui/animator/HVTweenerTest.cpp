/*
 * Plays tweeners made from template text and reads the moved values at chosen moments. The fixture
 * builds a small tree with something for the motions to act on, and each test supplies the
 * elements and, where needed, the settings of the tweener at its root. Most expected values follow
 * from the usual duration of one second and the linear ease, with a tolerance for the length of a
 * frame.
 */
#include "client/gui/animator/HVTweener.h"

#include "client/gui/testing/TestScreen.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/graphics/ShineEffect.h"

namespace zarn {
namespace {

// A preset for the tests to name, with four seconds so that it cannot be mistaken for the usual
// one.
const BuiltInResources::Registration kSlowMotion = BuiltInResources::Asset("SlowMotion", [] {
    auto settings = std::make_shared<AnimationSettingsFactory>();
    settings->Duration = Seconds(4);
    return settings;
});

class HVTweenerTest : public GuiTest {
 protected:
    // The settings are put right before "Elements", so text that is not empty has to end with a
    // comma. B is filled by the tweener Inner, which lets a test use a tweener as an element. A
    // second call replaces m_root but does not destroy the earlier tree.
    HVTweener& MakeTweener(std::string_view elements, std::string_view settings = "") {
        m_root = &MakeFrom(fmt::format(R"({{"Use": "Element", "Children": {{
            "A": {{"Use": "Picture", "Color": "#ff0000", "CanvasGroup": {{}}}}, "B": {{"Use": "Picture"}},
            "Light": {{"Use": "Element", "ShineEffect": {{}}}},
            "Inner": {{"Use": "Element", "HVTweener": {{"Elements": [{{"Type": "Fill", "Target": "./B"}}]}}}}}},
            "HVTweener": {{{} "Elements": [{}]}}}})",
                                       settings, elements));
        return *m_root->GetComponent<HVTweener>();
    }
    static Image& Picture(const char* name) { return *Find(name)->GetComponent<Image>(); }

    SceneObject* m_root = nullptr;
};

TEST_F(HVTweenerTest, EachKindGoesFromItsStartToItsEnd) {
    const struct {
        const char* Element;
        float (*Read)();
        float Start, End;
    } kinds[] = {{R"("Type": "Scale")", [] { return Find("A")->GetTransform().LocalScale().y; }, 0, 1},
                 {R"("Type": "Fade", "EndValue": 7)", [] { return Picture("A").Color.A; }, 0, 1},
                 {R"("Type": "Fade", "UseCanvasGroup": true)",
                  [] { return Find("A")->GetComponent<CanvasGroup>()->Alpha; }, 0, 1},
                 {R"("Type": "Move", "StartValue": [0, 20])",
                  [] { return Find("A")->GetTransform().LocalPosition().y; }, 20, 100},
                 {R"("Type": "Size")", [] { return RectOf(*Find("A")).SizeDelta().x; }, 0, 100},
                 {R"("Type": "Rotate", "EndValue": [0, 0, 80])",
                  [] { return Find("A")->GetTransform().LocalEulerAngles().z; }, 0, 80},
                 {R"("Type": "Fill")", [] { return Picture("A").FillAmount; }, 0, 1},
                 {R"("Type": "Color", "EndValue": "#00ff00")", [] { return Picture("A").Color.G; }, 0, 1},
                 {R"("Type": "Fill", "AnimationCurve": [[0, 0], [0.5, 0.5], [1, 1]])",
                  [] { return Picture("A").FillAmount; }, 0, 1}};
    for (const auto& [element, read, start, end] : kinds) {
        SCOPED_TRACE(element);
        const Task<> play = MakeTweener(fmt::format(R"({{"Target": "./A", {}}})", element)).PlayAsync();
        // ResetOnPlay is on unless changed, so the start value is there before any time has
        // passed.
        EXPECT_NEAR(read(), start, 1e-3);
        Wait(0.5);
        // Halfway through one second. For the move from 20 to 100 that is 60, give or take 4; the
        // second wait then brings the time to 1.1 seconds, past the end.
        EXPECT_NEAR(read(), (start + end) / 2, (end - start) / 20);
        Wait(0.6);
        EXPECT_NEAR(read(), end, 1e-3);
        EXPECT_TRUE(play.IsDone());
        // The next round makes another A, and Find must not come upon the old one.
        m_root->DestroyNow();
    }
}

// The fade runs from 0 to 1 second and the shine from 0 to 2. The scale without a target and the
// disabled one are left out, so Inner is appended at 2 and ends at 3.
TEST_F(HVTweenerTest, JoinedElementsRunTogetherAndAppendedOnesAfterAll) {
    const Task<> play = MakeTweener(R"({"Type": "Fade", "Target": "./A", "Connection": "Join"},
        {"Type": "Shine", "Target": "./Light", "Connection": "Join", "Duration": 2},
        {"Type": "Scale"}, {"Type": "Scale", "Target": "./A", "Enabled": false}, {"HVAnimator": "./Inner"})")
                            .PlayAsync();
    Wait(1.5);
    EXPECT_EQ(Picture("A").Color, Color(1, 0, 0, 1));
    EXPECT_NEAR(Find("Light")->GetComponent<ShineEffect>()->EffectFactor, 0.75, 0.03);
    // Inner has not begun, but the Reset of the outer tweener has reached it and put B to its
    // start.
    EXPECT_EQ(Picture("B").FillAmount, 0);
    Wait(1);
    // At 2.5 seconds, half of Inner's one second is over.
    EXPECT_NEAR(Picture("B").FillAmount, 0.5, 0.05);
    EXPECT_EQ(Find("A")->GetTransform().LocalScale(), Vector3(1));
    Wait(0.6);
    EXPECT_TRUE(play.IsDone());
}

TEST_F(HVTweenerTest, AChangeOfAPresetCountsForAllThatNameIt) {
    HVTweener& tweener = MakeTweener(R"({"Type": "Fill", "Target": "./A", "Preset": "SlowMotion"},
        {"Type": "Fill", "Target": "./B", "Connection": "Join", "Preset": "SlowMotion"})");
    // After one second a duration of 4 gives 0.25 and one of 2 gives 0.5. The tweener is not told
    // of the change: its steps share the preset and read the duration when the next tween is made.
    // The second play also cuts off the first, which still has three seconds to go.
    for (const double duration : {4, 2}) {
        BuiltInResources::Current().Load<AnimationSettingsFactory>("SlowMotion")->Duration =
            Seconds(duration);
        const Task<> play = tweener.PlayAsync();
        Wait(1);
        for (const char* picture : {"A", "B"}) EXPECT_NEAR(Picture(picture).FillAmount, 1 / duration, 0.03);
    }
}

TEST_F(HVTweenerTest, ASecondPlayBeginsAgainAndHidingCompletes) {
    HVTweener& tweener = MakeTweener(R"({"Type": "Fill", "Target": "./A"})");
    const Image& picture = Picture("A");
    const Task<> first = tweener.PlayAsync();
    Wait(0.5);
    const Task<> second = tweener.PlayAsync();
    // The first play ends within the second call, not a frame later.
    EXPECT_TRUE(first.IsDone() && !second.IsDone());
    // Ending the first play jumps to 1, and the start value is set after that.
    EXPECT_EQ(picture.FillAmount, 0);

    m_root->SetActive(false);
    // Hiding goes through OnDisabled to Cancel, which ends the play; a play asked for while hidden
    // ends at once.
    EXPECT_TRUE(second.IsDone() && tweener.PlayAsync().IsDone());
    tweener.Reset();
    // Still the end value that hiding set, since Reset does nothing on a hidden tweener.
    EXPECT_EQ(picture.FillAmount, 1);
}

TEST_F(HVTweenerTest, WithoutResetAndCompletionATokenStopsItWhereItIs) {
    HVTweener& tweener = MakeTweener(R"({"Type": "Fill", "Target": "./A", "EndValue": 0})",
                                     R"("ResetOnPlay": false, "CompleteOnCancel": false,)");
    CancellationTokenSource stop;
    const Task<> play = tweener.PlayAsync(stop.Token());
    // With ResetOnPlay off, a call during a play changes nothing and does not wait for it.
    EXPECT_TRUE(tweener.PlayAsync().IsDone());
    Wait(0.5);
    stop.Cancel();
    // Had the motion gone on, the fill would be near 0.3 by now, well outside the tolerance below.
    Wait(0.2);
    // A stop by token is an ordinary end for the caller, not an exception.
    EXPECT_NO_THROW(play.Result());
    EXPECT_NEAR(Picture("A").FillAmount, 0.5, 0.05);

    // Goes on from about 0.5 and takes the full second to reach 0, as the duration does not shrink
    // with the way that is left.
    const Task<> again = tweener.PlayAsync();
    Wait(1.1);
    EXPECT_EQ(Picture("A").FillAmount, 0);
}

}  // namespace
}  // namespace zarn
