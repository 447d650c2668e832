#pragma once
#include "client/gui/players/AccountViewData.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/layout/LayoutGroups.h"
#include "client/meta/chat/ChatRecords.h"
#include "core/tasks/Period.h"
#include "platform/ui/controls/RecyclingList.h"

namespace zarn::chat {

/// What the player can press in a message.
ENUM(ChatMessageAction, Reply, Profile, Report, Translate)

/// A message as the list shows it.
struct ChatMessageItem {
    ChatMessagePtr Message;
    AvatarViewData Avatar;
    std::string Date;
    bool IsMine = false, IsForPlayer = false;  // the player has written it, or is addressed
    bool IsOthersInGroup = false;              // it can be answered and reported
};

/// A speech bubble, at the right for the player's own messages. It is as wide as what it says.
class ChatScrollMessageView final : public UIElement, public PointerClickHandler {
 public:
    Event<ChatMessageAction> ActionPressed;
    /// A button or a link of support, with the parts of its location.
    Event<const std::vector<std::string>&> LocationPressed;

    /// Gives the height that the message needs.
    float Fill(const ChatMessageItem& item);
    void OnPointerClick(const PointerEvent& event) override;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    void ShowHeader(const ChatMessageItem& item) const;
    float ShowButtons(const std::vector<ChatMessageButtonData>& buttons);

    Part<RectTransform> m_bubble{this, "Bubble"};
    Part<Image> m_bubbleImage{this, "Bubble"};
    Part<UIAvatarView> m_avatar{this, "Avatar"};
    Part<UIButton> m_profileButton{this, "Avatar"};
    Part<UIAccountOnlineIndicator> m_online{this, "Online"};
    Part<ManualHorizontalLayoutGroup> m_header{this, "Header"}, m_buttonsRow{this, "Buttons"};
    Part<UINicknameView> m_nickname{this, "Nickname"};
    Part<TextLabel> m_receiver{this, "Receiver"}, m_date{this, "Date"}, m_message{this, "Message"};
    Part<UIButton> m_reply{this, "Reply"}, m_translate{this, "Translate"}, m_report{this, "Report"};

    float m_maxTextWidth = 1000;
    Color m_myColor, m_otherColor, m_myNameColor, m_otherNameColor, m_premiumNameColor;
    NotCopied<std::vector<Live<UIButton>>> m_buttons;
    NotCopied<Period> m_presses;
};

/// The messages of a room, the latest at the bottom.
class ChatListAdapter final : public RecyclingList {
 public:
    Event<ChatMessageAction, const ChatMessagePtr&> ActionPressed;
    Event<const std::vector<std::string>&> LocationPressed;
    /// The player has pulled the list down, far beyond its start.
    Event<> ScrolledToStart;
    IReadOnlyReactiveProperty<bool>& IsScrollDragging() const { return m_isScrollDragging; }
    /// A list that stands still drops the finger that drags it.
    void SetScrollEnabled(bool isEnabled);

    /// Shows the last one.
    void SetItems(std::vector<ChatMessageItem> items);
    /// In its place among the others, which stay where they are.
    void Add(ChatMessageItem item);
    // These do nothing for a message that is not there.
    void Remove(std::int64_t messageId);
    void Update(ChatMessageItem item);
    /// Whoever has written them looks different now.
    void UpdateSender(int userId);

    void DataParts(DataFields& data);

 private:
    struct Row {
        ChatMessageItem Item;
        float Height = 0;
    };

    void OnCreated() override;
    void CollectItemsSizes(std::vector<double>& sizes) override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
    void OnBeginDrag() override;
    void OnEndDrag() override;

    Row Measured(ChatMessageItem item);
    /// The place of the message, or where it would be.
    int PlaceOf(std::int64_t messageId) const;
    bool Has(std::int64_t messageId, int place) const;

    float m_loadingThreshold = 75;
    ItemStore<Row> m_rows;
    Live<ChatScrollMessageView> m_exampleView;  // never shown; measures the others
    NotCopied<ReactiveProperty<bool>> m_isScrollDragging;
};

}  // namespace zarn::chat
