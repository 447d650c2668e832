/*
 * Tests the slide shows that run while a campaign battle is being entered. Some tests drive a
 * whole client: one skips through the slides into the battle, one has a show that cannot be
 * loaded, and one ends in the middle of the opening. The last test starts no show but goes through
 * the configured ones and checks the order of their clips and the presence of their pictures.
 * State is read from the slide show model, and pictures and buttons are looked up on the screen.
 */
#include "client/battle/entry/loading/SlideShowView.h"
#include "client/battle/entry/loading/SlideShows.h"
#include "client/gui/BindSettings.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/audio/AudioEngine.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::campaign {
namespace {

using enum view::ControlElementType;
using enum view::SlideShowState;

class SlideShowTest : public TestMainScene {
 protected:
    /// The first mission gets slides, and is begun.
    void BeginWithSlides(const char* slideShow) {
        StartClient(&InstallMainScene);
        m_slides = Client->Containers.Root().Resolve<view::CampaignSlideShowModel>();
        // The configured shows are replaced before AcceptTerms lets the client go on, so the
        // mission already finds this slide show when it begins.
        Client->Containers.Root().Resolve<view::CampaignAllSlideShowsConfig>()->SlideShows = {
            {.MissionId = 1, .CampaignSlideShow = slideShow}};
        AcceptTerms();
    }
    view::SlideShowState State() const { return m_slides->State().Value(); }

 private:
    std::shared_ptr<view::CampaignSlideShowModel> m_slides;
};

TEST_F(SlideShowTest, SlidesCoverTheWayIntoTheBattleAndCanBeSkipped) {
    BeginWithSlides("Slides/Flight");
    Expect("first slide", [this] { return State() == OpeningSlideShowed && FindOnSlides("Slide1"); });
    const auto hasMusic = [] {
        // Exactly one, so music started a second time by a later slide would fail the test as
        // well.
        return std::ranges::count(AudioEngine::Current().Playing(), "event:/music/suspense") == 1;
    };
    Expect("music", hasMusic);
    Client->Loop.RunFrames(20, Seconds(0.1));
    LookAtScreen(*Client, "slide");
    // The first two presses of Skip lead to Slide2 and Slide3. The third, after the loop, ends the
    // slides.
    for (const char* next : {"Slide2", "Slide3"}) {
        Tap(FindOnSlides("Skip"));
        Expect(next, [&] { return FindOnSlides(next) != nullptr; });
        EXPECT_TRUE(hasMusic());
        Client->Loop.RunFrames(20, Seconds(0.1));
    }
    Tap(FindOnSlides("Skip"));
    // Compares by the order of the enumerators, so a state declared after RequiredSlidesShowed
    // passes too.
    EXPECT_GE(State(), RequiredSlidesShowed);
    Expect("battle without slides", [this] { return State() == None; });
    EXPECT_FALSE(FindOnSlides("Skip"));
    ExpectBattle();
    // Waited for and not checked at once, as the music may outlast the slides.
    Expect("end of its music", [&] { return !hasMusic(); });
}

TEST_F(SlideShowTest, SlidesThatCannotBeLoadedHoldNothingUp) {
    // Set before the start, because the failed load is reported while the client is on its way
    // into the battle.
    ExpectedErrors = testing::HasSubstr("CampaignSlideShowController::LoadSlideShowAsync");
    BeginWithSlides("Slides/Missing");
    ExpectBattle();
    EXPECT_EQ(State(), None);
}

// Drives the model by hand through Loading and StartShowing, and stops after two frames. The test
// then ends in SlideShowInitialized, so the client is torn down with the show unfinished.
TEST_F(SlideShowTest, TheGameMayBeClosedDuringTheOpening) {
    StartClient();
    const auto slides = Client->Containers.Root().Resolve<view::CampaignSlideShowModel>();
    slides->MissionDescription = New<MissionDescription>();
    slides->MissionDescription->Id = 2;
    slides->SetSlideShowState(Loading);
    Expect("slides", [&] { return slides->State().Value() == Loaded; });
    slides->SetSlideShowState(StartShowing);
    Client->Loop.RunFrames(2, Seconds(0.1));
    EXPECT_EQ(slides->State().Value(), SlideShowInitialized);
}

TEST_F(SlideShowTest, EachShowHasItsPartsInOrderAndItsPictures) {
    StartClient();
    for (const view::SlideShowData& data : LoadSettings<view::CampaignAllSlideShowsConfig>()->SlideShows) {
        const SceneObject* const show = BuiltInResources::Current().LoadTemplate(data.CampaignSlideShow);
        ASSERT_TRUE(show) << data.CampaignSlideShow;
        std::vector<view::SlideShowClip> clips = show->GetComponent<view::CampaignSlideShowView>()->Clips();
        // Stable, so clips with the same Start keep the order they have in the show.
        std::ranges::stable_sort(clips, {}, &view::SlideShowClip::Start);
        std::vector<view::ControlElementType> order;
        for (const view::SlideShowClip& clip : clips) {
            if (clip.Type == Picture)
                EXPECT_FALSE(
                    PartsNamed<SceneObject>(*show->GetComponent<view::CampaignSlideShowView>(), clip.Target)
                        .empty());
            // Neighbouring slides count as one, and types declared after Closing are left out.
            // Opening, Slide, Slide, Loop, Closing thus becomes Opening, Slide, Loop, Closing.
            if (clip.Type <= Closing && (clip.Type != Slide || order.back() != Slide))
                order.push_back(clip.Type);
        }
        EXPECT_THAT(order, testing::ElementsAre(Opening, Slide, Loop, Closing)) << data.CampaignSlideShow;
    }
}

}  // namespace
}  // namespace zarn::campaign
