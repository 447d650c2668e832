/*
 * Tests how the screen dispatcher, the window stack, the sections and the blur work together, by
 * driving a small scene as a player would. The fixture opens a main section and offers a shop
 * section, a shop controller and a blurred window. Sections and the controller write what happens
 * to them into one shared list, so tests can compare the order of calls. Time moves only when a
 * test waits, so a task that is started stays pending until then or until the test completes what
 * it depends on.
 */
#include <nlohmann/json.hpp>

#include "client/app/shell/SceneUtils.h"
#include "client/gui/layers/Blur.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "platform/draw/KeptLayer.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Notes = std::vector<std::string>;

// Registered before any test runs, so that BindWindow can find the template by its name. The title
// "Friends" is the text that later tests look for among the shown ones.
const BuiltInResources::Registration kTestWindow =
    BuiltInResources::Template("TestWindow", [](Transform& parent) -> SceneObject& {
        const auto file = BuiltInResources::Current().Theme().Read(
            R"({"Use": "Window", "OrderedWindowAbstract": {}, "Parts": {"Title": {"RawText": "Friends"}}})");
        return ApplyTemplate(file, "TestWindow", parent, nullptr);
    });

// A blurred window that can be told to go wrong. The flags are read at each opening or closing, so
// a test may change them between visits.
class FriendsWindow final : public ViewWindowLayer<OrderedWindowAbstract> {
 public:
    explicit FriendsWindow(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::Friends,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}) {}
    bool Fails = false, HasNothingToShow = false, FailsToClose = false;

 private:
    void OnOpening(OrderedWindowAbstract&) override {
        if (Fails) throw InvalidOperationException("No friends");
        // Closes from within its own opening, so the dispatcher has to cope with a window that has
        // left the stack before it was made the active layer.
        if (HasNothingToShow) CloseWindow();
    }
    void OnClosing(OrderedWindowAbstract&) override {
        if (FailsToClose) throw InvalidOperationException("No list to put away");
    }
};

// Writes "open" and "close" with its location into the shared notes. A failing section throws
// before it writes, so a failed opening leaves no note.
class NotingSection final : public SectionUILayer {
 public:
    NotingSection(const std::shared_ptr<UILayerStorage>& storage, LocationType location, Notes* notes)
        : SectionUILayer(storage, location), m_notes(*notes) {}
    void Back() override {}
    bool Fails = false;

 private:
    void OpenInternal() override {
        if (Fails) throw InvalidOperationException("Closed for today");
        m_notes.push_back("open " + EnumText(Location()));
    }
    void CloseInternal() override { m_notes.push_back("close " + EnumText(Location())); }

    // The list belongs to the fixture, which has to outlive the section's last closing.
    Notes& m_notes;
};

/// It leaves the windows below it as they are.
class PlainWindow final : public WindowUILayer {
 public:
    PlainWindow(const std::shared_ptr<UILayerStorage>& storage,
                const std::shared_ptr<ScreenDispatcher>& screens, LocationType location)
        : WindowUILayer(storage, screens, {.Location = location}) {}

 private:
    void SetSortingOrder(int) override {}
    void OnEscOrBackPressed() override { CloseWindow(); }
};

// Stands at the same location as the shop section, so the pipeline prepares, opens and closes it
// right after that section.
struct ShopController final : IController, IAsyncPreparable {
    explicit ShopController(Notes* notes) : Noted(*notes) {}
    LocationType Location() const override { return LocationType::Shop; }
    Task<> PrepareAsync(CancellationToken) override {
        Noted.push_back("prepare");
        // The task stays pending until the test sets a result on Prepared. Any test that goes to
        // the shop must do so, or the visit never gets past preparing.
        return Prepared.Task();
    }
    void Open() override { Noted.push_back("open controller"); }
    void Close() override { Noted.push_back("close controller"); }

    Notes& Noted;
    TaskCompletionSource<> Prepared;
};

// Each test starts on the main screen with an empty list of notes.
class LayersTest : public GuiTest {
 protected:
    LayersTest() {
        // A picture over the whole screen gives the blur something to work on.
        MakeFrom(R"({"Use": "Picture", "Margin": 0, "Sprite": "Dawn"})");
        BindWindow<FriendsWindow>(Scene, "TestWindow");
        Scene.BindInterfacesAndSelfTo<ShopController>().WithArguments(&Noted);
        Start();
        Main = Scene.Instantiate<NotingSection>(LocationType::MainScreen, &Noted);
        Shop = Scene.Instantiate<NotingSection>(LocationType::Shop, &Noted);
        GoTo(LocationType::MainScreen);
        // Going to the main screen has already noted its opening, and the tests compare the whole
        // list.
        Noted.clear();
    }
    ScreenDispatcher& Screens() { return Get<ScreenDispatcher>(); }
    LocationType Active() { return Screens().ActiveLocation().Value().first; }
    // Goes to a location and waits long enough for the window to move in. Result() then throws
    // whatever the visit ended with, so an unexpected failure ends the test here.
    void GoTo(LocationType location, ScreenDispatcher::Handlers handlers = {}) {
        const Task<> going = Screens().GoToAsync({location}, std::move(handlers));
        Wait(0.6);
        going.Result();
    }

