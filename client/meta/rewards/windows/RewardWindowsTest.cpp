/*
 * Tests the windows that show received rewards, the preview of a chest and the info on single
 * items, in a session whose server answers from the fixture. A test opens a window, lets time
 * pass, taps or goes back, and then checks the texts, the cards and the answers. Follow gathers
 * the results of window tasks in m_answers, and each request for a chest's contents leaves its id
 * in m_askedFor; m_chest and m_status decide what the server replies. The merging of chest lines
 * is tested first, without any GUI.
 */
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/queue/testing/TestRewardServer.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/rewards/ItemSpecificInfo.h"
#include "client/meta/rewards/windows/ChestPreview.h"
#include "client/meta/rewards/windows/RewardsWindow.h"
#include "client/meta/testing/TestSessionScreen.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::rewards {
namespace {

using enum UIDialogWindowResult;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using Lines = ChestPreviewCardsMerger::Lines;

// Prob counts in thousandths: the tests expect 1000 to be shown as 100%.
Ref<ChestItem> LineOf(ChestItemTypeEnum type, int typeId, int prob, int slot, int from = 1, int to = 1) {
    const auto item = New<ChestItem>();
    item->Type = type;
    item->TypeId = typeId;
    item->Prob = prob;
    item->Slot = slot;
    item->ValueMin = from;
    item->ValueMax = to;
    return item;
}
Ref<ChestItem> Card(int id, int prob, int slot, int from = 1, int to = 1) {
    return LineOf(ChestItemTypeEnum::CARD, id, prob, slot, from, to);
}
Ref<ChestItem> Money(int id, int prob, int slot, int from = 1, int to = 1) {
    return LineOf(ChestItemTypeEnum::CURRENCY, id, prob, slot, from, to);
}

// Puts the lines into one string, such as "5:70%x1-1 ", so that a single comparison covers ids,
// chances, ranges and their order. Each line ends with a space, the last one too.
std::string Describe(const Lines& lines) {
    std::string text;
    for (const auto& line : lines)
        text +=
            fmt::format("{}:{}%x{}-{} ", line.ChestItem->TypeId, line.Chance(), line.ValueMin, line.ValueMax);
    return text;
}

TEST(ChestLinesTest, WhatStandsInSeveralSlotsIsOneLine) {
    const auto merge = [](const std::vector<Ref<ChestItem>>& items) {
        return Describe(ChestPreviewCardsMerger::MergeNonUniqueChestItems(Lines(items.begin(), items.end())));
    };
    const auto gold = Money(Currency::ID_SOFT, 1000, 2, 50, 90);
    // Two cards in different slots become one line under the first id. The chance is the mean over
    // the two slots, (800 + 400) / 2 = 600 or 60%, and the range spans both: from 1, the lower
    // minimum, to 4, the higher maximum.
    EXPECT_EQ(merge({Card(191, 800, 0, 2, 4), Card(192, 400, 1, 1, 3), gold}), "191:60%x1-4 2:100%x50-90 ");
    // These two share a slot and stay apart, each with its own 50%.
    EXPECT_EQ(merge({Card(191, 500, 0), Card(291, 500, 0), gold}), "191:50%x1-1 291:50%x1-1 2:100%x50-90 ");
    // The mean of 125 and 145 is 135, thus 13.5%, which is shown rounded as 14%.
    EXPECT_EQ(merge({Card(5, 125, 0), Card(5, 145, 1), gold}), "5:14%x1-1 2:100%x50-90 ");
    // Within one slot the chances of the same card add up: 300 + 400 = 700. Compare the case
    // above, where different slots give a mean.
    EXPECT_EQ(merge({Card(5, 300, 0), Card(5, 400, 0)}), "5:70%x1-1 ");
    EXPECT_EQ(merge({Card(5, 600, 0), Card(5, 600, 1), gold, Card(7, 1000, 3)}),
              "5:60%x1-1 2:100%x50-90 7:100%x1-1 ")
        << "it cannot be in the last slot";
}

class RewardWindowsTest : public SessionGuiTest {
 protected:
    // The server is bound before the session logs on and starts.
    RewardWindowsTest() {
        Scene.Bind<net::IServerMessagesService>().FromInstance(m_server);
        UseRewards(Scene);
        UseUniversalWindows(Scene);
        LogOn();
        Start();
        // The answer is put together anew for every request, so a test may change m_chest or
        // m_status at any time before it asks. The id is noted first, so refused requests count as
        // well.
        m_server->Answer<ChestRewardInfoRequest>([this](ChestRewardInfoRequest& request) {
            m_askedFor.push_back(request.ChestId);
            const auto answer = New<ChestRewardInfoAnswer>(m_chest);
            answer->Status = m_status;
            return answer;
        });
        MakeFrom(R"({"Use": "Picture", "Margin": 0, "Sprite": "Dawn"})");
    }

