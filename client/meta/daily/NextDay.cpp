/*
 * Watches for the end of the day and asks the server for the next one. A single endless loop waits
 * until the announced update time has passed, sends a request, and then waits for a new time or
 * for the pause before trying again. A feature toggle chooses the request: one that renews the
 * calendars alone, or one that also names the battle pass scale and the quest groups. Success is
 * seen by the change of NextUpdateTime, which makes the day no longer over.
 */
#include "client/meta/daily/NextDay.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/ParamNames.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/quests/QuestsRepository.h"
#include "client/meta/ads/AdsServices.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

namespace zarn::daily {
namespace {

HV_EXCEPTION(EntranceRewardsUpdateNotConfirmedException, ServerNotConfirmedException,
             "EntranceRewardsUpdateNotConfirmedException");
HV_EXCEPTION(HVCentralizedMechanicUpdateException, ServerNotConfirmedException,
             "HVCentralizedMechanicUpdateException");

/// The server's clock may be behind a little, and then it is too early.
constexpr TimeSpan kGrace = std::chrono::seconds(1);
// Keeps a failing server from being asked in each frame, since the day stays over after a failure.
constexpr Seconds kPauseBetweenAttempts{15};

}  // namespace

void CentralizedMechanicUpdater::Initialize() {
    TaskUtils::HVForgetWithCancelling(UpdateEachDayAsync(Cts.Token()));
}

bool CentralizedMechanicUpdater::IsDayOver() const {
    // Who watches one for a reward of the old day still gets it.
    if (m.Adverts && m.Adverts->IsShowing()) return false;
    const DateTime next = m.Scales->NextUpdateTime().Value();
    // A default time means that no update has been announced yet, and the day then never counts as
    // over. With an update at 00:00:00 this turns true at 00:00:01.
    return next != DateTime() && m.Time->GetDateTimeNow() >= next + kGrace;
}

Task<> CentralizedMechanicUpdater::UpdateEachDayAsync(CancellationToken token) {
    for (;;) {
        co_await WaitUntil([this] { return IsDayOver(); }, token);
        // Read anew in each round, so a changed toggle takes effect with the next attempt.
        const bool isCentralized =
            m.Features->IsFeatureEnabledSafe(CommonFeature::CENTRALIZED_MECHANIC_UPDATE);
        // No failure may end the loop, or the calendars would stay on the old day. A cancelled
        // attempt is passed over without a log entry, and if the updater's own token was
        // cancelled, the wait below ends the loop.
        try {
            co_await (isCentralized ? UpdateDailyMechanicsAsync(token) : UpdateAllScalesAsync(token));
        } catch (const OperationCanceledException&) {
        } catch (...) {
            HVLogger::Exception(isCentralized ? "Exception while trying to update daily mechanics"
                                              : "Exception while trying to update entrance reward scales",
                                std::current_exception());
        }
        const Seconds next = FrameLoop::Current().Now(FrameClock::Real) + kPauseBetweenAttempts;
        // Leaves early when a new update time has arrived. Otherwise an attempt that ended at
        // second 100 is repeated at 115.
        co_await WaitUntil([&] { return !IsDayOver() || FrameLoop::Current().Now(FrameClock::Real) >= next; },
                           token);
    }
}

Task<> CentralizedMechanicUpdater::UpdateAllScalesAsync(CancellationToken token) {
    const Ref<EntranceUpdateAnswer> answer = co_await m.Messages->Ask(New<EntranceUpdateRequest>(), token);
    // The day goes on until the player has taken its reward.
    if (answer->Status == EntranceUpdateAnswer::STATUS_CURRENT_REWARD_WAS_NOT_TAKEN)
        co_return co_await NextAnnouncement(token);
    MessageHelper::ThrowIfNotConfirmed<EntranceRewardsUpdateNotConfirmedException>(*answer);
    // The player did not ask for this update, so the waiting window stays hidden.
    co_await m.Messages->ReceiveAsync<SetAccountEntrance>(
        token, nullptr, net::IServerMessagesService::kTimeout, GUIWaitingWindowOptions::Hidden);
}

Task<> CentralizedMechanicUpdater::NextAnnouncement(CancellationToken token) const {
    bool isThere = false;
    // The flag is declared before the subscription, so the subscription is gone before the flag it
    // writes to.
    const Subscription waiting =
        m.Scales->NextUpdateTime().Changes().Subscribe([&isThere](DateTime) { isThere = true; });
    co_await WaitUntil([&isThere] { return isThere; }, token);
}

Task<> CentralizedMechanicUpdater::UpdateDailyMechanicsAsync(CancellationToken token) {
    // The request needs ids from both repositories, so it cannot be built earlier.
    co_await WaitUntil([this] { return m.Pass->IsReady() && m.Quests->IsReady(); }, token);
    HVLogger::Info("CentralizedMechanicRequestDataProvider:: data ready");
    const auto request = New<NextDayRequest>();
    request->PrizeScaleId = List{m.Pass->BattlePassScale().Value()->ScaleType->Id};
    request->QuestGroupId = CollectQuestGroupIds();
    // Unlike UpdateAllScalesAsync, this does not wait for the calendars. If no new update time
    // follows within the pause, the loop asks again.
    MessageHelper::ThrowIfNotConfirmed<HVCentralizedMechanicUpdateException>(
        *co_await m.Messages->Ask(request, token));
}

List<int> CentralizedMechanicUpdater::CollectQuestGroupIds() const {
    using enum QuestGroupEnum;
    // Present comes first, then at most one id for each kind, in the order of the loop.
    List<int> ids{Present};
    for (const QuestGroupEnum kind : {ROTATION, DAILY, WEEKLY}) {
        const int before = ids.Count();
        for (const auto& [id, group] : m.Quests->QuestGroupsById()) {
            // An unchanged count means that none was found yet, so the first group of a kind wins.
            // With two DAILY groups, 7 met before 9, only 7 is added.
            if (ids.Count() == before && group->QuestGroup->Type == kind) ids.Add(group->QuestGroup->Id);
        }
        if (ids.Count() == before) {
            // A missing kind is logged and left out, and the request still goes out with the other
            // ids.
            HVLogger::Error(
                "CentralizedMechanicNextDayUpdateService::FindQuestGroupId Could not find quest group for "
                "update",
                {{CEParamNameS::QuestGroupType, kind}});
        }
    }
    return ids;
}

}  // namespace zarn::daily
