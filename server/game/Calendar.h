#pragma once
#include <algorithm>
#include <optional>
#include <utility>

#include "platform/values/DateTime.h"
#include "server/Clock.h"

namespace zarn::server {

/// The date by which days, seasons and deadlines are judged. It can be moved on, also while battles run.
/// Whatever is due is stored as a date and looked at when somebody next asks, so nothing is missed while the
/// servers are off.
class Calendar {
 public:
    static constexpr TimeSpan kDay = std::chrono::hours(24);

    DateTime Now() const {
        return DateTime::FromUnixMilliseconds((m_stoppedAt.value_or(server::Now()) + m_ahead).count());
    }
    void MoveOn(Milliseconds time) { m_ahead += time; }
    /// To the date of a machine that has slept for so long since the calendar was made.
    void CatchUpWithSleep(Milliseconds slept) { MoveOn(slept - std::exchange(m_slept, slept)); }
    /// From that date on it goes on only by MoveOn.
    void StopAt(DateTime date) { m_stoppedAt = Milliseconds(date.ToUnixMilliseconds()); }
    Milliseconds Ahead() const { return m_ahead; }

    DateTime Today() const {
        const DateTime now = Now();
        return {now.Ticks - now.Ticks % kDay.count()};
    }
    DateTime Tomorrow() const { return Today() + kDay; }
    /// When the present one of such periods began. Weeks begin on Mondays.
    DateTime BeginningOf(int days) const {
        const DateTime now = Now();
        return {now.Ticks - now.Ticks % (std::max(1, days) * kDay.count())};
    }

    // For what was noted while the date was ahead, as by a wrong clock. It would stand still until then.
    void CorrectStart(DateTime& start) const {
        if (start > Now()) start = Today();
    }
    void CorrectEndOfDay(DateTime& end) const { end = std::min(end, Tomorrow()); }

 private:
    Milliseconds m_ahead{0}, m_slept{0};
    std::optional<Milliseconds> m_stoppedAt;
};

}  // namespace zarn::server
