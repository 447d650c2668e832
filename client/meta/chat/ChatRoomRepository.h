#pragma once
#include <map>

#include "client/app/sources/AsyncDataSource.h"
#include "client/meta/chat/ChatRecords.h"
#include "core/tasks/Disposable.h"
#include "platform/values/Containers.h"

namespace zarn {
struct AccountRelationChangeEvent;
class PersistentAccountRelationsRepository;
class PersistentPrivateChatRoomsRepository;
}  // namespace zarn

namespace zarn::chat {

/// What has been received of a room. Changes go through the repository, which tells them.
struct ChatRoom {
    std::map<std::int64_t, ChatMessagePtr> Messages;  // the oldest first
    Set<int> Users{Present};                          // the ids of who was seen in it
    bool IsLastPage = false;                          // the server has no older posts
    int UnreadMessagesCount = 0;

    std::int64_t GetOldestMessageId() const { return Messages.empty() ? 0 : Messages.begin()->first; }
};

/// The rooms that the player has touched in this scene. One that is asked for is made, and told of, where it
/// does not exist. Private rooms of players whom this one ignores are kept, but nothing is told of them.
class ChatRoomRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    ChatRoomRepository(std::shared_ptr<PersistentAccountRelationsRepository> relations,
                       std::shared_ptr<PersistentPrivateChatRoomsRepository> privateRooms)
        : IAsyncDataSource({.Resettable = false}),
          m_relations(std::move(relations)),
          m_privateRooms(std::move(privateRooms)) {}
    void Initialize() override;

    Event<const ChatRoomData&, const ChatMessagePtr&> OnMessageAdded, OnMessageUpdated, OnMessageDeleted;
    Event<const ChatRoomData&, int> OnUnreadMessagesCountChanged;
    Event<const ChatRoomData&, int> OnUserAdded;  // the account's id
    Event<const ChatRoomData&> OnChatRoomCreatedOrRestored, OnChatRoomClosed;

    /// The room in which the player is at the server; none before the first and after a leave.
    ReactiveProperty<std::optional<ChatRoomData>> CurrentChatRoom;
    /// Whatever text it was opened with.
    bool IsCurrent(const ChatRoomData& key) const {
        const auto& current = CurrentChatRoom.Value();
        return current && current->WithoutText() == key;
    }

    ChatRoom& GetOrCreateChatRoom(const ChatRoomData& key);
    /// It keeps what it has, for when it is asked for again.
    void CloseChatRoom(const ChatRoomData& key);
    void ClearChatRoom(const ChatRoomData& key);

    /// A message that the room has already changes nothing.
    void AddChatMessage(const ChatRoomData& key, const ChatMessagePtr& message);
    // These two throw ChatPostNotFoundException.
    void UpdateChatMessage(const ChatRoomData& key, std::int64_t postId, std::string formattedText,
                           std::vector<ChatMessageButtonData> buttons);
    void DeleteChatMessage(const ChatRoomData& key, std::int64_t postId);

    void SetUnreadMessagesCount(const ChatRoomData& key, int count);
    int GetUnreadMessagesCount(const ChatRoomData& key) {
        return GetOrCreateChatRoom(key).UnreadMessagesCount;
    }
    /// Of a room that may be closed, and stays so.
    int LookUpUnreadMessagesCount(const ChatRoomData& key) const;
    /// Of all rooms but that of support.
    int GetTotalUnreadMessagesCount() const;
    int GetAllNonIgnoredUnreadMessagesCount() const;

    /// The one with the latest news first, and those too that the player has closed.
    std::vector<ChatRoomData> GetAllNonIgnoredPrivateRooms() const;

 private:
    bool IsIgnored(const ChatRoomData& key) const;
    void OnDataReady();
    void OnAccountRelationChanged(AccountRelationChangeEvent change);
    ChatMessagePtr FindMessage(const ChatRoomData& key, std::int64_t postId, const char* operation);

    const std::shared_ptr<PersistentAccountRelationsRepository> m_relations;
    const std::shared_ptr<PersistentPrivateChatRoomsRepository> m_privateRooms;
    std::map<ChatRoomData, std::unique_ptr<ChatRoom>> m_chatRooms, m_closedRooms;
};

}  // namespace zarn::chat
