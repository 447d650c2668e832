/*
 * Plays the opening of chests through the real window, with taps, skips and waits in the test's
 * time, and checks what is shown and which chests are reported as taken. Most tests use a test
 * queue: they announce a notification, wait for the window, tap, and compare Given, which lists
 * the taken chests by their number from 0. Failures on the way are expected as logged errors, and
 * the chest with rewards must still be taken. The last fixture runs against server code instead
 * and checks the player's balance.
 */
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/meta/ads/Installer.h"
#include "client/meta/ads/testing/InstantAdverts.h"
#include "client/meta/chests/ChestOpenLayer.h"
#include "client/meta/chests/Installer.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/meta/testing/MetaTest.h"
#include "client/texts/Localization.h"
#include "platform/scene/Scenes.h"
#include "server/game/Chests.h"
#include "server/game/Rewards.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::chests {
namespace {

using enum ProductItemTypeEnum;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class ChestsTest : public SessionGuiTest {
 protected:
    // The queue is a member with an initializer, so it is set up before this body runs. The advert
    // provider must be bound before it is fetched, and it gets its service before Start.
    ChestsTest() {
        App.Services.Bind<HVAdsProvider>();
        rewards::UseRewards(Scene);
        rewards::UseRewardWindows(Scene);
        ads::UseAds(Scene);
        UseChestOpen(Scene);
        LogOn();
        App.Get<HVAdsProvider>().AddService(std::make_shared<ads::InstantAdverts>());
        Start();
    }

    /// One with so many rewards.
    static Ref<ChestRewardNotification> Chest(int rewards, int type = 2) {
        // The first reward is 250 of the soft currency, the others are five copies each of cards
        // 2, 3 and so on. Chest(3) thus holds the currency and the cards 2 and 3.
        const auto chest = New<ChestRewardNotification>();
        chest->ChestType = server::Content::Standard().Find<ChestType>(type);
        chest->Products = New<Products>();
        for (int i = 0; i < rewards; ++i)
            chest->Products->ProductItems.Add(i == 0 ? New<ProductItem>(CURRENCY, int{Currency::ID_SOFT}, 250)
                                                     : New<ProductItem>(CARD, 1 + i, 5));
        return chest;
    }
    void Announce(const Ref<Message>& chest) { m_queue.Server->Announce(ReactiveRewardTypes::CHEST, chest); }
    const std::vector<int>& Given() const { return m_queue.Server->Given; }
    // Taps a bare point, not a named button, because the Tap button covers the whole window.
    void TapAndWait(double seconds = 2) {
        Tap(Vector2(200, 300));
        Wait(seconds);
    }
    // The wait leaves time for the window to close or for the next chest to begin.
    void Take() {
        Tap("TakeAll");
        Wait(3);
    }

    const queue::TestQueue m_queue{Scene};
};

// Walks through a whole presentation at the pace of a patient player, taking a picture at each
// stage.
TEST_F(ChestsTest, AChestGivesOneRewardAfterTheOther) {
    Announce(Chest(3));
    Wait(0.4);
    LookAt("chest-1-lands");
    // Longer than the 5 seconds of delay and 1 of fading that the hint takes, so the picture shows
    // it.
    Wait(8);
    LookAt("chest-2-waits");
    Tap(Vector2(200, 300));
    Wait(0.5);
    LookAt("chest-3-opens");
    Wait(1);
    LookAt("chest-4-card-comes");
    Wait(2);
    LookAt("chest-5-card");
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("1/3")));
    TapAndWait();
    TapAndWait();
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("3/3")));
    // The last card is not yet the end: one more tap brings up the row, and the button comes with
    // it.
    EXPECT_FALSE(Find("TakeAll"));
    Tap(Vector2(200, 300));
    // Short enough to catch the rewards while they are still arriving.
    Wait(0.55);
    LookAt("chest-6-all-come");
    Wait(2);
    LookAt("chest-7-all");
    // Now the number of the chest among those in the row, no longer the number of the reward.
    EXPECT_THAT(ShownTexts(), Contains("1/1"));
    // Showing all rewards gives nothing yet; that takes a tap on the button.
    EXPECT_THAT(Given(), IsEmpty());
    Tap("TakeAll");
    Wait(0.6);
    LookAt("chest-8-closes");
    Wait(3);
    EXPECT_THAT(Given(), ElementsAre(0));
    EXPECT_FALSE(Find("Preview"));
}

