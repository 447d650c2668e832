#include "client/meta/chat/window/ChatMessageList.h"

#include "client/gui/layers/ViewLoader.h"
#include "client/gui/lists/FillRow.h"
#include "client/layout/UIHelper.h"
#include "client/meta/chat/ChatMarkup.h"
#include "client/meta/chat/ChatUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextTags.h"

namespace zarn::chat {
namespace {

constexpr const char* kRowTemplate = "Chat/Message";

// Within a bubble, and between two.
constexpr float kTextLeft = 112, kTextTop = 62, kMargin = 20, kButtonsHeight = 84, kLeastHeight = 108,
                kGap = 12;

const TemplateClass<ChatScrollMessageView> kChatScrollMessageView;
const TemplateClass<ChatListAdapter> kChatListAdapter;

ChatScrollMessageView& ViewOf(const ViewsHolder& holder) {
    return *Live(holder.Root().GetComponent<ChatScrollMessageView>());
}

float WidthOf(const ManualHorizontalLayoutGroup& row) { return RectOf(row).Size().x; }

}  // namespace

void ChatScrollMessageView::DataParts(DataFields& data) {
    data("MaxTextWidth", m_maxTextWidth);
    data("MyColor", m_myColor);
    data("OtherColor", m_otherColor);
    data("MyNameColor", m_myNameColor);
    data("OtherNameColor", m_otherNameColor);
}

void ChatScrollMessageView::OnCreated() {
    using enum ChatMessageAction;
    m_premiumNameColor = m_nickname->PremiumNicknameText->Color;
    const auto tell = [this](const Part<UIButton>& button, ChatMessageAction action) {
        button->OnSinglePressEvent.Add(this, [this, action] { ActionPressed.Raise(action); });
    };
    tell(m_reply, Reply);
    tell(m_profileButton, Profile);
    tell(m_report, Report);
    tell(m_translate, Translate);
}

float ChatScrollMessageView::Fill(const ChatMessageItem& item) {
    const ChatMessage& message = *item.Message;
    m_avatar->SetAvatarAndFrame(item.Avatar);
    m_online->SetIsOnline(message.Sender->IsOnline.Value());
    ShowHeader(item);

    // Only support may use tags.
    m_message->HasTags = m_message->TakesHits = message.FromSupport();
    m_message->SetText(
        ChatUtils::GetPureMessage(message.UseTranslatedText ? message.TranslatedText : message.Text));
    const Vector2 text = glm::ceil(m_message->PreferredSize(m_message->GetText(), m_maxTextWidth)) + 1.0f;
    RectOf(*m_message).SetSizeDelta(text);
    const float buttons = ShowButtons(message.Buttons);

    const float width = kTextLeft + std::max({text.x, WidthOf(*m_header), buttons}) + kMargin;
    const float height =
        std::max(kTextTop + text.y + (buttons > 0 ? kButtonsHeight : 0) + kMargin, kLeastHeight);
    UIHelper::Hang(*m_bubble, {item.IsMine ? 1 : 0, 1}, {0, 0});
    m_bubble->SetSizeDelta({width, height});
    m_bubbleImage->Color = item.IsMine ? m_myColor : m_otherColor;
    return height + kGap;
}

void ChatScrollMessageView::ShowHeader(const ChatMessageItem& item) const {
    const ChatMessage& message = *item.Message;
    m_nickname->SetNickname(message.Sender->Name.Value(), message.Sender->IsPremium);
    m_nickname->NicknameText->Color = item.IsMine ? m_myNameColor : m_otherNameColor;
    m_nickname->PremiumNicknameText->Color = item.IsMine ? m_myNameColor : m_premiumNameColor;
    const TextLabel& name =
        message.Sender->IsPremium ? *m_nickname->PremiumNicknameText : *m_nickname->NicknameText;
    RectTransform& nameRect = RectOf(*m_nickname);
    nameRect.SetSizeDelta({std::ceil(name.PreferredWidth()) + 2, nameRect.SizeDelta().y});

    m_receiver->Object().SetActive(message.IsDirect());
    if (message.IsDirect()) {
        m_receiver->SetText("<sprite name=\"icon:menu-right\"> " +
                            EscapeTags(message.Receiver->Name.Value()));
        m_receiver->Color = item.IsForPlayer ? m_myNameColor : m_otherNameColor;
    }
    m_date->SetText(item.Date);
    m_reply->Object().SetActive(item.IsOthersInGroup);
    m_translate->Object().SetActive(!item.IsMine);
    m_report->Object().SetActive(item.IsOthersInGroup);
    m_header->Recalculate();
}

/// Gives their width; 0 for none.
float ChatScrollMessageView::ShowButtons(const std::vector<ChatMessageButtonData>& buttons) {
    m_presses.BeginAnew();
    FillRow("Chat/MessageButton", buttons, m_buttons, RectOf(*m_buttonsRow),
            [this](const ChatMessageButtonData& data, UIButton& button) {
                Live(button.Caption())->SetText(EscapeTags(data.ButtonText));
                m_presses += button.OnSinglePressEvent.Subscribe(
                    [this, location = data.Location] { LocationPressed.Raise(location); });
            });
    if (buttons.empty()) return 0;
    m_buttonsRow->Recalculate();
    return WidthOf(*m_buttonsRow);
}

void ChatScrollMessageView::OnPointerClick(const PointerEvent& event) {
    const std::string link(m_message->HasTags ? m_message->LinkAt(event.Position) : "");
    if (!link.empty()) LocationPressed.Raise(LocationOfLink(link));
}

void ChatListAdapter::DataParts(DataFields& data) {
    data("LoadingThreshold", m_loadingThreshold);
    if (const auto padding = data.Get<float>("Padding")) Padding = {*padding, *padding, *padding, *padding};
}

void ChatListAdapter::OnCreated() {
    m_exampleView = SceneObject::Copy(ViewTemplate(kRowTemplate), {.Parent = &GetTransform()})
                        .GetComponent<ChatScrollMessageView>();
    m_exampleView->Object().SetActive(false);
    RecyclingList::OnCreated();
    m_rows = ItemStore<Row>(*this);
}

auto ChatListAdapter::Measured(ChatMessageItem item) -> Row {
    const float height = m_exampleView->Fill(item);
    return {std::move(item), height};
}

int ChatListAdapter::PlaceOf(std::int64_t messageId) const {
    const auto place = std::ranges::lower_bound(m_rows.Items(), messageId, {},
                                                [](const Row& row) { return row.Item.Message->Id; });
    return static_cast<int>(place - m_rows.Items().begin());
}

bool ChatListAdapter::Has(std::int64_t messageId, int place) const {
    return place < m_rows.Count() && m_rows[place].Item.Message->Id == messageId;
}

void ChatListAdapter::SetItems(std::vector<ChatMessageItem> items) {
    std::vector<Row> rows;
    for (ChatMessageItem& item : items) rows.push_back(Measured(std::move(item)));
    m_rows.ResetItems(std::move(rows));
    StopMovement();
    Scroll().SetScrolled(Scroll().Range());
}

void ChatListAdapter::Add(ChatMessageItem item) {
    const std::int64_t id = item.Message->Id;
    const int place = PlaceOf(id);
    if (!Has(id, place)) m_rows.InsertOne(place, Measured(std::move(item)), /*freezeEndEdge=*/true);
}

void ChatListAdapter::Remove(std::int64_t messageId) {
    const int place = PlaceOf(messageId);
    if (Has(messageId, place)) m_rows.RemoveItems(place, 1);
}

void ChatListAdapter::Update(ChatMessageItem item) {
    const std::int64_t id = item.Message->Id;
    const int place = PlaceOf(id);
    if (!Has(id, place)) return;
    const bool showsEnd = ContentInsetFromEnd() > -kGap;
    m_rows[place] = Measured(std::move(item));
    m_rows.NotifyListChanged();
    // Whoever sees the last message goes on to see it when one grows.
    if (showsEnd) Scroll().SetScrolled(Scroll().Range());
}

void ChatListAdapter::UpdateSender(int userId) {
    for (const auto& holder : VisibleHolders()) {
        if (m_rows[holder->ItemIndex].Item.Message->Sender->Id == userId) UpdateViewsHolder(*holder);
    }
}

void ChatListAdapter::CollectItemsSizes(std::vector<double>& sizes) {
    for (int i = 0; i < m_rows.Count(); ++i) sizes[i] = m_rows[i].Height;
}

std::shared_ptr<ViewsHolder> ChatListAdapter::CreateViewsHolder(int index) {
    const auto holder = std::make_shared<ViewsHolder>();
    holder->Init(ViewTemplate(kRowTemplate), Scroll().Content(), index);
    ChatScrollMessageView& view = ViewOf(*holder);
    // A finger that drags the list presses nothing.
    view.ActionPressed.Add(this, [this, row = holder.get()](ChatMessageAction action) {
        if (!Scroll().IsDragging()) ActionPressed.Raise(action, m_rows[row->ItemIndex].Item.Message);
    });
    view.LocationPressed.Add(this, [this](const std::vector<std::string>& location) {
        if (!Scroll().IsDragging()) LocationPressed.Raise(location);
    });
    return holder;
}

void ChatListAdapter::UpdateViewsHolder(ViewsHolder& holder) {
    ViewOf(holder).Fill(m_rows[holder.ItemIndex].Item);
}

void ChatListAdapter::SetScrollEnabled(bool isEnabled) {
    StopMovement();
    Scroll().SetEnabled(isEnabled);
    if (!isEnabled) m_isScrollDragging.SetValue(false);
}

void ChatListAdapter::OnBeginDrag() {
    RecyclingList::OnBeginDrag();
    m_isScrollDragging.SetValue(true);
}

void ChatListAdapter::OnEndDrag() {
    RecyclingList::OnEndDrag();
    m_isScrollDragging.SetValue(false);
    if (ContentSize() > ViewportSize() && ContentInsetFromStart() > m_loadingThreshold)
        ScrolledToStart.Raise();
}

}  // namespace zarn::chat
