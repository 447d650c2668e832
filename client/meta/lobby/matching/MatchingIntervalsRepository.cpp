/*
 * Keeps the next moment at which opponents are found for battle modes and competitions. Once
 * configuration and competitions are ready, Fill builds both maps and starts a Follow task for
 * each interval, which moves its date on after the moment has passed. The availability queries
 * only compare the clock with that stored date, so they rely on Follow to keep it current.
 */
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "core/tasks/SafeInvoke.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/missions/BattleType.h"

namespace zarn::lobby {
namespace {

/// Those of a competition open for its last minute.
constexpr int kCompetitionMinutes = 1;

TimeSpan Minutes(int minutes) { return std::chrono::minutes(minutes); }

/// A period that is none never comes again.
std::optional<DateTime> NextOfPeriod(std::optional<DateTime> last, DateTime current, int minutes) {
    // A moment stays current until the clock is past it: with 12:00 stored, 12:00 sharp still
    // gives 12:00 and 12:01 goes on to the calculation. None stays none.
    if (!last || current <= *last) return last;
    // Looked at only after the moment has passed, so a start still ahead is kept even without a
    // period.
    if (minutes <= 0) return {};
    return ClientCompetitionData::CalculateNextIntervalDate(current, *last, minutes);
}

}  // namespace

// The window includes its start and leaves out the moment itself. For 12:00 and 10 minutes it is
// true from 11:50 on and false again at 12:00 sharp.
bool MatchingInterval::IsWithin(int minutes, DateTime now) const {
    const std::optional<DateTime> next = m_nextMatchingDateTime.Value();
    return next && now < *next && *next - now <= Minutes(minutes);
}

std::optional<DateTime> MatchingInterval::GetModeNotify() const {
    return m_nextMatchingDateTime.Value().transform(
        [this](DateTime next) { return next - Minutes(ModeAvailableNotifyMinutes); });
}

void MatchingIntervalsRepository::Initialize() {
    SubscribeToAllDataReady([this] { Fill(); }, Cts.Token(), m.Configuration, m.Competitions);
}

void MatchingIntervalsRepository::Fill() {
    // A new token is begun and the maps are emptied before anything is added, so a second run
    // keeps no interval of the first.
    const CancellationToken token = m_following.BeginAnew({Cts.Token()});
    m_matchingIntervals.Clear();
    m_competitions.Clear();
    HVSafeInvoke([this] { AddModes(); });
    HVSafeInvoke([this] { AddCompetitions(); });
    for (const auto& [mode, interval] : m_matchingIntervals)
        TaskUtils::HVForgetWithCancelling(Follow(interval, token));
    for (const auto& [id, interval] : m_competitions)
        TaskUtils::HVForgetWithCancelling(Follow(interval, token));
    SetDataReady();
}

void MatchingIntervalsRepository::AddModes() {
    const auto& configuration = m.Configuration->GroupMatchingConfiguration();
    if (!configuration) return;
    for (const auto& [type, times] : configuration->GroupMatchingIntervalsMapByBattleType) {
        // Adventure modes get no entry, so the queries by mode answer false for them.
        if (type->MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE) continue;
        m_matchingIntervals.Set(
            {type->MultiplayerMissionType, type->PlayersConfig},
            std::make_shared<MatchingInterval>(
                times->GroupMatchingStart, times->GroupMatchingAvailable, times->GroupMatchingNotify,
                [minutes = times->GroupMatchingInterval](auto last, DateTime current) {
                    return NextOfPeriod(last, current, minutes);
                }));
    }
}

void MatchingIntervalsRepository::AddCompetitions() {
    for (const auto& competition : m.Competitions->ActiveCompetitions()) {
        const auto next = competition->GetClosestMatchingTime(m.Time->GetDateTimeNow());
        if (!next) continue;
        m_competitions.Set(
            competition->CompetitionId,
            std::make_shared<MatchingInterval>(*next, kCompetitionMinutes, kCompetitionMinutes,
                                               [competition](const auto&, DateTime current) {
                                                   return competition->GetClosestMatchingTime(current);
                                               }));
    }
}

/// It goes by the server's clock, which runs on while the game is in the background.
Task<> MatchingIntervalsRepository::Follow(IntervalPtr interval, CancellationToken token) const {
    const std::shared_ptr<ITimeSource> time = m.Time;
    for (;;) {
        interval->UpdateTimers(time->GetDateTimeNow());
        const std::optional<DateTime> next = interval->NextMatchingDateTime().Value();
        if (!next) co_return;
        // At least one frame passes in each round, so a date that is already over cannot keep the
        // loop spinning.
        co_await NextFrame(token);
        // Strictly later, to agree with NextOfPeriod: at the exact moment it would return the same
        // date again.
        co_await WaitUntil([&] { return time->GetDateTimeNow() > *next; }, token);
    }
}

bool MatchingIntervalsRepository::IsModeAvailable(ModeInfo mode) const {
    const IntervalPtr* const interval = m_matchingIntervals.Find(mode);
    return interval && (*interval)->IsModeAvailable(m.Time->GetDateTimeNow());
}

bool MatchingIntervalsRepository::IsModeAvailable(int competitionId) const {
    const IntervalPtr* const interval = m_competitions.Find(competitionId);
    return interval && (*interval)->IsModeAvailable(m.Time->GetDateTimeNow());
}

bool MatchingIntervalsRepository::IsMatchingQueueAvailable(ModeInfo mode) const {
    const IntervalPtr* const interval = m_matchingIntervals.Find(mode);
    return interval && (*interval)->IsMatchingAvailable(m.Time->GetDateTimeNow());
}

bool MatchingIntervalsRepository::IsMatchingQueueAvailable(int competitionId) const {
    return m_competitions[competitionId]->IsMatchingAvailable(m.Time->GetDateTimeNow());
}

ModeInfo MatchingIntervalsRepository::GetSoonestInterval() const {
    if (m_matchingIntervals.IsEmpty()) throw InvalidOperationException("No mode has a matching time");
    ModeInfo soonest;
    std::optional<DateTime> earliest;
    for (const auto& [mode, interval] : m_matchingIntervals) {
        const std::optional<DateTime> next = interval->NextMatchingDateTime().Value();
        // A mode with no date holds the place only until the next one comes; after that only a
        // sooner date wins. With none, 14:00, 13:00 and 13:00 in that order, the third is
        // returned. Where no mode has a date left the result is still a mode, the last one.
        if (earliest && (!next || *next >= *earliest)) continue;
        soonest = mode;
        earliest = next;
    }
    return soonest;
}

}  // namespace zarn::lobby
