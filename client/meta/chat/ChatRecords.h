#pragma once
#include <memory>
#include <vector>

#include "core/logging/HVException.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/protocol/chat/ChatRecords.h"

namespace zarn::chat {

/// Names a room, and a text for the input when somebody opens it. Keys differ where those texts do.
struct ChatRoomData {
    static constexpr int kNobody = -1;

    explicit ChatRoomData(ChatTypeEnum chatType, int receiverAccountId = kNobody, Text textToAutoFill = {})
        : ChatType(chatType),
          TextToAutoFill(std::move(textToAutoFill)),
          ReceiverAccountId(chatType == ChatTypeEnum::Private ? receiverAccountId : kNobody) {}

    ChatTypeEnum ChatType;
    Text TextToAutoFill;
    int ReceiverAccountId;  // of a private room: the other player

    /// The key under which the room is kept.
    ChatRoomData WithoutText() const { return ChatRoomData(ChatType, ReceiverAccountId); }
    bool IsGroupChat() const {
        return ChatType != ChatTypeEnum::Private && ChatType != ChatTypeEnum::Support;
    }
    std::string ToString() const {
        return fmt::format("ChatRoomData {{ ChatType = {}, TextToAutoFill = {}, ReceiverAccountId = {} }}",
                           ChatType, TextToAutoFill, ReceiverAccountId);
    }
    friend auto operator<=>(const ChatRoomData&, const ChatRoomData&) = default;
};

inline ChatRoomData PrivateRoomWith(int accountId) { return ChatRoomData(ChatTypeEnum::Private, accountId); }

/// Somebody in the chat. There is one object for an account, which all messages and rooms share.
struct ChatUser {
    static constexpr int FAKE_CHAT_SUPPORT_ACCOUNT_ID = -1;

    int Id = 0;
    ReactiveProperty<Text> Name{""};
    int Order = 0;  // by divisions and leagues
    ReactiveProperty<bool> IsOnline, IsLeft;
    ReactiveProperty<bool> IsBanned;  // the player ignores this account
    Text FrameSpriteName, AvatarSpriteName;
    bool IsPremium = false;

    bool IsSupport() const { return Id == FAKE_CHAT_SUPPORT_ACCOUNT_ID; }
};
using ChatUserPtr = std::shared_ptr<ChatUser>;

/// A button in a post of support.
struct ChatMessageButtonData {
    std::string ButtonText;
    std::vector<std::string> Location;  // where it leads
};

struct ChatMessage {
    std::int64_t Id = 0;  // grows from post to post of a room
    DateTime Date;        // local time
    ChatUserPtr Sender;
    ChatUserPtr Receiver;  // whom the post addresses; null for nobody
    std::string Text, TranslatedText;
    bool UseTranslatedText = false;
    bool IsPrev = false;  // came with a page of the room, not as news
    std::vector<ChatMessageButtonData> Buttons;

    bool IsDirect() const { return Receiver != nullptr; }
    bool FromSupport() const { return Sender->IsSupport(); }
    bool IsSenderIgnored() const { return Sender->IsBanned.Value(); }
};
using ChatMessagePtr = std::shared_ptr<ChatMessage>;

/// Something needs a current room, and there is none.
HV_EXCEPTION(ChatNoActiveRoomException, HVException, "ChatNoActiveRoomException");
/// The room does not hold the post that is to be changed.
HV_EXCEPTION(ChatPostNotFoundException, HVException, "ChatPostNotFoundException");

/// The server has taken the message, or has refused it; or it was not sent, as there is no room or no text.
ENUM(SendMessageStatus, Correct, IncorrectRoom, IncorrectMessage, Refused)

}  // namespace zarn::chat
