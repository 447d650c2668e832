/*
 * Plays through the campaign screen by tapping objects found by name, then reads labels, markers
 * and models to see what came of it. Each test begins at the main screen and opens the campaign,
 * because the view and the selected chapter are used from there on. Taps that set off animations
 * are followed by simulated frames, since the map takes no input while its panels move. Three
 * tests follow a player's path; the other two go through the chapter data and hold the maps and
 * the text page against it.
 */
#include "client/gui/testing/Pressable.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/campaign/CampaignController.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/LocalizationSystem.h"
#include "platform/ui/controls/ScrollView.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::campaign {
namespace {

using Ids = LocalizationStringIds;

class CampaignScreenTest : public TestMainScene {
 protected:
    static bool Says(std::string_view words) {
        return std::ranges::any_of(UI::Canvas().Object().GetComponentsInChildren<TextLabel>(),
                                   [words](TextLabel* label) { return label->ParsedText().contains(words); });
    }
    void LookAtAllSizes(std::string_view name) { LookAtScreen(*Client, name); }
    // Runs 2.5 simulated seconds. By the default duration the map moves for 0.8 s, so hiding and
    // showing it in turn fits in. Markers start 0.5 s apart, so the fifth one starts after 2 s.
    void Settle() { Client->Loop.RunFrames(25, Seconds(0.1)); }

