#include "client/gui/layers/Blur.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/Canvas.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::first_mission {
namespace {

class NewPlayerTest : public TestMainScene {
 protected:
    void ComeToTheTerms() {
        Expect("terms notice", [] { return IsInMain() && Find("Accept"); });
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
    Expect("blurred picture behind the terms",
           [] { return Find("Snapshot")->GetComponent<Image>()->Sprite != nullptr; });
    AcceptTerms();
    Expect("way to the battle", [] { return !IsInMain(); });
    EXPECT_EQ(uncoveredFrames, 0);
}

TEST_F(NewPlayerTest, TheMainScreenIsLeftWhereTheMissionIsRefused) {
    ExpectedErrors = testing::StartsWith("MatchingService.HandleHVJoinBattleException");
    RefuseMissions();
    StartClient(&InstallMainScene);
    ComeToTheTerms();
    AcceptTerms();
    ExpectMainScreen();
    Expect("music", [this] { return std::ranges::count(Client->Audio.Playing(), "event:/music/hall") > 0; });
}

}  // namespace
}  // namespace zarn::first_mission
