/*
 * Asks the server to change what another player is to this one and records the outcome in the
 * relations repository. Five operations go straight to ChangeRelation, while removal from friends
 * puts a question first. ChangeRelation awaits Ask and stores the new relation once the answer
 * confirms it; a refusal or failure travels as an exception to HandleException, which picks a
 * dialog, a corrected relation or silence. After Initialize, notifications from the server reach
 * the same repository under the token of Cts.
 */
#include "client/meta/friends/FriendsDataUpdater.h"

#include "client/data/people/AccountRelationsRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/ui/text/TextTags.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/friends/NewFriendsUpdateEvent.h"

namespace zarn::friends {
namespace {

using Answer = FriendRelationsAnswer;
using Ids = LocalizationStringIds;
using enum FriendRelationEnum;
using enum FriendsRequestTypeEnum;

// The numbers shown in error dialogs follow the enum, which starts at 1: SERVICE_UNAVAILABLE is 2
// and OTHER is 3.
constexpr std::uint16_t NumberOf(FriendsErrorIds id) { return static_cast<std::uint16_t>(id); }

// The first three refusals are ordinary situations and have two texts but no number; the last two
// also carry an error number. A status that is not listed here falls back to the general text
// given in HandleException.
const AnswerStatusErrorHandler::ContentByAnswerStatus kRefusals = {
    {Answer::STATUS_FRIENDS_LIST_FULL,
     {Ids::YOUR_FRIENDS_LIST_IS_FULL, Ids::TO_ADD_NEW_FRIENDS_REMOVE_OTHER}},
    {Answer::STATUS_ACCEPT_ACCOUNT_LIST_FULL,
     {Ids::CANT_SEND_FRIEND_INVITATION_TO_THIS_PLAYER, Ids::ACCEPT_ACCOUNT_FRIENDS_LIST_IS_FULL}},
    {Answer::STATUS_COUNT_LIMIT_OUTGOING_REQUEST,
     {Ids::DAILY_LIMIT_OF_INVITATIONS_HAS_BEEN_REACHED, Ids::INVITATIONS_COULD_BE_SENT_TOMORROW}},
    {Answer::STATUS_PLAYER_NOT_FOUND_IN_FRIENDS_LIST,
     {Ids::FAILED_TO_REMOVE_FRIEND_FROM_LIST,
      {},
      NumberOf(FriendsErrorIds::PLAYER_NOT_FOUND_IN_FRIENDS_LIST)}},
    {Answer::STATUS_SERVICE_UNAVAILABLE,
     {Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
      Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM, NumberOf(FriendsErrorIds::SERVICE_UNAVAILABLE)}},
};

}  // namespace

// The member m is declared before m_refusals and so is filled first; the handler has to take its
// dialogs from m, since needs has been moved from by then.
FriendsDataUpdater::FriendsDataUpdater(Needs needs) : m(std::move(needs)), m_refusals(m.Dialogs, kRefusals) {}

void FriendsDataUpdater::Initialize() {
    // The full list replaces everything known before: an account that it does not mention goes
    // back to NONE.
    m.Messages->Subscribe<AllFriendsInfoNotification>(
        [this](const AllFriendsInfoNotification& news) {
            m.Relations->ResetAccountsRelations(news.FriendsConfiguration->RelationFriendLists);
        },
        Cts.Token());
    // An event touches just the accounts it names. With the pairs INCOMING_REQUESTS, 7 and NONE,
    // 1, account 7 becomes one who asks, account 1 is forgotten and the others stay as they are.
    m.Messages->Subscribe<NewFriendsUpdateEvent>(
        [this](const NewFriendsUpdateEvent& news) {
            for (const auto& [relation, accountId] : news.AccountMap)
                m.Relations->SetAccountRelation(relation, accountId);
        },
        Cts.Token());
}

Task<> FriendsDataUpdater::AddFriendAsync(Ref<PublicAccount> account, CancellationToken token) {
    // A confirmed invitation is still waiting for the other player, so it is stored as outgoing
    // and not as a friendship.
    return ChangeRelation(account->Id, ADD_TO_FRIENDS_LIST, OUTGOING_REQUESTS, std::move(token));
}
Task<> FriendsDataUpdater::AcceptFriendsRequestAsync(Ref<PublicAccount> account, CancellationToken token) {
    return ChangeRelation(account->Id, ACCEPT_FRIENDS_REQUEST, FRIENDS, std::move(token));
}
Task<> FriendsDataUpdater::DeclineFriendsRequestAsync(Ref<PublicAccount> account, CancellationToken token) {
    return ChangeRelation(account->Id, REJECT_FRIENDS_REQUEST, NONE, std::move(token));
}
Task<> FriendsDataUpdater::AddToBlackListAsync(Ref<PublicAccount> account, CancellationToken token) {
    return ChangeRelation(account->Id, ADD_TO_BLACK_LIST, IGNORE, std::move(token));
}
Task<> FriendsDataUpdater::RemoveFromBlackListAsync(Ref<PublicAccount> account, CancellationToken token) {
    return ChangeRelation(account->Id, REMOVE_FROM_BLACK_LIST, NONE, std::move(token));
}

Task<> FriendsDataUpdater::RemoveFromFriendListAsync(Ref<PublicAccount> account, CancellationToken token) {
    // The linked source ends the work when either the caller's token or the updater's own is
    // cancelled.
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    // The question needs a try of its own, because ChangeRelation guards just its own steps and an
    // exception from the dialog would otherwise leave the task.
    try {
        const std::string question =
            Localized(Ids::ARE_YOU_SURE_YOU_WANT_TO_REMOVE_FROM_FRIENDS_0, EscapeTags(account->Name));
        // Unless the player answers Ok, no request is sent and the relation stays.
        if (co_await m.Dialogs->ShowConfirmationAsync(question, end.Token()) != UIDialogWindowResult::Ok)
            co_return;
    } catch (...) {
        co_return HandleException(std::current_exception());
    }
    co_await ChangeRelation(account->Id, REMOVE_FROM_FRIENDS, NONE, end.Token());
}

Task<> FriendsDataUpdater::ChangeRelation(int accountId, FriendsRequestTypeEnum request,
                                          FriendRelationEnum result, CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    try {
        co_await Ask(accountId, request, end.Token());
        // Reached after a confirmed answer only. When Ask throws, the old relation stays unless
        // HandleException sets another.
        m.Relations->SetAccountRelation(result, accountId);
    } catch (...) {
        HandleException(std::current_exception());
    }
}

Task<> FriendsDataUpdater::Ask(int accountId, FriendsRequestTypeEnum type, CancellationToken token) {
    const auto request = New<FriendRelationRequest>();
    request->AccountId = accountId;
    request->FriendsRequestType = type;
    const auto answer = co_await m.Messages->Ask(request, std::move(token));
    // The exception carries the account's id along with the answer, so HandleException can correct
    // the relation without being told whose request failed.
    if (!answer->Confirm()) throw HVFriendRelationsException(*answer, accountId);
}

void FriendsDataUpdater::HandleException(const std::exception_ptr& exception) const {
    // Rethrowing lets the catch clauses sort the failure by its type. A cancellation ends here in
    // silence: no dialog, no log entry and no change of relation.
    try {
        std::rethrow_exception(exception);
    } catch (const OperationCanceledException&) {
    } catch (const HVFriendRelationsException& refusal) {
        // To the player it looks as if the request was sent.
        if (refusal.Status() == Answer::STATUS_CONTAINS_IN_BLACK_LIST)
            return m.Relations->SetAccountRelation(OUTGOING_REQUESTS, refusal.AccountId);
        // This refusal also resets the relation to NONE, whatever it was before, and then goes on
        // to the dialog below.
        if (refusal.Status() == Answer::STATUS_ACCEPT_ACCOUNT_LIST_FULL)
            m.Relations->SetAccountRelation(NONE, refusal.AccountId);
        // A status without an entry in kRefusals, such as STATUS_ADD_FRIENDS_REJECT, is shown with
        // this general text and the number 3.
        m_refusals.ShowDialogWindowByAnswerStatus(
            static_cast<std::uint16_t>(refusal.Status()), DomainEnum::FRIENDS,
            Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, NumberOf(FriendsErrorIds::OTHER));
    } catch (...) {
        // Refusals are expected answers and are not logged here; anything else is logged before
        // the player sees the general error.
        HVLogger::Exception(exception);
        m.Dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, DomainEnum::FRIENDS,
                             NumberOf(FriendsErrorIds::OTHER), nullptr,
                             Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
    }
}

}  // namespace zarn::friends
