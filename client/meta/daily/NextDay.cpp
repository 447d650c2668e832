#include "client/meta/daily/NextDay.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/data/quests/QuestsRepository.h"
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
constexpr Seconds kPauseBetweenAttempts{15};

}  // namespace

void CentralizedMechanicUpdater::Initialize() {
    TaskUtils::HVForgetWithCancelling(UpdateEachDayAsync(Cts.Token()));
}

bool CentralizedMechanicUpdater::IsDayOver() const {
    const DateTime next = m.Scales->NextUpdateTime().Value();
    return next != DateTime() && m.Time->GetDateTimeNow() >= next + kGrace;
}

Task<> CentralizedMechanicUpdater::UpdateEachDayAsync(CancellationToken token) {
    for (;;) {
        co_await WaitUntil([this] { return IsDayOver(); }, token);
        const bool isCentralized =
            m.Features->IsFeatureEnabledSafe(CommonFeature::CENTRALIZED_MECHANIC_UPDATE);
        try {
            co_await (isCentralized ? UpdateDailyMechanicsAsync(token) : UpdateAllScalesAsync(token));
        } catch (const OperationCanceledException&) {
        } catch (...) {
            HVLogger::Exception(isCentralized ? "Exception while trying to update daily mechanics"
                                              : "Exception while trying to update entrance reward scales",
                                std::current_exception());
        }
        const Seconds next = FrameLoop::Current().Now(FrameClock::Real) + kPauseBetweenAttempts;
        co_await WaitUntil([&] { return !IsDayOver() || FrameLoop::Current().Now(FrameClock::Real) >= next; },
                           token);
    }
}

Task<> CentralizedMechanicUpdater::UpdateAllScalesAsync(CancellationToken token) {
    MessageHelper::ThrowIfNotConfirmed<EntranceRewardsUpdateNotConfirmedException>(
        *co_await m.Messages->Ask(New<EntranceUpdateRequest>(), token));
    co_await m.Messages->ReceiveAsync<SetAccountEntrance>(
        token, nullptr, net::IServerMessagesService::kTimeout, GUIWaitingWindowOptions::Hidden);
}

Task<> CentralizedMechanicUpdater::UpdateDailyMechanicsAsync(CancellationToken token) {
    const auto request = New<NextDayRequest>();
    request->QuestGroupId = CollectQuestGroupIds();
    MessageHelper::ThrowIfNotConfirmed<HVCentralizedMechanicUpdateException>(
        *co_await m.Messages->Ask(request, token));
}

List<int> CentralizedMechanicUpdater::CollectQuestGroupIds() const {
    using enum QuestGroupEnum;
    List<int> ids{Present};
    if (!m.Quests->IsReady()) return ids;
    for (const QuestGroupEnum kind : {ROTATION, DAILY, WEEKLY}) {
        const int before = ids.Count();
        for (const auto& [id, group] : m.Quests->QuestGroupsById()) {
            if (ids.Count() == before && group->QuestGroup->Type == kind) ids.Add(group->QuestGroup->Id);
        }
        if (ids.Count() == before) {
            HVLogger::Error(
                "CentralizedMechanicNextDayUpdateService::FindQuestGroupId Could not find quest group for "
                "update",
                {{CEParamNameS::QuestGroupType, kind}});
        }
    }
    return ids;
}

}  // namespace zarn::daily
