/*
 * Follows a player through applying, joining, leaving, exclusion and founding, and checks that the
 * client's screens and models agree with the server. The tests on ClansTest work with fixed waits
 * and change the server directly through AtServer. Two of them question the services for the list
 * and the members without any screen. Those on ClansInTheGame run the whole main scene, where
 * answers take an unknown time, so they wait for a condition with Expect before the next tap.
 */
#include <gmock/gmock.h>

#include "client/app/config/ClientContext.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/clans/ClanInfoViews.h"
#include "client/meta/clans/ClanListService.h"
#include "client/meta/clans/ClanParticipants.h"
#include "client/meta/clans/ClansButton.h"
#include "client/meta/clans/testing/ClansTest.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/testing/TapAgain.h"
#include "platform/ui/controls/InputField.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/clans/ClanCalls.h"
#include "shared/protocol/clans/ClanMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::clans {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::HasSubstr;

TEST_F(ClansTest, ACallIsWithdrawnSentAgainAndAccepted) {
    Start();
    Look("First Spring");
    LookAt("clan");
    EXPECT_FALSE(Find("Withdraw"));
    Tap("Join");
    Wait(0.1);
    // The second tap comes 0.1 seconds after the first, when Withdraw may already have taken the
    // place of Join. It must not open the question about withdrawing, whose button is
    // button_action.
    TapAgain();
    Wait(0.5);
    EXPECT_FALSE(Find("button_action"));
    EXPECT_FALSE(Find("Join"));
    Tap("Withdraw");
    Wait(0.5);
    Tap("button_action");
    Wait(0.5);
    Tap("Join");
    Wait(0.5);
    Tap("MembersTab");
    Wait(0.5);
    LookAt("clan-members");
    // Lets the time pass in which the clan answers. The members tab is open meanwhile, so the
    // welcome has to appear there as well.
    Pass(5s);
    EXPECT_THAT(ShownTexts(), Contains("Welcome to First Spring!"));
    EXPECT_EQ(Get<PersistentPlayerClanRepository>().GetClientPlayerClan()->Name.Value(), "First Spring");
    EXPECT_EQ(Kept().Clan->Name, "First Spring");
}

TEST_F(ClansTest, AClanThatTakesNobodySaysWhy) {
    Start();
    // Each clan refuses for a reason of its own, which the window shows before any attempt. The
    // tap on Join must then leave no application behind, or Withdraw would appear.
    for (const auto& [clan, reason] : {std::pair("Golden Sheaf", "full"),
                                       {"The Closed Gate", "takes no applications"},
                                       {"Crown and Anvil", "Reach"}}) {
        Look(clan);
        EXPECT_THAT(ShownTexts(), Contains(HasSubstr(reason))) << clan;
        Tap("Join");
        Wait(0.5);
        EXPECT_FALSE(Find("Withdraw")) << clan;
    }
    LookAt("demanding-clan");
    PressBack();
    Wait(1);
    // Unlike the three before, this clan takes the application and declines it later. After the
    // news is closed, the player can apply again.
    Look("Ravens Choice");
    Tap("Join");
    Pass(5s);
    EXPECT_THAT(ShownTexts(), Contains("Ravens Choice has declined your application."));
    Tap("button_action");
    Wait(1);
    EXPECT_TRUE(Find("Join"));
}

TEST_F(ClansTest, TheTextOfEachClanIsReadFromItsBeginning) {
    for (const char* name : {"Oak Court", "First Spring"}) {
        AtServer([&] {
            server::Clan clan(Player.Server, IdOf(name));
            const Ref<PublicClanDetailedInfo> info = clan.DetailedInfo();
            // Eight sentences of 19 characters lengthen each description by 152, so that the text
            // has to be scrolled. This happens before Start, so the client meets the long texts
            // from the beginning.
            for (int i = 0; i < 8; ++i) info->Description = info->Description.Str() + " Much has happened.";
            clan.SetSettings(*info);
        });
    }
    Start();
    Look("Oak Court");
    ScrollView& text = *Find("CommonInfo")->GetComponent<ClanCommonInfoView>()->Scroll;
    // Without a range to scroll, the position would be zero in any case and the last check would
    // prove nothing.
    ASSERT_GT(text.Range().y, 10);
    text.SetScrolled(text.Range());
    // The same scroll view shows the next clan, so it would keep the old position unless that is
    // set back.
    Look("First Spring");
    EXPECT_EQ(text.Scrolled().y, 0);
}

