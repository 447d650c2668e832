#pragma once
#include <filesystem>

#include "client/app/resources/ResourceManagerCache.h"

/// What the cache does on the disk. A full or closed disk is the device's affair and only a warning; other
/// failures are reported.
namespace zarn::CacheFiles {

using Path = std::filesystem::path;

Path PathOf(const Path& root, const CachedResourceInfo& entry);

/// Logs the failure that is being handled, and says whether it was an error.
bool CatchException(std::string_view message, const ParamsPairList& parameters);
/// Throws what the action throws as one of the two exceptions of the cache.
void OrRethrow(const std::string& message, const Path& path, const std::function<void()>& action);

SaveResourceToCacheResult Write(const Path& path, std::string_view bytes);
void Move(const Path& source, const Path& target);
/// `operation` and `what` are for the log.
void DeleteFolder(const Path& folder, std::string_view operation, std::string_view what);

}  // namespace zarn::CacheFiles
