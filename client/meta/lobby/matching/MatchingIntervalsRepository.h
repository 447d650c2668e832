#pragma once
#include <map>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ModeInfo.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "core/time/TimeSource.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {
class PersistentCompetitionsRepository;
class UserConfigurationDataSource;
}  // namespace zarn

namespace zarn::lobby {

/// Teams of one battle mode, or of one competition, are matched together at certain moments.
class MatchingInterval {
 public:
    using NextDate = std::function<std::optional<DateTime>(std::optional<DateTime> last, DateTime current)>;

    MatchingInterval(DateTime next, int matchingAvailableMinutes, int modeAvailableNotifyMinutes,
                     NextDate calculateNextIntervalDate)
        : MatchingAvailableMinutes(matchingAvailableMinutes),
          ModeAvailableNotifyMinutes(modeAvailableNotifyMinutes),
          m_calculateNextIntervalDate(std::move(calculateNextIntervalDate)),
          m_nextMatchingDateTime(next) {}

    /// How long before the moment teams may queue.
    const int MatchingAvailableMinutes;
    /// How long before the moment players are told of it.
    const int ModeAvailableNotifyMinutes;

    /// None after the last one.
    IReadOnlyReactiveProperty<std::optional<DateTime>>& NextMatchingDateTime() const {
        return m_nextMatchingDateTime;
    }
    void UpdateTimers(DateTime now) {
        m_nextMatchingDateTime = m_calculateNextIntervalDate(m_nextMatchingDateTime.Value(), now);
    }

    /// Whether teams may queue.
    bool IsMatchingAvailable(DateTime now) const { return IsWithin(MatchingAvailableMinutes, now); }
    bool IsModeAvailable(DateTime now) const { return IsWithin(ModeAvailableNotifyMinutes, now); }
    /// When players are told.
    std::optional<DateTime> GetModeNotify() const;

 private:
    bool IsWithin(int minutes, DateTime now) const;

    const NextDate m_calculateNextIntervalDate;
    ReactiveProperty<std::optional<DateTime>> m_nextMatchingDateTime;
};

/// When each mode and each competition finds opponents. Asking for another one throws.
class MatchingIntervalsRepository final : public IAsyncDataSource,
                                          public IInitializable,
                                          public DisposableWithCts {
 public:
    using IntervalPtr = std::shared_ptr<MatchingInterval>;
    struct Needs {
        std::shared_ptr<UserConfigurationDataSource> Configuration;
        std::shared_ptr<PersistentCompetitionsRepository> Competitions;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit MatchingIntervalsRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    const Map<ModeInfo, IntervalPtr>& MatchingIntervals() const { return m_matchingIntervals; }
    const Map<int, IntervalPtr>& CompetitionsMatchingIntervals() const { return m_competitions; }

    /// A mode without such moments is never available.
    bool IsModeAvailable(ModeInfo mode) const;
    bool IsModeAvailable(int competitionId) const;
    bool IsMatchingQueueAvailable(ModeInfo mode) const;
    bool IsMatchingQueueAvailable(int competitionId) const;
    ModeInfo GetSoonestInterval() const;

 private:
    void Fill();
    void AddModes();
    void AddCompetitions();
    /// Goes from one moment to the next, until there is none.
    Task<> Follow(IntervalPtr interval, CancellationToken token) const;

    const Needs m;
    Map<ModeInfo, IntervalPtr> m_matchingIntervals;
    Map<int, IntervalPtr> m_competitions;
    Period m_following;
};

}  // namespace zarn::lobby
