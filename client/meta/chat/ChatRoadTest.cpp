/*
 * Plays the chat through the client's screens against test servers. The tests cover a talk in the
 * national room, a room that does not answer, and the way from an author's profile into a private
 * room. They tap and type like a player, then check the rooms in the repository, the shown texts
 * or the session. Steps that depend on the server wait in Expect, since answers arrive some frames
 * later.
 */
#include "client/app/config/ClientContext.h"
#include "client/connector/Connector.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/chat/window/ChatWindowView.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/ui/controls/InputField.h"
#include "server/net/Session.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/chat/ChatMessages.h"

namespace zarn::chat {
namespace {

class ChatRoadTest : public TestMainScene {
 protected:
    // Empty until the player is in a room, which is what OpenChat waits for.
    const std::optional<ChatRoomData>& Room() { return Get<ChatRoomRepository>().CurrentChatRoom.Value(); }
    void OpenChat() {
        StartAtMainScreen();
        Expect("chat button", [] { return Find("Chat") != nullptr; });
        Tap("Chat");
        Expect("room", [this] { return Room().has_value(); });
    }
    /// What the other player finds in the room of their language.
    static std::vector<std::string> Join(server::PlainClient& player) {
        const auto request = New<ChatJoinRequest>();
        request->ChatType = ChatTypeEnum::National;
        request->AccountId = ChatRoomData::kNobody;
        std::vector<std::string> texts;
        for (const Ref<ChatPost>& post : player.Main.Ask<ChatJoinAnswer>(request)->Posts)
            texts.push_back(post->Text.Str());
        return texts;
    }
};

TEST_F(ChatRoadTest, TwoPlayersTalk) {
    OpenChat();
    server::PlainClient other(*Servers);
    ASSERT_EQ(other.LogIn(), 0);
    // Here just the entering matters, so the texts are dropped. The later call joins again to read
    // what the server has stored.
    Join(other);
    const auto post = New<ChatSendPostRequest>();
    post->ChatType = ChatTypeEnum::National;
    post->Text = "Good evening";
    EXPECT_TRUE(other.Main.Ask<ChatSendPostAnswer>(post)->Confirm());
    // The reference follows the room live: messages are kept in the order of their ids, so the
    // last entry is the newest post.
    const auto& messages =
        Get<ChatRoomRepository>().GetOrCreateChatRoom(ChatRoomData(ChatTypeEnum::National)).Messages;
    Expect("greeting", [&] { return messages.rbegin()->second->Text == "Good evening"; });

    Find("Input")->GetComponent<InputField>()->SetText("Welcome");
    // Gives the window some frames to take in the text before the button is tapped.
    Client->Loop.RunFrames(3, Seconds(0.1));
    Tap("Send");
    // The sending service puts nothing into the room, so the text can appear here only after the
    // server has sent the post back.
    Expect("answer", [&] { return messages.rbegin()->second->Text == "Welcome"; });
    EXPECT_THAT(Join(other), testing::Contains("Welcome"));
    LookAtScreen(*Client, "chat-in-main-scene");
}

TEST_F(ChatRoadTest, ARoomThatDoesNotAnswerIsExplainedAndEndsInANewLogon) {
    ExpectedErrors = testing::HasSubstr("messageClass=ChatJoinAnswer");
    StartAtMainScreen();
    // Noted before the trouble starts, to tell a new logon from a restored session at the end.
    const std::string session = ClientContext::SessionId();
    // Swallows the request to join: it is accepted, but no answer is sent. Returning false lets
    // other messages take their usual way.
    Interfere({.OnMessage = [](server::Connection& connection, Message& message) {
        if (!dynamic_cast<ChatJoinRequest*>(&message)) return false;
        connection.Named->Accept(message);
        return true;
    }});
    Tap("Chat");
    Expect("explanation", [&] {
        auto& connector = *net::ActiveConnector()->Value();
        const auto lastMessage = [&] { return connector.Network().Dispatcher().LastReceivedMessageTime(); };
        // Each attempt skips four seconds, then runs until the button shows or the restored
        // session has received something newer than this time. Time therefore does not run on
        // while the connection is silent, and the long wait is put down to the room alone.
        const auto before = lastMessage();
        Skip(Seconds(4));
        // The servers are there, also for a session that is restored; only the room does not answer.
        RunUntil([&] {
            return Find("button_action") ||
                   (connector.SessionStatus() == net::SessionEventType::SessionRestored &&
                    lastMessage() != before);
        });
        return Find("button_action") != nullptr;
    });
    EXPECT_THAT(ShownTexts(),
                testing::Contains(Localized(LocalizationStringIds::SERVER_RESPONSE_TIME_IS_TOO_LONG)));
    Tap("button_action");
    // A restored session would keep its id, so a different one proves the new logon.
    Expect("new session", [&] { return ClientContext::SessionId() != session; });
    ExpectMainScreen();
}

TEST_F(ChatRoadTest, TheProfileOfWhoeverWritesLeadsIntoAPrivateRoom) {
    OpenChat();
    const ChatWindowView& view = Get<ViewLoader<ChatWindowView>>().GetOrLoadWindow();
    Expect("author", [&] { return view.SidePanel->Object().GetComponentInChildren<ChatUserView>(); });
    Settle();
    // The author is looked up afresh, as the side panel may have changed while the screen settled.
    Tap(&view.SidePanel->Object().GetComponentInChildren<ChatUserView>()->Object());
    Expect("profile", [] { return Find("Write") != nullptr; });
    Settle();
    Tap("Write");
    Expect("private room", [this] { return Room() && Room()->ChatType == ChatTypeEnum::Private; });
    // The profile has to be gone, while the chat window beneath it stays open.
    EXPECT_FALSE(Find("Write"));
    EXPECT_TRUE(view.IsActive());
}

}  // namespace
}  // namespace zarn::chat
