/*
 * Holds the chat rooms and tells listeners what changes in them. A room is kept either among the
 * open or among the closed ones; closing moves it with its messages and unread count, and asking
 * for it brings it back. Most operations go through GetOrCreateChatRoom, so even a failed search
 * for a message can open a room and raise its event. Rooms with ignored players are opened
 * silently and stay out of the list of private rooms.
 */
#include "client/meta/chat/ChatRoomRepository.h"

#include "client/data/account/ChatRepositories.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/meta/ParamNames.h"

namespace zarn::chat {
namespace {

constexpr const char* kHandlerFailed = "A handler of the chat's rooms failed";

}  // namespace

void ChatRoomRepository::Initialize() {
    Subscriptions +=
        m_relations->OnAccountRelationChanged.Subscribe(this, &ChatRoomRepository::OnAccountRelationChanged);
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_privateRooms);
}

void ChatRoomRepository::OnDataReady() {
    // Walks over a copy of the keys, as opening a room may change the list that they come from.
    // Listeners hear that the data is ready after the saved rooms exist.
    for (const ChatRoomData& key : GetAllNonIgnoredPrivateRooms()) GetOrCreateChatRoom(key);
    SetDataReady();
}

bool ChatRoomRepository::IsIgnored(const ChatRoomData& key) const {
    return m_relations->GetAccountRelation(key.ReceiverAccountId) == FriendRelationEnum::IGNORE;
}

// Returns an open room at once and without an event. Otherwise it takes the room back from the
// closed ones or makes a new one, in which a private partner is a user from the start. The room
// keeps its address when it moves between the maps, so a reference to it survives closing.
ChatRoom& ChatRoomRepository::GetOrCreateChatRoom(const ChatRoomData& key) {
    if (const auto found = m_chatRooms.find(key); found != m_chatRooms.end()) return *found->second;
    std::unique_ptr<ChatRoom>& kept = m_chatRooms[key];
    if (auto closed = m_closedRooms.extract(key)) {
        kept = std::move(closed.mapped());
    } else {
        kept = std::make_unique<ChatRoom>();
        if (key.ReceiverAccountId > 0) kept->Users.Add(key.ReceiverAccountId);
    }
    ChatRoom& room = *kept;
    if (IsIgnored(key)) return room;
    if (key.ChatType == ChatTypeEnum::Private) m_privateRooms->TryAddElementToTop(key.ReceiverAccountId);
    OnChatRoomCreatedOrRestored.RaiseGuarded(kHandlerFailed, key);
    return room;
}

void ChatRoomRepository::CloseChatRoom(const ChatRoomData& key) {
    // Makes sure that there is an open room to extract. It also empties the closed slot for this
    // key, so nothing is overwritten below.
    GetOrCreateChatRoom(key);
    m_closedRooms[key] = std::move(m_chatRooms.extract(key).mapped());
    OnChatRoomClosed.RaiseGuarded(kHandlerFailed, key);
}

void ChatRoomRepository::ClearChatRoom(const ChatRoomData& key) {
    ChatRoom& room = GetOrCreateChatRoom(key);
    // The unread count stays, and no event tells of the clearing itself.
    room.Messages.clear();
    room.Users.Clear();
}

void ChatRoomRepository::AddChatMessage(const ChatRoomData& key, const ChatMessagePtr& message) {
    ChatRoom& room = GetOrCreateChatRoom(key);
    // A post can come both as news and with a page. The second copy is ignored, without events.
    if (!room.Messages.try_emplace(message->Id, message).second) return;
    OnMessageAdded.RaiseGuarded(kHandlerFailed, key, message);
    // Pages of older posts do not move a private room to the top; news does.
    if (key.ChatType == ChatTypeEnum::Private && !message->IsPrev)
        m_privateRooms->PushElementToTopOrAdd(key.ReceiverAccountId);
    const int sender = message->Sender->Id;
    if (room.Users.Add(sender)) OnUserAdded.RaiseGuarded(kHandlerFailed, key, sender);
}

void ChatRoomRepository::UpdateChatMessage(const ChatRoomData& key, std::int64_t postId,
                                           std::string formattedText,
                                           std::vector<ChatMessageButtonData> buttons) {
    const ChatMessagePtr message = FindMessage(key, postId, "Update");
    message->Text = std::move(formattedText);
    // The translation was made from the old text, so the message goes back to showing the
    // original.
    message->TranslatedText.clear();
    message->UseTranslatedText = false;
    message->Buttons = std::move(buttons);
    OnMessageUpdated.RaiseGuarded(kHandlerFailed, key, message);
}

