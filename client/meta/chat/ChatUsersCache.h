#pragma once
#include <map>

#include "client/meta/chat/ChatRecords.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Constructor.h"
#include "platform/tasks/Task.h"
#include "platform/values/Containers.h"

namespace zarn {
class AccountDataSource;
class AccountsCacheRepository;
class AccountsOnlineStatusesRepository;
class PersistentAccountRelationsRepository;
class PersistentAvatarsRepository;
class PersistentFeaturePacksRepository;
struct PublicAccount;
namespace profile {
class ProfileRepository;
}
}  // namespace zarn

namespace zarn::chat {

/// Everybody who has been seen in the chat in this scene, one object for an account. It keeps up what
/// they are called, who of them is online, and whom the player ignores.
class ChatUsersCache final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsOnlineStatusesRepository> OnlineStatuses;
        std::shared_ptr<AccountDataSource> OwnAccount;
        std::shared_ptr<PersistentAccountRelationsRepository> Relations;
        std::shared_ptr<PersistentAvatarsRepository> Avatars;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
    };

    ChatUsersCache(Needs needs, Optional<profile::ProfileRepository> profile)
        : m(std::move(needs)), m_profile(std::move(profile)) {}
    void Initialize() override;

    /// Somebody unknown where the account cannot be asked for; it is asked for again the next time.
    Task<ChatUserPtr> GetOrCreateChatUserAsync(int accountId, CancellationToken token);
    /// Stands for all who answer from support.
    ChatUserPtr GetOrCreateFakeChatSupportUser();
    /// Asks for many accounts at once, so that each of them is at hand afterwards. Never fails.
    Task<> PrepareAsync(Set<int> accountIds, CancellationToken token);
    /// Who is the player.
    int OwnId() const;

 private:
    void DisposeInternal() override { m_users.clear(); }
    ChatUserPtr Add(const PublicAccount& account, bool isOnline);
    Task<> CyclicUpdateAsync(CancellationToken token);

    /// The player may change name, face and frame, and buy premium.
    void FollowOwnProfile();

    const Needs m;
    const std::shared_ptr<profile::ProfileRepository> m_profile;
    std::map<int, ChatUserPtr> m_users;
};

}  // namespace zarn::chat
