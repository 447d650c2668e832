#include "core/app/NativeUtils.h"

#include "core/logging/DebugUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/device/Phone.h"

namespace zarn {

std::int64_t NativeTimeUtils::GetNativeNanoTime() {
    return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
}

namespace HVNativeUtils {

DateTime GetInstallTime() {
    DebugUtils::AssertMainThread();
    static const DateTime installTime = HVSafeInvoke(
        [] { return Phone::Current().System().InstallTime().value_or(DateTime::FromUnixMilliseconds(0)); },
        DateTime::FromUnixMilliseconds(0));
    return installTime;
}

std::int64_t GetRuntimeMaxMemory() {
    DebugUtils::AssertMainThread();
    return HVSafeInvoke([] { return Phone::Current().System().RuntimeMaxMemory().value_or(-1); }, -1);
}

bool ShouldShowRequestPermissionRationale(const std::string& permission) {
    return HVSafeInvoke([&] { return Phone::Current().Permissions().ShouldExplain(permission); }, false);
}

bool CanScheduleExactAlarms() { return Phone::Current().Notifications().SchedulesExactly(); }

void OpenAppNotificationSettings() { Phone::Current().Notifications().OpenSettings(); }

void RequestPermissionToScheduleExactAlarms() { Phone::Current().Notifications().RequestExactScheduling(); }

}  // namespace HVNativeUtils
}  // namespace zarn
