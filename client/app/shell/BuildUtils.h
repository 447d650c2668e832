#pragma once
#include "shared/wire/types/CommonEnums.h"

/// What this build says of itself to the servers.
namespace zarn::BuildUtils {

inline constexpr BuildTypeEnum BuildType = BuildTypeEnum::RELEASE;
inline constexpr bool IsSharedBuild = false;

}  // namespace zarn::BuildUtils