// Each moment falls into a different part of the presentation, so the skip interrupts something
// else each time.
TEST_F(ChestsTest, ASkipLeadsToTheEndFromEverywhere) {
    for (const double moment : {0.1, 1.0, 1.3, 2.5, 3.1}) {
        SCOPED_TRACE(moment);
        Announce(Chest(4));
        Wait(1);
        // Taps every half second until the moment is reached. For 1.3 it taps at 0, 0.5 and 1.0
        // and waits 0.5, 0.5 and then the remaining 0.3.
        for (double time = 0; time < moment; time += 0.5) TapAndWait(std::min(0.5, moment - time));
        Tap("SkipAll");
        Wait(2);
        EXPECT_FALSE(Find("SkipAll"));
        Take();
        EXPECT_FALSE(Find("Preview"));
    }
    // One for each of the five moments: no skip loses a chest or takes it twice.
    EXPECT_EQ(Given().size(), 5u);
}

TEST_F(ChestsTest, ASingleRewardNeedsNoMoreThanItsCard) {
    Announce(Chest(1));
    Wait(1);
    Tap(Vector2(200, 300));
    // Checked without any wait: the button must go with the very tap that opens the chest, as
    // there is nothing left to skip to.
    EXPECT_FALSE(Find("SkipAll"));
    Wait(3);
    LookAt("chest-single");
    EXPECT_FALSE(Find("RewardsCount"));
    Take();
    EXPECT_THAT(Given(), ElementsAre(0));
}

// Both are announced before the first is shown, so the counter reads "1/2" and then "2/2".
TEST_F(ChestsTest, ChestsInARowStayInOneWindow) {
    Announce(Chest(2));
    Announce(Chest(3, 7));
    Wait(1);
    Tap("SkipAll");
    Wait(2);
    EXPECT_THAT(ShownTexts(), Contains("1/2"));
    Take();
    // Three seconds after the first chest was taken, the second has begun and can be skipped.
    EXPECT_TRUE(Find("SkipAll"));
    Tap("SkipAll");
    Wait(2);
    EXPECT_THAT(ShownTexts(), Contains("2/2"));
    Take();
    EXPECT_FALSE(Find("ChestOpenView"));
    EXPECT_THAT(Given(), ElementsAre(0, 1));
}

TEST_F(ChestsTest, AnotherChestThatFailsLeavesNoEmptyWindow) {
    Announce(Chest(2));
    // Has neither a type nor products, so it fails when its turn comes, after the first chest was
    // taken. The window must close then, and only number 0 may be reported.
    Announce(New<ChestRewardNotification>());
    Wait(1);
    Tap("SkipAll");
    Wait(2);
    Take();
    EXPECT_FALSE(Get<ScreenDispatcher>().IsLocationActive(LocationType::ChestOpen));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("data was null")));
    EXPECT_THAT(Given(), ElementsAre(0));
}

// Destroys the stage behind the window's back, so the next tap fails on it. The error is logged,
// and the rewards are shown together so that they can still be taken.
TEST_F(ChestsTest, WhoseCardsCannotComeOutShowsThemAllAtOnce) {
    Announce(Chest(3));
    Wait(1);
    for (const auto* stage : Scenes::Current().Active().GetComponents<ChestModelView>())
        stage->Object().DestroyNow();
    TapAndWait();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ShowNextOrAllRewards")));
    Take();
    EXPECT_THAT(Given(), ElementsAre(0));
}

TEST_F(ChestsTest, AnAdvertThatFailsCanBeWatchedAgain) {
    // Throws from the call itself instead of returning a task that fails, and claims an open
    // session so that it is asked to show the advert.
    struct Broken final : IHVAdsService {
        std::string ServiceId() const override { return "Broken"; }
        void OpenAdSession() override {}
        void CloseAdSession() override {}
        bool HasOpenedAdSession() const override { return true; }
        Task<HVAdShowResult> ShowAdsAsync(HVAdShowParams) override {
            throw InvalidOperationException("broken");
        }
        void Close() override {}
    };
    m_queue.Server->Answer<AdsShownRequest>([](AdsShownRequest&) { return New<AdsShownAnswer>(); });
    auto& provider = App.Get<HVAdsProvider>();
    provider.AddService(std::make_shared<Broken>());
    provider.ChangeAdsService("Broken");
    const auto chest = Chest(4);
    chest->AdsItemsByType.Set(AdsType::CHEST_CARDS, New<ProductItem>(CARD, 3, 4));
    Announce(chest);
    Wait(1);
    Tap("SkipAll");
    Wait(3);
    Tap("WatchAd");
    Wait(1);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("ChestOpenAdsRewardController::ShowAdsAsync:")));
    // Back to the service that the fixture has added. The button must have survived the failure,
    // or the next tap would find nothing.
    provider.ChangeAdsService("Test");
    Tap("WatchAd");
    Wait(3);
    // Only one kind of advert is on offer here, so no other follows once it was watched.
    EXPECT_FALSE(Find("WatchAd"));
}

