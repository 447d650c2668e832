/*
 * Writes and reads dates by patterns in which a run of one letter stands for a field and other
 * characters stand for themselves. Ticks are moved to the Unix epoch, where chrono does the
 * calendar arithmetic, and moved back after reading. The ISO functions build on the pattern
 * functions and add the fraction and the zone, which patterns don't cover. Reading reports
 * malformed input as an empty optional and doesn't throw.
 */
#include "core/time/DateText.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "platform/values/Letters.h"

namespace zarn {
namespace {

using namespace std::chrono;
using Moment = sys_time<TimeSpan>;

/// What the letters of a pattern stand for.
constexpr std::string_view kFields = "yMdHms";
constexpr std::string_view kIsoPattern = "yyyy-MM-ddTHH:mm:ss";
// A tick is a ten-millionth of a second, so seven decimals are exactly a number of ticks.
constexpr int kFractionDigits = 7;

Moment ToMoment(DateTime time) { return Moment(TimeSpan(time.Ticks - DateTime::TicksAtEpoch)); }

/// Takes ".5" off the front of the text; an absent fraction is 0.
std::optional<TimeSpan> TakeFraction(std::string_view& text) {
    if (!text.starts_with('.')) return TimeSpan(0);
    text.remove_prefix(1);
    const std::size_t length = std::ranges::find_if_not(text, IsDigit) - text.begin();
    if (length == 0) return std::nullopt;
    int ticks = 0;
    // Missing digits count as zeros and those beyond the seventh are dropped: ".5" gives 5000000
    // ticks.
    for (std::size_t i = 0; i < kFractionDigits; ++i) ticks = 10 * ticks + (i < length ? text[i] - '0' : 0);
    text.remove_prefix(length);
    return TimeSpan(ticks);
}

}  // namespace

// Rounding down rather than towards zero keeps the time of day positive for moments before 1970.
Calendar::Calendar(DateTime time)
    : Date(floor<days>(ToMoment(time))), Time(ToMoment(time) - floor<days>(ToMoment(time))) {}

std::string FormatDate(DateTime time, std::string_view pattern) {
    const auto [date, clock] = Calendar(time);
    // The order must match the letters in kFields, since the position of a letter there is the
    // index here.
    const std::array<std::int64_t, kFields.size()> fields{int(date.year()),        unsigned(date.month()),
                                                          unsigned(date.day()),    clock.hours().count(),
                                                          clock.minutes().count(), clock.seconds().count()};
    std::string text;
    while (!pattern.empty()) {
        const std::size_t length = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        const std::size_t field = kFields.find(pattern[0]);
        text += field == kFields.npos ? std::string(pattern.substr(0, length))
                                      : fmt::format("{:0{}}", fields[field], length);
        // The length of a run is only a minimum width, padded with zeros: "yy" still writes 2026
        // in full.
        pattern.remove_prefix(length);
    }
    return text;
}

std::string DateText(DateTime time) { return FormatDate(time, "yyyy.MM.dd HH:mm:ss"); }

std::string IsoDateText(DateTime time) {
    std::string fraction = fmt::format(".{:07}", Calendar(time).Time.subseconds().count());
    // ".5000000" is cut to ".5". For ".0000000" nothing is found, and npos + 1 wraps to 0, so the
    // point goes as well.
    fraction.resize(fraction.find_last_not_of(".0") + 1);
    return FormatDate(time, kIsoPattern) + fraction + "Z";
}

std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern) {
    // Fields that the pattern leaves out keep these values, the midnight that begins 0001-01-01.
    // ParseIsoDate needs this to read an offset as a time span.
    std::array<int, kFields.size()> fields{1, 1, 1, 0, 0, 0};
    if (text.size() != pattern.size()) return std::nullopt;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        const std::size_t field = kFields.find(pattern[i]);
        if (field == kFields.npos ? text[i] != pattern[i] : !IsDigit(text[i])) return std::nullopt;
        if (field == kFields.npos) continue;
        const bool isFirstDigit = i == 0 || pattern[i - 1] != pattern[i];
        // The first digit of a run replaces the default; each further one shifts the number by a
        // decimal place.
        fields[field] = (isFirstDigit ? 0 : 10 * fields[field]) + text[i] - '0';
    }
    const auto [y, M, d, H, m, s] = fields;
    const year_month_day date{year(y), month(M), day(d)};
    // Refuses year 0, days such as 30 February and a leap second written as 60.
    if (y < 1 || !date.ok() || H > 23 || m > 59 || s > 59) return std::nullopt;
    const Moment moment = Moment(sys_days(date)) + hours(H) + minutes(m) + seconds(s);
    return DateTime{moment.time_since_epoch().count() + DateTime::TicksAtEpoch};
}

std::optional<DateTime> ParseIsoDate(std::string_view text) {
    const std::optional<DateTime> time = ParseDate(text.substr(0, kIsoPattern.size()), kIsoPattern);
    if (!time) return std::nullopt;
    // Safe to remove, since a text shorter than the pattern has already failed above.
    text.remove_prefix(kIsoPattern.size());
    const std::optional<TimeSpan> fraction = TakeFraction(text);
    if (!fraction) return std::nullopt;
    // A text without a zone is taken as universal time.
    if (text.empty() || text == "Z") return *time + *fraction;
    if (text[0] != '+' && text[0] != '-') return std::nullopt;
    const std::optional<DateTime> offset = ParseDate(text.substr(1), "HH:mm");
    if (!offset) return std::nullopt;
    // "HH:mm" is read as a moment on the first day, so its ticks are the offset itself. Taking it
    // off gives universal time: 12:00+01:00 is 11:00.
    const TimeSpan ahead(text[0] == '+' ? offset->Ticks : -offset->Ticks);
    return *time + *fraction - ahead;
}

}  // namespace zarn
