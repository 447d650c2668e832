/*
 * Turns notification settings into pushes with fire times. The automatic path drops restricted
 * settings, orders the rest by priority and then times them: MorningOrEvening pushes compete for
 * slots, while the others follow their own delay and must land in the future and not before eight
 * in the morning. The subscription path counts back from a given window instead. Both take the
 * current time from the caller, leave rejected pushes out with a log line, and sort what remains
 * by fire time.
 */
#include "client/phone/notifications/PushNotificationsSchedulerService.h"

#include <random>

#include "core/time/DateText.h"
#include "core/values/RandomChoice.h"

namespace zarn {
namespace {

using Service = PushNotificationsSchedulerService;
using std::chrono::days;
using std::chrono::hours;

// Hours after midnight: the two slots of a day for MorningOrEvening, and the earliest time for the
// other automatic pushes.
constexpr hours kMorning{12}, kEvening{20}, kEarliest{8};
constexpr int kAllBattlePassTasks = 3;

TimeSpan DelayOf(const PushNotificationSettings& settings, DateTime now) {
    const DateTime today = DayOf(now);
    switch (settings.TimeDelayVariant) {
        case TimeDelayVariant::MorningOrEvening: {
            // Moving the start back makes the subtraction below add the days. At 09:00 with two
            // days the result is 51 hours, which ends at noon two days from now. With zero days it
            // aims at the evening between 12:00 and 20:00. TakeSlot uses just the day of this and
            // chooses the hour itself.
            const DateTime from = now - days(settings.TimeDelayInDays);
            const bool isAfternoon = from >= today + kMorning && from < today + kEvening;
            return today + (isAfternoon ? kEvening : kMorning) - from;
        }
        case TimeDelayVariant::HardTime:
        case TimeDelayVariant::Dynamic: {
            const DateTime hour = today + hours(settings.HourOfDay);
            // The next time the clock shows that hour; at the very hour it is tomorrow's. With
            // HourOfDay 18, 10:00 gives 8 hours and 19:30 gives 22 and a half.
            return (now < hour ? hour : hour + days(1)) - now;
        }
        case TimeDelayVariant::InHours:
            return hours(settings.TimeDelayInHours);
        case TimeDelayVariant::InDays:
            return days(settings.TimeDelayInDays);
        case TimeDelayVariant::InMinutes:
            return std::chrono::minutes(settings.TimeDelayInMinutes);
    }
    return {};
}

int DrawText(const PushNotificationSettings& settings) {
    if (settings.PushTextIds.empty())
        throw ArgumentException("The notification " + settings.PushId + " has no text");
    return EngineUtils::RandomObject(settings.PushTextIds);
}

/// Equals come in any order, so that each gets its turn.
void OrderByPriority(Service::Plan& pushes) {
    // The sort is stable and keeps the shuffled order among equal priorities, so the shuffle has
    // to come first.
    std::ranges::shuffle(pushes, std::minstd_rand(std::random_device()()));
    std::ranges::stable_sort(pushes, std::greater(),
                             [](const PushNotification& push) { return push.Settings.PushPriority; });
}

Service::Plan ByFireTime(Service::Plan plan) {
    std::ranges::stable_sort(plan, {}, &PushNotification::PushFireTime);
    return plan;
}

}  // namespace

// Settings is declared first and therefore filled first, so the other initializers must read it
// and not the parameter, which has been moved from. PushFireTime is left for the two filters to
// set.
PushNotification::PushNotification(PushNotificationSettings settings, DateTime now)
    : Settings(std::move(settings)),
      PushNumericId(Settings.PushNumericId()),
      PushTextId(DrawText(Settings)),
      DelayToFirePush(DelayOf(Settings, now)) {}

Service::Plan Service::FilterAutomaticPushesAndSetFireTime(const PushSettingsList& list, DateTime now) const {
    Plan wanted, plan;
    for (const PushNotificationSettings& settings : list) {
        // A restricted entry is dropped before a push is built from it, so its id is not parsed
        // and no text is drawn.
        if (!IsRestricted(settings)) wanted.emplace_back(settings, now);
    }
    // TakeSlot serves whoever comes first, so the order must be settled before the loop.
    OrderByPriority(wanted);
    // Holds slots only: pushes of the other variants neither take one nor are blocked by one, even
    // at the same time.
    std::set<DateTime> taken;
    for (PushNotification& push : wanted) {
        const bool needsSlot = push.Settings.TimeDelayVariant == TimeDelayVariant::MorningOrEvening;
        if (needsSlot ? TakeSlot(push, now, taken) : SetFireTime(push, now)) plan.push_back(push);
    }
    return ByFireTime(std::move(plan));
}

Service::Plan Service::FilterSubscriptionPushesAndSetFireTime(DateTime windowStart,
                                                              const PushSettingsList& list,
                                                              DateTime now) const {
    Plan plan;
    for (const PushNotificationSettings& settings : list) {
        PushNotification push(settings, now);
        // The delay counts backwards here: 30 minutes before a window at 18:00 gives 17:30. The
        // earliest hour is not applied on this path.
        push.PushFireTime = windowStart - push.DelayToFirePush;
        if (Require(push.PushFireTime > now, push, "is in the past")) plan.push_back(push);
    }
    return ByFireTime(std::move(plan));
}

bool Service::IsRestricted(const PushNotificationSettings& settings) const {
    if (!settings.HaveRestriction || !Holds(settings.PushRestrictionType)) return false;
    m_logger->Info(
        fmt::format("PushNotificationsSchedulerService Push with ID {} rejected due restriction {}",
                    settings.PushId, settings.PushRestrictionType));
    return true;
}

/// What is not known never restricts.
bool Service::Holds(PushRestrictionType restriction) const {
    const PersistentPushNotificationsRepository& known = *m_repository;
    switch (restriction) {
        case PushRestrictionType::DailyRewardClaimed:
            return known.HasAvailableFreeRewards == false && known.HasAvailableDailyQuestsRewards == false;
        case PushRestrictionType::BattlePassUpdateMissed:
            // An empty optional compares below any value, so without the first test an unknown end
            // would lie before any known activity and would restrict.
            return known.BattlePassScaleEndTime &&
                   known.LastPlayerActivityTime > known.BattlePassScaleEndTime;
        case PushRestrictionType::BattlePassTasksCompleted:
            return known.BattlePassCompletedQuests >= kAllBattlePassTasks;
        case PushRestrictionType::ArenaPlayedToday:
            return known.ArenaPlayedToday == true;
        case PushRestrictionType::ArenaIsLocked:
            return known.IsArenaAvailable == false;
    }
    return false;
}

bool Service::TakeSlot(PushNotification& push, DateTime now, std::set<DateTime>& taken) const {
    const DateTime day = DayOf(now + push.DelayToFirePush);
    // Noon goes before the evening, and a slot in the past is skipped without being marked as
    // taken. Three pushes for tomorrow get 12:00, 20:00 and a rejection, in order of priority.
    for (const hours hour : {kMorning, kEvening}) {
        push.PushFireTime = day + hour;
        if (push.PushFireTime > now && taken.insert(push.PushFireTime).second) return true;
    }
    m_logger->Info(
        fmt::format("PushNotificationsSchedulerService Push with ID {} rejected due to the lack of slots on "
                    "this date {}",
                    push.Settings.PushId, DateText(day)));
    return false;
}

bool Service::SetFireTime(PushNotification& push, DateTime now) const {
    const bool isDynamic = push.Settings.TimeDelayVariant == TimeDelayVariant::Dynamic;
    const DateTime time = push.PushFireTime =
        now + (isDynamic ? DynamicDelay(push, now) : push.DelayToFirePush);
    // Both checks are always made, so a push that fails both gets both log lines. A time that is
    // too early is rejected, not moved: 8 hours from 23:00 is 07:00, and the push is dropped.
    const bool isByDay = Require(time - DayOf(time) >= kEarliest, push, "is outside the allowed time range");
    return Require(time > now, push, "is in the past") && isByDay;
}

TimeSpan Service::DynamicDelay(const PushNotification& push, DateTime now) const {
    const auto& end = m_repository->BattlePassScaleEndTime;
    // With no known end the fire time equals now, which SetFireTime then rejects.
    if (!end) return {};
    // The push's own delay leads to the hour, the difference of the midnights to the day of the
    // end. At 10:00 on the 10th, with the end on the 20th and HourOfDay 18, this is 10 days and 8
    // hours; the trigger for three days leaves 7 days and 8 hours, which is 18:00 on the 17th.
    const TimeSpan untilEnd = DayOf(*end) - DayOf(now) + push.DelayToFirePush;
    switch (push.Settings.DynamicPushTrigger) {
        case DynamicPushTriggerType::BattlePassExpireIn3Days:
            return untilEnd - days(3);
        case DynamicPushTriggerType::BattlePassExpireIn1Day:
            return untilEnd - days(1);
        default:
            return untilEnd;
    }
}

// Hands the condition back so that callers can use it as their answer. PushFireTime must be set
// before the call, because the log line shows it.
bool Service::Require(bool holds, const PushNotification& push, std::string_view otherwise) const {
    if (!holds) {
        m_logger->Info(fmt::format(
            "PushNotificationsSchedulerService Fire time {} of push with ID {} {}. Push rejected ",
            DateText(push.PushFireTime), push.Settings.PushId, otherwise));
    }
    return holds;
}

}  // namespace zarn
