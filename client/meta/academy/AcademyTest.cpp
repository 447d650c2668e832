/*
 * Drives the academy screen by taps and checks which lessons are marked as new, which card is
 * selected and when a lesson can be started. Progress goes straight into the repository through
 * SetStars; the screen is then opened by a tap on the main screen or by Open, and the helpers read
 * the result from the live view. The steps within a test build on one another, because lessons
 * seen or won earlier change what the next opening shows.
 */
#include "client/data/SmallModels.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/academy/AcademyMissionsRepository.h"
#include "client/meta/academy/AcademyScreen.h"
#include "client/meta/testing/TestMainScene.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::academy {
namespace {

class AcademyTest : public TestMainScene {
 protected:
    Ref<MissionDescription> Mission(int index) {
        // The index counts all academy missions, not the cards: with progress for missions 0 and 2
        // there are two cards, and card 1 belongs to mission 2.
        return Get<AcademyMissionsRepository>().AcademyMissions()[index];
    }
    void SetStars(int mission, int stars) {
        // Zero stars are progress too: the mission gets a card as an opened lesson that is not won
        // yet.
        Get<PersistentMissionsProgressRepository>().SetMissionProgress(Mission(mission), stars);
    }
    std::vector<AcademyMissionView*> Cards() { return Get<AcademyScreenView>().MissionViews(); }
    int Selected() { return Get<AcademyScreenView>().ElasticScroll().SelectedIndex(); }
    /// Whether the word can be seen on a card or a tile.
    static bool IsNew(const SceneObject& object) {
        return std::ranges::any_of(object.GetComponentsInChildren<TextLabel>(),
                                   [](TextLabel* label) { return label->Object().Name == "Word"; });
    }
    void Open(std::shared_ptr<const IDataToGo> data = nullptr) {
        TaskUtils::HVForget(Get<ScreenDispatcher>().GoToAsync({LocationType::Academy, std::move(data)}));
        Settle();
    }
};

TEST_F(AcademyTest, ALessonIsNewUntilItHasBeenInTheMiddle) {
    StartAtMainScreen();
    Open();
    // Without progress there are no cards; the notice about locked missions stands in the middle,
    // within 2 pixels, and nothing can be started.
    EXPECT_TRUE(Cards().empty());
    const RectTransform& reason = RectOf(*Get<AcademyScreenView>().LockedMissions);
    EXPECT_NEAR(Canvas::LocalToScreen(reason, reason.LocalRect().Center()).x, Client->Screen.Width() / 2, 2);
    EXPECT_FALSE(Get<AcademyScreenView>().StartButton->Interactive());

    SetStars(0, 1);
    SetStars(2, 0);
    Tap("Back");
    EXPECT_TRUE(IsNew(*Find("Academy")));
    Tap("Academy");
    Settle();
    LookAtScreen(*Client, "academy");
    ASSERT_EQ(Cards().size(), 2);
    EXPECT_EQ(Selected(), 0);
    // The card selected at the opening counts as seen at once, while its neighbour stays new until
    // it is selected itself.
    EXPECT_FALSE(IsNew(Cards()[0]->Object()));
    EXPECT_TRUE(IsNew(Cards()[1]->Object()));

    Tap(&Cards()[1]->MissionButton->Object());
    Settle();
    EXPECT_EQ(Selected(), 1);
    EXPECT_FALSE(IsNew(Cards()[1]->Object()));
    Tap("Back");
    EXPECT_FALSE(IsNew(*Find("Academy")));

    // Nothing is new: the one that is not won comes first, unless another one is asked for.
    Open();
    // Card 0 has one star and card 1 has none, so the opening selects card 1.
    EXPECT_EQ(Selected(), 1);
    Tap("Back");
    // This third lesson gets the last card, index 2, behind missions 0 and 2, which is why asking
    // for mission 1 below selects 2.
    SetStars(1, 0);
    EXPECT_TRUE(IsNew(*Find("Academy")));
    Open(std::make_shared<MissionDataToGo>(Mission(0)->Id));
    EXPECT_EQ(Selected(), 0);
    EXPECT_EQ(Cards().size(), 3);
    Open(std::make_shared<MissionDataToGo>(Mission(1)->Id));
    EXPECT_EQ(Selected(), 2) << "a letter that is read in the academy leads to its lesson, too";
}

TEST_F(AcademyTest, NoMoreLessonsArePromisedToWhoHasAll) {
    StartAtMainScreen();
    SetStars(0, 1);
    Open();
    // The reference is used again after the screen has been left and reopened, so the test relies
    // on the same object being shown both times.
    const SceneObject& promise = Get<AcademyScreenView>().LockedMissions->Object();
    EXPECT_TRUE(promise.IsActive());
    Tap("Back");

    // Mission 0 has its star already, so the loop starts at 1 and leaves no academy mission
    // without progress.
    for (int i = 1; i < Get<AcademyMissionsRepository>().AcademyMissions().Count(); ++i) SetStars(i, 1);
    Open();
    EXPECT_FALSE(promise.IsActive());
    Tap(&Cards().back()->MissionButton->Object());
    Settle();
    EXPECT_EQ(Selected(), std::ssize(Cards()) - 1);
    EXPECT_TRUE(Get<AcademyScreenView>().StartButton->Interactive());
    LookAtScreen(*Client, "academy_with_all_lessons");
}

TEST_F(AcademyTest, OnlyTheServerOpensALesson) {
    StartAtMainScreen();
    // This changes the client's progress alone: the card can be tapped, but the server has not
    // opened the lesson and refuses the start.
    SetStars(0, 0);
    Open();
    ExpectedErrors = testing::StartsWith("MatchingService.HandleHVJoinBattleException");
    Tap("Start");
    Expect("refusal of a lesson that the server has not opened",
           [] { return Find("button_action") != nullptr; });
}

}  // namespace
}  // namespace zarn::academy
