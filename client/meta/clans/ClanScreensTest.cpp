/*
 * Plays through the list of clans and the tabs of the player's own clan by taps, then compares
 * what the screens show with what the server keeps. AtServer changes clans from the server's side,
 * while Find, ShownTexts and ShownMembers read the client's side. The client follows with a delay,
 * so a Wait usually stands between an action and the checks that depend on it.
 */
#include <gmock/gmock.h>

#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/meta/clans/ClanListService.h"
#include "client/meta/clans/testing/ClansTest.h"
#include "platform/testing/TapAgain.h"
#include "platform/ui/controls/RecyclingList.h"

namespace zarn::clans {
namespace {

using testing::AllOf, testing::Contains;
using testing::HasSubstr;
using testing::Not;

/// With a clan that the player leads.
class OwnClanTest : public ClansTest {
 protected:
    void OpenTab(const char* tab) {
        PressClansButton();
        Tap(tab);
        Wait(1);
    }
    server::Clan Ours() { return {Player.Server, Kept().Clan->Id}; }
    int Resident(const char* name) { return server::ResidentNamed(Player.Server, name); }
    int ShownMembers() {
        return Get<PersistentPlayerClanRepository>().GetClientPlayerClan()->ParticipantsAmount.Value();
    }
};

TEST_F(ClansTest, TheListGrowsAsItIsScrolledAndEnds) {
    Start();
    PressClansButton();
    LookAt("clan-list");
    EXPECT_THAT(ShownTexts(), Contains("Wardens of the Ford"));
    EXPECT_THAT(ShownTexts(), Not(Contains("Last Bridge")));
    int loads = 0;
    const Subscription counting =
        Get<ClanListService>().IsLoading().Subscribe([&](bool isLoading) { loads += isLoading; });
    auto& list = *Live(Find("Clans")->GetComponent<RecyclingList>());
    // Two of the four rounds load something. The other two reach the end of a list already known
    // to be complete, and must not ask the server again.
    for (int i = 0; i < 4; ++i) {
        list.ScrollTo(list.ItemCount() - 1);
        Wait(0.5);
        list.ScrollTo(0);
    }
    list.ScrollTo(24);
    EXPECT_EQ(list.ItemCount(), 25);
    EXPECT_EQ(loads, 2);  // the second page, and the end
    EXPECT_THAT(ShownTexts(), Contains("Last Bridge"));

    Tap("OnlyMyLanguage");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Wardens of the Ford"));
    // The filter leaves 22 of the 25 clans, more than one page of 20, so the end has to be
    // approached again.
    list.ScrollTo(list.ItemCount() - 1);
    Wait(0.5);
    EXPECT_EQ(list.ItemCount(), 22);
    PressBack();
    Wait(1);
    PressClansButton();
    Tap("ListRow");
    Wait(1);
    EXPECT_TRUE(Find("Join"));
}

TEST_F(OwnClanTest, TheLeaderExcludesThreeADay) {
    Join(/*asLeader=*/true);
    // The clan begins with two members, the player and Little Finn, so these three make five.
    for (const char* name : {"Aldric", "Grubnak", "Isolde"}) AtServer([&] { Ours().Add(Resident(name)); });
    OpenTab("MembersTab");
    LookAt("my-clan-members");
    const auto exclude = [this] {
        Tap("Kick");
        Wait(0.5);
        EXPECT_THAT(ShownTexts(), Contains(HasSubstr("Do you want to remove")));
        Tap("button_action");
        Wait(0.5);
    };
    Tap("SortByRating");
    Tap("Kick");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Do you want to remove Little Finn from the clan?"));
    PressBack();
    Wait(0.5);
    EXPECT_EQ(Ours().Kept().Members.size(), 5);
    // Three exclusions bring the five members down to two. The fourth is refused by the limit of
    // the day, so the count stays at two.
    for (int i = 0; i < 4; ++i) exclude();
    EXPECT_THAT(ShownTexts(), Contains("You cannot remove more members today"));
    EXPECT_EQ(Ours().Kept().Members.size(), 2);
    EXPECT_EQ(ShownMembers(), 2);
}

TEST_F(OwnClanTest, TheLeaderAnswersApplicationsUntilTheClanIsFull) {
    Join(/*asLeader=*/true);
    // Two members and these twelve fill 14 of 15 places. After A is declined, B takes the last one
    // and C has to be refused.
    AtServer([&] {
        for (int i = 0; i < 12; ++i)
            Ours().Add(server::MoveIn(Player.Server, {.Name = fmt::format("Member {}", i)}));
        for (const char* name : {"A", "B", "C"})
            Ours().Call(server::MoveIn(Player.Server, {.Name = name, .Battles = 32, .Victories = 12}));
    });
    OpenTab("CallsTab");
    LookAt("applications");
    EXPECT_THAT(ShownTexts(), Contains("12/32"));
    Tap("Decline");
    Wait(0.2);
    // The second tap follows after 0.2 seconds, when the row of A may have gone. It must not
    // decline B too.
    TapAgain();
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), AllOf(Not(Contains("A")), Contains("B")));
    // Asked before and after the acceptance through the same repository, so an account remembered
    // from the first time would still show no clan the second time.
    const auto clanInProfile = [this] {
        const auto account = Get<AccountsCacheRepository>().GetAsync(Resident("B"), {});
        Wait(0.5);
        return account.Result()->Clan;
    };
    EXPECT_FALSE(clanInProfile());
    Tap("Accept");
    Wait(0.5);
    EXPECT_TRUE(clanInProfile());
    EXPECT_EQ(Ours().Kept().Members.size(), 15);
    EXPECT_EQ(ShownMembers(), 15);
    Tap("Accept");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("The clan is full."));
    EXPECT_THAT(ShownTexts(), Contains("C"));
}