    Notes Noted;
    std::shared_ptr<NotingSection> Main, Shop;
};

// While the controller prepares, input is blocked and the friends window stays active. The second
// visit to the shop must add no second "prepare" to the notes.
TEST_F(LayersTest, ASectionIsPreparedOnceWithInputBlockedAndThenTakesThePlaceOfAllElse) {
    GoTo(LocationType::Friends);
    const Task<> going = Screens().GoToAsync({LocationType::Shop});
    EXPECT_TRUE(BlockUIService::Blocked());
    EXPECT_EQ(Active(), LocationType::Friends);

    // Lets the pending visit go on. The shop then closes the window as well as the main section
    // before it opens.
    Get<ShopController>().Prepared.TrySetResult();
    Wait(0.1);
    EXPECT_FALSE(BlockUIService::Blocked());
    EXPECT_FALSE(Screens().IsLocationActive(LocationType::Friends));
    GoTo(LocationType::MainScreen);
    GoTo(LocationType::Shop);
    EXPECT_THAT(Noted, ElementsAre("prepare", "close MainScreen", "open Shop", "open controller",
                                   "close Shop", "close controller", "open MainScreen", "close MainScreen",
                                   "open Shop", "open controller"));
}

TEST_F(LayersTest, AWindowClosesInEachOfTheUsualWaysAndTellsWhoWaits) {
    // The close button, the back key, a tap near the corner outside the window, and a call to the
    // dispatcher.
    const std::function<void()> ways[] = {[this] { Tap("Close"); }, [this] { PressBack(); },
                                          [this] { Tap(Vector2(5, 5)); },
                                          [this] { Screens().CloseWindow(LocationType::Friends); }};
    for (const auto& close : ways) {
        const Task<> visit = Screens().GoToAndWaitForCloseAsync({LocationType::Friends}, {});
        Wait(0.6);
        EXPECT_EQ(Active(), LocationType::Friends);
        EXPECT_TRUE(Get<UIBlurPanel>().IsBlurActive());
        // The visit ends with the closing, not with the opening.
        EXPECT_FALSE(visit.IsDone());

        close();
        Wait(0.6);
        EXPECT_TRUE(visit.IsDone());
        EXPECT_EQ(Active(), LocationType::MainScreen);
        EXPECT_THAT(ShownTexts(), IsEmpty());
        EXPECT_FALSE(Get<UIBlurPanel>().IsBlurActive());
        // The root canvas was turned off behind the blur, so it has to be on again after each way
        // of closing.
        EXPECT_TRUE(UI::Canvas().IsEnabled());
    }
}

// The first tap comes during the opening and must do nothing. The second comes after it and must
// close the window.
TEST_F(LayersTest, AWindowTakesPressesOnceItHasOpened) {
    for (const auto animation :
         {OrderedWindowAbstractAnimationType::Both, OrderedWindowAbstractAnimationType::None}) {
        SCOPED_TRACE(EnumText(animation));
        // With None the view's own animation ends at once, and what the visit still waits for is
        // the blur.
        Get<FriendsWindow>().WindowView().OpenAnimationType = animation;
        const Task<> opening = Screens().GoToAsync({LocationType::Friends});
        Wait(0.2);
        Tap("Close");
        // Checked frame by frame, so that a gap in the blocking before the opening has ended would
        // show.
        while (!opening.IsDone()) {
            EXPECT_TRUE(BlockUIService::Blocked());
            Wait(1.0 / 60);
        }
        EXPECT_FALSE(BlockUIService::Blocked());
        EXPECT_TRUE(Get<FriendsWindow>().IsShown());
        Tap("Close");
        Wait(0.6);
        EXPECT_FALSE(Get<FriendsWindow>().IsShown());
    }
}

// The first press falls into the opening and is lost, but it must not keep the next one at the
// same place from being heard.
TEST_F(LayersTest, WhoPressesAButtonBeforeItsWindowHasOpenedIsHeardWithTheNextPress) {
    GoTo(LocationType::Friends);
    // Taken while the window stands still, because the button is elsewhere while the view moves
    // in. The window is then closed and opened afresh.
    const Vector2 close = MiddleOf("Close");
    Screens().CloseWindow(LocationType::Friends);
    Wait(1);
    const Task<> opening = Screens().GoToAsync({LocationType::Friends});
    Wait(0.2);
    // Presses by position and lets go at once, without asking whether the button can be reached.
    const auto press = [&] {
        Press(close);
        Release(close);
    };
    press();
    EXPECT_FALSE(opening.IsDone());
    Wait(0.3);
    EXPECT_TRUE(opening.IsDone());
    press();
    Wait(0.6);
    EXPECT_FALSE(Get<FriendsWindow>().IsShown());
}

