#pragma once
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/lists/ScrollFading.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/chat/window/ChatMessageList.h"
#include "client/meta/frame/buttons/ButtonNotifications.h"
#include "platform/ui/controls/InputField.h"

namespace zarn::chat {

/// The tabs of the window and the rooms behind them.
namespace ChatWindowTabsUtils {

inline constexpr int kClanTab = 3;

// These throw ArgumentOutOfRangeException for what has no counterpart.

ChatTypeEnum ToChatType(UIMainAccountsTabName tabName);
int GetTabIndexByChatType(ChatTypeEnum chatType);

/// Null is no tab.
inline bool IsPrivateChat(const DynamicTab* tab) {
    return tab && tab->TabName == UIMainAccountsTabName::ChatPrivate;
}
inline bool IsCommonChat(const DynamicTab* tab) { return tab && !IsPrivateChat(tab); }

}  // namespace ChatWindowTabsUtils

/// Somebody in the list beside the messages.
struct ChatUserEntry {
    ChatUserPtr User;
    int Unread = 0;
    bool IsSelected = false;
    std::function<void()> Press, Leave;  // without the latter there is no button for it
};

class ChatUserView final : public UIElement {
 public:
    void Fill(const ChatUserEntry& entry);
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    Part<UIButton> m_leaveButton{this, "Leave"};
    Part<UIAccountOnlineIndicator> m_online{this, "Online"};
    Part<TextLabel> m_nickname{this, "Name"};
    Part<frame::UINotificationView> m_notification{this, "Unread"};
    Part<SceneObject> m_highlight{this, "Highlight"};
    Color m_offlineColor{0.5f, 0.5f, 0.5f}, m_onlineColor;
    NotCopied<ChatUserEntry> m_entry;
};

class ChatSidePanelContentView final : public UIElement {
 public:
    Part<UIButton> ChatRulesButton{this, "Rules"};

    void SetTexts(LocalizationStringIds header, LocalizationStringIds hint = kNoTextId) const;
    /// The hint is shown while there is nobody.
    void ShowUsers(const std::vector<ChatUserEntry>& entries);

 private:
    Part<TextLabel> m_headerText{this, "Header"}, m_hintText{this, "NoUsers"};
    Part<ScrollView> m_list{this, "Users"};
    NotCopied<std::vector<Live<ChatUserView>>> m_users;
};

/// Stands in the place of the messages while there are none.
class ChatContentHintView final : public UIElement {
 public:
    void ShowText(LocalizationStringIds text, bool hasArrow);

 private:
    Part<TextLabel> m_text{this, "HintText"};
    Part<SceneObject> m_arrow{this, "Arrow"};
};

/// Where the player writes. A click that the input does not take is told.
class ChatInputView final : public UIElement, public PointerClickHandler {
 public:
    Part<zarn::InputField> InputField{this, "Input"};
    Part<UIButton> SendButton{this, "Send"};
    Event<> Clicked;

    /// Begins anew, with that text and nobody to answer.
    void Reset(std::string_view text = "");
    /// Begins an answer to that player.
    void Address(int userId, std::string_view userName);
    /// Whom the player answers; -1 for nobody.
    int SelectedReceiverId() const { return m_selectedReceiverId; }
    void OnPointerClick(const PointerEvent&) override { Clicked.Raise(); }

 protected:
    void OnCreated() override;

 private:
    /// Nothing can be sent, and nothing is counted, before there is a text.
    void Follow(std::string_view text);

    Part<TextLabel> m_symbolsCount{this, "Count"};
    int m_selectedReceiverId = ChatRoomData::kNobody;
};

class ChatWindowView final : public OrderedWindowAbstract {
 public:
    Part<DynamicTabLayout> Tabs{this, "Tabs"};
    Part<ChatListAdapter> Messages{this, "Messages"};
    Part<ChatSidePanelContentView> SidePanel{this, "SidePanel"};
    Part<ChatContentHintView> Hint{this, "Hint"};
    Part<ChatInputView> Input{this, "InputRow"};

    /// Support has neither tabs nor a side panel, and a smaller window.
    void SetMode(ChatTypeEnum chatType) const;
    /// Only an exclamation mark is shown. Rooms without a tab have none.
    void SetNotificationCount(ChatTypeEnum chatType, int count) const;
    /// Meanwhile the list cannot be moved.
    void SetLoadingMode(bool isLoading) const;
    /// The tabs and the close button, which do nothing while the list is dragged.
    void SetElementsInteractive(bool isInteractive);
    bool CanBeCancelled() const { return m_canBeCancelled; }
    /// In the place of the input.
    void SetBanPanelActive(bool isActive) const;
    void SetBanTimerText(std::string_view timerText) const;
    void DataParts(DataFields& data);

 private:
    Part<RectTransform> m_panel{this, "Panel"};
    Part<TextLabel> m_title{this, "Title"}, m_bannedText{this, "BannedText"};
    Part<SceneObject> m_loadingPanel{this, "Loading"}, m_bannedPanel{this, "Banned"};
    Part<frame::UINotificationView> m_nationalUnread{this, "NationalUnread"},
        m_commonUnread{this, "CommonUnread"}, m_privateUnread{this, "PrivateUnread"},
        m_clanUnread{this, "ClanUnread"};
    Vector2 m_defaultSize{0}, m_supportSize{0};
    bool m_canBeCancelled = true;
};

}  // namespace zarn::chat
