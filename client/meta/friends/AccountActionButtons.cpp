/*
 * Lets a button act on the player shown by the source above it, and keeps it locked while the
 * known relations or the list limits forbid the action. A press goes from OnButtonClick to Act,
 * which awaits IsConfirmed and then hands the account to the updater call chosen by m_action. The
 * lock is worked out by UpdateLock from Obstacle whenever the shown account or a relation changes,
 * through subscriptions held while the button is enabled. Construct has to run before that, since
 * these subscriptions use the repository.
 */
#include "client/meta/friends/AccountActionButtons.h"

#include "client/data/people/AccountRelationsRepository.h"
#include "client/gui/players/UIAccountItem.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/friends/FriendsDataUpdater.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextTags.h"

namespace zarn::friends {
namespace {

using Ids = LocalizationStringIds;
using enum AccountAction;

const TemplateClass<AccountActionButtonController> kAccountActionButton;

}  // namespace

void AbstractAccountActionButtonController::OnCreated() {
    // The account is read at the moment of the press, so a button whose source has moved on to
    // another player acts on the one shown now. With no account the press does nothing.
    Button().OnSinglePressEvent.Add(this, [this] {
        if (const Ref<PublicAccount> account = Source().PublicAccount.Value()) OnButtonClick(account);
    });
}

PublicAccountSource& AbstractAccountActionButtonController::Source() const {
    return *Live(FindAbove<PublicAccountSource>(GetTransform()));
}

void AccountActionButtonController::Construct(std::shared_ptr<PersistentAccountRelationsRepository> relations,
                                              std::shared_ptr<FriendsDataUpdater> updater,
                                              std::shared_ptr<IDialogWindowUIService> dialogs) {
    m_relations = std::move(relations);
    m_updater = std::move(updater);
    m_dialogs = std::move(dialogs);
}

void AccountActionButtonController::OnEnabled() {
    // The base begins m_whileEnabled anew, so it has to come before anything is added to that
    // period.
    AbstractAccountActionButtonController::OnEnabled();
    m_whileEnabled += Source().PublicAccount.Subscribe([this](const auto&) { UpdateLock(); });
    // Any change may have filled a list, or made room in it.
    m_whileEnabled += m_relations->OnAccountRelationChanged.Subscribe([this](const auto&) { UpdateLock(); });
}

void AccountActionButtonController::UpdateLock() const {
    const Ref<PublicAccount>& account = Source().PublicAccount.Value();
    // With no player shown the button keeps the lock it had last.
    if (!account) return;
    // One value serves as both verdict and hint: kNoTextId unlocks the button, and any other text
    // locks it and explains why.
    const Ids obstacle = Obstacle(account->Id);
    ConfigureButton(obstacle == kNoTextId, obstacle);
}

// Reasons that lie in the relation come before the full list, so a friend is reported as a friend
// even when no place is left. The limits are exclusive: with a limit of 50, the 49th friend leaves
// the button open and the 50th locks it.
Ids AccountActionButtonController::Obstacle(int accountId) const {
    using enum FriendRelationEnum;
    const FriendRelationEnum relation = m_relations->GetAccountRelation(accountId);
    switch (m_action) {
        case AddFriend:
            if (relation == FRIENDS) return Ids::PLAYER_IS_ALREADY_IN_FRIEND_LIST;
            if (relation == OUTGOING_REQUESTS) return Ids::YOU_HAVE_ALREADY_SEND_REQUEST;
            if (relation == IGNORE) return Ids::CAN_NOT_ADD_TO_FRIENDS_BECAUSE_PLAYER_IS_IN_BLACK_LIST;
            [[fallthrough]];
        // An AddFriend that met none of the obstacles above needs a free place just as an
        // acceptance does.
        case AcceptRequest:
            return m_relations->AllFriendsIds().Count() < m_relations->FriendsListLimit()
                       ? kNoTextId
                       : Ids::FRIENDS_LIST_IS_FULL;
        case AddToBlackList:
            if (relation == IGNORE) return Ids::PLAYER_IS_ALREADY_IN_BLACK_LIST;
            return m_relations->BlackListIds().Count() < m_relations->IgnoreListLimit()
                       ? kNoTextId
                       : Ids::IGNORE_LIST_IS_FULL;
        // Declining and the two removals take no place in a list, so nothing locks them.
        default:
            return kNoTextId;
    }
}

void AccountActionButtonController::OnButtonClick(const Ref<PublicAccount>& account) {
    TaskUtils::HVForgetWithCancelling(Act(account));
}

// The account is taken by value because the coroutine may be suspended long after the caller's
// reference has gone.
Task<> AccountActionButtonController::Act(Ref<PublicAccount> account) {
    if (!co_await IsConfirmed(account)) co_return;
    switch (m_action) {
        case AddFriend:
            co_return co_await m_updater->AddFriendAsync(account, DestroyToken());
        case AcceptRequest:
            co_return co_await m_updater->AcceptFriendsRequestAsync(account, DestroyToken());
        case DeclineRequest:
            co_return co_await m_updater->DeclineFriendsRequestAsync(account, DestroyToken());
        // IsConfirmed lets this action through without a question, because
        // RemoveFromFriendListAsync asks one itself.
        case RemoveAccount:
            co_return co_await m_updater->RemoveFromFriendListAsync(account, DestroyToken());
        case AddToBlackList:
            co_return co_await m_updater->AddToBlackListAsync(account, DestroyToken());
        case RemoveFromBlackList:
            co_return co_await m_updater->RemoveFromBlackListAsync(account, DestroyToken());
    }
}

/// Whom the player ignores, or wants to, is worth a question.
Task<bool> AccountActionButtonController::IsConfirmed(Ref<PublicAccount> account) {
    const FriendRelationEnum relation = m_relations->GetAccountRelation(account->Id);
    TextOrId question;
    // Blocking a friend gets a different question from blocking anyone else. The name passes
    // through EscapeTags so that tags typed into it are not read as markup of the dialog.
    if (m_action == AddToBlackList) {
        question = Localized(relation == FriendRelationEnum::FRIENDS
                                 ? Ids::ARE_YOU_SURE_YOU_WANT_TO_ADD_FRIEND_TO_BLACK_LIST
                                 : Ids::ARE_YOU_SURE_YOU_WANT_TO_ADD_PLAYER_TO_BLACK_LIST,
                             EscapeTags(account->Name));
    } else if (m_action == AddFriend && relation == FriendRelationEnum::IGNORE) {
        question = Ids::ARE_YOU_SURE_YOU_WANT_TO_ADD_FRIEND_FROM_IGNORE_LIST;
    } else {
        co_return true;
    }
    // Any result other than Ok counts as a no, and Act then ends without a request.
    co_return co_await m_dialogs->ShowConfirmationAsync(question, DestroyToken()) == UIDialogWindowResult::Ok;
}

}  // namespace zarn::friends
