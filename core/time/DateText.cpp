#include "core/time/DateText.h"

#include <fmt/format.h>

namespace zarn {
namespace {

using Moment = std::chrono::sys_time<TimeSpan>;

Moment ToMoment(DateTime time) { return Moment(TimeSpan(time.Ticks - DateTime::TicksAtEpoch)); }

}  // namespace

Calendar::Calendar(DateTime time)
    : Date(std::chrono::floor<std::chrono::days>(ToMoment(time))),
      Time(ToMoment(time) - std::chrono::floor<std::chrono::days>(ToMoment(time))) {}

std::string DateText(DateTime time) {
    const Calendar calendar(time);
    return fmt::format("{:04}.{:02}.{:02} {:02}:{:02}:{:02}", int(calendar.Date.year()),
                       unsigned(calendar.Date.month()), unsigned(calendar.Date.day()),
                       calendar.Time.hours().count(), calendar.Time.minutes().count(),
                       calendar.Time.seconds().count());
}

}  // namespace zarn
