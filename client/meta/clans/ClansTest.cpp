#include <gmock/gmock.h>

#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/data/clans/PlayerClanRepository.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/captcha/Installer.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/ClanListService.h"
#include "client/meta/clans/ClanParticipants.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/friends/Installer.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/queue/Installer.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "client/meta/testing/TestMainScene.h"
#include "core/scene/InjectionBindExtensions.h"
#include "core/tasks/TaskUtils.h"
#include "platform/ui/controls/InputField.h"
#include "server/game/Clans.h"
#include "server/game/Residents.h"

namespace zarn::clans {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::HasSubstr;

class ClansTest : public MetaTest {
 protected:
    ClansTest() {
        const auto context = frame::UIMainContext::Create();
        Bind<frame::CommonBackgroundView>("Main/Background", context.MainContextRoot)
            .GetTransform()
            .SetAsFirstSibling();
        Bind<frame::UIMainDefaultTopBar>("Main/TopBar", context.TopLayerRoot).Profile->Hide();
        Bind<main_screen::UIMainDefaultBottomBar>("Main/BottomBar", context.TopLayerRoot);
        Scene.Bind<view::IGoToBattleConnector, queue::TestQueue::BattleConnector>();
        Scene.Bind<frame::SectionFrame>();
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<view::MatchingActionsBlocker>();
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::MainScreen>>().NonLazy();
        captcha::UseCaptchaConfirmDialogWindow(Scene);
        friends::UsePeople(Scene);
        queue::UseReactiveRewards(Scene);
        UseClans(Scene, context);
    }

    void Start() {
        MetaTest::Start();
        auto& toggles = App.Get<FeatureToggleDataSource>();
        Set<CommonFeature> features = toggles.CommonFeatures();
        features.Remove(CommonFeature::NEW_LEAGUES_PROGRESS);  // it hides the badges of ranks
        toggles.SetCommonFeatures(features);
    }
    /// The number of the clan with that name.
    int IdOf(std::string_view name) {
        for (const server::Clan& clan : server::Clan::All(Player.Server)) {
            if (clan.Name() == name) return clan.Id();
        }
        throw ArgumentException("There is no such clan");
    }
    void Look(std::string_view clan) {
        TaskUtils::HVForget(Get<ClanInfoUIService>().TryShowClanInfoWindowAsync(IdOf(clan)));
        Wait(1);
    }
    void OpenOwnClan() {
        Get<main_screen::UIMainDefaultBottomBar>().ClansButton->OnCenterButtonClick.Raise(
            LocationType::ClanList);
        Wait(1);
    }
    /// The servers go on for so long, and then the client hears of it.
    void Pass(TimeSpan time) {
        MoveOn(time);
        for (const server::FeatureParts& feature : server::Feature::All()) {
            if (feature.OnBeat) AtServer([&] { feature.OnBeat(Player.Server); });
        }
        Wait(1);
    }
    /// Makes the player a member, or the leader of a clan of two.
    void Join(bool asLeader) {
        AtServer([&] {
            if (!asLeader) return server::Clan(Player.Server, IdOf("Oak Court")).Add(Player.AccountId);
            const auto info = New<PublicClanDetailedInfo>();
            info->Description = "Ours";
            info->PublicClanInfo = New<PublicClanSettingsInfo>();
            info->PublicClanInfo->Language = LocaleEngineEnum::English;
            info->PublicClanInfo->MinJoinDivision = 1;
            info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
            info->PublicClanInfo->PublicClanInfo->Name = "Ours";
            info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>();
            server::Clan::Found(Player.Server, Player.AccountId, info)
                .Add(server::ResidentNamed(Player.Server, "Little Finn"));
        });
        Start();
    }

