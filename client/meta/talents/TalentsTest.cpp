#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/rewards/windows/ChestContents.h"
#include "client/meta/talents/Installer.h"
#include "client/meta/talents/TalentsList.h"
#include "client/meta/talents/TalentsScreen.h"
#include "client/meta/testing/MetaTest.h"
#include "client/meta/testing/SectionSurroundings.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/testing/SoundLog.h"
#include "client/texts/Localization.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn::talents {
namespace {

using testing::Contains;
using testing::Field;
using testing::HasSubstr;

/// The section over a real server's account.
class TalentsTest : public MetaTest {
 protected:
    TalentsTest() {
        const auto context = frame::BindSectionSurroundings(Scene);
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<view::MatchingActionsBlocker>();
        UseTalents(Scene, context);
        Scene.Bind<rewards::UniversalChestPreviewCacheRepository>();
    }

    /// With runes, and whatever else the test does to the account first.
    void Open(const std::function<void(Account&)>& prepare = nullptr) {
        Give(Currency::ID_COMMON_RUNES, 60 - Player.Purse().Amount(Currency::ID_COMMON_RUNES));
        Give(Currency::ID_RARE_RUNES, 25);
        Give(Currency::ID_EPIC_RUNES, 4);
        Give(Currency::ID_SOFT, 5000);
        if (prepare) AtServer([&] { prepare(Player.Account()); });
        Start();
        GoTo();
    }
    void GoTo(std::optional<int> cell = {}) {
        const auto place = cell ? std::make_shared<TalentsDataToGo>(*cell) : nullptr;
        m_going = Get<ScreenDispatcher>().GoToAsync({LocationType::Talents, place});
        Wait(1);
    }
    int Cell(std::string_view name) const { return Player.Server.Rules.IdOf<MilestoneElement>(name); }
    TalentsTreeAdapter& Tree() {
        return *Get<ViewLoader<TalentsScreenView>>().GetOrLoadWindow().TreeView->Adapter;
    }
    void Tap(const UIButton& button) {
        GuiTest::Tap(Canvas::LocalToScreen(RectOf(button), RectOf(button).LocalRect().Center()));
        Wait(1);
    }
    using GuiTest::Tap;
    void TapCell(std::string_view name) { Tap(*Tree().GetElementViewIfVisible(Cell(name))->Button); }

    Task<> m_going;
};

void ReachDivision(Account& account, const server::Content& rules, int number) {
    account.AccountLightFactionInfo->Division =
        rules.Find<Division>(Division::START_DIVISION_LIGHT_ID + number - 1);
    account.AccountDarkFactionInfo->Division = rules.Find<Division>(Division::START_DIVISION_DARK_ID + 1);
}

TEST_F(TalentsTest, ResearchIsPaidForAndOpensWhatFollows) {
    Open();
    LookAt("talents-new");
    TapCell("DeepPockets1");
    LookAt("talent");
    EXPECT_THAT(ShownTexts(), Contains("Deep Pockets"));
    Tap("Research");
    Wait(0.9);
    LookAt("talents-researching");
    Wait(3);
    EXPECT_FALSE(Find("Research"));
    EXPECT_TRUE(
        Get<ResearchedMilestoneElementsRepository>().IsMilestoneElementResearched(Cell("DeepPockets1")));
    EXPECT_THAT(ShownTexts(), Contains("50")) << "of the 60 common runes";
    EXPECT_EQ(Tree().FindElement(Cell("Woodpile1"))->State, ElementState::Available);

    TapCell("DeepPockets1");
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::TALENTS_EXPLORED)));
    LookAt("talent-researched");
    EXPECT_FALSE(Find("PerLevel"));
    EXPECT_TRUE(Find("Value")->GetComponent<TextLabel>()->Gradient) << "golden";
    PressBack();
}

TEST_F(TalentsTest, ARefusalIsToldAndChangesNothing) {
    Open();
    TapCell("DeepPockets1");
    AtServer([this] { Player.Account().AccountTalents->FinishedElements.Add(Cell("DeepPockets1")); });
    Tap("Research");
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::FAILED_TO_RESEARCH_TALENT)));
    EXPECT_TRUE(Find("Research"));
    EXPECT_EQ(Tree().FindElement(Cell("DeepPockets1"))->Element->State.Value(), ElementState::Available);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
}

