#pragma once
#include <string>
#include <string_view>

#include "platform/values/DateTime.h"

namespace zarn::GUIUtils {

/// "1 234 567"
std::string AddSpaceBetweenNumberRanks(std::string_view input);
/// "1.5", and "1,5" where the player's language has a comma there.
std::string WithDecimalMark(std::string number);
/// "9999", and from there on "12.3K".
std::string ShortNumber(int value);

/// The two largest units: "3h 12m".
std::string FormatLocalizedTime(TimeSpan time);
/// The largest alone: "3h".
std::string FormatLocalizedTime1Component(TimeSpan time);
inline std::string FormatLocalizedTime(std::int64_t seconds) {
    return FormatLocalizedTime(std::chrono::seconds(seconds));
}
inline std::string FormatLocalizedTime1Component(std::int64_t seconds) {
    return FormatLocalizedTime1Component(std::chrono::seconds(seconds));
}
/// More than half a unit counts as a whole one.
std::string FormatLocalizedTime1ComponentRounded(std::int64_t seconds);

/// "1:01", and from an hour on "1:00:00".
std::string FormatTime(std::int64_t seconds);
/// "31.01.2026"
std::string FormatDate(DateTime dateTime);

}  // namespace zarn::GUIUtils
