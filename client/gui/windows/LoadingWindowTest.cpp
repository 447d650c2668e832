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
    window.ShowCommon(true, UILoadingWindow::Calculator(), [&shown] { ++shown; });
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
