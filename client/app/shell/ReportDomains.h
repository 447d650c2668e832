#pragma once
#include "core/logging/EngineDebugHelpers.h"

namespace zarn {

/// The features that error reports are sorted by.
std::span<const EngineDebugHelpers::Domain> ReportDomains();

}  // namespace zarn