TEST_F(ClansTest, AMemberLeavesAndWaitsBeforeTheNextClan) {
    Join(/*asLeader=*/false);
    PressClansButton();
    LookAt("my-clan");
    Tap("Leave");
    Wait(0.5);
    Tap("button_action");
    // Leaving shows in two places: the server no longer keeps a clan for the player, and the
    // screen with the Leave button is closed.
    Wait(1);
    EXPECT_FALSE(Kept().Clan);
    EXPECT_FALSE(Find("Leave"));
    Look("First Spring");
    Tap("Join");
    Wait(0.5);
    Tap("button_action");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("You can join a clan again in")));
}

TEST_F(ClansTest, WhoIsExcludedGoesToTheMainScreen) {
    Join(/*asLeader=*/false);
    PressClansButton();
    // The exclusion happens at the server while the clan's screen is open. The player does
    // nothing, so the news alone has to close the screen and empty the client's clan.
    AtServer([&] { server::Clan(Player.Server, IdOf("Oak Court")).Exclude(Player.AccountId); });
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("You have been removed from the clan."));
    EXPECT_FALSE(Find("Leave"));
    EXPECT_FALSE(Get<PersistentPlayerClanRepository>().IsPlayerInClan());
}

TEST_F(ClansTest, WhoIsTakenInAndSentAwayDuringABattleReadsBothAndHasNoNewClan) {
    Start();
    // All three changes are made in one go, before the client can show any of them. The news has
    // to queue up in that order, and each dialog must be closed before the next can be read.
    AtServer([&] {
        server::Clan(Player.Server, IdOf("Golden Sheaf")).Decline(Player.AccountId);
        server::Clan clan(Player.Server, IdOf("Oak Court"));
        clan.Approve(Player.AccountId);
        clan.Exclude(Player.AccountId);
    });
    for (const char* const news : {"Golden Sheaf has declined your application.", "Welcome to Oak Court!",
                                   "You have been removed from the clan."}) {
        Wait(1);
        EXPECT_THAT(ShownTexts(), Contains(news));
        Tap("button_action");
    }
    // Joining sets the mark on the button. The exclusion that follows has to take it away again,
    // since there is no clan left to look at.
    EXPECT_FALSE(Get<MainClanButtonNotificationModel>().HasNotification().Value());
}

TEST_F(ClansTest, ALeaderDismissesTheClanAsItsLastMember) {
    Join(/*asLeader=*/true);
    PressClansButton();
    Tap("Leave");
    EXPECT_THAT(ShownTexts(), Contains("The leader cannot leave while the clan has other members."));
    EXPECT_THAT(ShownTexts(), Contains("2/15"));
    // With the other member gone, the same tap on Leave no longer meets the refusal but leads to
    // the confirmation by number.
    const int other = server::ResidentNamed(Player.Server, "Little Finn");
    AtServer([&] { server::Clan(Player.Server, Kept().Clan->Id).Remove(other); });
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("1/15"));
    Tap("Leave");
    Wait(1);
    const std::string text = Find("Disclaimer")->GetComponent<TextLabel>()->GetText();
    // The number to type in stands in the disclaimer. Four characters are taken from the first
    // digit between 1 and 9, so "Enter 4821 to confirm" would give 4821. A number that began with
    // zero would be cut wrongly.
    Find("Number")->GetComponent<InputField>()->SetText(text.substr(text.find_first_of("123456789"), 4));
    Tap("Confirm");
    Wait(1);
    EXPECT_FALSE(Kept().Clan);
    EXPECT_FALSE(Find("Leave"));
}

