#include "client/meta/chat/Installer.h"

#include "client/app/data/account/ChatRepositories.h"
#include "client/app/data/people/AccountRelationsRepository.h"
#include "client/meta/chat/ChatRoomRepository.h"

namespace zarn::chat {

void UseChat(Container& scene) { scene.BindInterfacesAndSelfTo<ChatRoomRepository>(); }

}  // namespace zarn::chat
