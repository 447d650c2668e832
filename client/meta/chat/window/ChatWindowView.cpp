/*
 * Turns the state of the chat into what its widgets show: the rows beside the messages, the input
 * with its counter, the tabs, the marks for unread messages and the layout for support. The views
 * are told what to show by the layer and the controllers, and keep little themselves: the entry of
 * a row, the receiver of an answer, and whether the window may be closed. Tabs and room types are
 * matched through one table, kTabs, so both directions of the lookup agree.
 */
#include "client/meta/chat/window/ChatWindowView.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/chat/ChatUtils.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/PressMeaning.h"
#include "platform/ui/text/TextTags.h"
#include "platform/values/Utf16.h"

namespace zarn::chat {
namespace {

using Ids = LocalizationStringIds;

const TemplateClass<ChatUserView> kChatUserView;
const TemplateClass<ChatSidePanelContentView> kChatSidePanelContentView;
const TemplateClass<ChatContentHintView> kChatContentHintView;
const TemplateClass<ChatInputView> kChatInputView;
const TemplateClass<ChatWindowView> kChatWindowView;

// What the message list gives up at its top for the tabs; SetMode gives it back for support.
constexpr float kTabsHeight = 80;

struct TabOfRoom {
    UIMainAccountsTabName Tab;
    ChatTypeEnum Room;
};
// The position in this table is the index of the tab, so the order matters: Private is at 2, Clan
// at 3. Support and Lobby have no row, and asking for their tab throws.
constexpr TabOfRoom kTabs[] = {{UIMainAccountsTabName::ChatNational, ChatTypeEnum::National},
                               {UIMainAccountsTabName::ChatCommon, ChatTypeEnum::Common},
                               {UIMainAccountsTabName::ChatPrivate, ChatTypeEnum::Private},
                               {UIMainAccountsTabName::Clan, ChatTypeEnum::Clan}};
// The layer shows and hides the clan tab by kClanTab. A reordered table would make it act on
// another tab, so that does not compile.
static_assert(kTabs[ChatWindowTabsUtils::kClanTab].Tab == UIMainAccountsTabName::Clan);

}  // namespace

ChatTypeEnum ChatWindowTabsUtils::ToChatType(UIMainAccountsTabName tabName) {
    const auto* const tab = std::ranges::find(kTabs, tabName, &TabOfRoom::Tab);
    if (tab == std::end(kTabs)) throw ArgumentOutOfRangeException("accountsTabName: Invalid tab name");
    return tab->Room;
}

int ChatWindowTabsUtils::GetTabIndexByChatType(ChatTypeEnum chatType) {
    const auto* const tab = std::ranges::find(kTabs, chatType, &TabOfRoom::Room);
    if (tab == std::end(kTabs)) throw ArgumentOutOfRangeException("chatType");
    return static_cast<int>(tab - kTabs);
}

void ChatUserView::DataParts(DataFields& data) {
    data("OfflineColor", m_offlineColor);
    data("OnlineColor", m_onlineColor);
}

// The handlers are added once and look into m_entry at the time of the press, so Fill can give the
// row to somebody else without subscribing again.
void ChatUserView::OnCreated() {
    Live(Object().GetComponent<UIButton>())->OnSinglePressEvent.Add(this, [this] {
        // Called through a copy, because the action may lead to a new Fill, which replaces the
        // function in m_entry while it is still running.
        if (const auto press = m_entry.Press) press();
    });
    m_leaveButton->OnSinglePressEvent.Add(this, [this] {
        if (const auto leave = m_entry.Leave) leave();
    });
}

// Takes the name and the online state as they are now and does not follow them, so a later change
// needs another Fill.
void ChatUserView::Fill(const ChatUserEntry& entry) {
    m_entry = ChatUserEntry(entry);
    PressMeaning::Set(*this, entry.User->Id);
    const bool isOnline = entry.User->IsOnline.Value();
    // Names are chosen by players; tags in them have to appear as text and not format the label.
    m_nickname->SetText(EscapeTags(entry.User->Name.Value()));
    m_nickname->Color = isOnline ? m_onlineColor : m_offlineColor;
    m_online->SetIsOnline(isOnline);
    m_notification->SetValue(entry.Unread, false);
    m_highlight->SetActive(entry.IsSelected);
    m_leaveButton->Object().SetActive(entry.Leave != nullptr);
}

void ChatSidePanelContentView::SetTexts(LocalizationStringIds header, LocalizationStringIds hint) const {
    SetLocalizedText(*m_headerText, header);
    // Turns off the whole object, whereas ShowUsers switches only the label on it. So a panel
    // without a hint shows none even when its list is empty.
    m_hintText->Object().SetActive(hint != kNoTextId);
    if (hint != kNoTextId) SetLocalizedText(*m_hintText, hint);
}

void ChatSidePanelContentView::ShowUsers(const std::vector<ChatUserEntry>& entries) {
    FillRow("Chat/User", entries, m_users, m_list->Content(),
            [](const ChatUserEntry& entry, ChatUserView& view) { view.Fill(entry); });
    m_hintText->SetEnabled(entries.empty());
}

void ChatContentHintView::ShowText(LocalizationStringIds text, bool hasArrow) {
    SetLocalizedText(*m_text, text);
    m_arrow->SetActive(hasArrow);
    Show();
}

void ChatInputView::OnCreated() {
    InputField->CharacterLimit = ChatUtils::MAX_MESSAGE_DISPLAY_LENGTH;
    InputField->TextChanged.Add(this, &ChatInputView::Follow);
    // Hides the send button and the counter from the start, before there has been any change of
    // text to follow.
    Follow("");
}

void ChatInputView::Reset(std::string_view text) {
    m_selectedReceiverId = ChatRoomData::kNobody;
    InputField->SetText(text);
    InputField->MoveCaretToEnd();
}

void ChatInputView::Address(int userId, std::string_view userName) {
    Reset(ChatUtils::GetAppealStr(userName));
    // Has to come after Reset, which sets the receiver to nobody.
    m_selectedReceiverId = userId;
    InputField->Activate();
}

void ChatInputView::Follow(std::string_view text) {
    SendButton->Object().SetActive(!text.empty());
    m_symbolsCount->Object().SetActive(!text.empty());
    // Counts UTF-16 units and not visible characters: "hi" gives 2, and an emoji outside the basic
    // plane gives 2 by itself.
    m_symbolsCount->SetText(fmt::format("({}/{})", Utf16Length(text), ChatUtils::MAX_MESSAGE_DISPLAY_LENGTH));
}

void ChatWindowView::DataParts(DataFields& data) {
    OrderedWindowAbstract::DataParts(data);
    data("DefaultSize", m_defaultSize);
    data("SupportSize", m_supportSize);
}

void ChatWindowView::SetMode(ChatTypeEnum chatType) const {
    const bool isSupport = chatType == ChatTypeEnum::Support;
    // Looked up before anything is changed: for a type without a tab, such as Lobby, this throws
    // and leaves the window as it was. The -1 for support is not used, as that branch returns
    // before SelectTab.
    const int tab = isSupport ? -1 : ChatWindowTabsUtils::GetTabIndexByChatType(chatType);
    SetLocalizedText(*m_title, isSupport ? Ids::SUPPORT_CHAT : Ids::CHAT);
    m_panel->SetSizeDelta(isSupport ? m_supportSize : m_defaultSize);
    SidePanel->Object().SetActive(!isSupport);
    Tabs->Object().SetActive(!isSupport);
    RectTransform& list = RectOf(*Messages);
    // Only the top edge moves. With tabs its offset is -80, which leaves them their strip; for
    // support it is 0 and the list takes that space.
    list.SetOffsets(list.OffsetMin(), {list.OffsetMax().x, isSupport ? 0 : -kTabsHeight});
    if (isSupport) return Tabs->ResetSelectedTab();
    Tabs->BuildTabs(false);
    Tabs->SelectTab(tab, true);
}

void ChatWindowView::SetNotificationCount(ChatTypeEnum chatType, int count) const {
    switch (chatType) {
        case ChatTypeEnum::Private:
            return m_privateUnread->SetValue(count, false);
        case ChatTypeEnum::Common:
            return m_commonUnread->SetValue(count, false);
        case ChatTypeEnum::Clan:
            return m_clanUnread->SetValue(count, false);
        case ChatTypeEnum::National:
            return m_nationalUnread->SetValue(count, false);
        // These have no tab to carry a mark, so their count is dropped without an error.
        case ChatTypeEnum::Support:
        case ChatTypeEnum::Lobby:
            return;
    }
}

void ChatWindowView::SetLoadingMode(bool isLoading) const {
    m_loadingPanel->SetActive(isLoading);
    // Reaching the start of the list asks for older messages, so a list that stands still also
    // keeps the player from asking again meanwhile.
    Messages->SetScrollEnabled(!isLoading);
}

void ChatWindowView::SetElementsInteractive(bool isInteractive) {
    // Read by the layer's CloseWindow, which does nothing while this is false.
    m_canBeCancelled = isInteractive;
    CanvasGroupOf(*Tabs).BlocksHits = isInteractive;
}

void ChatWindowView::SetBanPanelActive(bool isActive) const {
    // The panel and the input exclude each other, so a banned player has nowhere to write.
    m_bannedPanel->SetActive(isActive);
    Input->Object().SetActive(!isActive);
}

void ChatWindowView::SetBanTimerText(std::string_view timerText) const {
    m_bannedText->SetText(fmt::format("{} {}", Localized(Ids::CHAT_BLOCKED_UNTIL), timerText));
}

}  // namespace zarn::chat
