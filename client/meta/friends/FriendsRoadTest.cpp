/*
 * Plays a friendship from request to parting through the real screens, with a plain client as the
 * other player. The fixture finds and taps objects by name and waits for texts, while relations
 * are read from the game server itself. Each step builds on the screen and the state left by the
 * one before, so the order cannot be changed freely.
 */
#include "client/app/config/ClientContext.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/chat/window/ChatWindowView.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"
#include "server/game/Relations.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::friends {
namespace {

class FriendsRoadTest : public TestMainScene {
 protected:
    // Waits for the object before tapping it, since a window or row may still be on its way. The
    // copy into a string gives Expect a terminated label, which a string_view does not promise.
    void Press(std::string_view name) {
        Expect(std::string(name).c_str(), [name] { return Find(name) != nullptr; });
        Tap(name);
        Settle();
    }
    void ExpectText(const char* text) {
        Expect(text, [text] { return std::ranges::count(ShownTexts(), text) > 0; });
    }
    /// Another player comes to the main screen, and asks this one to be a friend. Gives the id of the
    /// account.
    int Befriend(server::PlainClient& other) {
        // These checks are EXPECT and not ASSERT because the fatal kind cannot be used in a
        // function that returns a value.
        EXPECT_EQ(other.LogIn(), 0);
        EXPECT_TRUE(other.Main.Ask<ReadyToActAnswer>(New<ReadyToActRequest>())->Confirm());
        const auto request = New<FriendRelationRequest>();
        // The request goes out on the other player's connection, so the account it names is this
        // player.
        request->AccountId = ClientContext::AccountId();
        request->FriendsRequestType = FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST;
        EXPECT_TRUE(other.Main.Ask<FriendRelationsAnswer>(request)->Confirm());
        int id = 0;
        // The id is written through a reference and returned right after, which relies on Within
        // having run the lambda before it returns.
        Servers->Within([&](server::GameServer& server) { id = server.Accounts.FindByToken(other.Token); });
        return id;
    }
    // Gives what otherId is to accountId; swapping the two asks for the other player's view.
    FriendRelationEnum RelationOf(int accountId, int otherId) {
        FriendRelationEnum relation{};
        Servers->Within(
            [&](server::GameServer& server) { relation = server::RelationOf(server, accountId, otherId); });
        return relation;
    }
};

TEST_F(FriendsRoadTest, TwoPlayersMeetTalkAndPart) {
    StartAtMainScreen();
    // Held in an optional so that the other player can leave in the middle of the test.
    std::optional<server::PlainClient> other(*Servers);
    const int otherId = Befriend(*other), ownId = ClientContext::AccountId();
    Expect("badge", [] { return Find("Requests") != nullptr; });
    Press("Friends");
    Press("RequestsTab");
    // Opening the tab reads the requests, so the badge awaited above has to be gone before
    // anything is accepted.
    EXPECT_FALSE(Find("Requests"));
    Press("Accept");
    // The acceptance is still travelling after the tap, so the test waits until the server knows
    // of it, seen from the other side.
    Expect("friendship", [&] { return RelationOf(otherId, ownId) == FriendRelationEnum::FRIENDS; });
    Press("FriendsTab");
    ExpectText("Online: 1/1");

    Press("Write");
    const auto& room = Get<chat::ChatRoomRepository>().CurrentChatRoom;
    // The room may still be empty after the tap, so its value is tested before its receiver.
    Expect("private room", [&] { return room.Value() && room.Value()->ReceiverAccountId == otherId; });
    // The other player joins the same private conversation from the far end, and therefore names
    // this player's account.
    const auto join = New<ChatJoinRequest>();
    join->ChatType = ChatTypeEnum::Private;
    join->AccountId = ownId;
    EXPECT_TRUE(other->Main.Ask<ChatJoinAnswer>(join)->Confirm());
    Get<ViewLoader<chat::ChatWindowView>>().GetOrLoadWindow().Input->InputField->SetText("Well met");
    Settle();
    Press("Send");
    EXPECT_EQ(other->Main.Await<ChatPostNotification>()->Post->Text, "Well met");

    // Destroying the client takes the other player offline, and the count must fall from 1/1 to
    // 0/1.
    other.reset();
    Client->Input.KeyDown(Key::Escape);
    Settle();
    Client->Input.KeyUp(Key::Escape);
    ExpectText("Online: 0/1");
    // Ignoring asks for confirmation first, and the second tap answers it. The ignored player's
    // own view becomes NONE, not IGNORE.
    Press("Ignore");
    Press("button_action");
    Expect("end of the friendship", [&] { return RelationOf(otherId, ownId) == FriendRelationEnum::NONE; });
    Expect("end of the conversation",
           [this] { return Get<chat::ChatRoomRepository>().GetAllNonIgnoredPrivateRooms().empty(); });
    ExpectText("You have no friends yet. Find players by their names under “Search”.");
}

}  // namespace
}  // namespace zarn::friends