TEST_F(ChestsTest, AnAdvertThatIsAboutToAppearKeepsTheChestOpen) {
    auto& advert = static_cast<ads::InstantAdverts&>(*App.Get<HVAdsProvider>().CurrentAdsService());
    // With End set, the advert stays unfinished until the test completes it below.
    advert.End.emplace();
    m_queue.Server->Answer<AdsShownRequest>([](AdsShownRequest&) { return New<AdsShownAnswer>(); });
    const auto chest = Chest(4);
    chest->AdsItemsByType.Set(AdsType::CHEST_CARDS, New<ProductItem>(CARD, 3, 4));
    Announce(chest);
    Wait(1);
    Tap("SkipAll");
    Wait(3);
    Tap("WatchAd");
    // Follows at once, with no wait in between, while the advert is still pending.
    Tap("TakeAll");
    Wait(3);
    EXPECT_TRUE(Get<ScreenDispatcher>().IsLocationActive(LocationType::ChestOpen));
    EXPECT_THAT(Given(), IsEmpty());
    advert.End->TrySetResult();
    Wait(4);
    // There was no second tap on "TakeAll": the one made during the advert takes effect when the
    // advert is over.
    EXPECT_THAT(Given(), ElementsAre(0));
}

// The hint and the other reward are both requested before the chest, yet must hold back until it
// is taken.
TEST_F(ChestsTest, WhatComesWithAChestIsPresentedAfterIt) {
    const auto crowns = New<ProductItem>(CURRENCY, int{Currency::ID_SOFT}, 250),
               gems = New<ProductItem>(CURRENCY, int{Currency::ID_HARD}, 12);
    Get<rewards::RewardHintUIService>().ShowRewardHint(List{gems});
    m_queue.Server->Announce(ReactiveRewardTypes::COMMAND_REWARD,
                             New<CommonRewardNotification>(nullptr, New<Products>(List{crowns})));
    Announce(Chest(2));
    Wait(1);
    Tap("SkipAll");
    Wait(2);
    EXPECT_FALSE(Find("CurrencyEffect"));
    Tap("TakeAll");
    std::set<std::string> told;
    // The effects come and go, so the texts are sampled every half second for 10 seconds and
    // gathered in a set. Which of the two comes first does not matter.
    for (int i = 0; i < 20; ++i) {
        Wait(0.5);
        if (Find("CurrencyEffect")) std::ranges::copy(ShownTexts(), std::inserter(told, told.end()));
    }
    EXPECT_THAT(told, testing::IsSupersetOf({"Crowns", "Gems"}));
}

// The two adverts are offered one after the other, which is why the same button name is tapped
// twice. The server must hear of the cards first, then of the gold.
TEST_F(ChestsTest, AdvertsAddCardsAndThenCrowns) {
    std::vector<AdsType> watched;
    m_queue.Server->Answer<AdsShownRequest>([&](AdsShownRequest& request) {
        watched.push_back(request.AdsType);
        return New<AdsShownAnswer>();
    });
    const auto chest = Chest(4);
    chest->AdsItemsByType.Set(AdsType::CHEST_CARDS, New<ProductItem>(CARD, 3, 4));
    chest->AdsItemsByType.Set(AdsType::CHEST_GOLD, New<ProductItem>(CURRENCY, int{Currency::ID_SOFT}, 150));
    Announce(chest);
    Wait(1);
    Tap("SkipAll");
    Wait(3);
    LookAt("chest-advert");
    Tap("WatchAd");
    Wait(3);
    LookAt("chest-advert-2");
    Tap("WatchAd");
    Wait(3);
    LookAt("chest-adverts-watched");
    EXPECT_FALSE(Find("WatchAd"));
    EXPECT_THAT(watched, ElementsAre(AdsType::CHEST_CARDS, AdsType::CHEST_GOLD));
    Take();
    // The adverts add to the chest, they are not taken separately.
    EXPECT_THAT(Given(), ElementsAre(0));
}

