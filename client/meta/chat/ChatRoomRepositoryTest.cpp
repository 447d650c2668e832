/*
 * Checks the room store by the events it raises and by the counts, order and messages it then
 * reports. The fixture logs on a player who has private rooms with accounts 2 and 3 and ignores 3,
 * and writes the events it subscribes to as lines into one log. Each test acts on the repository
 * or on the relations and compares the log, so the order of events is checked along with their
 * content. The subscriptions come before Initialize, because that already tells of the first room.
 */
#include "client/meta/chat/ChatRoomRepository.h"

#include <gmock/gmock.h>

#include "client/data/account/ChatRepositories.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/testing/TestAppWithData.h"

namespace zarn::chat {
namespace {

using enum ChatTypeEnum;
using testing::ElementsAre;
using testing::IsEmpty;

class ChatRoomRepositoryTest : public testing::Test {
 protected:
    ChatRoomRepositoryTest() {
        m_app.Profile->ChatConfiguration = New<ChatConfiguration>();
        m_app.Profile->ChatConfiguration->AccountIdsForPrivateRooms = {2, 3};
        m_app.Profile->FriendsConfiguration->RelationFriendLists = {{FriendRelationEnum::IGNORE, {3}}};
        m_app.LogOn();
        const auto note = [this](const char* what) {
            return [this, what](const ChatRoomData& key, const auto&... value) {
                std::string entry = fmt::format("{} {} {}", what, key.ChatType, key.ReceiverAccountId);
                if constexpr (sizeof...(value) > 0) {
                    // Numbers are added to the entry, a message is not: a new count gives "unread
                    // Private 4 1", an added message just "message Common -1". The pack is
                    // declared as const auto&, hence the comparison with const int&.
                    if constexpr ((std::is_same_v<decltype(value), const int&> && ...))
                        ((entry += fmt::format(" {}", value)), ...);
                }
                m_told.push_back(entry);
            };
        };
        m_listening += m_rooms.OnMessageAdded.Subscribe(note("message"));
        m_listening += m_rooms.OnUnreadMessagesCountChanged.Subscribe(note("unread"));
        m_listening += m_rooms.OnUserAdded.Subscribe(note("user"));
        m_listening += m_rooms.OnChatRoomCreatedOrRestored.Subscribe(note("room"));
        m_listening += m_rooms.OnChatRoomClosed.Subscribe(note("closed"));
        m_rooms.Initialize();
    }
    ~ChatRoomRepositoryTest() override { m_rooms.Dispose(); }

    static ChatMessagePtr Post(std::int64_t id, int sender, bool isPrev = false) {
        const auto message = std::make_shared<ChatMessage>();
        message->Id = id;
        message->IsPrev = isPrev;
        message->Sender = std::make_shared<ChatUser>();
        message->Sender->Id = sender;
        return message;
    }
    // Takes the log and leaves it empty, so an expectation covers just what happened since the
    // last call.
    std::vector<std::string> Told() { return std::exchange(m_told, {}); }
    std::vector<int> Partners() const {
        std::vector<int> partners;
        for (const ChatRoomData& room : m_rooms.GetAllNonIgnoredPrivateRooms())
            partners.push_back(room.ReceiverAccountId);
        return partners;
    }

