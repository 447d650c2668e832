#pragma once
#include "client/meta/chat/ChatRecords.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Turns.h"

namespace zarn {
struct ChatPost;
class PersistentPlayerClanRepository;
template <class T>
class List;
namespace net {
class IServerMessagesService;
}
}  // namespace zarn

namespace zarn::chat {

class ChatPostFactory;
class ChatRoomRepository;

/// The player's stay in a room, from the moment on at which the server has let him in.
struct ChatVisit {
    ChatRoomData Room;
    bool HasFirstPage = false;
    bool IsOver = false;
};

/// Moves the player from room to room, and loads older posts. He is in one room at a time; what was asked for
/// last counts, and what came before it ends as a cancellation.
class ChatSwitchRoomService final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatPostFactory> Posts;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentPlayerClanRepository> Clan;
    };

    explicit ChatSwitchRoomService(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    IReadOnlyReactiveProperty<bool>& IsChangingChatRoom() const { return m_isChangingRoomNow; }
    IReadOnlyReactiveProperty<bool>& IsLoadingHistory() const { return m_isLoadingHistory; }
    /// What comes from the server belongs to this one. Null while he is in no room.
    const std::shared_ptr<ChatVisit>& Visit() const { return m_visit; }

    // These throw what the request throws.

    Task<> SwitchChatRoomAsync(ChatRoomData room, CancellationToken token);
    Task<> LeaveCurrentRoomIfJoinedAsync(CancellationToken token);
    /// One page. Throws ChatNoActiveRoomException where there is no room.
    Task<> LoadChatPostsHistoryAsync(CancellationToken token);

 private:
    Task<> EnterAsync(ChatRoomData room, int wish, CancellationToken token);
    Task<> LeaveAtServerAsync();
    Task<> LoadPageAsync(std::shared_ptr<ChatVisit> visit, CancellationToken token);
    Task<> AddPostsAsync(std::shared_ptr<ChatVisit> visit, const List<Ref<ChatPost>>& posts,
                         CancellationToken token);

    const Needs m;
    ReactiveProperty<bool> m_isChangingRoomNow, m_isLoadingHistory;
    std::shared_ptr<ChatVisit> m_visit;
    std::optional<ChatRoomData> m_wanted;
    int m_wishes = 0;
    Turns m_turns;
};

}  // namespace zarn::chat