// Follows the brightness of one pixel through opening and closing, to catch a flash or a jump back
// in any frame.
TEST_F(LayersTest, TheScreenBehindAWindowDarkensAndBrightensSteadily) {
    Image& behind = *MakeFrom(R"({"Use": "Picture", "Margin": 0, "Sprite": "Plain"})").GetComponent<Image>();
    KeptLayer layer;
    const auto brightness = [&layer] {
        DrawUi(layer);
        // The picture is grey, so one colour channel of a single pixel is enough.
        return static_cast<int>(layer.Pixels().Row(50)[50] & 255);
    };
    const auto watch = [&](int direction) {
        for (int frame = 0, last = brightness(); frame < 40; ++frame) {
            Wait(1.0 / 60);
            const int now = brightness();
            // Allows one step of rounding the wrong way. With direction -1, going from 200 to 201
            // gives -1 and passes, while 200 to 202 gives -2 and fails.
            EXPECT_GE((now - last) * direction, -1) << "in frame " << frame;
            last = now;
        }
    };
    // The second window finds the first one's pictures, and the third one finds none.
    for (const int light : {255, 153, 204}) {
        SCOPED_TRACE(light);
        // For 153 this is 0.6, which has to come back as exactly 153 when the pixel is read.
        const float part = light / 255.0f;
        behind.Color = {part, part, part};
        ASSERT_EQ(brightness(), light);
        const Task<> opening = Screens().GoToAsync({LocationType::Friends});
        watch(-1);
        // At 255 the darkened screen must be below 204, so a blur that does not darken enough
        // fails.
        EXPECT_LT(brightness(), light * 0.8);
        PressBack();
        watch(1);
        EXPECT_EQ(brightness(), light);
        if (light == 153) Scenes::Current().SendLowMemory();
    }
}

// Closing cancels the opening animation, and the cancellation comes out of the visit's first step.
// The waiting caller must still get a normal end, which is why Result() is called: it would throw
// a cancellation.
TEST_F(LayersTest, WhoWaitsForAWindowIsAlsoToldWhenItIsClosedAtOnce) {
    const Task<> visit = Screens().GoToAndWaitForCloseAsync({LocationType::Friends}, {});
    Wait(0.1);
    PressBack();
    Wait(0.6);
    ASSERT_TRUE(visit.IsDone());
    visit.Result();
}

// The dialog is open first and stays above the friends window. Leaving for the shop closes both,
// and that has to end the visit too.
TEST_F(LayersTest, WhoWaitsForAWindowThatWasNeverOnTopIsToldWhenThePlayerLeaves) {
    // Set beforehand, so that going to the shop at the end does not hang in preparing.
    Get<ShopController>().Prepared.TrySetResult();
    Get<IDialogWindowUIService>().ShowConfirmation("Remove Aldric from your friends?", nullptr);
    Wait(0.6);
    const Task<> visit = Screens().GoToAndWaitForCloseAsync({LocationType::Friends}, {});
    Wait(0.6);
    EXPECT_FALSE(visit.IsDone());
    GoTo(LocationType::Shop);
    EXPECT_TRUE(visit.IsDone());
}

// The second visit adds its handler to the first one's instead of replacing it, so one closing
// ends both.
TEST_F(LayersTest, WhoWaitsForAWindowIsToldAlsoWhereOthersHaveGoneThereSince) {
    const Task<> first = Screens().GoToAndWaitForCloseAsync({LocationType::Friends}, {});
    Wait(0.6);
    const Task<> second = Screens().GoToAndWaitForCloseAsync({LocationType::Friends}, {});
    Wait(0.6);
    EXPECT_FALSE(first.IsDone());
    PressBack();
    Wait(0.6);
    EXPECT_TRUE(first.IsDone());
    EXPECT_TRUE(second.IsDone());
}

// Some presses come while the window is still moving out and must not start a second closing.
// Those after it reach the main section, whose Back does nothing.
TEST_F(LayersTest, AWindowClosesHoweverOftenTheBackKeyIsPressed) {
    GoTo(LocationType::Friends);
    for (int press = 0; press < 5; ++press) {
        PressBack();
        Wait(0.2);
    }
    EXPECT_EQ(Active(), LocationType::MainScreen);
}