TEST_F(OwnClanTest, TabsAreThereInTheClanAloneAndLockedBeforeABattle) {
    // The long name goes into the clan that the player joins next. At the end it tells whether
    // members of that clan linger in another clan's window.
    AtServer([&] {
        const int longName = server::MoveIn(Player.Server, {.Name = "Maximilian the Grand"});
        server::Clan(Player.Server, IdOf("Oak Court")).Add(longName);
    });
    Join(/*asLeader=*/false);
    PressClansButton();
    EXPECT_TRUE(Find("MembersTab"));
    EXPECT_FALSE(Find("CallsTab"));
    auto& matching = Get<view::MatchingStateModel>();
    // From here a battle is about to start, and the tap on the tab leaves the player where he was.
    // After ClearMatchingMode the same tap leads on.
    matching.CurrentMatchingParams = view::MatchingParams::CreatePvP(true, FactionEnum::LIGHT);
    matching.OnReceivedBattleStartTime(Now());
    Tap("MembersTab");
    Wait(1);
    EXPECT_TRUE(Find("Leave"));
    EXPECT_THAT(ShownTexts(), Contains("You cannot do this while a battle is starting."));
    matching.ClearMatchingMode();
    Tap("MembersTab");
    Wait(1);
    EXPECT_FALSE(Find("Leave"));
    EXPECT_FALSE(Find("Kick"));
    LookAt("clan-members-of-member");
    PressBack();
    Wait(1);
    EXPECT_FALSE(Find("MembersTab"));
    Look("Oak Court");
    Tap("MembersTab");
    Wait(0.5);
    LookAt("own-clan-in-window");
    EXPECT_TRUE(Find("OnlineColumn"));
    Look("First Spring");
    Tap("MembersTab");
    Wait(0.5);
    EXPECT_FALSE(Find("OnlineColumn"));
    EXPECT_THAT(ShownTexts(), Not(Contains("Maximilian the Grand")));
}

}  // namespace
}  // namespace zarn::clans
