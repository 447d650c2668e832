#include "client/data/account/ChatUIService.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/friends/AccountActionButtons.h"
#include "client/meta/friends/FriendsDataUpdater.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextTags.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/chat/ChatRecords.h"

namespace zarn::chat {
namespace {

/// Opens a private chat with the player whom the nearest row or profile shows. Somebody whom the player
/// ignores is forgiven first.
class AccountActionButtonControllerChat final : public friends::AbstractAccountActionButtonController {
 public:
    TYPE_NAME("AccountActionButtonControllerChat")

    void Construct(std::shared_ptr<PersistentAccountRelationsRepository> relations,
                   std::shared_ptr<friends::FriendsDataUpdater> updater,
                   std::shared_ptr<IDialogWindowUIService> dialogs, std::shared_ptr<ScreenDispatcher> screens,
                   Optional<IChatUIService> chat) {
        m_relations = std::move(relations);
        m_updater = std::move(updater);
        m_dialogs = std::move(dialogs);
        m_screens = std::move(screens);
        m_chat = std::move(chat);
    }

 protected:
    void OnButtonClick(const Ref<PublicAccount>& account) override {
        TaskUtils::HVForgetWithCancelling(CreateAndOpenPrivateChat(account));
    }

 private:
    bool IsIgnored(const PublicAccount& account) const {
        return m_relations->GetAccountRelation(account.Id) == FriendRelationEnum::IGNORE;
    }

    Task<> CreateAndOpenPrivateChat(Ref<PublicAccount> account) {
        const CancellationToken token = DestroyToken();
        if (IsIgnored(*account)) {
            const std::string question =
                Localized(LocalizationStringIds::USER_IN_BLACKLIST_WANT_TO_REMOVE, EscapeTags(account->Name));
            if (co_await m_dialogs->ShowConfirmationAsync(question, token) != UIDialogWindowResult::Ok)
                co_return;
            co_await m_updater->RemoveFromBlackListAsync(account, token);
            if (IsIgnored(*account)) co_return;
        }
        if (m_screens->IsLocationActive(LocationType::Profile)) m_screens->CloseWindow(LocationType::Profile);
        if (m_chat) m_chat->OpenChat(ChatTypeEnum::Private, account->Id);
    }

    std::shared_ptr<PersistentAccountRelationsRepository> m_relations;
    std::shared_ptr<friends::FriendsDataUpdater> m_updater;
    std::shared_ptr<IDialogWindowUIService> m_dialogs;
    std::shared_ptr<ScreenDispatcher> m_screens;
    std::shared_ptr<IChatUIService> m_chat;
};
const TemplateClass<AccountActionButtonControllerChat> kAccountActionButtonControllerChat;

}  // namespace
}  // namespace zarn::chat
