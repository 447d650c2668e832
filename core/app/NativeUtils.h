#pragma once
#include <cstdint>
#include <string>

#include "platform/values/DateTime.h"

namespace zarn {

/// The clock of the operating system, which never goes back. It may stand still while the device sleeps.
namespace NativeTimeUtils {

inline constexpr std::int64_t NanoTicksPerMillisecond = 1'000'000;

std::int64_t GetNativeNanoTime();
inline std::int64_t GetNativeMillisecTime() { return GetNativeNanoTime() / NanoTicksPerMillisecond; }

}  // namespace NativeTimeUtils

/// What the phone's system knows of the application. Main thread only. The first three log a failure; the
/// others throw it.
namespace HVNativeUtils {

/// Asked for once; the start of 1970 where the system does not tell.
DateTime GetInstallTime();
/// In bytes; -1 where the system does not tell.
std::int64_t GetRuntimeMaxMemory();
/// Whether the player should first be told what the permission is for.
bool ShouldShowRequestPermissionRationale(const std::string& permission);

bool CanScheduleExactAlarms();
void OpenAppNotificationSettings();
void RequestPermissionToScheduleExactAlarms();

}  // namespace HVNativeUtils
}  // namespace zarn
