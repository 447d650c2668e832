/*
 * Binds the repositories of accounts and of online statuses, and the updater of friends data, to a
 * scene's container under their interfaces and own types.
 */
#include "client/meta/friends/Installer.h"

#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/meta/friends/FriendsDataUpdater.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::friends {

void UsePeople(Container& scene) {
    scene.BindInterfacesAndSelfTo<AccountsCacheRepository>();
    scene.BindInterfacesAndSelfTo<AccountsOnlineStatusesRepository>();
    scene.BindInterfacesAndSelfTo<FriendsDataUpdater>();
}

}  // namespace zarn::friends
