/*
 * Plays a user's part on buttons, toggles, hints, notices, typed text and dialogs, by simulated
 * touches, the back key and passing time. Both fixtures start the interface through GuiTest.
 * ButtonTest adds one button in the middle of the screen and writes its events into a string, so
 * that a test can compare both their kind and their order. The other tests look at the state of
 * the elements or at the texts shown.
 */
#include "client/gui/elements/AnimationHelpers.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class ButtonTest : public GuiTest {
 protected:
    // The button is made by its member initializer, and so before Start runs.
    ButtonTest() {
        Start();
        Events += Button.OnSinglePressEvent.Subscribe([this] { Presses += "single "; });
        Events += Button.OnLongPressEvent.Subscribe([this] { Presses += "long "; });
    }

    UIButton& Button = *MakeFrom(R"({"Use": "Button"})").GetComponent<UIButton>();
    // The screen measures 960 by 540, so the first point is its middle, on the button, and the
    // second lies near a corner, clear of it.
    const Vector2 On{480, 270}, Off{20, 20};
    std::string Presses;
    // Declared last and so destroyed first: the handlers are gone before the string they write to.
    CompositeDisposable Events;
};

TEST_F(ButtonTest, APressCountsWhenTheSameFingerLeavesItOnTheButton) {
    Press(On);
    Release(Off);
    EXPECT_EQ(Presses, "");

    // The second finger comes while the first still holds the button. Its release must neither
    // count nor free the button from the first.
    Press(On, 1);
    Press(On, 2);
    Release(On, 2);
    EXPECT_EQ(Presses, "");
    Release(On, 1);
    EXPECT_EQ(Presses, "single ");
}

TEST_F(ButtonTest, WhoLeavesTheGameWithAFingerOnItHasNotPressedIt) {
    Press(On, 1);
    App.Platform.Input.PointerLost(1, On);
    // Longer than the half second of a long press, so a routine left running would show itself
    // here.
    Wait(0.7);
    EXPECT_EQ(Presses, "");
    EXPECT_FALSE(Button.IsPointerPress());
    Tap(On);
    EXPECT_EQ(Presses, "single ");
}

TEST_F(ButtonTest, ALongPressIsNoSingleOne) {
    Button.LongPressEnable = true;
    // The first hold falls short of the half second and gives a single press. The second passes it
    // and gives a long one, with no single press on release.
    for (const double held : {0.2, 0.7}) {
        Press(On);
        Wait(held);
        Release(On);
    }
    EXPECT_EQ(Presses, "single long ");
}

TEST_F(ButtonTest, ATapWithinOneFrameOpensAHintAndTheNextClosesIt) {
    Events += Button.OnSinglePressEvent.Subscribe(
        [] { UI::HintRich()->SetDescriptionAndShow("Cures those around him."); });
    // Down and up arrive with no frame between them. The first pass opens the hint and must not
    // close it in the same frame; the second touches beside the button and closes it.
    for (const Vector2 point : {On, Off}) {
        App.Platform.Input.PointerDown(1, point);
        App.Platform.Input.PointerUp(1, point);
        Wait(0.1);
        EXPECT_EQ(UI::HintRich()->IsActive(), point == On);
    }
}

TEST_F(ButtonTest, APressThatEndsWhileInputIsBlockedIsDroppedAndTheButtonRecovers) {
    Press(On);
    Subscription block =
        Get<IBlockUIService>().BlockUI({.Options = GUIWaitingWindowOptions::DeferredWaiting});
    // This press began before the block and the next tap falls wholly within it; neither may
    // count. The release must still free the finger, or the tap after the block would fail.
    Release(On);
    Tap(On);
    block.Dispose();
    EXPECT_EQ(Presses, "");
    EXPECT_FALSE(Button.IsPointerPress());
    Tap(On);
    EXPECT_EQ(Presses, "single ");
}

TEST_F(ButtonTest, ALockedButtonExplainsItselfUntilTheNextTouch) {
    // Locked, the button raises no event, as InvokeNotInteractive is not set, and shows its hint
    // instead.
    GUIUtils::SetButtonInteractive(Button, false, std::string("Reach level 5 first"));
    Tap(On);
    Wait(0.1);
    EXPECT_EQ(Presses, "");
    EXPECT_THAT(ShownTexts(), ElementsAre("Reach level 5 first"));
    Tap(Off);
    EXPECT_THAT(ShownTexts(), IsEmpty());
}

class ElementsTest : public GuiTest {
 protected:
    ElementsTest() { Start(); }
};

