/*
 * Copies the end of the chat ban and the private room ids out of the chat configuration when it is
 * ready, then reports each repository as ready. Later changes are made to these copies and are not
 * written back to the configuration.
 */
#include "client/data/account/ChatRepositories.h"

#include "client/app/sources/SessionDataSources.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/chat/ChatRecords.h"

namespace zarn {

void PersistentChatBanRepository::Initialize() {
    const auto follow = [this] {
        m_banEndDate = m_chatConfiguration->ChatConfiguration()->BanEndDate;
        SetDataReady();
    };
    SubscribeToAllDataReady(follow, Cts.Token(), m_chatConfiguration);
}

void PersistentChatBanRepository::UpdateBanEndDate(const ChatBanChangeNotification& notification) {
    m_banEndDate = notification.BanEndDate;
}

void PersistentPrivateChatRoomsRepository::Initialize() {
    const auto follow = [this] {
        const Set<int>& rooms = m_chatConfiguration->ChatConfiguration()->AccountIdsForPrivateRooms;
        // Replaces the whole list, so ids from an earlier configuration do not remain.
        m_privateChatRooms.assign(rooms.begin(), rooms.end());
        SetDataReady();
    };
    SubscribeToAllDataReady(follow, Cts.Token(), m_chatConfiguration);
}

void PersistentPrivateChatRoomsRepository::TryAddElementToTop(int roomId) {
    if (std::ranges::count(m_privateChatRooms, roomId) == 0) PushElementToTopOrAdd(roomId);
}

void PersistentPrivateChatRoomsRepository::PushElementToTopOrAdd(int roomId) {
    // Removing first keeps each id unique: pushing 7 onto {5, 7} gives {7, 5}, while
    // TryAddElementToTop would leave {5, 7}.
    RemoveRoomId(roomId);
    m_privateChatRooms.insert(m_privateChatRooms.begin(), roomId);
}

}  // namespace zarn
