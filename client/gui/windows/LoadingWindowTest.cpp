#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/windows/UILoadingWindow.h"

namespace zarn {
namespace {

ENUM(TestLoadingStatus, Begun = 10, Nearly = 95, Completed = 100)

const LoadingStateType& LoadingStateTypeOf(TestLoadingStatus) {
    static const LoadingStateType type{"TestLoadingStatus", 1};
    return type;
}

using LoadingWindowTest = GuiTest;

TEST_F(LoadingWindowTest, FollowsTheStatusAndThenFadesAway) {
    Start();
    ClientContext::LoadingStatus().Start(TestLoadingStatus::Begun);
    UILoadingWindow& window =
        GUILoadingWindowHelper::CreateLoadingWindow(UI::Root(), LoadingWindowType::Simple, Scene);
    int shown = 0, closed = 0;
    const Subscription closing = window.OnLoadingWindowClosed.Subscribe([&closed] { ++closed; });
    window.ShowCommon(true, std::make_shared<LoadingWindowProgressCalculator>(), [&shown] { ++shown; });
    Wait(0.5);
    EXPECT_EQ(shown, 0);
    Wait(10);
    EXPECT_EQ(shown, 1);
    EXPECT_THAT(ShownTexts(), testing::Contains(testing::MatchesRegex("Loading [1-7].%")));
    LookAt("start");

    ClientContext::LoadingStatus().SetState(TestLoadingStatus::Completed);
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), testing::Contains("Loading 100%"));
    Wait(1);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(UILoadingWindow::Instance(), nullptr);
}

TEST_F(LoadingWindowTest, TheNextWindowGoesOnWithTheBarAndOneThatOnlyFadesHasNone) {
    Start();
    ClientContext::LoadingStatus().Start(TestLoadingStatus::Begun);
    const auto progress = std::make_shared<LoadingWindowProgressCalculator>();
    for (const TestLoadingStatus status : {TestLoadingStatus::Completed, TestLoadingStatus::Nearly}) {
        UILoadingWindow& window =
            GUILoadingWindowHelper::CreateLoadingWindow(UI::Root(), LoadingWindowType::Simple, Scene);
        window.ShowCommon(false, progress);
        ClientContext::LoadingStatus().SetState(status);
        Wait(0.1);
        EXPECT_THAT(ShownTexts(), testing::Contains("Loading 100%"));
        EXPECT_EQ(window.ShownProgress(), progress);
        window.ForceHide();
    }
    UILoadingWindow& fading =
        GUILoadingWindowHelper::CreateLoadingWindow(UI::Root(), LoadingWindowType::Simple, Scene);
    fading.ShowCommon(false, nullptr);
    fading.Hide();
    Wait(0.1);
    EXPECT_THAT(ShownTexts(), testing::Not(testing::Contains(testing::HasSubstr("%"))));
}

TEST_F(LoadingWindowTest, TheBarCreepsOnWhileTheStatusStallsAndNeverGoesBack) {
    LoadingWindowProgressCalculator calculator(50, 80, Seconds(2), Seconds(4));
    float before = 0;
    for (const int status : {0, 10, 10, 10, 10, 60, 60, 95}) {
        Wait(1);
        const float progress = calculator.Calculate(status);
        EXPECT_GE(progress, before) << status;
        EXPECT_LT(progress, 1);
        before = progress;
    }
    EXPECT_GT(before, 0.8f);
    EXPECT_EQ(calculator.Calculate(100), 1);
}

}  // namespace
}  // namespace zarn
