#pragma once
#include "client/meta/chat/ChatRecords.h"
#include "client/meta/chat/ChatSwitchRoomService.h"
#include "platform/tasks/AsyncQueue.h"
#include "shared/wire/records/Message.h"

namespace zarn {
class AccountDataSource;
class IClientEventsService;
struct ChatPostUpdateNotification;
struct ChatPostNotification;
}  // namespace zarn

namespace zarn::chat {

class ChatUsersCache;

/// Makes messages of what the server sends, with their authors.
class ChatPostFactory {
 public:
    explicit ChatPostFactory(std::shared_ptr<ChatUsersCache> users) : m_users(std::move(users)) {}

    Task<ChatMessagePtr> GetChatMessageFromChatPostAsync(Ref<ChatPost> post, CancellationToken token,
                                                         bool isMessageIsPrevious) const;
    /// In the order of the posts.
    Task<std::vector<ChatMessagePtr>> GetChatMessagesFromChatPostsAsync(List<Ref<ChatPost>> posts,
                                                                        CancellationToken token,
                                                                        bool isMessageIsPrevious) const;

 private:
    const std::shared_ptr<ChatUsersCache> m_users;
};

/// Keeps the rooms up to date with what the server tells.
class ChatNotificationsHandler final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatSwitchRoomService> Visits;
        std::shared_ptr<ChatPostFactory> Posts;
        std::shared_ptr<net::IServerMessagesService> Messages;
    };

    explicit ChatNotificationsHandler(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    /// A post, or a change of one.
    struct News {
        std::shared_ptr<ChatVisit> Visit;
        Ref<Message> What;
    };

    void Take(Message& message);
    Task<> HandleAsync(News news);
    Task<> OnChatPostNotificationAsync(const ChatVisit& visit, const ChatPostNotification& news);
    void OnChatPostUpdateNotification(const ChatPostUpdateNotification& news) const;

    const Needs m;
    AsyncQueue<News> m_news;
};

class ChatSendMessageService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ChatUsersCache> Users;
        std::shared_ptr<AccountDataSource> OwnAccount;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IClientEventsService> Events;
    };

    explicit ChatSendMessageService(Needs needs) : m(std::move(needs)) {}

    /// The receiver is whom the player answers; the post addresses him where the text still begins with his
    /// name. The post itself comes back like any other. The token ends only the wait.
    Task<SendMessageStatus> SendChatMessageAsync(std::optional<ChatRoomData> room, std::string input,
                                                 CancellationToken token,
                                                 int receiverAccountId = ChatRoomData::kNobody);

 private:
    Task<SendMessageStatus> SendAsync(ChatRoomData room, std::string text, ChatUserPtr receiver,
                                      bool isAppeal);

    const Needs m;
};

}  // namespace zarn::chat
