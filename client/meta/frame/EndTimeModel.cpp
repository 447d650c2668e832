#include "client/meta/frame/EndTimeModel.h"

#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::frame {

void EndTimeModel::SetEndTime(const AccountPrizeScale* scale) {
    const std::optional<DateTime> end = TryGetNewEndData(scale);
    if (!end) return;
    EndDataOfCurrentScale = end;
    SetModelReady();
}

std::optional<DateTime> EndTimeModel::TryGetNewEndData(const AccountPrizeScale* scale) const {
    if (!scale || scale->ScaleType->Type != m_prizeScaleType) return std::nullopt;
    const DateTime end = scale->StartDate + std::chrono::days(scale->ScaleType->RefreshInterval);
    return end == EndDataOfCurrentScale.Value() ? std::nullopt : std::optional(end);
}

void EndTimeModel::OverrideCurrentEndTime(TimeSpan timeLeft) {
    EndDataOfCurrentScale = std::optional(m_timeSource->GetDateTimeNow() + timeLeft);
}

}  // namespace zarn::frame
