/*
 * Turns numbers, time spans and dates into text for the player. The localized time functions split
 * their input with TimeUnits, choose a form by the largest unit present and pass the parts to
 * Localized with a string id; FormatTime uses the same split but builds a clock text without a
 * localized string. ShortNumber sends its result through WithDecimalMark, so the mark follows the
 * current language.
 */
#include "client/texts/TimeAndNumberTexts.h"

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/text/ConvertUtils.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
namespace {

using Ids = LocalizationStringIds;
using namespace TimeUtils;

// Days holds the whole days, the other fields what is left below the next larger unit: 90061
// seconds give 1, 1, 1 and 1. Division truncates toward zero, so a negative span gives parts that
// are negative or zero.
struct TimeUnits {
    explicit TimeUnits(TimeSpan time) {
        const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(time).count();
        Days = seconds / SECONDS_PER_DAY;
        Hours = seconds / SECONDS_PER_HOUR % HOURS_PER_DAY;
        Minutes = seconds / SECONDS_PER_MINUTE % MINUTES_PER_HOUR;
        Seconds = seconds % SECONDS_PER_MINUTE;
    }

    std::int64_t Days, Hours, Minutes, Seconds;
};

}  // namespace

std::string GUIUtils::AddSpaceBetweenNumberRanks(std::string_view input) {
    constexpr std::string_view kDigits = "0123456789";
    std::string text;
    for (std::size_t i = 0; i < input.size(); ++i) {
        text += input[i];
        // Counts the digits from this one to the end of its run; min covers a run that reaches the
        // end of the input, where the search returns npos. In "1234567" the counts 7 and 4 put a
        // space after the 1 and the 4, and the last digit, with count 1, gets none.
        const std::size_t digitsLeft = std::min(input.find_first_not_of(kDigits, i), input.size()) - i;
        if (digitsLeft > 1 && digitsLeft % 3 == 1) text += ' ';
    }
    return text;
}

std::string GUIUtils::WithDecimalMark(std::string number) {
    if (Localization::Instance().CurrentLanguage() == LocaleEngineEnum::Deutsch)
        std::ranges::replace(number, '.', ',');
    return number;
}

std::string GUIUtils::ShortNumber(int value) {
    std::string number = ConvertUtils::IntToStrWithSuffix(value);
    // Without the K the number goes back as it came; with it, the localized thousands text takes
    // the place of the letter.
    if (!number.ends_with('K')) return number;
    number.pop_back();
    return Localized(Ids::THOUSANDS_0, WithDecimalMark(std::move(number)));
}

std::string GUIUtils::FormatLocalizedTime(TimeSpan time) {
    const TimeUnits units(time);
    if (units.Days > 0) return Localized(Ids::DAY_0_HOUR_1, units.Days, units.Hours);
    if (units.Hours > 0) return Localized(Ids::HOUR_0_MIN_1, units.Hours, units.Minutes);
    if (units.Minutes > 0) return Localized(Ids::MIN_0_SEC_1, units.Minutes, units.Seconds);
    return Localized(Ids::SECOND_0, units.Seconds);
}

std::string GUIUtils::FormatLocalizedTime1Component(TimeSpan time) {
    const TimeUnits units(time);
    if (units.Days != 0) return Localized(Ids::DAY_0, units.Days);
    if (units.Hours != 0) return Localized(Ids::HOUR_0, units.Hours);
    if (units.Minutes != 0) return Localized(Ids::MINUTE_0, units.Minutes);
    return Localized(Ids::SECOND_0, units.Seconds);
}

// Looks at the next smaller unit alone and rounds up past its half: 5400 seconds (1 h 30 min) stay
// 1 hour, 5460 become 2. Nothing carries into the larger unit, so 23 h 31 min read as 24 hours,
// not 1 day.
std::string GUIUtils::FormatLocalizedTime1ComponentRounded(std::int64_t seconds) {
    const TimeUnits units{std::chrono::seconds(seconds)};
    if (units.Days != 0) return Localized(Ids::DAY_0, units.Days + (units.Hours > HOURS_PER_DAY / 2));
    if (units.Hours != 0) return Localized(Ids::HOUR_0, units.Hours + (units.Minutes > MINUTES_PER_HOUR / 2));
    if (units.Minutes != 0)
        return Localized(Ids::MINUTE_0, units.Minutes + (units.Seconds > SECONDS_PER_MINUTE / 2));
    return Localized(Ids::SECOND_0, units.Seconds);
}

std::string GUIUtils::FormatTime(std::int64_t seconds) {
    const TimeUnits units{std::chrono::seconds(seconds)};
    if (std::abs(seconds) < SECONDS_PER_HOUR) return FormatWith("{0}:{1:D2}", units.Minutes, units.Seconds);
    // The hours are not cut at a day: 90000 seconds give "25:00:00".
    return FormatWith("{0}:{1:D2}:{2:D2}", seconds / SECONDS_PER_HOUR, units.Minutes, units.Seconds);
}

std::string GUIUtils::FormatDate(DateTime dateTime) { return zarn::FormatDate(dateTime, "dd.MM.yyyy"); }

}  // namespace zarn
