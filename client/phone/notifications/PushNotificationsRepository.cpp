/*
 * Carries the time of the last activity from one run to the next as text, written and read with
 * one pattern.
 */
#include "client/phone/notifications/PushNotificationsRepository.h"

#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"

namespace zarn {
namespace {

constexpr std::string_view kDatePattern = "MM/dd/yyyy HH:mm:ss";

}  // namespace

void PersistentPushNotificationsRepository::Initialize() {
    const DateTime now = TimeUtils::GetDateTime();
    // A text that does not parse counts as now, which makes the player active.
    LastPlayerActivityTime =
        ParseDate(m_prefs->GetKey(PrefKeysS::LastActivityDateTime), kDatePattern).value_or(now);
    // Whole days count: after 23:50 on the 4th, a start at 22:00 on the 5th is active, one at
    // 00:10 on the 6th is not.
    m_isPlayerActive = DayOf(*LastPlayerActivityTime) >= DayOf(now) - std::chrono::days(1);
}

void PersistentPushNotificationsRepository::StoreActivity(DateTime time) const {
    m_prefs->SetKey(PrefKeysS::LastActivityDateTime, FormatDate(time, kDatePattern));
    m_prefs->Save();
}

}  // namespace zarn
