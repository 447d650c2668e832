/*
 * Plays the quests of the main screen through real taps against a server that lives in the test.
 * The fixture binds the quests, the rewards and two empty sections, gives the player the outcome
 * of a mission and goes to the main screen. Tests change the account through AtServer, wait for
 * the client to follow, and then look at the icons, texts and logged errors. Icons are tapped by
 * their place from the top, so the tests also rest on the order in which the column sorts them.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/LocationConverter.h"
#include "client/data/quests/QuestServices.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/quests/Installer.h"
#include "client/meta/quests/SideIcons.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/scene/InjectionBindExtensions.h"
#include "platform/device/Application.h"
#include "server/game/Quests.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

namespace zarn::quests {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

/// The main screen of a player who has fought their first battle.
class QuestsTest : public MetaTest {
 protected:
    QuestsTest() {
        const auto context = frame::UIMainContext::Create();
        BindInstantiateTemplateAsSingle<main_screen::UIMainScreenView>(Scene, ViewTemplate("Main/Screen"),
                                                                       context.BottomLayerRoot);
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<view::MatchingActionsBlocker>();
        Scene.Bind<AnalyticsAdaptersMediator>();
        // Empty sections take the part of the real ones, so that the dispatcher has somewhere to
        // go. They are NonLazy because nothing else in the test asks for them.
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::MainScreen>>().NonLazy();
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::Talents>>().NonLazy();
        Scene.Bind<queue::ReactiveRewardsStorage>();
        rewards::UseRewards(Scene);
        rewards::UseRewardWindows(Scene);
        UseQuests(Scene);
        UseMainScreenQuests(Scene);

        // The outcome is taken before Start, so the client begins with an account that already has
        // these quests and needs no update for them.
        Player.Server.TakeOutcome(server::MakeOutcomeOfMission(Player, "siege", 0));
        Start();
        GoTo(LocationType::MainScreen);
    }

    void GoTo(LocationType place) {
        // The task is kept in the fixture and not awaited, because a test body is no coroutine;
        // the wait gives it time to arrive.
        m_going = Get<ScreenDispatcher>().GoToAsync({place});
        Wait(1);
    }
    // The deed happens on the server alone. The wait leaves time for the news to reach the client
    // and for the icons to move.
    void Advance(server::Deed deed) {
        AtServer([&] { server::AdvanceQuests(Player.Server, Player.AccountId, deed); });
        Wait(2);
    }
    /// From the top down.
    static std::vector<SceneObject*> Icons() {
        std::vector<SceneObject*> icons;
        for (auto* icon : UI::Canvas().Object().GetComponentsInChildren<MainScreenSideIconView>())
            icons.push_back(&icon->Object());
        // The order of the components need not be that of the column, so the icons are sorted by
        // height. World y grows upwards, hence the greatest comes first.
        std::ranges::sort(icons, std::greater(),
                          [](SceneObject* icon) { return icon->GetTransform().Position().y; });
        return icons;
    }
    void TapIcon(int index) {
        // at() throws for an index past the end, so an absent icon fails the test here.
        Tap(UI::Canvas().WorldToScreen(Icons().at(index)->GetTransform().Position()));
        Wait(1);
    }

    Task<> m_going;
};

// Follows one quest through its whole life: go to its place, come back, find it done, take the
// reward and see the next one in its stead.
TEST_F(QuestsTest, AQuestLeadsToItsPlaceAndItsRewardToTheNext) {
    EXPECT_THAT(Icons(), SizeIs(3));
    LookAt("quests");
    EXPECT_FALSE(Find("Done"));
    TapIcon(2);
    EXPECT_THAT(ShownTexts(), Contains("Old Knowledge"));
    LookAt("quest");
    Tap("Go");
    Wait(1);
    EXPECT_TRUE(Get<ScreenDispatcher>().IsLocationActive(LocationType::Talents));
    GoTo(LocationType::MainScreen);
    Wait(1);
    EXPECT_TRUE(Find("Done"));
    LookAt("quests-done");
    // The same quest was third when it was tapped before. Now that it is complete, it sorts ahead
    // of the running ones and stands first.
    TapIcon(0);
    EXPECT_FALSE(Find("Go"));
    LookAt("quest-done");
    // The ring shows only for a while, so one look at the end would miss it. The lambda looks
    // after each step of 0.1 and remembers any sighting: 15 steps cover 1.5, the 50 later ones
    // another 5.
    bool hasRing = false;
    const auto watch = [&](int moments) {
        for (int moment = 0; moment < moments; ++moment) {
            Wait(0.1);
            hasRing |= Find("Ring") != nullptr;
        }
    };
    Tap("Take");
    watch(15);
    LookAt("quest-reward");
    watch(50);
    EXPECT_TRUE(hasRing) << "the icon goes without a sign";
    EXPECT_FALSE(Find("Take") || Find("Ring"));
    // Three again: the rewarded quest has left the column and another has taken its place.
    EXPECT_THAT(Icons(), SizeIs(3));
    EXPECT_GT(Player.Purse().Amount(Currency::ID_COMMON_RUNES), 0);
}

/// One that has none takes the others from the main screen, too.
TEST_F(QuestsTest, EveryQuestHasItsPicturesAndAPlaceThatThereIs) {
    const auto& sprites = Get<MainSpritesCollection>();
    // Goes through the rules and not through the player's quests, so that quests nobody has
    // reached yet are covered. The getters are expected to throw for a name they do not know, and
    // the trace tells which quest it was.
    const auto check = [&](const auto& quests) {
        for (const auto& quest : quests) {
            SCOPED_TRACE(quest->ToString());
            EXPECT_NO_THROW(sprites.GetGeneralQuestSprite(quest->Icon)) << "Icon: " << quest->Icon;
            EXPECT_NO_THROW(sprites.GetEntityIconSprite(quest->AvatarIcon))
                << "AvatarIcon: " << quest->AvatarIcon;
            // A quest may do without a place. The check also lets the message read the first
            // element.
            if (!quest->Location.IsEmpty()) {
                EXPECT_NO_THROW(Get<LocationConverter>().GetScreenLocationData(quest->Location))
                    << "Location: " << quest->Location[0];
            }
        }
    };
    check(Player.Server.Rules.All<MainScreenQuestType>());
    check(Player.Server.Rules.All<UpgradeQuestType>());
}

TEST_F(QuestsTest, AQuestThatLeadsToAnAddressIsDoneByGoingThere) {
    std::string address;
    Application::Current().UrlOpener = [&address](const std::string& asked) {
        // Stores the address and reports success in one expression: the result is true unless the
        // address is empty.
        return !(address = asked).empty();
    };
    const auto news = New<SetAccountQuests>();
    for (const auto& [id, quest] : Kept().Quests->AccountMainScreenQuestsById) {
        if (quest->QuestType->ConditionType != QuestConditionEnum::EXECUTE_ON_REQUEST) continue;
        // Quest and type are both copied before the place is changed, so the kept account and the
        // rules that others share stay as they are.
        const auto& abroad = news->AccountMainScreenQuests.Add(New<AccountMainScreenQuest>(*quest));
        abroad->QuestType = New<MainScreenQuestType>(*quest->QuestType);
        abroad->QuestType->Location = {"Url", "https://example.org/news"};
    }
    AtServer([&] { Player.Tell(news); });
    Wait(1);
    TapIcon(2);
    Tap("Go");
    Wait(1);
    EXPECT_EQ(address, "https://example.org/news");
    // Opening an address does not leave the main screen, so the window is still there to change
    // from Go to Take.
    EXPECT_TRUE(Find("Take"));
}

TEST_F(QuestsTest, ProgressShowsAndTheOtherFactionHasItsOwn) {
    Advance({QuestConditionEnum::COMPLETE_PVP_BATTLE, 0, 1, FactionEnum::LIGHT});
    TapIcon(0);
    Tap("Take");
    Wait(7);
    // The second quest wants three battles. Two of them leave it running, and its condition must
    // read 2/3.
    Advance({QuestConditionEnum::COMPLETE_PVP_BATTLE, 0, 2, FactionEnum::LIGHT});
    TapIcon(1);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("2/3")));
    PressBack();
    Wait(1);
    // Quests of the other faction are left out of the column, so the change has to replace the
    // icons and not only recolour them.
    Get<PersistentSelectedFactionRepository>().ForceSetFactionWithoutNotify(FactionEnum::DARK);
    Wait(1);
    LookAt("quests-dark");
    TapIcon(0);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("first duel")));
}

TEST_F(QuestsTest, ARefusedRewardIsToldAndNotShown) {
    Advance({QuestConditionEnum::COMPLETE_PVP_BATTLE, 0, 3, FactionEnum::LIGHT});
    // Clears the quests on the server without telling the client, which still shows the icon as
    // complete and asks for a reward that the server cannot give.
    AtServer([this] { Player.Account().Quests->AccountMainScreenQuestsById.Clear(); });
    TapIcon(0);
    Tap("Take");
    Wait(2);
    EXPECT_THAT(ShownTexts(), Contains("Could not collect the reward"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("GetQuestRewardHandlerAsync")));
    // A refusal takes nothing from the client's list, so the column keeps its three icons.
    EXPECT_THAT(Icons(), SizeIs(3));
}

TEST_F(QuestsTest, MoreQuestsThanPlacesAreLoggedAndNoneIsShown) {
    const auto quest = [](FactionEnum faction, QuestStateEnum state, bool isUpgrade = false) {
        const auto one = std::make_shared<ClientMainScreenQuest>();
        // The two branches make references to different types, so one is converted to the base
        // type for the conditional to compile.
        one->Type =
            isUpgrade ? Ref<MainScreenQuestType>(New<UpgradeQuestType>()) : New<MainScreenQuestType>();
        one->Type->Faction = faction;
        one->State = state;
        return one;
    };
    using enum QuestStateEnum;
    using enum FactionEnum;
    // Four are open, each alone in its group: light, dark, the light upgrade and the one without a
    // faction. The unavailable and the rewarded quest do not count.
    std::vector<QuestPtr> quests{quest(LIGHT, STATE_IN_PROGRESS),       quest(DARK, STATE_COMPLETE),
                                 quest(LIGHT, STATE_IN_PROGRESS, true), quest(NONE, STATE_COMPLETE),
                                 quest(NONE, STATE_UNAVAILABLE),        quest(LIGHT, STATE_REWARD_TAKEN)};
    EXPECT_THAT(GetQuestsToShow(quests), SizeIs(4));
    // Without a faction an upgrade shares the group of the plain quest. That makes two where one
    // fits, so the whole list comes back empty with one error.
    quests.push_back(quest(NONE, STATE_IN_PROGRESS, true));
    EXPECT_THAT(GetQuestsToShow(quests), SizeIs(0));
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

}  // namespace
}  // namespace zarn::quests
