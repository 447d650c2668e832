/*
 * Keeps the player's letters in the model in step with the server. A notification starts an
 * update, which fetches all letters, reports the new ones and tells the listeners. Actions of the
 * player ask the server first and touch the cached letters only after its confirmation, then count
 * the unread ones again. The read statuses are loaded from the preferences in Initialize and
 * written back on disposal, so that a later run can tell new letters from known ones.
 */
#include "client/meta/mail/InboxRepository.h"

#include "client/app/config/ClientPrefs.h"
#include "client/data/mail/PersistentInboxModel.h"
#include "client/meta/ParamNames.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/analytics/ClientEvents.h"
#include "core/json/Json.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::mail {
namespace {

using ReadStatus = LetterReadStatusEnum;
using ConsumeStatus = LetterConsumeStatusEnum;

// A letter that has been read still counts as unread while its reward waits to be taken.
bool IsUnread(const Ref<LetterInfo>& letter) {
    return letter->ReadStatus != ReadStatus::READ || letter->ConsumeStatus == ConsumeStatus::NOT_CONSUMED;
}

}  // namespace

ParamsPairList ReportOf(const Text& letterId, InboxStateEnum state, bool isSilent,
                        LetterCategoryEnum category) {
    return {{CEParamNameS::InboxId, letterId.Str()},
            {CEParamNameS::InboxState, EnumText(state)},
            {CEParamNameB::InboxDisplayMethod, isSilent},
            {CEParamNameS::InboxCategory, EnumText(category)}};
}

void InboxRepository::Initialize() {
    // Loaded before the subscription below, because Remember needs the statuses: without them,
    // letters known from an earlier run would be reported as delivered again.
    const JSON remembered = JsonUtils::Deserialize(m.Prefs->GetKey(PrefKeysS::InboxLettersStatus));
    for (const auto& [id, status] : remembered.items()) {
        // Entries that are not whole numbers are skipped.
        if (status.is_number_integer()) m_lettersStatus.Set(id, static_cast<ReadStatus>(status.get<int>()));
    }
    m.Messages->Subscribe<InboxUpdateNotification>(
        [this](InboxUpdateNotification&) {
            // The flag is set even while an update runs, whose loop then makes another pass.
            // Several notifications during one pass lead to just one more.
            m_isOutdated = true;
            if (!m_isUpdating) TaskUtils::HVForgetWithCancelling(UpdateAsync());
        },
        Cts.Token());
}

void InboxRepository::DisposeInternal() {
    JSON statuses = JSON::object();
    for (const auto& [id, status] : m_lettersStatus) statuses[id.Str()] = static_cast<int>(status);
    m.Prefs->SetKey(PrefKeysS::InboxLettersStatus, statuses.dump());
    m.Prefs->Save();
}

Task<> InboxRepository::UpdateAsync() {
    m_isUpdating = true;
    // Resets the flag however the coroutine ends; if it stayed set, later notifications would
    // start no update.
    const Subscription end([this] { m_isUpdating = false; });
    // Cleared before the request is sent, so that news arriving during the waits below sets it
    // again and is not lost. After a failure the error is logged, and there is no retry unless
    // such news has come.
    while (std::exchange(m_isOutdated, false)) {
        try {
            const auto answer = co_await m.Messages->SendNotMandatoryAndReceiveAsync<InboxUpdateAnswer>(
                New<InboxUpdateRequest>(), Cts.Token());
            MessageHelper::ThrowIfNotConfirmed<HVInboxUpdateException>(*answer);
            // Holds until the letters arrive, when GetAllLettersInfoAsync replaces it with its own
            // count. If fetching them fails, the server's number stays. Listeners get the server's
            // number in either case.
            m.Model->UnreadLetters = answer->UnreadLetters;
            const Letters letters = co_await GetAllLettersInfoAsync(Cts.Token());
            OnInboxUpdateReceived.RaiseGuarded("OnInboxUpdateReceived", letters, answer->UnreadLetters);
        } catch (const std::exception&) {
            HVLogger::Exception(std::current_exception());
        }
    }
}

Task<InboxRepository::Letters> InboxRepository::GetAllLettersInfoAsync(CancellationToken token) {
    // Cancelled by the caller's token or by the disposal of this repository, whichever comes
    // first.
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await m.Messages->SendNotMandatoryAndReceiveAsync<GetInboxAnswer>(
        New<GetInboxRequest>(), end.Token());
    MessageHelper::ThrowIfNotConfirmed<HVGetInboxException>(*answer);
    const Letters letters(answer->LettersInfo.begin(), answer->LettersInfo.end());
    // Has to precede the change of the cache: Remember looks for each letter in the old list, and
    // in the new one it would find them all and report none.
    Remember(letters);
    m.Model->LetterCache = letters;
    CountUnread();
    co_return letters;
}

