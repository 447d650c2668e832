#pragma once
#include <filesystem>
#include <vector>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/reports/ErrorData.h"

/// The folder in which reports wait for the event service, one file for each.
namespace zarn::StoredErrors {

inline constexpr int FILE_COUNT_LIMIT = 50;      // that many are kept at the start
inline constexpr int FILE_COUNT_CRITICAL = 150;  // more than these are a fault, and all of them are deleted

std::filesystem::path FileOf(const std::filesystem::path& folder, const ErrorData& error);

/// The reports of earlier runs, the gravest first. Files that are damaged, too old or too many are deleted.
std::vector<ErrorDataRef> Load(const std::filesystem::path& folder);

void Delete(const std::filesystem::path& file, const LogText& message);

/// Damage that is to be expected is a warning, anything else critical. The report about it is never stored
/// itself.
void ReportFailure(const LogText& message, const std::filesystem::path& file, const Thrown& failure,
                   CEParamNameS::Name name = CEParamNameS::Filename);

}  // namespace zarn::StoredErrors
