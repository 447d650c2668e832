#include "client/battle/input/gestures/GestureManager.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <sstream>

#include "platform/tasks/FrameLoop.h"
#include "platform/ui/PointerEvents.h"
#include "platform/window/Screen.h"

namespace zarn::view {
namespace {

struct Recorder final : AbstractGestureHandler {
    void OnStart() override { Heard.push_back("start"); }
    void OnShortTapBegan(const Gesture& gesture) override {
        Heard.push_back(fmt::format("press{}", gesture.TapCount));
    }
    void OnSingleTapBegan(const Gesture&) override { Heard.push_back("single"); }
    void OnLongTapBegan(const Gesture&) override { Heard.push_back("long"); }
    void OnTapDrag(const Gesture&) override { Heard.push_back("drag"); }
    void OnTapEnded(const Gesture&) override { Heard.push_back("end"); }
    void OnPointerDown(const Gesture&, MouseButtonType button) override {
        Heard.push_back(fmt::format("{}", button));
    }

    std::vector<std::string> Heard;
};

/// A story is made of "down POINTER X", "move POINTER X", "up POINTER X" and "wait MILLISECONDS", or "hang
/// MILLISECONDS" for a single frame that long. "mode 2" lets another handler take over, and what that hears
/// stands at the end. "elsewhere POINTER" presses something else, "released POINTER" ends that, and "lost
/// POINTER" is down when the player leaves the game. By "aim 0" something that is aimed at a place is
/// pressed.
std::string HeardOf(const std::string& story) {
    FrameLoop loop(FrameLoop::RealTime::Frames);
    const Screen screen(1000, 500);
    UserInput input;
    Recorder recorder, next;
    GestureManager manager;
    manager.SetActiveGestureHandler(&recorder);
    recorder.Heard.clear();
    manager.SetActiveGestureHandler(&recorder);
    const Subscription clicks = manager.OnClick.Subscribe([&] { recorder.Heard.push_back("click"); });

    std::istringstream words(story + " wait 1000");
    std::string verb;
    for (int number; words >> verb >> number;) {
        PointerEvent event{number};
        if (verb == "mode") manager.SetActiveGestureHandler(&next);
        if (verb == "aim") manager.ExpectAim();
        if (verb == "down" || verb == "move" || verb == "up") words >> event.Position.x;
        if (verb == "down") manager.OnPointerDown(event);
        if (verb == "move") manager.OnDrag(event);
        if (verb == "up") manager.OnPointerUp(event);
        if (verb == "elsewhere") input.PointerDown(number, {900, 400});
        if (verb == "released") input.PointerUp(number, {900, 400});
        event.IsLost = verb == "lost";
        if (event.IsLost) manager.OnPointerUp(event);
        if (verb == "hang") loop.RunFrame(std::chrono::milliseconds(number));
        for (int waited = 0; verb == "wait" && waited < number; waited += 10) {
            loop.RunFrame(std::chrono::milliseconds(10));
            manager.OnUpdate();
        }
    }
    recorder.Heard.insert(recorder.Heard.end(), next.Heard.begin(), next.Heard.end());
    return fmt::format("{}", fmt::join(recorder.Heard, " "));
}

TEST(GestureManager, TellsTapsLongTapsAndDragsApart) {
    const std::pair<const char*, const char*> cases[] = {
        {"down 0 0 wait 50 up 0 0", "press1 end click single"},
        {"down 0 9 up 0 9 wait 100 down 0 20 up 0 20 wait 100 down 0 20 up 0 20",
         "press1 end click press2 end click press3 end click"},
        {"down 0 9 wait 60 up 0 9 wait 260 down 0 9 wait 60 up 0 9",
         "press1 end click single press2 end click"},
        {"down 0 9 up 0 9 hang 450 down 0 9 up 0 9", "press1 end click press2 end click"},
        // The loop's clocks cut a frame off after a third of a second.
        {"down 0 9 up 0 9 hang 333 hang 333 down 0 9 up 0 9", "press1 end click press2 end click"},
        {"down 0 9 up 0 9 wait 450 down 0 9 up 0 9", "press1 end click single press1 end click single"},
        {"down 0 9 up 0 9 wait 50 down 0 300 up 0 300", "press1 end click single press1 end click single"},
        {"down 0 9 wait 350 up 0 9", "press1 end click single"},
        {"down 0 9 move 0 15 wait 900 up 0 15", "press1 long end single"},
        {"down 0 9 wait 900 up 0 9 wait 100 down 0 9 up 0 9",
         "press1 long end click single press2 end click"},
        {"down 0 9 move 0 90 move 0 90 move 0 9 wait 900 up 0 9", "press1 drag drag end"},
        {"down 0 9 elsewhere 1 wait 900 up 0 9", "press1 long end"},
        {"elsewhere 1 wait 50 down 0 9 wait 50 released 1 wait 900 up 0 9", "press1 long end"},
        {"elsewhere 1 wait 50 down 0 9 wait 900 up 0 9", "press1 long end click single"},
        {"down 0 9 elsewhere 1 wait 200 up 0 9", "press1 end click single"},
        {"down 0 9 wait 200 lost 0", "press1 end"},
        {"down 0 9 up 0 9 down 0 9 move 0 90 up 0 90 down 0 90 up 0 90",
         "press1 end click press2 drag end press1 end click single"},
        {"down 0 9 wait 250 down 0 500 up 0 500", "press1 end press2 end click"},
        {"down -1 9 up -1 9", "press1 Left end click single"},
        {"down -2 9 up -2 9", "Right click"},
        {"down -3 9 wait 900 up -3 9", "Middle click"},
        {"down -1 9 up -1 9 down -2 9 move -2 90 up -2 90", "press1 Left end click Right single"},
        {"down -2 9 up -2 9 down -1 9 up -1 9", "Right click press1 Left end click single"},
        {"down 0 9 up 0 9 mode 2 wait 380 down 0 9 up 0 9", "press1 end click start"},
        {"down 0 9 up 0 9 mode 2 wait 220 down 0 9 up 0 9 wait 220 down 0 9 up 0 9",
         "press1 end click click start press1 end single"},
        {"down 0 9 up 0 9 mode 2 wait 100 down 0 9 move 0 25 up 0 25", "press1 end click start"},
        {"down 0 9 up 0 9 mode 2 wait 100 down 0 9 move 0 25 move 0 90 move 0 99 up 0 99",
         "press1 end click start press1 drag drag end"},
        {"aim 0 wait 700 down 0 9 up 0 9 wait 100 down 0 9 up 0 9", "press1 end click press2 end click"},
        {"aim 0 wait 900 down 0 9 up 0 9 wait 200 down 0 9 up 0 9", "press1 end click press2 end click"},
        {"aim 0 wait 700 down 0 9 move 0 90 up 0 90", "press1 drag end"},
        {"aim 0 wait 1000 down 0 9 up 0 9", "press1 end click single"},
        {"aim 0 elsewhere 1 released 1 wait 300 down 0 9 up 0 9", "press1 end click single"},
        {"aim 0 mode 2 wait 300 down 0 9 up 0 9", "click start press1 end single"},
    };
    for (const auto& [story, heard] : cases) EXPECT_EQ(HeardOf(story), heard) << story;
}

TEST(GesturesModel, GivesTheLowestFreeIdAndRefusesASixteenthFinger) {
    GesturesModel model;
    for (int id = 0; id < 15; ++id) EXPECT_EQ(model.AddGestureAndSetAsLast({}), id);
    EXPECT_THROW(model.AddGestureAndSetAsLast({}), GestureManagerException);
    model.RemoveGesture(3);
    EXPECT_THROW(model.GetGesture(3), GestureManagerException);
    EXPECT_EQ(model.AddGestureAndSetAsLast({}), 3);
}

}  // namespace
}  // namespace zarn::view
