#pragma once
#include <chrono>
#include <string>

#include "platform/values/DateTime.h"

namespace zarn {

/// A moment taken apart: year, month and day, hour, minute and second.
struct Calendar {
    explicit Calendar(DateTime time);

    std::chrono::year_month_day Date;
    std::chrono::hh_mm_ss<TimeSpan> Time;
};

/// "2026.01.31 23:59:59", as parameters write dates.
std::string DateText(DateTime time);

}  // namespace zarn