TEST_F(TalentsTest, WhoHasTooFewRunesReadsAndHearsIt) {
    Open([this](Account& account) {
        account.AccountTalents->FinishedElements.Add(Cell("DeepPockets1"));
        Player.Purse().Pay(Currency::ID_COMMON_RUNES, 60, "test/spent");
    });
    TapCell("Woodpile1");
    const auto sounds = std::make_shared<SoundLog>();
    const SoundSystemLocator listening(sounds);
    Tap("Research");
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::NOT_ENOUGH_RESOURCES)));
    EXPECT_THAT(sounds->Raised,
                Contains(Field(&ISoundSystem::Request::SoundEventType, SoundEventType::UINotAvailable)));
}

TEST_F(TalentsTest, WhatIsClosedSaysWhy) {
    Open();
    TapCell("Woodpile1");
    Tap("Research");
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::TALENT_UNAVAILABLE)));
    PressBack();
    Wait(1);
    Tree().ScrollToMilestone(2, true);
    Wait(0.5);
    Tap(*Tree().GetMilestoneViewIfVisible(2)->DarkLockedButton);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("Copper II")));
}

TEST_F(TalentsTest, TheListShowsHowFarTheChosenArmyIs) {
    Open([this](Account& account) {
        ReachDivision(account, Player.Server.Rules, 3);
        account.AccountTalents->FinishedElements.Add(Cell("HeavyChests1"));
    });
    const auto& talents = Get<TalentsRepository>().TalentsByTypeId();
    const auto chests = talents[Player.Server.Rules.IdOf<TalentType>("HeavyChests")];
    EXPECT_EQ(TalentPanelModel::For(chests, FactionEnum::LIGHT).Level, 1);
    EXPECT_EQ(TalentPanelModel::For(chests, FactionEnum::DARK).Level, 0);
    EXPECT_EQ(TalentPanelModel::For(chests, FactionEnum::DARK).State, TalentState::Unlock);
}

TEST_F(TalentsTest, AChestThatIsForSaleIsShownWithoutWhatTalentsAdd) {
    Open([this](Account& account) {
        ReachDivision(account, Player.Server.Rules, 4);
        for (const char* cell : {"HeavyChests1", "GemSeekers1"})
            account.AccountTalents->FinishedElements.Add(Cell(cell));
    });
    const auto added = [this](rewards::CommonRewardSource source) {
        const int chest = Player.Server.Rules.IdOf<ChestType>("WoodenChest");
        const auto lines = Get<rewards::UniversalChestPreviewCacheRepository>().TryGetCachedChestInfoAsync(
            chest, source, {});
        Wait(1);
        return std::ranges::count_if(lines.Result(), &rewards::UniversalChestPreviewItemData::IsTalentSlot);
    };
    EXPECT_EQ(added(rewards::CommonRewardSource::Other), 2) << "crowns and gems";
    EXPECT_EQ(added(rewards::CommonRewardSource::BattleReward), 1) << "crowns";
    EXPECT_EQ(added(rewards::CommonRewardSource::Shop), 0);
}

TEST_F(TalentsTest, TheTreeShowsHowFarThePlayerIs) {
    Open([this](Account& account) {
        ReachDivision(account, Player.Server.Rules, 3);
        for (const char* cell :
             {"DeepPockets1", "Woodpile1", "Attunement1", "SpoilsOfWar1", "DrillYard1", "MasonsGuild1",
              "StandardBearers1", "DeepPockets2", "ThriftyRepairs1", "HeavyChests1"})
            account.AccountTalents->FinishedElements.Add(Cell(cell));
    });
    LookAt("talents-much");
    EXPECT_TRUE(Tree().GetElementViewIfVisible(Cell("MasterSmiths1")));
    Tree().ScrollToMilestone(2, true);
    Wait(0.5);
    LookAt("talents-middle");
    Tree().ScrollToMilestone(1, true);
    Wait(1);
    LookAt("talents-begin");
    Tap("ToCurrent");
    Wait(2);
    EXPECT_TRUE(Tree().GetElementViewIfVisible(Cell("MasterSmiths1")));

    const auto chooseFaction = [this](FactionEnum faction) {
        Get<PersistentSelectedFactionRepository>().ForceSetFactionWithoutNotify(faction);
        Wait(2);
    };
    chooseFaction(FactionEnum::DARK);  // nobody has seen the list yet
    chooseFaction(FactionEnum::LIGHT);
    Tap("ListTab");
    Wait(2);
    LookAt("talents-list");
    chooseFaction(FactionEnum::DARK);
    LookAt("talents-list-dark");
}

}  // namespace
}  // namespace zarn::talents
