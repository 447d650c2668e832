/*
 * Adds the chat action to the buttons that act on an account. A press starts a coroutine that
 * settles the ignore list first, by a question and a request, and then closes the profile and
 * opens the private chat. Each step can end the way early: a refusal, a relation that is still
 * IGNORE, or a scene without chat.
 */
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
    struct Needs {
        std::shared_ptr<PersistentAccountRelationsRepository> Relations;
        std::shared_ptr<friends::FriendsDataUpdater> Updater;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<ScreenDispatcher> Screens;
        // Optional, so the button also works in a scene that has no chat; then no chat is opened.
        Optional<IChatUIService> Chat;
    };

    void Construct(Needs needs) { m = std::move(needs); }

 protected:
    void OnButtonClick(const Ref<PublicAccount>& account) override {
        TaskUtils::HVForgetWithCancelling(CreateAndOpenPrivateChat(account));
    }

 private:
    bool IsIgnored(const PublicAccount& account) const {
        return m.Relations->GetAccountRelation(account.Id) == FriendRelationEnum::IGNORE;
    }

    // Holds its own Ref, which keeps the account alive over the waits for the dialog and the
    // request.
    Task<> CreateAndOpenPrivateChat(Ref<PublicAccount> account) {
        const CancellationToken token = DestroyToken();
        if (IsIgnored(*account)) {
            const std::string question =
                Localized(LocalizationStringIds::USER_IN_BLACKLIST_WANT_TO_REMOVE, EscapeTags(account->Name));
            // Any answer but Ok leaves the relation as it is and opens nothing.
            if (co_await m.Dialogs->ShowConfirmationAsync(question, token) != UIDialogWindowResult::Ok)
                co_return;
            co_await m.Updater->RemoveFromBlackListAsync(account, token);
            // The relation is read again, since the end of the request alone does not show that
            // the player was taken off the list.
            if (IsIgnored(*account)) co_return;
        }
        // The profile is closed before the chat opens, and only where it is active, as the button
        // may also stand in a row.
        if (m.Screens->IsLocationActive(LocationType::Profile)) m.Screens->CloseWindow(LocationType::Profile);
        if (m.Chat) m.Chat->OpenChat(ChatTypeEnum::Private, account->Id);
    }

    Needs m;
};
const TemplateClass<AccountActionButtonControllerChat> kAccountActionButtonControllerChat;

}  // namespace
}  // namespace zarn::chat