TEST_F(ElementsTest, AGroupKeepsOneToggleOn) {
    auto& group =
        *MakeFrom(
             R"({"Use": "Row", "UIToggleGroup": {}, "Children": {"A": {"Use": "Choice"}, "B": {"Use": "Choice"}}})")
             .GetComponent<UIToggleGroup>();
    // Joins the names of all toggles that are on, so two at once would read "AB".
    const auto on = [&group] {
        std::string names;
        for (const auto& toggle : group.Toggles()) names += toggle->IsToggled() ? toggle->Object().Name : "";
        return names;
    };
    // A is on from the start, though the template asks for neither.
    EXPECT_EQ(on(), "A");
    Tap("B");
    // Tapping the chosen toggle again leaves it on while the group does not allow switching off.
    Tap("B");
    EXPECT_EQ(on(), "B");

    group.AllowSwitchOff = true;
    Tap("B");
    EXPECT_EQ(on(), "");
    Tap("A");
    // The group must not go on pointing at a chosen toggle that is destroyed.
    Find("A")->DestroyNow();
    EXPECT_EQ(group.SelectedToggle().Value(), nullptr);

    // The same for a toggle whose object was never active, which is why it is registered by hand.
    SceneObject& hidden = SceneObject::Create("Hidden");
    hidden.SetActive(false);
    auto& neverActive = hidden.AddComponent<UIToggle>();
    group.RegisterToggle(neverActive);
    group.SetToggle(neverActive, true);
    hidden.DestroyNow();
    EXPECT_EQ(group.SelectedToggle().Value(), nullptr);
}

TEST_F(ElementsTest, AHintStaysOnTheScreenWhereverItOpensAndGoesInTime) {
    MakeFrom(R"({"Use": "Screen"})");
    const RichHintData data{
        .TitleText = "Marshal",
        .SubtitleText = "Epic hero",
        .DescriptionText =
            "Leads from the front. Soldiers who fight beside him strike harder and never flee.",
        .Rarity = RarityEnum::EPIC};
    // The four corners of the screen, where a hint has least room, and one point well inside.
    for (const Vector2 point : {Vector2(2, 2), {958, 2}, {2, 538}, {958, 538}, {480, 200}}) {
        Tap(point);
        Get<RichHintUIService>().ShowHint(data);
        Wait(0.1);
        const RectTransform& hint = RectOf(*UI::HintRich());
        const Rect rect = hint.LocalRect();
        // Two opposite corners are enough to place an upright rectangle.
        for (const Vector2 corner : {Vector2(rect.X, rect.Y), {rect.X + rect.Width, rect.Y + rect.Height}}) {
            EXPECT_TRUE((Rect{0, 0, 960, 540}.Contains(Canvas::LocalToScreen(hint, corner))))
                << point.x << " " << point.y;
        }
    }
    UI::InfoFeed().AddMessage("Our base is under attack!", kNoTextId, InfoFeedColor::Red,
                              InfoFeedIcon::Attack);
    UI::InfoFeed().AddMessage("A gold mine has run dry", kNoTextId, InfoFeedColor::Yellow,
                              InfoFeedIcon::GoldMineDepleted);
    LookAt("hint");
    // After 4 seconds the hint is still there; after 16 in all, both it and the two notices have
    // gone.
    Wait(4);
    EXPECT_THAT(ShownTexts(), Contains("Marshal"));
    Wait(12);
    EXPECT_THAT(ShownTexts(), IsEmpty());
}

TEST_F(ElementsTest, TheFeedKeepsTheNewestNoticesAndFewOfAKind) {
    for (const char* text : {"1", "2", "3", "4"})
        UI::InfoFeed().AddMessage(text, LocalizationStringIds::OK, InfoFeedColor::White);
    // All four share one text id, and the fourth of that kind is not shown.
    EXPECT_THAT(ShownTexts(), ElementsAre("3", "2", "1"));
    UI::InfoFeed().AddMessage("5", kNoTextId, InfoFeedColor::Red, InfoFeedIcon::Flag,
                              GUIInfoFeedOptions::TripleTime);
    Wait(0.1);
    // A notice of another kind goes on top and pushes out the oldest, "1".
    EXPECT_THAT(ShownTexts(), ElementsAre("5", "3", "2"));
    // Long enough for ordinary notices to go, while the one with triple time stays.
    Wait(7);
    EXPECT_THAT(ShownTexts(), ElementsAre("5"));
}

TEST_F(ElementsTest, TypingTakesItsTimeAndCanBeCutShort) {
    auto& typing =
        *MakeFrom(
             R"({"Use": "Paragraph", "Width": 600, "RawText": "Hold <b>the</b> line", "TypingAnimation": {"TypingSpeed": 0.1}})")
             .GetComponent<TypingAnimation>();
    typing.Prepare();
    const Task<> whole = typing.PlayAsync();
    // The text has 13 characters without its tags, about 1.3 seconds at 0.1 each: still typing
    // after 1 second, done after 1.7. Counted with the tags it would have 20 and take 2 seconds.
    Wait(1);
    EXPECT_TRUE(typing.IsPlayed());
    Wait(0.7);
    EXPECT_TRUE(whole.IsDone());

    const Task<> cut = typing.PlayAsync();
    // No time passes between the call and the checks, so cancelling must finish the task and show
    // the whole text at once.
    typing.Cancel();
    EXPECT_TRUE(cut.IsDone());
    EXPECT_THAT(ShownTexts(), ElementsAre("Hold the line"));
}

TEST_F(ElementsTest, TheBackKeyHidesTheDialogThatWasShownLast) {
    UIDialog &lower = MakeFrom("{}").AddComponent<UIDialog>(),
             &upper = MakeFrom("{}").AddComponent<UIDialog>();
    lower.Show();
    upper.Show();
    PressBack();
    // One press of the key hides one dialog, so the lower one stays until the second press.
    EXPECT_TRUE(lower.IsActive() && !upper.IsActive());
    PressBack();
    EXPECT_FALSE(lower.IsActive());
}

}  // namespace
}  // namespace zarn