// Going to a window that is already open moves it to the top. After chat, clan and chat again, one
// press closes chat and leaves the clan window active.
TEST_F(LayersTest, TheBackKeyClosesTheWindowThatWasReachedAgain) {
    const auto chat = Scene.Instantiate<PlainWindow>(LocationType::Chat),
               clan = Scene.Instantiate<PlainWindow>(LocationType::ClanInfoWindow);
    for (const LocationType next : {LocationType::Chat, LocationType::ClanInfoWindow, LocationType::Chat})
        GoTo(next);
    PressBack();
    Wait(0.6);
    EXPECT_FALSE(chat->IsShown());
    EXPECT_EQ(Active(), LocationType::ClanInfoWindow);
}

// The back key leaves the confirmation open, and its cancel button brings back the window below,
// with the blur still on.
TEST_F(LayersTest, ADialogSharesTheStackWithWindows) {
    GoTo(LocationType::Friends);
    LookAt("window");
    Get<IDialogWindowUIService>().ShowConfirmation("Remove Aldric from your friends?", nullptr);
    PressBack();
    Wait(0.6);
    LookAt("confirmation");
    EXPECT_EQ(Active(), LocationType::DialogWindow);

    Tap("button_cancel");
    EXPECT_EQ(Active(), LocationType::Friends);
    EXPECT_TRUE(Get<UIBlurPanel>().IsBlurActive());
}

// The friends window closes while it opens, so the dialog below has to be shown and active again,
// with its text and button.
TEST_F(LayersTest, AWindowThatClosesItselfGivesTheScreenBackToTheOneBelow) {
    Get<IDialogWindowUIService>().Show({ActionDialogButton()}, GUIManagedWindowDepth::CommonWindow,
                                       "Victory");
    Get<FriendsWindow>().HasNothingToShow = true;
    GoTo(LocationType::Friends);
    EXPECT_THAT(ShownTexts(), ElementsAre("Victory", "Continue"));
}

// A window that fails leaves the main section open, while a section that fails has already closed
// it and must send the player back there.
TEST_F(LayersTest, WhatFailsToOpenLeavesThePlayerOnTheMainScreen) {
    Get<ShopController>().Prepared.TrySetResult();
    Get<FriendsWindow>().Fails = Shop->Fails = true;
    for (const LocationType location : {LocationType::Friends, LocationType::Shop}) {
        bool hasFailed = false;
        GoTo(location, {.OnFailed = [&hasFailed] { hasFailed = true; }});
        EXPECT_TRUE(hasFailed);
        // Each failure is logged once and names the location that was asked for.
        EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr(EnumText(location))));
        EXPECT_EQ(Active(), LocationType::MainScreen);
        EXPECT_TRUE(Main->IsShown());
        EXPECT_FALSE(BlockUIService::Blocked());
    }
    // Here the visit itself throws instead of calling OnFailed, and GoTo passes that on through
    // Result().
    EXPECT_THROW(GoTo(LocationType::Arena), HVException);
}

// The second round also throws in closing, after the opening has failed. Even then the visit ends
// and the window counts as closed, so that a later opening works.
TEST_F(LayersTest, WhoWaitsForAWindowThatFailsGoesOnAndTheWindowCanBeOpenedAgain) {
    auto& friends = Get<FriendsWindow>();
    friends.Fails = true;
    for (const bool leavesSomethingBehind : {false, true}) {
        friends.FailsToClose = leavesSomethingBehind;
        const Task<> visit = Screens().GoToAndWaitForCloseAsync({LocationType::Friends}, {});
        Wait(0.6);
        EXPECT_TRUE(visit.IsDone());
        EXPECT_FALSE(friends.IsShown());
        TakeErrors();
    }
    friends.Fails = false;
    GoTo(LocationType::Friends);
    EXPECT_THAT(ShownTexts(), ElementsAre("Friends"));
}

// The view is kept while it is shown, even when memory is asked for, and given up once it is
// hidden. The next visit makes it anew from its template.
TEST_F(LayersTest, AHiddenViewIsGivenUpWhenMemoryRunsLowAndMadeAgain) {
    auto& loader = Get<ViewLoader<OrderedWindowAbstract>>();
    GoTo(LocationType::Friends);
    loader.FreeMemory();
    EXPECT_TRUE(loader.IsWindowCreated());

    PressBack();
    Wait(0.6);
    loader.FreeMemory();
    EXPECT_FALSE(loader.IsWindowCreated());
    GoTo(LocationType::Friends);
    EXPECT_THAT(ShownTexts(), ElementsAre("Friends"));
}

// Raises the event by hand, without unloading the scene, so the layers can still be asked
// afterwards.
TEST_F(LayersTest, EverythingClosesBeforeTheSceneGoes) {
    GoTo(LocationType::Friends);
    SceneUtils::OnScenePreUnloaded.Raise(UI::Root().Object().GetScene());
    EXPECT_FALSE(Get<FriendsWindow>().IsShown());
    EXPECT_FALSE(Main->IsShown());
}

}  // namespace
}  // namespace zarn
