#pragma once
#include <chrono>
#include <optional>
#include <string>
#include <string_view>

#include "platform/values/DateTime.h"

namespace zarn {

/// A moment taken apart: year, month and day, hour, minute and second.
struct Calendar {
    explicit Calendar(DateTime time);

    std::chrono::year_month_day Date;
    std::chrono::hh_mm_ss<TimeSpan> Time;
};

/// Writes a date in the form of the pattern: "yyyy.MM.dd HH:mm:ss".
std::string FormatDate(DateTime time, std::string_view pattern);
/// "2026.01.31 23:59:59", as parameters write dates.
std::string DateText(DateTime time);
/// "2026-01-31T23:59:59.5Z"
std::string IsoDateText(DateTime time);

/// Reads a date that has exactly the form of the pattern: "yyyy.MM.dd HH:mm:ss".
std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern);
/// Reads "2026-01-31T23:59:59", with any fraction of a second and "Z" or an offset like "+01:00".
std::optional<DateTime> ParseIsoDate(std::string_view text);

}  // namespace zarn
