/*
 * Plays the screen of a unit, scroll or building against a test server: tests prepare an account,
 * show an entity, tap named elements and compare texts, model and purse. AtServer changes the
 * account on the server's side. What is done before Start is there when the client begins; later
 * changes have to reach it as news. Wait therefore stands between an action and its check wherever
 * news, an answer or an animation needs time.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/widgets/CostButton.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/upgrade/LevelUp.h"
#include "client/net/messages/RequestRejects.h"
#include "platform/testing/TapAgain.h"
#include "server/content/Loadout.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn::entity {
namespace {

using testing::Contains, testing::HasSubstr, testing::StartsWith;

class UpgradeTest : public ArmySceneTest {
 protected:
    void Show(const Ref<Prototype>& prototype) {
        GoTo(LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(prototype));
        Wait(1);
    }
    // Applies the server's own rule to what Kept() returns, so a level that is merely displayed
    // does not count.
    int Level(const UnitType& unit) { return server::ReachedLevel(Kept(), UpgradeTypeEnum::UNIT, unit.Id); }
    // The counter gives each grant of a test its own label: the three calls in the talent test
    // make cards/1, cards/2 and cards/3.
    void GiveCards(std::string_view card, int count) {
        AtServer([&] {
            const Products cards(List<Ref<ProductItem>>{
                New<ProductItem>(ProductItemTypeEnum::CARD, Rule<CardType>(card)->Id, count)});
            Player.Purse().Grant(cards, fmt::format("cards/{}", ++m_gifts));
        });
    }
    EntityInfoScreenModel& Model() { return Get<EntityInfoScreenModel>(); }

 private:
    int m_gifts = 0;
};

// The bar goes from 20/4 to 16/10: 4 of 20 cards are used, and the next level asks for 10. As 16
// cards would cover that too, they would not stop a second purchase; level 2 and exactly 100
// crowns less show that the second press bought nothing.
TEST_F(UpgradeTest, TwoPressesBuyOneLevelAndThePlayerReadsWhatItHasBrought) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    Start();
    Show(footman);
    const int crowns = Player.Purse().Amount(Currency::ID_SOFT);
    EXPECT_THAT(ShownTexts(), Contains(StartsWith("20/4")));
    Tap("WhatNext");
    EXPECT_THAT(ShownTexts(), Contains("Health"));
    LookAt("upgrade-preview");
    Tap("Scenery");
    EXPECT_FALSE(Find("NextLevel"));

    Tap("Promote");
    Tap("Promote");
    Wait(1.2);
    LookAt("upgrade-vfx");
    Wait(3);
    EXPECT_EQ(Level(*footman), 2);
    EXPECT_EQ(Player.Purse().Amount(Currency::ID_SOFT), crowns - 100);
    EXPECT_TRUE(Model().IsOnUpgradeMajorLvlScreenNow().Value());
    EXPECT_THAT(ShownTexts(), testing::AllOf(Contains("New level"), Contains("Health")));
    LookAt("upgrade-new-level");
    Tap("Continue");
    Wait(1);
    EXPECT_TRUE(Find("RightPanel") && Find("Promote") && !Find("LevelUp"));
    EXPECT_THAT(ShownTexts(), testing::AllOf(Contains(StartsWith("16/10")), Contains("2")));
    LookAt("upgrade-bought");
}

// Reads the same line twice during one animation. If it ended at y = 0, it would have to be below
// -100 after 1.3 s, so a line that simply appears in its place fails.
TEST_F(UpgradeTest, TheLinesOfANewLevelRiseIntoTheirPlaces) {
    Start();
    Show(Rule<UnitType>("Footman"));
    Tap("Promote");
    const auto heightOfFirstLine = [this] {
        const auto& window = Get<EntityInfoView>().Element<EntityInfoNewMajorLvlView>().Object();
        return RectOf(*window.GetComponentInChildren<ArmyEntityInfoScreenDeltaFieldView>())
            .AnchoredPosition()
            .y;
    };
    Wait(1.3);
    const float below = heightOfFirstLine();
    Wait(3);
    EXPECT_LT(below, heightOfFirstLine() - 100);
}

// The purse is empty in both cases, yet Fury asks for experience, so experience is named before
// crowns. Knight asks for crowns first and, once it has 100, for cards.
TEST_F(UpgradeTest, AHintSaysWhatIsMissingFirst) {
    AtServer(
        [&] { Player.Purse().Pay(Currency::ID_SOFT, Player.Purse().Amount(Currency::ID_SOFT), "spent"); });
    Start();
    const std::pair<Ref<Prototype>, const char*> cases[] = {
        {Rule<ScrollType>("Fury"),
         "Play this scroll in battle: each time brings experience. Daily chests and the shop have more "
         "scrolls."},
        {Rule<UnitType>("Knight"), "You need more crowns. Battles, quests and chests bring them."},
    };
    for (const auto& [prototype, hint] : cases) {
        Show(prototype);
        Tap("Promote");
        EXPECT_THAT(ShownTexts(), Contains(hint));
        Tap("Scenery");
    }
    Give(Currency::ID_SOFT, 100);
    Wait(1);
    Tap("Promote");
    EXPECT_THAT(ShownTexts(),
                Contains("You need more cards. Chests and the shop have them, and victories bring some."));
}

// Footman's upgrade costs 100 crowns, so the purse goes 0, 100, 0 and the arrow's alpha 0, 1, 0.
TEST_F(UpgradeTest, TheArrowPointsToWhatThePlayerCanPay) {
    const int crowns = Player.Purse().Amount(Currency::ID_SOFT);
    AtServer([&] { Player.Purse().Pay(Currency::ID_SOFT, crowns, "spent"); });
    Start();
    Show(Rule<UnitType>("Footman"));
    const auto arrow = [] { return Find("CanUpgrade")->GetComponent<CanvasGroup>()->Alpha; };
    EXPECT_EQ(arrow(), 0);
    Give(Currency::ID_SOFT, 100);
    Wait(1);
    EXPECT_EQ(arrow(), 1);
    Tap("Promote");
    Wait(4);
    Tap("Continue");
    Wait(1);
    EXPECT_EQ(arrow(), 0) << "the crowns are gone";
}

// Show is not called again, so the open screen has to follow the purse by itself.
TEST_F(UpgradeTest, TheButtonKnowsThePurseAsItIsNow) {
    Start();
    Show(Rule<UnitType>("Footman"));
    const auto isLit = [] {
        return Find("Promote")->GetComponent<CostButtonView>()->UpgradeButton().Interactive();
    };
    EXPECT_TRUE(isLit());
    const int crowns = Player.Purse().Amount(Currency::ID_SOFT);
    AtServer([&] { Player.Purse().Pay(Currency::ID_SOFT, crowns, "spent"); });
    Wait(1);
    EXPECT_FALSE(isLit());
    Give(Currency::ID_SOFT, 100);
    Wait(1);
    EXPECT_TRUE(isLit());
}

// Opens and closes the window through the model 0.1 s apart. The 2 s afterwards give a late step
// of the opening time to hide the button, which would fail the test.
TEST_F(UpgradeTest, WhoGoesOnAtOnceKeepsTheButton) {
    Start();
    Show(Rule<UnitType>("Footman"));
    Model().SetUpgradeMajorLvlScreenVisibleStatus(true);
    Wait(0.1);
    Model().SetUpgradeMajorLvlScreenVisibleStatus(false);
    Wait(2);
    EXPECT_TRUE(Find("Promote"));
}

// Hands the news straight to the client's repository, without the server. No Wait follows, so the
// shine has to appear at once.
TEST_F(UpgradeTest, AFullBarOfExperienceShines) {
    const Ref<ScrollType> fury = Rule<ScrollType>("Fury");
    Start();
    Show(fury);
    EXPECT_FALSE(Find("ExperienceShine"));
    SetAccountScrollXp news;
    news.ScrollId = fury->Id;
    news.ScrollXp = 100'000;
    Get<PersistentAccountScrollsRepository>().OnSetScrollsXp(news);
    EXPECT_TRUE(Find("ExperienceShine"));
}

TEST_F(UpgradeTest, TheSmallPanelOfANewLevelComesAndGoesByItself) {
    Start();
    auto& panel = Make<EntityInfoNewMinorLvlView>("Entity/MinorLevelUp");
    panel.ConstructPanel({{.Name = "Life", .Value = "120"}, {.Name = "Damage", .Value = "15"}});
    panel.PrepareToAnimate();
    panel.Show();
    panel.AnimateAndHidePanelAsync({});
    Wait(2);
    GuiTest::LookAt("small level up");  // its words are the test's
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Life", "Damage"}));
    EXPECT_GT(RectOf(*Find("Panel")).LocalRect().Height, 2 * 60);
    // With the 2 s before, this makes 5 s, by which time the panel must have switched itself off.
    Wait(3);
    EXPECT_FALSE(panel.Object().IsActive());
}

// Cards and crowns are given in plenty, so what stops the climb at level 5 is the league, as the
// hint says.
TEST_F(UpgradeTest, OneLevelFollowsTheOtherUntilALeagueIsMissing) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    GiveCards("FootmanCard", 1000);
    Give(Currency::ID_SOFT, 100000);
    Start();
    Show(footman);
    for (int level = 2; level <= 5; ++level) {
        Tap("Promote");
        Wait(4);
        Tap("Continue");
        Wait(1);
        EXPECT_EQ(Level(*footman), level);
    }
    Tap("Promote");
    EXPECT_EQ(Level(*footman), 5);
    EXPECT_THAT(ShownTexts(), Contains("Opens at: Silver League (Light)"));
}

// Each owner is bought with a single talent and must show and charge the same reduced price.
// Footman pays 98, 2 less than the 100 of the first test. The four prices add up to 735, so the
// 1000 crowns granted beforehand cover them.
TEST_F(UpgradeTest, TheDiscountOfATalentIsShownAndPaid) {
    const server::Content& rules = Player.Server.Rules;
    const auto research = [&](std::string_view onlyCell) {
        AtServer([&] {
            const Ref<AccountTalents>& talents = Player.Account().AccountTalents;
            // Replaces the whole list, so the talent of the case before no longer counts.
            talents->FinishedElements = {rules.IdOf<MilestoneElement>(onlyCell)};
            const auto news = New<SetAccountTalents>();
            news->AccountTalents = talents;
            Player.Tell(news);
        });
        Wait(0.1);  // for the news
    };
    const Ref<ScrollType> fury = Rule<ScrollType>("Fury");
    AtServer([&] {
        Account& account = Player.Account();
        account.AccountLightFactionInfo->Division =
            rules.Find<Division>(Division::START_DIVISION_LIGHT_ID + 2);
        account.Scrolls->ScrollXp.Set(fury, 10);
    });
    for (const char* const card : {"FootmanCard", "PaladinCard", "KeepCard"}) GiveCards(card, 10);
    Give(Currency::ID_SCROLL_BOOK, 10);
    Give(Currency::ID_SOFT, 1000);
    Start();
    const struct {
        Ref<Prototype> Owner;
        const char* Talent;
        int Price;
    } cases[] = {{Rule<UnitType>("Footman"), "DrillYard1", 98},
                 {Rule<UnitType>("Paladin"), "RoyalTutors1", 294},
                 {Rule<BuildingType>("Keep"), "MasonsGuild1", 147},
                 {fury, "Scriptorium1", 196}};
    for (const auto& [owner, talent, price] : cases) {
        research(talent);
        Show(owner);
        EXPECT_THAT(ShownTexts(), Contains(HasSubstr(std::to_string(price)))) << talent;
        const int crowns = Player.Purse().Amount(Currency::ID_SOFT);
        Tap("Promote");
        Wait(4);
        EXPECT_EQ(crowns - Player.Purse().Amount(Currency::ID_SOFT), price) << talent;
        Tap("Continue");
        Wait(1);
    }
}

// Leaves without Continue. On return the window of the new level must be gone and the ordinary
// buttons there.
TEST_F(UpgradeTest, WhoLeavesHasReadOfTheNewLevel) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    Start();
    Show(footman);
    Tap("Promote");
    Wait(1);
    EXPECT_TRUE(Find("LevelUp"));
    GoTo(LocationType::Army);
    EXPECT_TRUE(Find("Back"));
    Show(footman);
    EXPECT_TRUE(!Find("LevelUp") && Find("Promote") && Find("FullScreen") && Find("Next"));
}

// Clears the balance directly rather than by Pay, so the client still offers the purchase and
// sends it. The refusal must leave one error, the general message and level 1.
TEST_F(UpgradeTest, ARefusalIsToldAndChangesNothing) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    Start();
    Show(footman);
    // The client does not hear of it.
    AtServer([&] { Player.Account().Balance->Currency.Clear(); });
    Tap("Promote");
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Something went wrong. Please try again."));
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
    EXPECT_FALSE(Model().IsOnUpgradeMajorLvlScreenNow().Value());
    EXPECT_EQ(Level(*footman), 1);
}

TEST_F(UpgradeTest, TheArrowsLeadThroughTheArmyAndBuyWhatIsShown) {
    Start();
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    Show(footman);
    const Ref<Prototype> first = Model().Selection().Value().Prototype;
    Tap("Next");
    Tap("Previous");
    Wait(1.5);
    EXPECT_EQ(Model().Selection().Value().Prototype, first);
    Tap("Next");
    const Ref<Prototype> next = Model().Selection().Value().Prototype;
    EXPECT_NE(next, first);
    Wait(0.1);  // the button of the one before is still to be seen
    // The next entity may have no button. If one can be pressed, it must not buy the footman shown
    // before.
    if (Find("Promote")) Tap("Promote");
    Wait(1);
    EXPECT_EQ(Level(*footman), 1);
}

// Two steps get only 0.25 s each and the third 1.5 s to settle. What an earlier step has begun
// must not take the button from the last one.
TEST_F(UpgradeTest, WhoGoesOnQuicklyCanBuyWhatComesLast) {
    Start();
    Show(Rule<UnitType>("Footman"));
    for (const double pause : {0.25, 0.25, 1.5}) {
        Tap("Next");
        Wait(pause);
    }
    EXPECT_TRUE(Find("Promote"));
}

// The grade is read right after the tap; the second that follows is for the picture. Farm must
// then show none of the grade buttons that Keep had.
TEST_F(UpgradeTest, TheLevelsOfABuildingCanBeLookedAt) {
    Start();
    Show(Rule<BuildingType>("Keep"));
    Tap("Grade3");
    EXPECT_EQ(Model().Selection().Value().Grade, GradeIndex::_3);
    Wait(1);
    LookAt("upgrade-grades");
    Show(Rule<BuildingType>("Farm"));
    EXPECT_FALSE(Find("Grade1"));
}

TEST_F(UpgradeTest, WhatIsLockedSaysWhereItComesFrom) {
    Start();
    Show(Rule<UnitType>("Champion"));
    EXPECT_FALSE(Find("Promote"));
    EXPECT_THAT(ShownTexts(), Contains("Unlocked by league"));
    LookAt("upgrade-locked");
    Show(Rule<ScrollType>("Meteor"));
    EXPECT_THAT(ShownTexts(), Contains("Found in chests"));
}

// If the second press, 0.2 s after the first, were followed, the selection would be back at the
// necromancer.
TEST_F(UpgradeTest, AMasterAndItsPuppetLeadToEachOther) {
    const Ref<UnitType> necromancer = Rule<UnitType>("Necromancer"), skeleton = Rule<UnitType>("Skeleton");
    Start();
    Show(necromancer);
    Tap("Related");
    Wait(0.2);
    TapAgain();
    EXPECT_EQ(Model().Selection().Value().Prototype->Id, skeleton->Id);
    Wait(1);
    EXPECT_FALSE(Find("Promote"));
    Tap("Related");
    EXPECT_EQ(Model().Selection().Value().Prototype->Id, necromancer->Id);
}

}  // namespace
}  // namespace zarn::entity