    void Follow(Task<UIDialogWindowResult> answer) {
        // The fixture and the task are passed as parameters and not captured: a coroutine keeps
        // its parameters, while the lambda object is gone as soon as this statement ends. Answers
        // are added in the order in which the windows end, not in which they open.
        Forget([](RewardWindowsTest& test, Task<UIDialogWindowResult> of) -> Task<> {
            test.m_answers.push_back(co_await of);
        }(*this, std::move(answer)));
        Wait(1);
    }
    // Each amount becomes an item of soft currency, so the number of amounts is the number of
    // cards to expect.
    void ShowRewards(std::initializer_list<int> amounts, CancellationToken token = {}) {
        List<Ref<ProductItem>> items{Present};
        for (const int amount : amounts)
            items.Add(New<ProductItem>(ProductItemTypeEnum::CURRENCY, Currency::ID_SOFT, amount));
        Follow(Get<UniversalRewardsWindow>().ShowWindowAsync(items, CommonRewardSource::Other,
                                                             LocalizationStringIds::REWARDS_RECEIVED,
                                                             LocalizationStringIds::CONTINUE, true, token));
    }
    // Every call makes a new ProductItem, so a test may alter the one it got without touching
    // another's.
    UniversalChestPreviewWindowArgs Chest() const {
        return {.Chest = {New<ProductItem>(ProductItemTypeEnum::CHEST, Session.Meta->ChestTypes[0]->Id, 1)}};
    }
    // Counts on the whole canvas, whichever window holds the cards. Zero therefore also shows that
    // a closed window has left none behind.
    int CardCount() const {
        return UI::Canvas().Object().GetComponentsInChildren<UIMainCommonRewardView>().size();
    }

    const std::shared_ptr<queue::TestRewardServer> m_server = std::make_shared<queue::TestRewardServer>();
    std::vector<int> m_askedFor;
    int m_status = 0;
    // The lines lie in three slots, 0 to 2. The money is alone in slot 0 with 1000, which gives
    // the "100%" and "100-250" that the chest test looks for.
    List<Ref<ChestItem>> m_chest{Money(Currency::ID_SOFT, 1000, 0, 100, 250),
                                 Card(1, 400, 1, 2, 6),
                                 Card(2, 350, 1, 2, 6),
                                 Card(3, 200, 1, 1, 3),
                                 Card(5, 400, 2, 2, 6),
                                 Card(6, 50, 2),
                                 Card(7, 550, 2, 1, 3)};
    std::vector<UIDialogWindowResult> m_answers;
};

TEST_F(RewardWindowsTest, TheButtonAcceptsAndAllElseCancels) {
    ShowRewards({500, 20, 12500});
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"Rewards collected", "Continue"}));
    EXPECT_EQ(CardCount(), 3);
    LookAt("received");
    Tap("Ok");
    Wait(1);
    ShowRewards({1, 2, 3, 4, 5, 6, 7, 8, 9});
    // Of nine rewards, four are only counted, so five are in view.
    EXPECT_THAT(ShownTexts(), Contains("+4"));
    LookAt("received-many");
    PressBack();
    Wait(1);
    CancellationTokenSource caller;
    ShowRewards({7}, caller.Token());
    // The third way to close: no input from the player, just the caller's token. It answers Cancel
    // like the back button.
    caller.Cancel();
    Wait(1);
    EXPECT_THAT(m_answers, ElementsAre(Ok, Cancel, Cancel));
    EXPECT_EQ(CardCount(), 0);
}

TEST_F(RewardWindowsTest, NewRewardsTakeThePlaceOfThoseThatAreShown) {
    ShowRewards({500, 20});
    // Opened while the first window still stands. The first one must end with Cancel and give up
    // its two cards, which is why one card is counted below and not three.
    ShowRewards({3});
    Wait(1);
    EXPECT_THAT(m_answers, ElementsAre(Cancel));
    EXPECT_EQ(CardCount(), 1);
    // Closing from outside, by the location of the window, also has to finish the waiting task.
    Get<ScreenDispatcher>().CloseWindow(LocationType::UniversalReward);
    Wait(1);
    EXPECT_THAT(m_answers, ElementsAre(Cancel, Cancel));
    EXPECT_EQ(CardCount(), 0);
}

