#pragma once
#include "client/gui/widgets/Countdown.h"
#include "client/meta/chat/window/ChatController.h"

namespace zarn {
class PersistentChatBanRepository;
class RichHintUIService;
}  // namespace zarn

namespace zarn::chat {

class ChatRoomRepository;
class ChatSendMessageService;

/// Sends what the player writes into the current room.
class ChatInputController final : public ChatController {
 public:
    struct Needs {
        ChatViewLoader Loader;
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatSendMessageService> Sending;
        std::shared_ptr<RichHintUIService> Hints;
    };

    explicit ChatInputController(Needs needs) : ChatController(needs.Loader), m(std::move(needs)) {}

 private:
    void OnOpen() override;
    void SendMessage(std::string_view text, bool isTyping);
    Task<> SendMessageAsync(std::string text, bool isTyping);

    const Needs m;
};

/// While the player is barred from the public rooms, says there how long that lasts.
class ChatBanController final : public ChatController {
 public:
    struct Needs {
        ChatViewLoader Loader;
        std::shared_ptr<PersistentChatBanRepository> Bans;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit ChatBanController(Needs needs) : ChatController(needs.Loader), m(std::move(needs)) {}

 private:
    void OnOpen() override;
    void OnClose() override { m.Timer->StopTimer(); }
    void Update() const;

    const Needs m;
};

}  // namespace zarn::chat