    void OpenCampaign() {
        Tap("Campaign");
        Settle();
    }
    // Counts from zero, so index 1 is "Mission2" where the parts are numbered from 1. The view is
    // looked up at each call, so a marker taken before a change of chapter still belongs to the
    // old map.
    const CampaignMissionView& Marker(int index) {
        return *Get<CampaignScreenView>().CurrentChapterView().MissionViews()[index];
    }
    void TapAndWait(SceneObject* object) {
        Tap(object);
        Settle();
    }
    // Writes straight into the progress repository. The mission is an index into the chapter
    // selected at that moment, so a chapter has to be selected first.
    void SetStars(int mission, int stars) {
        const Ref<Chapter>& chapter = Get<CampaignMapModel>().SelectedChapter().Value();
        Get<PersistentMissionsProgressRepository>().SetMissionProgress(chapter->Missions[mission], stars);
    }
    // Adds up the image indices of the stars, which gives a count as long as a gold star shows
    // image 1 and a gray one image 0. Two gold and one gray then make 1 + 1 + 0 = 2.
    int StarsShown(const Component& view) {
        int golden = 0;
        for (StarView* star : view.Object().GetComponentsInChildren<StarView>())
            golden += star->Object().GetComponentInChildren<SwitchableImage>()->Index();
        return golden;
    }
};

TEST_F(CampaignScreenTest, ThePlayerGoesFromTheMapIntoAMissionAndBack) {
    StartAtMainScreen();
    OpenCampaign();
    LookAtAllSizes("campaign");
    EXPECT_TRUE(Says("Trouble at Millbrook") && Says("Destroy the raiders' camp"));
    EXPECT_TRUE(Marker(0).IsSelected() && Marker(1).IsLocked());

    Tap("Start");
    ExpectBattle();
    Surrender();
    OpenCampaign();
    Tap("Back");
    EXPECT_TRUE(Find("Pvp"));
}

TEST_F(CampaignScreenTest, AMissionThatIsRefusedLeavesTheMapAsItWas) {
    ExpectedErrors = testing::StartsWith("MatchingService.HandleHVJoinBattleException");
    RefuseMissions();
    StartAtMainScreen();
    OpenCampaign();
    Tap("Start");
    // The dialog opens some frames after the tap, so the test waits for its button before pressing
    // it.
    Expect("dialog", [] { return Find("button_action") != nullptr; });
    Tap("button_action");
    Settle();
    EXPECT_TRUE(Find("Start") && Find("Switcher"));
    TapAndWait(Find("Left"));
    Tap("Back");
    EXPECT_TRUE(Find("Pvp"));
}

TEST_F(CampaignScreenTest, WhatIsLockedSaysWhyAndWhatIsOpenCanBeChosen) {
    StartAtMainScreen();
    OpenCampaign();
    // A press on a locked marker gives a hint and leaves the model alone, so the first mission
    // stays selected.
    TapAndWait(&Marker(1).Button->Object());
    EXPECT_TRUE(Says(Localized(Ids::COMPLETE_PREVIOUS_MISSION)));
    EXPECT_TRUE(Marker(0).IsSelected());
    TapAndWait(Find("Right"));
    EXPECT_TRUE(Says("Copper II"));

    // Two missions are won, and the rating has risen.
    SetStars(0, 2);
    SetStars(1, 1);
    // Zero stars are not the same as no progress: a marker is locked only when there is no entry
    // at all. This mission is therefore open but not yet won.
    SetStars(2, 0);
    // A copy keeps the other fields of the standing, and the account's own object does not get the
    // new rating.
    const auto standing =
        New<AccountFactionInfo>(*Get<AccountDataSource>().Account()->AccountLightFactionInfo);
    standing->Rating = 200;
    Get<PersistentLeaguesRepository>().SetAccountRating({FactionEnum::LIGHT, standing});
    Tap("Back");
    ExpectMainScreen();
    Settle();  // the marshal congratulates
    // Opening the screen again selects the last available mission and reads the new stars into the
    // markers.
    OpenCampaign();
    EXPECT_TRUE(Marker(2).IsSelected());
    EXPECT_EQ(StarsShown(Marker(0)), 2);
    const Pressable marker{.Name = "Mission1", .Object = &Marker(0).Button->Object()};
    for (const StarView* star : Marker(0).Object().GetComponentsInChildren<StarView>()) {
        const RectTransform& rect = RectOf(*star);
        // A point 45% of the height above the middle lies just inside the upper edge: for a star
        // 100 high, 45 above its center and 5 below the edge. A press there has to reach the
        // marker's button.
        const Vector2 top = rect.LocalRect().Center() + Vector2(0, rect.LocalRect().Height * 0.45f);
        EXPECT_TRUE(marker.IsHitAt(Canvas::LocalToScreen(rect, top))) << star->Object().Name;
    }
    TapAndWait(&Marker(0).Button->Object());
    EXPECT_TRUE(Marker(0).IsSelected() && !Marker(2).IsSelected());
    EXPECT_EQ(StarsShown(*Get<CampaignScreenView>().MissionInfoPanelView), 2);
    LookAtAllSizes("campaign-won");
    TapAndWait(Find("Dot2"));
    EXPECT_TRUE(Says(Localized(Ids::COMPLETE_PREVIOUS_CHAPTER)));
}

TEST_F(CampaignScreenTest, EachMissionOfAChapterHasAPlaceOfItsOwnOnItsMap) {
    StartAtMainScreen();
    OpenCampaign();
    for (const auto& [faction, chapters] : Get<CampaignMapRepository>().AvailableChaptersByFaction()) {
        const auto maps = Get<CampaignScreenView>().ChapterViewsOf(faction);
        // These checks end the test at once, because the loop below uses the same index for
        // chapters and maps.
        ASSERT_EQ(maps.size(), chapters.Count()) << "the maps of Campaign/Screen.json " << EnumText(faction);
        for (int i = 0; i < chapters.Count(); ++i) {
            const int missions = chapters[i]->Missions.Count();
            const auto markers = maps[i]->MissionViews();
            const std::string map =
                "Campaign/" + Localized(chapters[i]->Name) + " needs a Mission and a Road for each";
            // Spare markers are allowed, since the controller hides those that have no mission.
            ASSERT_GE(std::ssize(markers), missions) << map;
            // The controller takes the road by the marker's index, so a map with fewer roads than
            // markers would be read past its end.
            ASSERT_EQ(maps[i]->RoadViews().size(), markers.size()) << map;
            // Two markers at exactly the same point make the second emplace return false. Markers
            // that merely overlap are not noticed.
            std::set<std::pair<float, float>> places;
            for (int mission = 0; mission < missions; ++mission) {
                const Vector2 place = RectOf(*markers[mission]).AnchoredPosition();
                EXPECT_NE(place, Vector2(0)) << map << " with an X and a Y: " << mission + 1;
                EXPECT_TRUE(places.emplace(place.x, place.y).second) << map << " elsewhere: " << mission + 1;
            }
        }
    }
}

/// What does not fit would be cut off above the rewards.
TEST_F(CampaignScreenTest, TheGoalsOfEachMissionFitOnItsPageInEachLanguage) {
    StartAtMainScreen();
    OpenCampaign();
    const CampaignMissionInfoPanelView& page = *Get<CampaignScreenView>().MissionInfoPanelView;
    const ScrollView& text = *page.Object().GetComponentInChildren<ScrollView>();
    auto& languages = Get<PersistentLocalizationRepository>();
    for (const Ref<HolmvikLocale>& language : languages.EnabledLocales()) {
        // The callback writes to this local by reference, so the wait below must see it set before
        // the loop moves on to the next language.
        bool isChosen = false;
        Get<ILocalizationUpdater>().UpdateLocalization(
            languages.GetResourceDescriptionForLocale(*language), [&] { isChosen = true; },
            [](ConnectorStateErrors error) { ADD_FAILURE() << EnumText(error); }, language);
        Expect("language", [&] { return isChosen; });
        for (const auto& [faction, chapters] : Get<CampaignMapRepository>().AvailableChaptersByFaction()) {
            for (const Ref<Chapter>& chapter : chapters) {
                for (const Ref<MissionDescription>& mission : chapter->Missions) {
                    // The texts go directly to the page without selecting the mission, so locked
                    // missions and those of the other faction are measured too.
                    page.Description->SetText(Localized(mission->Desc));
                    page.SetGoals(mission->Goal);
                    // The layout gets a few frames to take in the new texts before the heights are
                    // compared.
                    Client->Loop.RunFrames(3, Seconds(0.1));
                    EXPECT_LE(text.Content().LocalRect().Height, text.Viewport().LocalRect().Height)
                        << Localized(mission->Name);
                }
            }
        }
    }
}

}  // namespace
}  // namespace zarn::campaign