TEST_F(RewardWindowsTest, WhatHasComeInIsShownInTheUsualOrder) {
    auto& window = Get<UniversalRewardsWindow>();
    // Null products end the task at once, with no window to wait for.
    EXPECT_TRUE(window.HandleProductsAsync(nullptr, {}).IsDone());
    const auto gems = New<ProductItem>(ProductItemTypeEnum::CURRENCY, int{Currency::ID_HARD}, 5);
    // The card is given first and the currency second; the window is expected to show them the
    // other way round, which proves the sorting.
    const Task<> shown = window.HandleProductsAsync(
        New<Products>(List{New<ProductItem>(ProductItemTypeEnum::CARD, 2, 3), gems}), {});
    Wait(1);
    std::vector<std::string> cards;
    for (const auto* card : UI::Canvas().Object().GetComponentsInChildren<UIMainCommonRewardView>())
        cards.push_back(card->Object().Name);
    EXPECT_THAT(cards, ElementsAre("item_currency_3", "item_card_2"));
    // The task lasts as long as the window, and is done only after the tap below.
    EXPECT_FALSE(shown.IsDone());
    Tap("Ok");
    Wait(1);
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(RewardWindowsTest, AChestTellsItsContentsAndAsksTheServerOnceForEachArmy) {
    auto chest = Chest();
    chest.Chest.CurrentRewardLeague = Session.Meta->Leagues[0];
    chest.Chest.LeagueDefinitionState = LeagueDefinitionState::LeagueDefined;
    chest.CostButton =
        CostButtonArgs{.Prices = {{CostCurrencyType::Crystals, "40"}}, .EnableShopBehavior = true};
    Follow(Get<UniversalChestPreviewUIService>().RequestWindowShow(chest));
    EXPECT_THAT(ShownTexts(), IsSupersetOf({"Wooden Chest", "100%", "100-250", "Rewards: 3"}));
    LookAt("chest");
    Tap("Buy");
    Wait(1);

    // The same chest is shown again by another way, this time only to look at, so there is no
    // button to buy. The count of one request below shows that the first answer was used again.
    Get<UniversalRewardInfoShowUtil>().ShowInfoForProductItem(chest.Chest.ProductItem,
                                                              CommonRewardSource::Other);
    Wait(1);
    EXPECT_TRUE(Find("ChestIcon") && !Find("Buy"));
    LookAt("chest-to-see");
    Tap("Close");
    Wait(1);
    // Only the purchase is in the list, as the second window was not opened through Follow.
    EXPECT_THAT(m_answers, ElementsAre(Ok));
    EXPECT_EQ(m_askedFor.size(), 1);
    EXPECT_EQ(CardCount(), 0);

    const EntityKey unit = *Get<BattleDictionaryDataSource>().UnitTypes()[0];
    // Opening a unit changes the army of the player. The remembered contents no longer hold then,
    // and the same chest has to be asked for a second time.
    Get<PersistentEntityStatesModel>().SetEntityState(unit, EntityAvailabilityState::Open);
    Follow(Get<UniversalChestPreviewUIService>().RequestWindowShow(Chest()));
    EXPECT_EQ(m_askedFor.size(), 2);
}

TEST_F(RewardWindowsTest, AChestThatIsNotForSaleHasNoButtonAndEquipmentKnowsNoLeague) {
    // A copy, so that the chest type it is made from keeps its own id and category.
    const auto equipment = New<ChestType>(*Session.Meta->ChestTypes[0]);
    equipment->Id = 9001;
    equipment->Category = ChestCategoryEnum::EQUIPMENT;
    Session.Meta->ChestTypes.Add(equipment);
    LogOn();  // once more, with a chest that the game does not have
    auto chest = Chest();
    // A cost button with a caption but no prices: the window is expected to leave out the button
    // to buy.
    chest.CostButton = CostButtonArgs{.ActionStringId = LocalizationStringIds::CONTINUE};
    chest.Chest.LeagueDefinitionState = LeagueDefinitionState::LeagueWillBeDefinedByYoungerFaction;
    chest.Chest.CurrentRewardLeague = Session.Meta->Leagues[0];
    Follow(Get<UniversalChestPreviewUIService>().RequestWindowShow(chest));
    EXPECT_TRUE(Find("League") && !Find("Buy"));
    Tap("Close");
    Wait(1);
    // The league settings stay in the arguments and only the type of the chest changes. If the
    // league is gone now, the equipment category is the reason.
    chest.Chest.ProductItem->TypeId = equipment->Id;
    Follow(Get<UniversalChestPreviewUIService>().RequestWindowShow(chest));
    EXPECT_TRUE(Find("ChestIcon") && !Find("League"));
}

TEST_F(RewardWindowsTest, APanelTellsWhatThePlayerHasOfAReward) {
    const auto& panel = Make<UIMainItemSpecificInfo>("Rewards/ItemInfo");
    panel.SetData({.TextHasOrAvailableFor = "In stock", .HasValue = 12, .HasMaxValue = 10, .Count = "5"});
    EXPECT_THAT(ShownTexts(), testing::UnorderedElementsAre("In stock", "12/10", "+5"));
    EXPECT_TRUE(Find("LevelUp"));
    // The second call leaves out the numbers. The matcher demands exactly these two texts, so
    // "12/10" and "+5" from the first call must have vanished.
    panel.SetData({.TextHasOrAvailableFor = "Available for", .TextAvailableForValue = "Footman"});
    EXPECT_THAT(ShownTexts(), testing::UnorderedElementsAre("Available for", "Footman"));
}

TEST_F(RewardWindowsTest, EveryChestOfTheGameCanBeLookedInto) {
    for (const Ref<ChestType>& chest : Session.Meta->ChestTypes) {
        if (chest->Id == ChestType::DARK_CHEST_ID) continue;  // holds an army
        // The server answers with whatever m_chest holds, so the made-up lines give way to the
        // game's own for this chest, limited to leagues up to 1.
        m_chest.Clear();
        for (const Ref<ChestItem>& line : Session.Meta->ChestItems) {
            if (line->ChestId == chest->Id && line->League <= 1) m_chest.Add(line);
        }
        Get<UniversalRewardInfoShowUtil>().ShowInfoForProductItem(
            New<ProductItem>(ProductItemTypeEnum::CHEST, chest->Id, 1), CommonRewardSource::Shop);
        Wait(1);
        // Errors are taken in each round, so that a failure names the chest that caused it.
        EXPECT_THAT(TakeErrors(), testing::IsEmpty()) << chest->Id;
        EXPECT_GE(CardCount(), 3) << chest->Id;
        if (chest->Category == ChestCategoryEnum::FACTION)
            LookAt(fmt::format("chest of army {}", chest->Faction));
        // The window must be closed before the next round, or its cards would be counted with
        // those of the next chest.
        PressBack();
        Wait(1);
    }
}

TEST_F(RewardWindowsTest, NoHintOfACardSaysTheSameTwice) {
    for (const Ref<CardType>& card : Session.Meta->CardTypes) {
        Get<UniversalRewardInfoShowUtil>().ShowInfoForProductItem(
            New<ProductItem>(ProductItemTypeEnum::CARD, card->Id, 1), CommonRewardSource::Other);
        Wait(0.1);
        const std::vector<std::string> texts = ShownTexts();
        EXPECT_GE(texts.size(), 2);
        // A set drops repeats: three texts with two alike would give 2 against 3.
        EXPECT_EQ(std::set(texts.begin(), texts.end()).size(), texts.size()) << texts.at(0);
    }
}

TEST_F(RewardWindowsTest, ARefusalIsToldAndNotRemembered) {
    m_status = ChestRewardInfoAnswer::STATUS_ERROR;
    Follow(Get<UniversalChestPreviewUIService>().RequestWindowShow(Chest()));
    // The task ends without any tap, and an error message stands where the chest would have been.
    EXPECT_THAT(m_answers, ElementsAre(Cancel));
    EXPECT_FALSE(Find("ChestIcon"));
    EXPECT_THAT(ShownTexts(), Contains(testing::HasSubstr("Something went wrong")));
    TakeErrors();
    Get<IDialogWindowUIService>().Close();
    Wait(1);
    // The same chest is asked for once more, now with a server that answers. It would stay closed
    // if the refusal had been kept as the chest's contents.
    m_status = 0;
    Follow(Get<UniversalChestPreviewUIService>().RequestWindowShow(Chest()));
    EXPECT_TRUE(Find("ChestIcon"));
}

}  // namespace
}  // namespace zarn::rewards