 private:
    template <class T>
    T& Bind(const char* view, Transform& parent) {
        T& made = BindInstantiateTemplateAsSingle<T>(Scene, ViewTemplate(view), parent);
        made.Hide();
        return made;
    }
};

TEST_F(ClansTest, ACallIsWithdrawnSentAgainAndAccepted) {
    Start();
    Look("First Spring");
    LookAt("clan");
    EXPECT_FALSE(Find("Withdraw"));
    Tap("Join");
    Wait(0.5);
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
    Pass(5s);
    EXPECT_THAT(ShownTexts(), Contains("Welcome to First Spring!"));
    EXPECT_EQ(Get<PersistentPlayerClanRepository>().GetClientPlayerClan()->Name.Value(), "First Spring");
    EXPECT_EQ(Kept().Clan->Name, "First Spring");
}

TEST_F(ClansTest, AClanThatTakesNobodySaysWhy) {
    Start();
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
    Look("Ravens Choice");
    Tap("Join");
    Pass(5s);
    EXPECT_THAT(ShownTexts(), Contains("Ravens Choice has declined your application."));
    Tap("button_action");
    Wait(1);
    EXPECT_TRUE(Find("Join"));
}

TEST_F(ClansTest, AMemberLeavesAndWaitsBeforeTheNextClan) {
    Join(/*asLeader=*/false);
    OpenOwnClan();
    LookAt("my-clan");
    Tap("Leave");
    Wait(0.5);
    Tap("button_action");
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
    OpenOwnClan();
    AtServer([&] { server::Clan(Player.Server, IdOf("Oak Court")).Exclude(Player.AccountId); });
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("You have been removed from the clan."));
    EXPECT_FALSE(Find("Leave"));
    EXPECT_FALSE(Get<PersistentPlayerClanRepository>().IsPlayerInClan());
}

TEST_F(ClansTest, ALeaderDismissesTheClanAsItsLastMember) {
    Join(/*asLeader=*/true);
    OpenOwnClan();
    Tap("Leave");
    EXPECT_THAT(ShownTexts(), Contains("The leader cannot leave while the clan has other members."));
    const int other = server::ResidentNamed(Player.Server, "Little Finn");
    AtServer([&] { server::Clan(Player.Server, Kept().Clan->Id).Remove(other); });
    Wait(0.5);
    Tap("Leave");
    Wait(1);
    const std::string text = Find("Disclaimer")->GetComponent<TextLabel>()->GetText();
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
    EXPECT_TRUE(list.IndexCloseToListEnd(16) && !list.IndexCloseToListEnd(15));
    TaskUtils::HVForget(list.RequestNewClanPageAsync({}));
    TaskUtils::HVForget(list.RequestClansFirstPageAsync({}, true));  // before the page is there
    Wait(0.2);
    EXPECT_EQ(list.ClanList().size(), 20);
    EXPECT_EQ(resets, 2);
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
    EXPECT_THROW(members.GetClanParticipantsByClanId(clanId), HVException);
    const auto isMember = members.IsChatUserInClan(other, {});
    Wait(0.5);
    EXPECT_TRUE(isMember.Result());
    int changes = 0;
    const Subscription counting =
        members.GetClanParticipantsByClanId(clanId)->ClanParticipantsChanged.Subscribe([&] { ++changes; });
    AtServer([&] { server::Clan(Player.Server, clanId).Remove(other); });
    Wait(0.1);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(members.GetClanParticipantsIds(clanId), Set<int>{Player.AccountId});
}

class ClansInTheGame : public TestMainScene {};

TEST_F(ClansInTheGame, AMemberIsInTheClanAlsoAfterALogon) {
    StartAtMainScreen();
    Servers->Within(
        [](server::GameServer& server) { server::Clan(server, 1).Add(ClientContext::AccountId()); });
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    LookAtScreen(*Client, "main-with-clan");
    Get<main_screen::UIMainDefaultBottomBar>().ClansButton->OnCenterButtonClick.Raise(LocationType::ClanList);
    Expect("clan", [] { return Find("Leave") != nullptr; });
    Client->Loop.RunFrames(15, Seconds(0.1));
    LookAtScreen(*Client, "clan-in-the-game");
    Tap("Back");
    Expect("main screen", [] { return Find("Training") != nullptr; });
    EXPECT_FALSE(Find("Leave"));
}

}  // namespace
}  // namespace zarn::clans
