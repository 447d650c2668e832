/*
 * Keeps the chat window, the joined room and the selected tab in agreement, and lets other code
 * open the chat, with or without a message to send. A request arrives as ChatDataToGo, becomes
 * m_room, and is shown when the window opens, or at once if it is open already. From then on room
 * changes select tabs and tab selections join rooms; m_room is what stops the two from chasing
 * each other. The service goes through the screen dispatcher, and sends only once the switch is
 * over and the wanted room is the current one.
 */
#include "client/meta/chat/window/ChatUILayer.h"

#include "client/connector/services/ConnectionMonitor.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/WindowsStack.h"
#include "client/meta/chat/ChatPosts.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/Waits.h"

namespace zarn::chat {

ChatUILayer::ChatUILayer(const Needs& needs, Services services)
    : ViewWindowLayer(needs,
                      {.Location = LocationType::Chat, .CanBeDiscarded = true, .BlurBackground = true}),
      m(std::move(services)) {}

void ChatUILayer::SetDataToGo(const std::shared_ptr<const IDataToGo>& data) {
    // The cast gives null for null data as well, so both that and a foreign type end in the
    // exception, with m_room unchanged.
    const auto* const chat = dynamic_cast<const ChatDataToGo*>(data.get());
    if (!chat) throw HVException("Data is not of type ChatDataToGo");
    m_room = ChatRoomData(chat->ChatTypeEnum, chat->ChatRoomId, chat->TextToAutofill);
    if (IsShown()) ShowRoom(*m_room);
}

// Does nothing while CanBeCancelled() is false, which is the case during a drag of the message
// list.
void ChatUILayer::CloseWindow() {
    if (WindowView().CanBeCancelled()) ViewWindowLayer::CloseWindow();
}

void ChatUILayer::OnOpening(ChatWindowView& view) {
    // OnClosing clears m_room, so each opening needs a SetDataToGo before it; without one the
    // window closes again here.
    if (!m_room) return CloseWindow();
    view.Tabs->SetTabActive(ChatWindowTabsUtils::kClanTab, m.Clan->IsPlayerInClan(), false);
    view.SetElementsInteractive(true);
    ShowRoom(*m_room);
    WhileOpen += m.Rooms->CurrentChatRoom.Subscribe([this](const auto& room) { OnRoomChanged(room); });
    WhileOpen += m.Clan->ClanLeft.Subscribe([this, &view] {
        // Read before the tab is hidden: a change of tab would reach OnTabSelected, which can
        // overwrite m_room.
        const bool isThere = m_room && m_room->ChatType == ChatTypeEnum::Clan;
        view.Tabs->SetTabActive(ChatWindowTabsUtils::kClanTab, false, false);
        if (isThere) ShowRoom(ChatRoomData(ChatTypeEnum::National));
    });
    WhileOpen += view.Tabs->ActiveTab().Changes().Subscribe([this](DynamicTab* tab) { OnTabSelected(tab); });

    // Two flags share one loading panel, so the handler ignores its argument and reads both. If
    // the switch ends while history is still loading, the panel stays until that ends too.
    const auto showLoading = [this, &view](bool) {
        view.SetLoadingMode(m.Switching->IsChangingChatRoom().Value() ||
                            m.Switching->IsLoadingHistory().Value());
    };
    WhileOpen += m.Switching->IsChangingChatRoom().Subscribe(showLoading);
    WhileOpen += m.Switching->IsLoadingHistory().Subscribe(showLoading);
    WhileOpen += view.Messages->IsScrollDragging().Changes().Subscribe(
        [&view](bool isDragging) { view.SetElementsInteractive(!isDragging); });
    WhileOpen += view.Messages->ScrolledToStart.Subscribe(
        [this] { TaskUtils::HVForgetWithCancelling(m.Switching->LoadChatPostsHistoryAsync({})); });

    using enum ChatTypeEnum;
    for (const ChatTypeEnum type : {Private, Common, National, Clan}) ShowUnread(type);
    // The count that comes with the event is that of one room, while the private tab shows a sum,
    // so ShowUnread counts again.
    WhileOpen += m.Rooms->OnUnreadMessagesCountChanged.Subscribe(
        [this](const ChatRoomData& room, int) { ShowUnread(room.ChatType); });
}

void ChatUILayer::OnClosing(ChatWindowView&) {
    m_room.reset();
    Leave();
}

void ChatUILayer::ShowRoom(const ChatRoomData& room) {
    WindowView().SetMode(room.ChatType);
    Join(room);
}

// m_room is set before the switch begins, so that a tab selected as its result already matches in
// OnTabSelected and joins nothing again.
void ChatUILayer::Join(const ChatRoomData& room) {
    m_room = room;
    TaskUtils::HVForgetWithCancelling(m.Switching->SwitchChatRoomAsync(room, {}));
}

void ChatUILayer::Leave() {
    TaskUtils::HVForgetWithCancelling(m.Switching->LeaveCurrentRoomIfJoinedAsync({}));
}

/// Other parts of the window may join rooms too.
void ChatUILayer::OnRoomChanged(const std::optional<ChatRoomData>& room) {
    // Null means that no room is joined. m_room stays, since it holds what is wanted and not what
    // is joined.
    if (!room) return;
    // Must precede SelectTab. For a clan room, tab 3 gets selected, OnTabSelected finds Clan in
    // m_room and returns; with the old room there it would join once more.
    m_room = room;
    if (room->ChatType != ChatTypeEnum::Support)
        WindowView().Tabs->SelectTab(ChatWindowTabsUtils::GetTabIndexByChatType(room->ChatType), true);
}

void ChatUILayer::OnTabSelected(const DynamicTab* tab) {
    if (!tab) return;
    const ChatTypeEnum chatType = ChatWindowTabsUtils::ToChatType(tab->TabName);
    if (m_room && m_room->ChatType == chatType) return;  // the tab follows the room
    // National, common and clan rooms are found by their type alone. A private room also needs a
    // partner, so its tab only leaves the present room and waits for a choice.
    if (chatType != ChatTypeEnum::Private) return Join(ChatRoomData(chatType));
    m_room.reset();
    Leave();
}

void ChatUILayer::ShowUnread(ChatTypeEnum chatType) {
    int count = 0;
    if (chatType == ChatTypeEnum::Private) {
        // The one tab stands for all private rooms: with 3 unread in one and 1 in another it gets
        // 4. Ignored partners do not count.
        for (const ChatRoomData& room : m.Rooms->GetAllNonIgnoredPrivateRooms())
            count += m.Rooms->GetUnreadMessagesCount(room);
    } else {
        count = m.Rooms->GetUnreadMessagesCount(ChatRoomData(chatType));
    }
    WindowView().SetNotificationCount(chatType, count);
}

void ChatUIService::OpenChat(ChatTypeEnum chatType, int accountId, Text textToAutofill) {
    m.Screens->GoTo(
        {LocationType::Chat, std::make_shared<ChatDataToGo>(chatType, accountId, std::move(textToAutofill))});
}

void ChatUIService::OpenChatAndSendMessage(ChatTypeEnum chatType, std::string textToSend, int accountId) {
    TaskUtils::HVForgetWithCancelling(OpenAndSendAsync(chatType, std::move(textToSend), accountId));
}

/// Whether the chat would wait below a window, which may hold what the player has typed. The dialog that asks
/// is the top one, and goes.
bool ChatUIService::IsHiddenByWindows() const {
    // The walk starts from the top, at the end of the list, and skips one. With [A, B, dialog] it
    // looks at B and A; with the dialog alone it finds nothing.
    const auto& windows = m.Windows->OpenedWindowsInHierarchy;
    return std::ranges::any_of(
        windows | std::views::reverse | std::views::drop(1),
        [](const WindowPtr& window) { return window->Traits().Depth > GUIManagedWindowDepth::CommonWindow; });
}

// True means that the sending was started, not that the report has arrived. Where there is no
// connection monitor, the connection is taken to be there.
bool ChatUIService::TryReport(std::string report) {
    const bool isConnected = !m_connection || m_connection->IsInternetAvailable().Value() ==
                                                  net::MonitorConnectionStatus::Connected;
    if (!isConnected || IsHiddenByWindows()) return false;
    OpenChatAndSendMessage(ChatTypeEnum::Support, std::move(report), ChatRoomData::kNobody);
    return true;
}

Task<> ChatUIService::OpenAndSendAsync(ChatTypeEnum chatType, std::string text, int accountId) {
    co_await m.Screens->GoToAsync({LocationType::Chat, std::make_shared<ChatDataToGo>(chatType, accountId)});
    const ChatRoomData room(chatType, accountId);
    // The server takes nothing for a room in which the player is not yet.
    co_await WaitWhile([this] { return m.Switching->IsChangingChatRoom().Value(); }, Cts.Token());
    // The player may have gone elsewhere during the waits. Then the text is dropped instead of
    // being sent to a room that is not open.
    if (m.Rooms->CurrentChatRoom.Value() == room)
        co_await m.Sending->SendChatMessageAsync(room, std::move(text), Cts.Token(), accountId);
}

}  // namespace zarn::chat