/// Reports what is new on this device.
void InboxRepository::Remember(const Letters& letters) {
    // Built anew from the server's list, so statuses of letters that are gone are dropped and
    // those of the rest are replaced by the server's.
    Map<Text, ReadStatus> statuses;
    for (const Ref<LetterInfo>& letter : letters) {
        // Delivered is reported for an unread letter that is neither in the current list nor among
        // the remembered statuses.
        if (letter->ReadStatus == ReadStatus::NOT_READ && !Find(letter->Id) &&
            !m_lettersStatus.Contains(letter->Id)) {
            m.Events->SendCommonEvent(ClientEventName::Inbox, ReportOf(letter->Id, InboxStateEnum::Delivered,
                                                                       letter->IsSilent, letter->Category));
        }
        statuses.Set(letter->Id, letter->ReadStatus);
    }
    m_lettersStatus = std::move(statuses);
}

// Leaves the cached list alone; ReadLetter marks the letter there.
Task<Ref<Letter>> InboxRepository::GetLetterAsync(Text letterId, CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await m.Messages->Ask(New<GetLetterRequest>(letterId), end.Token());
    MessageHelper::ThrowIfNotConfirmed<HVGetLetterException>(*answer);
    co_return answer->Letter;
}

// Sends nothing to the server. The status is written both to the letter and to the remembered
// ones, and the count is renewed before listeners are told.
void InboxRepository::ReadLetter(const Text& letterId) {
    LetterInfo* const letter = Find(letterId);
    if (!letter) return;
    letter->ReadStatus = m_lettersStatus.Set(letterId, ReadStatus::READ);
    CountUnread();
    OnLetterRead.RaiseGuarded("OnLetterRead", letterId);
}

Task<> InboxRepository::GetRewardFromLetterAsync(Text letterId, CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await m.Messages->Ask(New<GetLetterRewardRequest>(letterId), end.Token());
    MessageHelper::ThrowIfNotConfirmed<HVGetLetterRewardException>(*answer);
    // Looked up after the wait, since an update may have replaced the list meanwhile. If the
    // letter is gone, the event is still raised, because the reward was granted.
    if (LetterInfo* const letter = Find(letterId)) letter->ConsumeStatus = ConsumeStatus::CONSUMED;
    CountUnread();
    OnLetterRewardReceived.RaiseGuarded("OnLetterRewardReceived", letterId);
}

Task<Ref<Products>> InboxRepository::GetAllRewardsAsync(CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await m.Messages->Ask(New<GetAllLettersRewardRequest>(), end.Token());
    MessageHelper::ThrowIfNotConfirmed<HVGetAllLettersRewardException>(*answer);
    for (const Ref<LetterInfo>& letter : m.Model->LetterCache) {
        // Letters without a waiting reward keep their read status. The others become both consumed
        // and read, as IsUnread would otherwise still count them.
        if (letter->ConsumeStatus != ConsumeStatus::NOT_CONSUMED) continue;
        letter->ConsumeStatus = ConsumeStatus::CONSUMED;
        letter->ReadStatus = ReadStatus::READ;
    }
    CountUnread();
    co_return answer->Products;
}

Task<> InboxRepository::ReadAllLettersAsync(CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto answer = co_await m.Messages->Ask(New<ReadAllLettersRequest>(), end.Token());
    MessageHelper::ThrowIfNotConfirmed<HVReadAllLettersException>(*answer);
    // Goes through a copy of the list, so a listener that causes the cache to be replaced cannot
    // break the loop. The copy holds references to the same letters, so the changes reach the
    // cache.
    for (const Ref<LetterInfo>& letter : Letters(m.Model->LetterCache)) {
        if (letter->ReadStatus != ReadStatus::NOT_READ) continue;
        letter->ReadStatus = ReadStatus::READ;
        OnLetterRead.RaiseGuarded("OnLetterRead", letter->Id);
    }
    CountUnread();
}

// An unknown letter counts as not opened.
bool InboxRepository::WasOpened(const Text& letterId) const {
    return m_lettersStatus.GetOr(letterId, ReadStatus::NOT_READ) == ReadStatus::READ;
}

// Must follow each change of the letters' statuses. Of one new letter, one read with its reward
// waiting and one read with its reward taken, it counts 2.
void InboxRepository::CountUnread() const {
    m.Model->UnreadLetters = static_cast<int>(std::ranges::count_if(m.Model->LetterCache, &IsUnread));
}

// Null if the letter is not in the list. The pointer does not own the letter, so it should not be
// kept across a co_await, during which the list may be replaced.
LetterInfo* InboxRepository::Find(const Text& letterId) const {
    const auto& letters = m.Model->LetterCache;
    const auto found = std::ranges::find(letters, letterId, &LetterInfo::Id);
    return found == letters.end() ? nullptr : found->get();
}

}  // namespace zarn::mail