TEST_F(ClansTest, TheListEndsAndAFilterBeginsItAnew) {
    Start();
    auto& list = Get<ClanListService>();
    int resets = 0;
    const Subscription counting = list.OnClansReset.Subscribe([&] { ++resets; });
    TaskUtils::HVForget(list.RequestClansFirstPageAsync({}, false));
    Wait(0.1);
    ASSERT_EQ(list.ClanList().size(), 20);
    // With 20 entries the last index is 19, and closeness to the end begins at 16, thus with the
    // last four.
    EXPECT_TRUE(list.IndexCloseToListEnd(16) && !list.IndexCloseToListEnd(15));
    // This page is still on its way when the filtered list is requested. Its clans must not be
    // appended to the new list, which therefore has 20 entries and not more.
    TaskUtils::HVForget(list.RequestNewClanPageAsync({}));
    TaskUtils::HVForget(list.RequestClansFirstPageAsync({}, true));  // before the page is there
    Wait(0.2);
    EXPECT_EQ(list.ClanList().size(), 20);
    EXPECT_EQ(resets, 2);
    // Two of the 22 filtered clans are missing, which one page can bring. The further requests
    // must add nothing and must not leave the loading state on.
    for (int i = 0; i < 3; ++i) {
        TaskUtils::HVForget(list.RequestNewClanPageAsync({}));
        Wait(0.1);
    }
    EXPECT_EQ(list.ClanList().size(), 22);  // three speak other languages
    EXPECT_FALSE(list.IsLoading().Value());
}

TEST_F(ClansTest, MembersAreKnownUntilTheyLeave) {
    Join(/*asLeader=*/true);
    auto& members = Get<ClanParticipantsService>();
    const int clanId = Kept().Clan->Id, other = server::ResidentNamed(Player.Server, "Little Finn");
    // Members are not known before somebody has asked for them. The question about the other user
    // loads them, and from then on the same getter answers.
    EXPECT_THROW(members.GetClanParticipantsByClanId(clanId), HVException);
    const auto isMember = members.IsChatUserInClan(other, {});
    Wait(0.5);
    EXPECT_TRUE(isMember.Result());
    int changes = 0;
    const Subscription counting =
        members.GetClanParticipantsByClanId(clanId)->ClanParticipantsChanged.Subscribe([&] { ++changes; });
    // Nobody asks for the members again, so the change must reach the loaded list by itself, and
    // be told once.
    AtServer([&] { server::Clan(Player.Server, clanId).Remove(other); });
    Wait(0.1);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(members.GetClanParticipantsIds(clanId), Set<int>{Player.AccountId});
}

class ClansInTheGame : public TestMainScene {
 protected:
    // Raises the click of the button directly. The location given here has no effect, because the
    // controller ignores it and chooses by whether the player has a clan.
    void PressClansButton() {
        Get<main_screen::UIMainDefaultBottomBar>().ClansButton->OnCenterButtonClick.Raise(
            LocationType::ClanList);
    }
    void LookAfterAMoment(const char* name) {
        Settle();
        LookAtScreen(*Client, name);
    }
    void GoBack() {
        Tap("Back");
        Expect("main screen", [] { return Find("Training") != nullptr; });
    }
};

TEST_F(ClansInTheGame, APlayerFindsAllClansAndAMemberTheOwnOne) {
    StartAtMainScreen();
    PressClansButton();
    Expect("clans", [] { return Find("ListRow") != nullptr; });
    LookAfterAMoment("clans-in-the-game");
    Tap("Create");
    Expect("new clan", [] { return Find("CreateClan") != nullptr; });
    LookAfterAMoment("new-clan-in-the-game");
    Tap("Close");
    Expect("clans again", [] { return Find("CreateClan") == nullptr; });
    GoBack();
    Servers->Within(
        [](server::GameServer& server) { server::Clan(server, 1).Add(ClientContext::AccountId()); });
    // The client starts anew after the server has added the player, so it has to know the clan
    // from its start and show its screen instead of the list.
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    LookAtScreen(*Client, "main-with-clan");
    PressClansButton();
    Expect("clan", [] { return Find("Leave") != nullptr; });
    LookAfterAMoment("clan-in-the-game");
    Tap("MembersTab");
    Expect("members", [] { return Find("Member") != nullptr; });
    LookAfterAMoment("members-in-the-game");
    GoBack();
    EXPECT_FALSE(Find("MembersTab"));
}

