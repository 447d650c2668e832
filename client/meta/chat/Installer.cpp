#include "client/meta/chat/Installer.h"

#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/connector/services/ConnectionMonitor.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/data/account/ChatRepositories.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/data/clans/ClanParticipantsService.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/locations/LocationConverter.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/chat/ChatEntryButtons.h"
#include "client/meta/chat/ChatLanguage.h"
#include "client/meta/chat/ChatPosts.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/chat/ChatUsersCache.h"
#include "client/meta/chat/window/ChatInputController.h"
#include "client/meta/chat/window/ChatMessagesListController.h"
#include "client/meta/chat/window/ChatRules.h"
#include "client/meta/chat/window/ChatSidePanel.h"
#include "client/meta/chat/window/ChatUILayer.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/profile/OwnProfile.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/texts/TextTranslator.h"
#include "core/analytics/ClientEvents.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::chat {
namespace {

const TemplateClass<ChatRulesWindowView> kChatRulesWindowView;

}  // namespace

void UseChat(Container& scene) {
    UseChatWindow(scene);
    scene.BindInterfacesAndSelfTo<ChatTopBarButtonController>();
    scene.BindInterfacesAndSelfTo<ChatSupportSettingsButtonUnreadIndicatorController>();
}

void UseChatWindow(Container& scene) {
    scene.BindInterfacesAndSelfTo<ChatRoomRepository>();
    scene.BindInterfacesAndSelfTo<ChatLanguageRepository>();
    scene.BindInterfacesAndSelfTo<ChangeChatLanguageService>();
    scene.BindInterfacesAndSelfTo<ChatTextTranslator>();
    scene.BindInterfacesAndSelfTo<ChatUsersCache>();
    scene.Bind<ChatPostFactory>();
    scene.BindInterfacesAndSelfTo<ChatSwitchRoomService>();
    scene.BindInterfacesAndSelfTo<ChatNotificationsHandler>();
    scene.BindInterfacesAndSelfTo<ChatSendMessageService>();

    BindWindow<ChatUILayer>(scene, "Chat/Window");
    BindWindow<ChatRulesUILayer>(scene, "Chat/Rules");
    scene.BindInterfacesAndSelfTo<ChatUIService>();
    scene.BindInterfacesAndSelfTo<ChatComplaintUIService>();
    scene.BindInterfacesAndSelfTo<ChatMessagesListController>();
    scene.BindInterfacesAndSelfTo<ChatInputController>();
    scene.BindInterfacesAndSelfTo<ChatBanController>();
    scene.BindInterfacesAndSelfTo<ChatPrivateRoomsListController>();
    scene.BindInterfacesAndSelfTo<ChatUsersListController>();
}

}  // namespace zarn::chat