// Taps, skips, takes and goes back at random, while more chests keep arriving. The fixed seed
// makes every run draw the same numbers.
TEST_F(ChestsTest, WhateverIsTappedTheChestIsTakenOnce) {
    constexpr int kChests = 8;
    std::mt19937 chance(1);
    int announced = 0;
    for (int taps = 0; std::ssize(Given()) < kChests; ++taps) {
        // Ends the test if the window gets stuck and chests are no longer taken.
        ASSERT_LT(taps, 2000);
        if (announced < kChests && chance() % 10 == 0) {
            // Sizes run from 1 to 4 and types from 1 to 7, so both the single card and the row
            // occur. The eighth chest, with `announced` at 7, has 4 rewards and type 1.
            Announce(Chest(announced % 4 + 1, announced % 7 + 1));
            ++announced;
        }
        // "Tap" is listed three times, so that the cards often come one by one before a skip cuts
        // them short.
        const char* const names[] = {"Tap", "Tap", "Tap", "SkipAll", "TakeAll"};
        const char* const name = names[chance() % 5];
        if (chance() % 10 == 0) {
            PressBack();
        } else if (Find(name)) {
            Tap(name);
        }
        // From 0 to 0.78 seconds: some taps fall into the same moment, others after an animation.
        Wait(0.02 * (chance() % 40));
    }
    Wait(3);
    // Checked after a further wait, so a chest taken twice at the very end would show up as well.
    EXPECT_THAT(Given(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
    EXPECT_FALSE(Get<ScreenDispatcher>().IsLocationActive(LocationType::ChestOpen));
}

TEST_F(ChestsTest, EveryChestHasItsModelAndOneWithoutItShowsItsRewardsAtOnce) {
    for (const Ref<ChestType>& type : server::Content::Standard().All<ChestType>()) {
        if (type->Category != ChestCategoryEnum::FACTION)  // has a window of its own
            EXPECT_FALSE(Get<ChestOpenConfig>().GetChestModelByCategory(*type).empty()) << type->Id;
    }
    const auto chest = Chest(2);
    // A type that the config has no entry for. The lookup throws before there is a stage, and the
    // rewards appear without a tap.
    chest->ChestType = New<ChestType>(99);
    Announce(chest);
    Wait(3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("can't find chest prefab")));
    Take();
    EXPECT_THAT(Given(), ElementsAre(0));
}

// Has no test queue: the reactive rewards are bound directly, and just the way into battle is
// replaced by a test object.
class ChestsAtServerTest : public MetaTest {
 protected:
    ChestsAtServerTest() {
        Scene.Bind<view::IGoToBattleConnector, queue::TestQueue::BattleConnector>();
        Scene.Bind<view::MatchingStateModel>();
        queue::UseReactiveRewards(Scene);
        rewards::UseRewards(Scene);
        ads::UseAds(Scene);
        UseChestOpen(Scene);
        App.Services.Bind<HVAdsProvider>();
        App.Get<HVAdsProvider>().AddService(std::make_shared<ads::InstantAdverts>());
        Start();
    }
    int Crowns() { return Get<PersistentCurrencyRepository>().SoftCurrency().Value(); }
};

TEST_F(ChestsAtServerTest, WhatCameOutAndWhatAdvertsHaveAddedIsThePlayers) {
    constexpr int kChestWithBothAdverts = 3;
    const int before = Crowns();
    AtServer([this] {
        server::PromiseChest(Player.Server, Player.AccountId,
                             *Player.Server.Rules.Find<ChestType>(kChestWithBothAdverts), "gift");
    });
    Wait(1);
    Tap("SkipAll");
    // The wait comes before each tap, since the first button appears with the row and the second
    // after the first advert.
    for (int adverts = 0; adverts < 2; ++adverts) {
        Wait(3);
        Tap("WatchAd");
    }
    Wait(3);
    EXPECT_FALSE(Find("WatchAd"));
    // Both adverts are watched, but the balance moves only when the chest is taken.
    EXPECT_EQ(Crowns(), before);
    Tap("TakeAll");
    Wait(3);
    // At least, not exactly: the chest itself may contain crowns, too.
    EXPECT_GE(Crowns(), before + 250);  // of the second advert alone
}

}  // namespace
}  // namespace zarn::chests
