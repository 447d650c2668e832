#pragma once
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class PersistentAccountRelationsRepository;
struct PublicAccount;
enum class FriendRelationEnum : int;
enum class FriendsRequestTypeEnum : int;
namespace net {
class IServerMessagesService;
}
}  // namespace zarn

namespace zarn::friends {

ENUM(FriendsErrorIds, PLAYER_NOT_FOUND_IN_FRIENDS_LIST = 1, SERVICE_UNAVAILABLE, OTHER)

/// Changes what another player is to this one. A task ends when the relation is changed, or when the player
/// has been told why it is not; it never throws. Also brings the server's own changes to the relations.
class FriendsDataUpdater final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<PersistentAccountRelationsRepository> Relations;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit FriendsDataUpdater(Needs needs);
    void Initialize() override;

    Task<> AddFriendAsync(Ref<PublicAccount> account, CancellationToken token);
    Task<> AcceptFriendsRequestAsync(Ref<PublicAccount> account, CancellationToken token);
    Task<> DeclineFriendsRequestAsync(Ref<PublicAccount> account, CancellationToken token);
    Task<> AddToBlackListAsync(Ref<PublicAccount> account, CancellationToken token);
    Task<> RemoveFromBlackListAsync(Ref<PublicAccount> account, CancellationToken token);
    /// Asks the player first.
    Task<> RemoveFromFriendListAsync(Ref<PublicAccount> account, CancellationToken token);

 private:
    Task<> ChangeRelation(int accountId, FriendsRequestTypeEnum request, FriendRelationEnum result,
                          CancellationToken token);
    Task<> Ask(int accountId, FriendsRequestTypeEnum request, CancellationToken token);
    void HandleException(const std::exception_ptr& exception) const;

    const Needs m;
    const AnswerStatusErrorHandler m_refusals;
};

}  // namespace zarn::friends
