#pragma once
#include "client/data/account/ChatUIService.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/windows/SupportMail.h"
#include "client/meta/chat/window/ChatWindowView.h"

namespace zarn {
class PersistentPlayerClanRepository;
namespace net {
class IConnectionMonitorService;
}
}  // namespace zarn

namespace zarn::chat {

class ChatRoomRepository;
class ChatSendMessageService;
class ChatSwitchRoomService;

/// The chat's window. It shows one room at a time: joins it, leaves it, and keeps the tabs in step with it.
/// What is inside the window is up to the controllers of this place.
class ChatUILayer final : public ViewWindowLayer<ChatWindowView> {
 public:
    struct Services {
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatSwitchRoomService> Switching;
        std::shared_ptr<PersistentPlayerClanRepository> Clan;
    };

    ChatUILayer(const Needs& needs, Services services);

    /// Also while the window is open. Throws HVException for anything but ChatDataToGo.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override;
    void CloseWindow() override;

 private:
    void OnOpening(ChatWindowView& view) override;
    void OnClosing(ChatWindowView& view) override;
    /// With the window as the room needs it.
    void ShowRoom(const ChatRoomData& room);
    void Join(const ChatRoomData& room);
    void Leave();
    void OnRoomChanged(const std::optional<ChatRoomData>& room);
    void OnTabSelected(const DynamicTab* tab);
    void ShowUnread(ChatTypeEnum chatType);

    const Services m;
    /// What the player wants to see; none while he chooses a partner.
    std::optional<ChatRoomData> m_room;
};

class ChatUIService final : public IChatUIService, public ISupportChat, public DisposableWithCts {
 public:
    using Interfaces = Types<IChatUIService, ISupportChat>;
    struct Needs {
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<WindowsStackModel> Windows;
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatSwitchRoomService> Switching;
        std::shared_ptr<ChatSendMessageService> Sending;
    };

    ChatUIService(Needs needs, Optional<net::IConnectionMonitorService> connection)
        : m(std::move(needs)), m_connection(std::move(connection)) {}

    void OpenChat(ChatTypeEnum chatType, int accountId, Text textToAutofill) override;
    void OpenChatAndSendMessage(ChatTypeEnum chatType, std::string textToSend, int accountId) override;
    bool TryReport(std::string report) override;

 private:
    bool IsHiddenByWindows() const;
    Task<> OpenAndSendAsync(ChatTypeEnum chatType, std::string text, int accountId);

    const Needs m;
    const std::shared_ptr<net::IConnectionMonitorService> m_connection;
};

}  // namespace zarn::chat