    TestAppWithData m_app;
    std::vector<std::string> m_told;
    CompositeDisposable m_listening;
    PersistentAccountRelationsRepository& m_relations = m_app.Get<PersistentAccountRelationsRepository>();
    // Member initialisers run before the constructor's body, so this is built before the profile
    // is filled and the player logged on. Initialize comes at the end of the body, when the data
    // is there.
    ChatRoomRepository m_rooms{m_app.Services.Resolve<PersistentAccountRelationsRepository>(),
                               m_app.Services.Resolve<PersistentPrivateChatRoomsRepository>()};
};

TEST_F(ChatRoomRepositoryTest, ARoomHoldsEachPostOnceInTheirOrder) {
    // The room with 3 is missing, as that player is ignored.
    EXPECT_THAT(Told(), ElementsAre("room Private 2"));
    const ChatRoomData common(Common, 12345);
    EXPECT_EQ(common, ChatRoomData(Common));
    EXPECT_EQ(m_rooms.GetOrCreateChatRoom(common).GetOldestMessageId(), 0);
    // Id 10 comes twice and the second one leaves no trace, so four calls give three message
    // entries. Sender 7 is told of once, with his first message.
    for (const int id : {30, 10, 10, 20}) m_rooms.AddChatMessage(common, Post(id, 7));
    EXPECT_THAT(Told(), ElementsAre("room Common -1", "message Common -1", "user Common -1 7",
                                    "message Common -1", "message Common -1"));
    const ChatRoom& room = m_rooms.GetOrCreateChatRoom(common);
    EXPECT_EQ(room.GetOldestMessageId(), 10);

    m_rooms.UpdateChatMessage(common, 20, "new", {});
    EXPECT_EQ(room.Messages.at(20)->Text, "new");
    m_rooms.DeleteChatMessage(common, 10);
    EXPECT_EQ(room.GetOldestMessageId(), 20);
    EXPECT_THROW(m_rooms.DeleteChatMessage(common, 10), ChatPostNotFoundException);
}

TEST_F(ChatRoomRepositoryTest, TheLatestPrivateRoomComesFirstAndThoseOfIgnoredPlayersAreSilent) {
    const ChatRoomData friendly(Private, 2), ignored(Private, 3), fresh(Private, 4);
    m_rooms.GetOrCreateChatRoom(fresh);
    EXPECT_THAT(Partners(), ElementsAre(4, 2));
    // A post with IsPrev set does not count as news: the order stays 4, 2. The next one, without
    // it, brings 2 to the front.
    m_rooms.AddChatMessage(friendly, Post(1, 2, true));
    EXPECT_THAT(Partners(), ElementsAre(4, 2));
    m_rooms.AddChatMessage(friendly, Post(2, 2));
    EXPECT_THAT(Partners(), ElementsAre(2, 4));

    Told();
    m_rooms.SetUnreadMessagesCount(ignored, 5);
    m_rooms.SetUnreadMessagesCount(fresh, 1);
    m_rooms.SetUnreadMessagesCount(fresh, 1);
    m_rooms.SetUnreadMessagesCount(ChatRoomData(Support), 9);
    EXPECT_THAT(Told(), ElementsAre("unread Private 4 1", "room Support -1", "unread Support -1 9"));
    // 5 of the ignored player and 1 of the other make 6, and the 9 of support are left out.
    // Without the ignored one 1 remains.
    EXPECT_EQ(m_rooms.GetTotalUnreadMessagesCount(), 6);
    EXPECT_EQ(m_rooms.GetAllNonIgnoredUnreadMessagesCount(), 1);
}

TEST_F(ChatRoomRepositoryTest, IgnoringAPlayerClosesTheRoom) {
    using enum FriendRelationEnum;
    const ChatRoomData room(Private, 2);
    m_rooms.SetUnreadMessagesCount(room, 3);
    Told();
    m_relations.SetAccountRelation(IGNORE, 2);
    EXPECT_THAT(Told(), ElementsAre("closed Private 2", "unread Private 2 3"));
    EXPECT_THAT(Partners(), IsEmpty());
    m_relations.SetAccountRelation(NONE, 2);
    EXPECT_THAT(Told(), ElementsAre("room Private 2", "unread Private 2 3"));

    m_rooms.CloseChatRoom(room);
    // A room that the player closed himself comes back too when its partner becomes a friend, with
    // the 3 unread messages it had.
    m_relations.SetAccountRelation(FRIENDS, 2);
    EXPECT_THAT(Told(), ElementsAre("closed Private 2", "room Private 2", "unread Private 2 3"));
    m_relations.SetAccountRelation(FRIENDS, 99);  // no room with that one
    EXPECT_THAT(Told(), IsEmpty());

    // A stranger whom the player ignores has written, and is forgiven.
    m_relations.SetAccountRelation(IGNORE, 5);
    m_rooms.SetUnreadMessagesCount(ChatRoomData(Private, 5), 1);
    m_relations.SetAccountRelation(NONE, 5);
    // This covers both the count set while 5 was ignored and the end of ignoring him. His room is
    // told of when it is asked for, below.
    EXPECT_THAT(Told(), IsEmpty());
    m_rooms.GetOrCreateChatRoom(ChatRoomData(Private, 5));
    EXPECT_THAT(Told(), ElementsAre("room Private 5"));
}

}  // namespace
}  // namespace zarn::chat
