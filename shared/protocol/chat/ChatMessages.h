#pragma once
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/wire/records/Message.h"

// A player is in one room at a time and gets its new posts; of the others only the counts of unread posts
// come.

namespace zarn {

/// A request about a room.
struct ChatAbstractMessage : Message {
    ChatTypeEnum ChatType{};
};

/// An answer or a notification about a room. A notification has a status too, which means nothing.
struct ChatAbstractOutgoingMessage : ConfirmationMessage {
    ChatTypeEnum ChatType{};
};

struct ChatJoinRequest : ChatAbstractMessage {
    RECORD_CLASS(ChatJoinRequest)
    using Answer = struct ChatJoinAnswer;
    int AccountId{};  // the other player of a private room, else -1
};

struct ChatJoinAnswer : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatJoinAnswer)
    List<Ref<ChatPost>> Posts;  // the latest
    bool LastPage{};            // there are no older ones
};

struct ChatLeaveRequest : ChatAbstractMessage {
    RECORD_CLASS(ChatLeaveRequest)
    using Answer = struct ChatLeaveAnswer;
};

struct ChatLeaveAnswer : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatLeaveAnswer)
};

/// Asks for a page of older posts.
struct ChatHistoryRequest : ChatAbstractMessage {
    RECORD_CLASS(ChatHistoryRequest)
    using Answer = struct ChatHistoryAnswer;
    std::int64_t PostId{};  // the oldest that the player has; 0 for none
};

struct ChatHistoryAnswer : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatHistoryAnswer)
    List<Ref<ChatPost>> Posts;
    bool LastPage{};  // there are no older ones

    ChatHistoryAnswer() = default;
    ChatHistoryAnswer(List<Ref<ChatPost>> posts, bool lastPage)
        : Posts(std::move(posts)), LastPage(lastPage) {}
};

struct ChatSendPostRequest : ChatAbstractMessage {
    RECORD_CLASS(ChatSendPostRequest)
    using Answer = struct ChatSendPostAnswer;
    zarn::Text Text;
    int ReceiverId{};  // the account that the post addresses; 0 for none
};

struct ChatSendPostAnswer : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatSendPostAnswer)
    STATUSES(STATUS_INVALID_TEXT = 1)
};

/// Someone has written in the player's room.
struct ChatPostNotification : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatPostNotification)
    int SenderAccountId{};
    Ref<ChatPost> Post;

    ChatPostNotification() = default;
    ChatPostNotification(Ref<ChatPost> post, ChatTypeEnum chatType) : Post(std::move(post)) {
        ChatType = chatType;
    }
};

/// A post of the support room was changed or deleted.
struct ChatPostUpdateNotification : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatPostUpdateNotification)
    int PostId{};
    bool Delete{};
    Text NewText;
};

/// How many posts of a room the player has not read.
struct ChatUnreadCountNotification : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatUnreadCountNotification)
    int Count{};
    int AccountId{};  // the other player of a private room

    ChatUnreadCountNotification() = default;
    explicit ChatUnreadCountNotification(int count) : Count(count) {}
};

/// Reports another player's post.
struct ChatComplaintRequest : ChatAbstractMessage {
    RECORD_CLASS(ChatComplaintRequest)
    using Answer = struct ChatComplaintAnswer;
    std::int64_t PostId{};
    int AccountId{};  // who wrote it
};

struct ChatComplaintAnswer : ChatAbstractOutgoingMessage {
    RECORD_CLASS(ChatComplaintAnswer)
};

/// The player may not write before that date, or may again when it is past.
struct ChatBanChangeNotification : OutgoingMessage {
    RECORD_CLASS(ChatBanChangeNotification)
    DateTime BanEndDate;

    ChatBanChangeNotification() = default;
    explicit ChatBanChangeNotification(DateTime banEndDate) : BanEndDate(banEndDate) {}
};

/// Chooses the language of the national room.
struct ChangeLanguageChatRequest : Message {
    RECORD_CLASS(ChangeLanguageChatRequest)
    using Answer = struct ChangeLanguageChatAnswer;
    int LanguageId{};  // a LocaleEngineEnum
};

struct ChangeLanguageChatAnswer : ConfirmationMessage {
    RECORD_CLASS(ChangeLanguageChatAnswer)
};

struct ChatPrivateRoomsRequest : Message {
    RECORD_CLASS(ChatPrivateRoomsRequest)
    using Answer = struct ChatPrivateRoomsAnswer;
};

struct ChatPrivateRoomsAnswer : ConfirmationMessage {
    RECORD_CLASS(ChatPrivateRoomsAnswer)
    Set<int> Rooms;  // accounts with whom the player has a private room
};

}  // namespace zarn
