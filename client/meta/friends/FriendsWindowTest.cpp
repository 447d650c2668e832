/*
 * Plays the friends window against a test server on which a second player sends requests of his
 * own, and reads the outcome from the shown texts, the top bar's badge and the client's relations
 * repository. The fixture binds and starts the scene, and a test then calls Open and Show to reach
 * a tab. Waits follow the taps and requests, because their effects are checked only after some
 * time has passed.
 */
#include "client/data/people/AccountRelationsRepository.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/friends/Installer.h"
#include "client/meta/testing/MetaTest.h"
#include "core/scene/InjectionBindExtensions.h"
#include "platform/testing/TapAgain.h"
#include "platform/ui/controls/InputField.h"
#include "server/game/Relations.h"
#include "shared/protocol/friends/FriendMessages.h"

namespace zarn::friends {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::Not;

/// The friends window, and another player who does something, too.
class FriendsWindowTest : public MetaTest {
 protected:
    FriendsWindowTest() {
        // The bar is bound although no test opens it, because HasBadge reads the indicator on it.
        BindInstantiateTemplateAsSingle<frame::UIMainDefaultTopBar>(Scene, ViewTemplate("Main/TopBar"),
                                                                    UI::Root());
        UsePeople(Scene);
        UseFriends(Scene);
        Start();
    }

    void Open() {
        Get<ScreenDispatcher>().GoTo({LocationType::Friends});
        Wait(0.5);
    }
    void Show(std::string_view tab) {
        Tap(tab);
        Wait(0.5);
    }
    void OtherAsksFor(FriendsRequestTypeEnum what) { AsksFor(*m_other, what); }
    // The request names the tested player as the account it is about, while the sender is whoever
    // asks. The wait lets the client hear of it before the caller checks anything.
    void AsksFor(server::DirectPlayer& player, FriendsRequestTypeEnum what) {
        const auto request = New<FriendRelationRequest>();
        request->AccountId = Player.AccountId;
        request->FriendsRequestType = what;
        player.Ask(request);
        Wait(0.2);
    }
    FriendRelationEnum Relation() {
        return Get<PersistentAccountRelationsRepository>().GetAccountRelation(m_other->AccountId);
    }
    /// On the button of the top bar, which is hidden here.
    bool HasBadge() {
        const auto& topBar = Get<frame::UIMainDefaultTopBar>();
        return topBar.Element<frame::FriendsNewRequestsIndicatorView>().Object().IsActiveSelf();
    }
    static bool IsFree(std::string_view button) {
        return Find(button)->GetComponent<UIButton>()->Interactive();
    }

    // Initialised before the constructor's body runs, so the other player has entered the server
    // before the scene is bound and started.
    const std::shared_ptr<server::DirectPlayer> m_other = Session.MainServer.Enter();
};

TEST_F(FriendsWindowTest, WhoIsFoundByNameBecomesAFriend) {
    Open();
    LookAt("no-friends");
    Show("SearchTab");
    Find("Input")->GetComponent<InputField>()->SetText("isolde");
    Wait(1);
    LookAt("search");
    Tap("Befriend");
    Wait(0.2);
    EXPECT_FALSE(IsFree("Befriend"));
    Tap("Befriend");
    Wait(0.2);
    EXPECT_THAT(ShownTexts(), Contains("You have already sent a request."));

    // No tap accepts the request: ten seconds pass and the server is advanced, after which Isolde
    // must be among the friends.
    MoveOn(10s);
    Player.Server.Advance();
    Wait(0.5);
    Show("FriendsTab");
    EXPECT_THAT(ShownTexts(), Contains("Isolde"));
    LookAt("friends");
    Tap("Remove");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Do you want to remove Isolde from your friends?"));
    Tap("button_action");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Not(Contains("Isolde")));
}

TEST_F(FriendsWindowTest, ARequestIsNewUntilThePlayerLooksAndCanBeAnswered) {
    OtherAsksFor(FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST);
    EXPECT_TRUE(HasBadge());
    Open();
    EXPECT_TRUE(Find("NewRequests")) << "it is on another page than the one that opens";
    Show("RequestsTab");
    // Opening the page clears both hints at once, while the entry keeps its own mark until the
    // page is opened the next time.
    EXPECT_FALSE(HasBadge() || Find("NewRequests"));
    EXPECT_TRUE(Find("New"));
    LookAt("requests");
    PressBack();
    Wait(0.5);
    Open();  // where the player was
    EXPECT_TRUE(Find("Accept"));
    EXPECT_FALSE(Find("New"));

    // These arrive while the requests page is open, so the repeated request must not light the
    // badge again.
    OtherAsksFor(FriendsRequestTypeEnum::REJECT_FRIENDS_REQUEST);
    OtherAsksFor(FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST);
    Wait(1);
    EXPECT_FALSE(HasBadge());
    Tap("Accept");
    Wait(0.5);
    EXPECT_EQ(Relation(), FriendRelationEnum::FRIENDS);
    Show("FriendsTab");
    Tap("Ignore");
    Wait(0.5);
    Tap("button_action");
    Wait(0.5);
    EXPECT_EQ(Relation(), FriendRelationEnum::IGNORE);
    Show("BlackListTab");
    EXPECT_THAT(ShownTexts(), Contains(testing::StartsWith("Ignored: 1/")));
    LookAt("ignored");
    // Forgiving leads to no relation at all, not back to the earlier friendship.
    Tap("Forgive");
    Wait(0.5);
    EXPECT_EQ(Relation(), FriendRelationEnum::NONE);
}

// Two requests are waiting so that a second press has another one it could wrongly accept; with a
// single request the count would be 1 in either case.
TEST_F(FriendsWindowTest, ADoublePressAnswersOneRequest) {
    for (const auto& player : {m_other, Session.MainServer.Enter()})
        AsksFor(*player, FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST);
    Open();
    Show("RequestsTab");
    Tap("Accept");
    Wait(0.2);
    TapAgain();
    Wait(0.2);
    EXPECT_EQ(Get<PersistentAccountRelationsRepository>().AllFriendsIds().Count(), 1);
}

TEST_F(FriendsWindowTest, AFullListLocksTheButtonsUntilThereIsRoom) {
    auto& relations = Get<PersistentAccountRelationsRepository>();
    // Ids -1, -2 and so on are set in the client's repository until its count meets the limit:
    // with a limit of 3 and no friends yet, the loop ends after -3.
    for (int id = 1; relations.AllFriendsIds().Count() < relations.FriendsListLimit(); ++id)
        relations.SetAccountRelation(FriendRelationEnum::FRIENDS, -id);
    OtherAsksFor(FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST);
    Open();
    Show("RequestsTab");
    EXPECT_FALSE(IsFree("Accept"));
    Tap("Accept");
    Wait(0.2);
    EXPECT_THAT(ShownTexts(), Contains("Your list of friends is full."));
    relations.SetAccountRelation(FriendRelationEnum::NONE, -1);
    // There is no wait before this check, so the button has to follow the repository within the
    // call above.
    EXPECT_TRUE(IsFree("Accept"));
    TakeErrors();  // the server does not know these friends
}

}  // namespace
}  // namespace zarn::friends
