/*
 * Tests the milestone tree and the talent levels through a whole client with a test session. The
 * fixture puts a small rule set in place of the standard talents and gives the account ten runes
 * and no finished cells. This comes before the logon, since LogOn hands the data to the sources. A
 * test then researches or promotes through the repositories and reads the states of the cells in
 * tree order.
 */
#include <gmock/gmock.h>

#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/data/talents/TalentsRepository.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn {
namespace {

using enum ElementState;
using testing::ElementsAre;

constexpr int kGold = 38, kUnits = 32;

/// Two milestones, for divisions 1 and 2; cells 1 to 3 stand in the first, 4 in the second.
class TalentsTest : public testing::Test {
 protected:
    TalentsTest() {
        const auto rules = New<TalentsDictionary>();
        // Milestone 20 goes in before 10, so a tree in the order of these records would start with
        // the wrong one for the tests below.
        for (const int id : {20, 10}) rules->Milestones.Add(WithId<Milestone>(id))->DivisionNumber = id / 10;
        for (const int id : {kGold, kUnits}) {
            TalentType& type = *rules->TalentTypes.Add(WithId<TalentType>(id));
            type.RealEffectValue = 5;
            type.VisualEffectValue = 50;
        }
        // The last argument lists the contributors: cell 2 can be opened by 1 or 3, cell 3 by 1,
        // and cell 4 by 2 once its milestone is reached.
        AddCell(*rules, 1, 10, kGold, {});
        AddCell(*rules, 2, 10, kUnits, {1, 3});
        AddCell(*rules, 3, 10, kUnits, {1});
        AddCell(*rules, 4, 20, kGold, {2});
        m_app.Talents = rules;
        m_account.Balance->Currency = {{m_runes, 10}};
        m_account.AccountTalents = New<AccountTalents>(List<int>{});
    }

    void AddCell(TalentsDictionary& rules, int id, int milestone, int talent, Array<int> contributors) const {
        MilestoneElement& cell = *rules.MilestoneElements.Add(WithId<MilestoneElement>(id));
        cell.MilestoneId = milestone;
        cell.TalentTypeId = talent;
        cell.Contrib = std::move(contributors);
        // The price is the id, so cell 3 costs 3 runes and cell 4 costs 4.
        cell.CostMap = {{m_runes, id}};
    }
    std::vector<ElementState> States() {
        std::vector<ElementState> states;
        for (const auto& milestone : m_app.Get<MilestonesRepository>().Milestones()) {
            for (const auto& element : milestone->Elements) states.push_back(element->State.Value());
        }
        return states;
    }
    void Research(int id) {
        // Marks the cell directly, with no check of its state or price beforehand.
        m_app.Get<ResearchedMilestoneElementsRepository>().SetMilestoneElementResearched(id);
    }
    void Promote(FactionEnum faction, int divisionId) {
        auto& leagues = m_app.Get<PersistentLeaguesRepository>();
        const Ref<Division> division = leagues.GetDivisionByIdUnsafe(divisionId)->Division;
        leagues.SetAccountRating({faction, New<AccountFactionInfo>(0, division->League, division)});
    }

    TestLog m_log;
    TestAppWithData m_app;
    Account& m_account = *m_app.Profile->Account;
    const Ref<Currency> m_runes = WithId<Currency>(Currency::ID_COMMON_RUNES);
};

TEST_F(TalentsTest, TheTreeFollowsResearchMoneyAndDivisions) {
    m_app.LogOn();
    auto& talents = m_app.Get<TalentsRepository>();
    EXPECT_THAT(States(), ElementsAre(Available, Locked, Locked, Locked));
    Research(1);
    EXPECT_THAT(States(), ElementsAre(Researched, Available, Available, Locked));
    m_app.Get<PersistentCurrencyRepository>().SetAccountCurrency({{m_runes, 2}});
    // Two runes pay for cell 2 but not for cell 3. Cell 2 is open though its other contributor, 3,
    // is not researched.
    EXPECT_THAT(States(), ElementsAre(Researched, Available, NotEnoughCurrency, Locked));
    Research(2);

    const auto shown = talents.TalentsByTypeId()[kGold];
    Promote(FactionEnum::DARK, 1002);
    // Cell 4 leaves Locked now that dark has reached its milestone and cell 2 is researched, but 2
    // runes do not meet its price of 4.
    EXPECT_THAT(States(), ElementsAre(Researched, Researched, NotEnoughCurrency, NotEnoughCurrency));
    Research(4);
    // Gold cells 1 and 4 are both researched, but light has not reached the milestone of cell 4.
    EXPECT_EQ(shown->LightLevel.Value(), 1);
    EXPECT_EQ(shown->DarkLevel.Value(), 2);
    EXPECT_EQ(shown->TotalLevels, 2);
    // Light is at level 1, which gives 1 * 5. Without a faction the higher level counts, which
    // gives 2 * 50.
    EXPECT_EQ(talents.GetCurrentRealTalentEffect(kGold, FactionEnum::LIGHT), 5);
    EXPECT_EQ(talents.GetCurrentVisualTalentEffect(kGold, FactionEnum::NONE), 100);
    EXPECT_EQ(talents.GetCurrentRealTalentEffect(30, FactionEnum::LIGHT), 0);
}

TEST_F(TalentsTest, ANewLogonBringsTheLevelsOfItsOwnAccountToTheSameObjects) {
    m_account.AccountTalents->FinishedElements = {1, 2};
    m_app.LogOn();
    const auto shown = m_app.Get<TalentsRepository>().TalentsByTypeId()[kGold];
    EXPECT_EQ(shown->LightLevel.Value(), 1);
    // The account now brings no list at all, so the zero below depends on the ids being cleared at
    // the logon.
    m_account.AccountTalents = nullptr;
    m_app.LogOn();
    EXPECT_EQ(shown->LightLevel.Value(), 0);
    EXPECT_THAT(States(), ElementsAre(Available, Locked, Locked, Locked));
}

TEST_F(TalentsTest, OfRecordsWithOneIdTheFirstHolds) {
    TalentsDictionary& rules = *m_app.Talents;
    rules.Milestones.Add(WithId<Milestone>(10))->DivisionNumber = 9;
    rules.TalentTypes.Add(WithId<TalentType>(kGold))->RealEffectValue = 999;
    // This second cell 1 would stand in milestone 20 with another talent; the four states below
    // show that it is left out.
    AddCell(rules, 1, 20, kUnits, {});
    m_app.LogOn();
    EXPECT_THAT(States(), ElementsAre(Available, Locked, Locked, Locked));
    Research(1);
    EXPECT_EQ(m_app.Get<TalentsRepository>().GetCurrentRealTalentEffect(kGold, FactionEnum::LIGHT), 5);
}

TEST_F(TalentsTest, MilestonesStandInTheOrderOfTheirCells) {
    m_app.LogOn();
    auto& tree = m_app.Get<MilestonesRepository>();
    const auto next = tree.GetNextMilestone(*tree.Milestones().at(0));
    ASSERT_TRUE(next);
    // Cell 1 comes before cell 4 in the rules, so milestone 10 leads and 20 follows.
    EXPECT_EQ(next->Milestone->Id, 20);
    EXPECT_EQ(tree.GetNextMilestone(*next), nullptr);
}

}  // namespace
}  // namespace zarn