TEST_F(ClansInTheGame, TheBackKeyClosesTheClanThatWasReachedAgainFromItsLeader) {
    const auto place = [this] { return Get<ScreenDispatcher>().ActiveLocation().Value().first; };
    StartAtMainScreen();
    PressClansButton();
    Expect("clans", [] { return Find("ListRow") != nullptr; });
    // The way passes the same location twice, with the leader's profile in between. One step back
    // must therefore end at the profile, and not at the list or the earlier window.
    const std::pair<const char*, LocationType> way[] = {{"ListRow", LocationType::ClanInfoWindow},
                                                        {"Leader", LocationType::Profile},
                                                        {"ShowClanInfo", LocationType::ClanInfoWindow}};
    for (const auto& [button, leadsTo] : way) {
        Settle();
        Tap(button);
        Expect(button, [&] { return place() == leadsTo; });
    }
    Settle();
    PressBack();
    Settle();
    EXPECT_EQ(place(), LocationType::Profile);
}

TEST_F(ClansInTheGame, AFounderTakesAnotherPlayerInAndSendsHimAway) {
    StartAtMainScreen();
    Servers->Within([](server::GameServer& server) {
        const Products gems(List{New<ProductItem>(ProductItemTypeEnum::CURRENCY, Currency::ID_HARD, 100)});
        server.PurseOf(ClientContext::AccountId()).Grant(gems, "test/gems");
    });
    PressClansButton();
    Expect("clans", [] { return Find("ListRow") != nullptr; });
    LookAfterAMoment("clans-to-join");
    Tap("Create");
    Expect("new clan", [] { return Find("CreateClan") != nullptr; });
    LookAfterAMoment("clan-without-name");
    Find("NameInput")->GetComponent<InputField>()->OnTyped("Last Autumn");
    LookAfterAMoment("clan-with-name");
    Tap("CreateClan");
    Expect("own clan", [] { return Find("CallsTab") != nullptr; });

    // A second player without screens, connected to the same servers. It shows what the one who
    // applies is told.
    server::PlainClient other(*Servers);
    ASSERT_EQ(other.LogIn(), 0);
    other.Main.Ask<ReadyToActAnswer>(New<ReadyToActRequest>());  // from then on it hears news
    const auto call = New<ClanCallRequest>();
    call->ClanId = Get<PersistentPlayerClanRepository>().GetClientPlayerClan()->Id;
    EXPECT_TRUE(other.Main.Ask<ClanCallAnswer>(call)->Confirm());
    Expect("mark", [] { return Find("New") != nullptr; });
    LookAfterAMoment("clan-with-application");
    Tap("CallsTab");
    Expect("application", [] { return Find("Accept") != nullptr; });
    LookAfterAMoment("application-of-another");
    Tap("Accept");
    Expect("empty list", [] { return Find("Accept") == nullptr; });
    // Used twice, and the order counts: the first message has to answer the application, the
    // second has to tell of the exclusion.
    const auto newsOfOther = [&] { return other.Main.Await<NewReactiveRewardItems>()->Items[0]->Type->Type; };
    EXPECT_EQ(newsOfOther(), ReactiveRewardTypes::CLAN_CALL_NOTIFICATION);

    // The condition acts as well: while no Kick is there, it taps the tab again whenever it is
    // checked.
    Expect("member", [this] {
        if (!Find("Kick")) Tap("MembersTab");  // another application may just have taken the tap
        return Find("Kick") != nullptr;
    });
    LookAfterAMoment("clan-of-two");
    Tap("Kick");
    Expect("question", [] { return Find("button_action") != nullptr; });
    LookAfterAMoment("question-before-exclusion");
    Tap("button_action");
    // The leader has no Kick button in his own row, so its absence means that he is alone.
    Expect("clan of one", [] { return Find("Kick") == nullptr; });
    EXPECT_EQ(newsOfOther(), ReactiveRewardTypes::CLAN_EXCLUDED);
}

}  // namespace
}  // namespace zarn::clans