void ChatRoomRepository::DeleteChatMessage(const ChatRoomData& key, std::int64_t postId) {
    // This pointer keeps the message alive for the listeners after the room has let go of it.
    const ChatMessagePtr message = FindMessage(key, postId, "Delete");
    GetOrCreateChatRoom(key).Messages.erase(postId);
    OnMessageDeleted.RaiseGuarded(kHandlerFailed, key, message);
}

ChatMessagePtr ChatRoomRepository::FindMessage(const ChatRoomData& key, std::int64_t postId,
                                               const char* operation) {
    const ChatRoom& room = GetOrCreateChatRoom(key);
    if (const auto found = room.Messages.find(postId); found != room.Messages.end()) return found->second;
    // The operation serves the error text alone: "Update" gives "ChatRoom.UpdateChatMessage:: Chat
    // post not found".
    throw ChatPostNotFoundException(fmt::format("ChatRoom.{}ChatMessage:: Chat post not found", operation),
                                    {{CEParamNameI::MessageId, static_cast<int>(postId)}});
}

void ChatRoomRepository::SetUnreadMessagesCount(const ChatRoomData& key, int count) {
    ChatRoom& room = GetOrCreateChatRoom(key);
    // The count is stored before either check. Setting 3 over 3 raises nothing, and the count of
    // an ignored player is kept silently, ready for when he is forgiven.
    if (std::exchange(room.UnreadMessagesCount, count) == count || IsIgnored(key)) return;
    OnUnreadMessagesCountChanged.RaiseGuarded(kHandlerFailed, key, count);
    if (key.ChatType == ChatTypeEnum::Private) m_privateRooms->PushElementToTopOrAdd(key.ReceiverAccountId);
}

// Looks into both maps without opening anything, so it raises no events; an unknown room counts as
// 0.
int ChatRoomRepository::LookUpUnreadMessagesCount(const ChatRoomData& key) const {
    for (const auto* const rooms : {&m_chatRooms, &m_closedRooms}) {
        if (const auto found = rooms->find(key); found != rooms->end())
            return found->second->UnreadMessagesCount;
    }
    return 0;
}

// Adds up the open rooms without support. With 2 unread in the national room, 3 in a private one
// and 5 from support the total is 5.
int ChatRoomRepository::GetTotalUnreadMessagesCount() const {
    int total = 0;
    for (const auto& [key, room] : m_chatRooms) {
        if (key.ChatType != ChatTypeEnum::Support) total += room->UnreadMessagesCount;
    }
    return total;
}

int ChatRoomRepository::GetAllNonIgnoredUnreadMessagesCount() const {
    int total = 0;
    for (const auto& [key, room] : m_chatRooms) {
        // As in the total above, but if the private partner of that example is ignored, 2 remain.
        if (key.ChatType != ChatTypeEnum::Support && !IsIgnored(key)) total += room->UnreadMessagesCount;
    }
    return total;
}

std::vector<ChatRoomData> ChatRoomRepository::GetAllNonIgnoredPrivateRooms() const {
    std::vector<ChatRoomData> rooms;
    for (const int accountId : m_privateRooms->PrivateChatRooms()) {
        const ChatRoomData key = PrivateRoomWith(accountId);
        if (!IsIgnored(key)) rooms.push_back(key);
    }
    return rooms;
}

/// The room of who is ignored is closed, and whoever asks for it then has it back without an event. So it is
/// closed once more when he is forgiven: the next who asks for it tells everybody.
void ChatRoomRepository::OnAccountRelationChanged(AccountRelationChangeEvent change) {
    const ChatRoomData key = PrivateRoomWith(change.AccountId);
    // Does nothing if the room is not open, as inserting an empty node has no effect.
    if (change.OldValue == FriendRelationEnum::IGNORE) m_closedRooms.insert(m_chatRooms.extract(key));
    // Accounts without a private room in the list end here, without an event.
    if (std::ranges::count(m_privateRooms->PrivateChatRooms(), change.AccountId) == 0) return;
    if (change.OldValue != FriendRelationEnum::IGNORE && change.NewValue == FriendRelationEnum::IGNORE)
        CloseChatRoom(key);
    // Raised even if the number is the same, because the change of relation decides whether the
    // room counts among those not ignored.
    OnUnreadMessagesCountChanged.RaiseGuarded(kHandlerFailed, key, GetUnreadMessagesCount(key));
}

}  // namespace zarn::chat
