#pragma once
#include "client/meta/chat/window/ChatController.h"
#include "client/texts/Localizators.h"

namespace zarn {
class AvatarViewDataFactory;
class IDialogWindowUIService;
class IProfileShowDataService;
class ITimeSource;
class LocationConverter;
class RichHintUIService;
namespace net {
class IServerMessagesService;
}
}  // namespace zarn

namespace zarn::chat {

class ChatRoomRepository;
class ChatSwitchRoomService;
class ChatTextTranslator;
class ChatUsersCache;

/// Reports what somebody has written, once the player has confirmed it.
class ChatComplaintUIService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit ChatComplaintUIService(Needs needs) : m(std::move(needs)) {}

    void TryReportPost(ChatTypeEnum chatType, const ChatMessage& post);

 private:
    Task<> ReportAsync(ChatTypeEnum chatType, int accountId, std::int64_t postId);

    const Needs m;
};

/// Shows the messages of the current room, or why there are none, and does what their buttons say.
class ChatMessagesListController final : public ChatController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        ChatViewLoader Loader;
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatSwitchRoomService> Switching;
        std::shared_ptr<ChatUsersCache> Users;
        std::shared_ptr<ChatTextTranslator> Translator;
        std::shared_ptr<ChatComplaintUIService> Complaints;
        std::shared_ptr<AvatarViewDataFactory> Avatars;
        std::shared_ptr<LocationConverter> Locations;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<ITimeSource> Time;
    };

    ChatMessagesListController(Needs needs, Optional<IProfileShowDataService> profiles)
        : ChatController(needs.Loader), m(std::move(needs)), m_profiles(std::move(profiles)) {}

    void Localize() override;

 private:
    void OnOpen() override;
    void OnClose() override;

    const std::map<std::int64_t, ChatMessagePtr>& MessagesIn(const ChatRoomData& room) const;
    /// Whether the message is still in the room on the screen.
    bool IsShown(const ChatMessagePtr& message) const;
    void ShowRoom(const std::optional<ChatRoomData>& room);
    Task<> FillAsync(ChatRoomData room, CancellationToken token);
    ChatMessageItem Describe(const ChatMessagePtr& message) const;
    void Follow(const ChatUserPtr& sender);
    void RemoveMessagesOf(const ChatUser& sender);
    void UpdateHint() const;

    void OnAction(ChatMessageAction action, const ChatMessagePtr& message);
    Task<> ToggleTranslationAsync(ChatMessagePtr message);
    Task<> GoToAsync(std::vector<std::string> location);

    const Needs m;
    const std::shared_ptr<IProfileShowDataService> m_profiles;
    std::set<ChatUserPtr> m_senders;  // of the room on the screen
    Period m_following{WhileOpen}, m_translation{WhileOpen};
};

}  // namespace zarn::chat
