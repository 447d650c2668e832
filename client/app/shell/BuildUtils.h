#pragma once
#include "shared/wire/types/CommonEnums.h"

/// What this build says of itself to the servers.
namespace zarn::BuildUtils {

inline constexpr BuildTypeEnum BuildType = BuildTypeEnum::RELEASE;
inline constexpr bool IsSharedBuild = false;
/// The run of a developer: battles are recorded, and have their debugging tools.
inline bool IsEditor = false;

}  // namespace zarn::BuildUtils

namespace zarn::IOSUtils {

/// No build of this client runs on that phone.
constexpr bool IsNativeIPhoneX() { return false; }

}  // namespace zarn::IOSUtils
