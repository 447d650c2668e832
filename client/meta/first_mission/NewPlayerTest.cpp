#include "client/battle/entry/loading/SlideShows.h"
#include "client/gui/layers/Blur.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/Canvas.h"
#include "server/game/Player.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::first_mission {
namespace {

using enum view::SlideShowState;

class NewPlayerTest : public TestMainScene {
 protected:
    template <class T>
    T& Get() {
        return *Client->Containers.Root().Resolve<T>();
    }
    void ComeToTheTerms() {
        Expect("terms notice", [] { return IsInMain() && Find("Accept"); });
    }

    /// The test takes the part of whoever shows the slides.
    view::CampaignSlideShowModel& StartWithSlides() {
        StartClient(&InstallMainScene);
        Get<view::CampaignAllSlideShowsConfig>().SlideShows = {{.MissionId = 1}};
        auto& slides = Get<view::CampaignSlideShowModel>();
        Expect("request for slides", [&] { return slides.State().Value() == Loading; });
        return slides;
    }
};

TEST_F(NewPlayerTest, TheMainScreenIsNeverSeenBeforeTheFirstMissionNotEvenBlurred) {
    StartClient(&InstallMainScene);
    int uncoveredFrames = 0;
    bool hasCovered = false;
    const Subscription watching = Client->Loop.Add(FramePoint::LateUpdate, FrameOrder::Last, [&] {
        if (!IsInMain()) return;
        const UILoadingWindow* const window = UILoadingWindow::Instance();
        if (!window || window->Object().GetComponent<CanvasGroup>()->Alpha < 1) ++uncoveredFrames;
        if (!std::exchange(hasCovered, true))
            EXPECT_FALSE(Find("Snapshot")->GetComponent<Image>()->Sprite) << "taken before the window came";
    });
    ComeToTheTerms();
    RunFor(Seconds(1));
    LookAt("terms");
    EXPECT_TRUE(Find("Snapshot")->GetComponent<Image>()->Sprite);
    Tap("Accept");
    Expect("way to the battle", [] { return !IsInMain(); });
    EXPECT_EQ(uncoveredFrames, 0);
}

TEST_F(NewPlayerTest, TheMainScreenIsLeftWhereTheMissionIsRefused) {
    ExpectedErrors = testing::StartsWith("MatchingService.HandleHVJoinBattleException");
    Interfere({.OnMessage = [](server::Connection& connection, Message& message) {
        if (!dynamic_cast<JoinToPveRequest*>(&message)) return false;
        connection.Named->Accept(message);
        connection.Named->Send(
            server::Refusal<JoinToPveAnswer>(JoinToPveAnswer::STATUS_NOT_AVAILABLE_MISSION));
        return true;
    }});
    StartClient(&InstallMainScene);
    ComeToTheTerms();
    Tap("Accept");
    ExpectMainScreen();
}

TEST_F(NewPlayerTest, TheTermsAndTheScenesWaitForTheSlides) {
    view::CampaignSlideShowModel& slides = StartWithSlides();
    Tap("Accept");
    slides.SetSlideShowState(Loaded);
    Expect("showing", [&] { return slides.State().Value() == StartShowing; });
    EXPECT_TRUE(Find("Accept"));
    slides.SetSlideShowState(SlideShowInitialized);
    Expect("end of the terms", [] { return !Find("Accept"); });
    Expect("loaded battle", [&] { return Logged(DebugLevel::Debug).contains("Trying deserialize Battle"); });
    Client->Loop.RunFrames(5, Seconds(0.1));
    EXPECT_TRUE(IsInMain());

    slides.SetSlideShowState(OpeningSlideShowed);
    Expect("loading scene", [] { return !IsInMain(); });
    slides.SetSlideShowState(RequiredSlidesShowed);
    ExpectBattle();
    EXPECT_EQ(slides.State().Value(), ReadyToShowClosingSlide);
}

TEST_F(NewPlayerTest, SlidesThatDoNotLoadHoldTheBattleUpForFifteenSecondsOnly) {
    ExpectedErrors =
        testing::StartsWith("BattleLoadingService::ActivateSlideShow: slide show loaded scene timeout");
    view::CampaignSlideShowModel& slides = StartWithSlides();
    Tap("Accept");
    Expect("loaded battle", [&] { return Logged(DebugLevel::Debug).contains("Trying deserialize Battle"); });
    Client->Loop.RunFrame(Seconds(15));
    EXPECT_EQ(slides.State().Value(), LoadFailed);
    ExpectBattle();
}

}  // namespace
}  // namespace zarn::first_mission
