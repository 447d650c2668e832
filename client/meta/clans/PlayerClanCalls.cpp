/*
 * Keeps the player's open applications by clan id, and sends or withdraws them at the server. The
 * UI service asks the server first and changes the repository after the answer, so a refusal
 * leaves the kept calls as they were. Changes to the kept calls raise CallsUpdated. Cancellation
 * passes silently, while other failures are logged or shown in a dialog.
 */
#include "client/meta/clans/PlayerClanCalls.h"

#include "client/data/clans/ClanRules.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/tasks/SafeInvoke.h"
#include "core/time/TimeSource.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

enum : std::uint16_t { kNotSent = 3, kNotWithdrawn = 11 };

}  // namespace

std::string GetLocalizedLeftBlockedTime(const PlayerClanCallBlockedTimeModel& model) {
    return Localized(Ids::YOU_CAN_NOT_JOIN_TO_CLAN_TIME_LIMIT_0,
                     GUIUtils::FormatLocalizedTime1Component(model.GetLeftBlockedTime()));
}

// After a failed load the answer comes from what the map holds already, such as a call added since
// by AddClanCall.
Task<bool> PlayerClanCallsRepository::HasCallInClanAsync(int clanId, CancellationToken token) {
    if (IsReady()) {
        DropExpiredCalls();
    } else {
        co_await RequestClanCallListAsync(std::move(token));
    }
    co_return m_clanCalls.Contains(clanId);
}

void PlayerClanCallsRepository::DropExpiredCalls() {
    // The ids are collected first, because removing while walking through the map would disturb
    // the walk. A call that expires exactly now counts as expired. Listeners are told once, after
    // all removals, so one that asks again finds nothing more to drop.
    std::vector<int> expired;
    for (const auto& [clanId, call] : m_clanCalls) {
        if (call->ExpiredAt <= m_time->GetDateTimeNow()) expired.push_back(clanId);
    }
    for (const int clanId : expired) m_clanCalls.Remove(clanId);
    if (!expired.empty()) TellUpdate();
}

Task<> PlayerClanCallsRepository::RequestClanCallListAsync(CancellationToken token) {
    try {
        const auto answer = co_await m_requests->Ask(New<PlayerClanCallListRequest>(), std::move(token));
        if (!answer->Calls)
            co_return HVLogger::Error("PlayerClanCallsRepository::RequestClanCallListAsync: calls == null");
        // The calls are stored and marked ready before the event, so a listener that asks at once
        // gets the new list and starts no second load.
        m_clanCalls = answer->Calls;
        SetDataReady();
        TellUpdate();
    } catch (const OperationCanceledException&) {
    } catch (const std::exception&) {
        HVLogger::Exception("PlayerClanCallsRepository::RequestClanCallListAsync", std::current_exception());
    }
}

void PlayerClanCallsRepository::AddClanCall(int clanId, Ref<ClanCall> call) {
    m_clanCalls.Set(clanId, std::move(call));
    TellUpdate();
}

void PlayerClanCallsRepository::RemoveClanCall(int clanId) {
    if (m_clanCalls.Remove(clanId)) TellUpdate();
}

void PlayerClanCallsRepository::ClearCalls() {
    m_clanCalls.Clear();
    TellUpdate();
}

void PlayerClanCallsRepository::TellUpdate() {
    HVSafeInvoke([this] { CallsUpdated.Raise(); });
}

Task<Ref<ClanCall>> PlayerClanCallsUIService::SendCallAsync(int clanId, CancellationToken token) {
    const auto request = New<ClanCallRequest>();
    request->ClanId = clanId;
    // The last point at which cancelling has an effect. After it the answer is awaited without the
    // token, so a call the server has taken also reaches the repository.
    token.ThrowIfCancellationRequested();
    // What is sent holds, also where the window closes meanwhile.
    const auto answer = co_await m.Requests->AskForAny(request, {});
    // The time must be stored before the next line throws, because RequestClanCallAsync makes its
    // text from this model and takes just the status from the exception.
    if (answer->Status == ClanCallAnswer::STATUS_LEFT_CLAN_RECENTLY)
        m.BlockedTime->SetCallsBlockedUntil(answer->BlockCallsUntil);
    MessageHelper::ThrowIfNotConfirmed(*answer);
    co_return answer->Call;
}

Task<> PlayerClanCallsUIService::RequestClanCallAsync(int clanId, CancellationToken token) {
    try {
        m.Calls->AddClanCall(clanId, co_await SendCallAsync(clanId, std::move(token)));
    } catch (const OperationCanceledException&) {
    } catch (const ServerNotConfirmedException& refusal) {
        // Stays empty for a status not named below; the dialog then shows the general failure
        // alone.
        TextOrId reason;
        if (refusal.Status() == ClanCallAnswer::STATUS_LEFT_CLAN_RECENTLY)
            reason = GetLocalizedLeftBlockedTime(*m.BlockedTime);
        if (refusal.Status() == ClanCallAnswer::STATUS_CLAN_DELETED) reason = Ids::ClAN_NOT_FOUND;
        if (refusal.Status() == ClanCallAnswer::TOO_MANY_CALLS) reason = Ids::CLAN_CALLS_LIMIT_FULL;
        m.Dialogs->ShowError(Ids::FAILED_TO_SENT_CLAN_JOIN_REQUEST, DomainEnum::CLANS, kNotSent, nullptr,
                             reason);
    } catch (const std::exception&) {
        HVLogger::Exception("PlayerClanCallsUIService.RequestClanCallAsync", std::current_exception());
    }
}

Task<> PlayerClanCallsUIService::CancelClanCallWithConfirmed(int clanId, CancellationToken token) {
    if (co_await m.Dialogs->ShowConfirmationAsync(Ids::WANT_CANCEL_CALL, token) != UIDialogWindowResult::Ok)
        co_return;
    try {
        const auto request = New<ClanCallRemoveRequest>();
        request->ClanId = clanId;
        // The token covers the question to the player but not the request, so closing the window
        // cannot leave a withdrawn call in the repository.
        co_await m.Requests->Ask(request, {});
        m.Calls->RemoveClanCall(clanId);
    } catch (const OperationCanceledException&) {
    } catch (const std::exception&) {
        HVLogger::Exception("PlayerClanCallsUIService.CancelClanCallWithConfirmed",
                            {{CEParamNameI::ClanId, clanId}}, std::current_exception());
        m.Dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, DomainEnum::CLANS,
                             kNotWithdrawn, nullptr, Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
    }
}

}  // namespace zarn::clans
