/*
 * Holds two pieces of chat state that start from the same configuration source: an observable ban
 * end date and an ordered list of room ids. Both are filled after Initialize, when the
 * configuration is ready, and changed through their methods from then on.
 */
#pragma once
#include <vector>

#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"

namespace zarn {

struct ChatBanChangeNotification;
class ChatConfigurationDataSource;

/// Until when the player may not write in the chat.
class PersistentChatBanRepository : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    // Opts out of resetting, unlike the room repository below, which takes the base's default
    // options.
    explicit PersistentChatBanRepository(std::shared_ptr<ChatConfigurationDataSource> chatConfiguration)
        : IAsyncDataSource({.Resettable = false}), m_chatConfiguration(std::move(chatConfiguration)) {}

    void Initialize() override;

    IReadOnlyReactiveProperty<DateTime>& BanEndDate() const { return m_banEndDate; }
    void UpdateBanEndDate(const ChatBanChangeNotification& notification);

 private:
    const std::shared_ptr<ChatConfigurationDataSource> m_chatConfiguration;
    // Holds a default DateTime until the configuration arrives, so readers should wait for
    // readiness before they rely on it.
    ReactiveProperty<DateTime> m_banEndDate;
};

/// The ids of the private rooms, the most recent one first.
class PersistentPrivateChatRoomsRepository : public IAsyncDataSource,
                                             public IInitializable,
                                             public DisposableWithCts {
 public:
    explicit PersistentPrivateChatRoomsRepository(
        std::shared_ptr<ChatConfigurationDataSource> chatConfiguration)
        : m_chatConfiguration(std::move(chatConfiguration)) {}

    void Initialize() override;

    // Refers to the live list; iterators into it do not survive a call that adds or removes a
    // room.
    const std::vector<int>& PrivateChatRooms() const { return m_privateChatRooms; }
    /// A room that is known stays where it is.
    void TryAddElementToTop(int roomId);
    void PushElementToTopOrAdd(int roomId);
    // An id that is not in the list is ignored.
    void RemoveRoomId(int roomId) { std::erase(m_privateChatRooms, roomId); }

 private:
    const std::shared_ptr<ChatConfigurationDataSource> m_chatConfiguration;
    // A plain vector, so changes raise no notification; screens have to read it again.
    std::vector<int> m_privateChatRooms;
};

}  // namespace zarn
