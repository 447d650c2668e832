/*
 * Does the cache's work on files and sorts failures by cause. CauseOf reduces an exception to a
 * full disk, denied access or something else; Attempt, CatchException and OrRethrow choose by it
 * between a result, a warning, an error and an exception. Write and Move make the target's folder
 * first.
 */
#include "client/app/resources/CacheFiles.h"

#include "core/files/FileUtils.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/Files.h"

namespace zarn::CacheFiles {
namespace {

using Result = SaveResourceToCacheResult;

enum class Cause { DiskFull, AccessDenied, Other };

// Rethrows the failure to learn its type, so it must not be null. An Exception is followed down
// its chain of causes: one that wraps a system_error with ENOSPC gives DiskFull, one without a
// cause gives Other.
Cause CauseOf(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::system_error& error) {
        const int code = error.code().value();
        // An exhausted quota and a file over the size limit count as a full disk too.
        if (code == ENOSPC || code == EDQUOT || code == EFBIG) return Cause::DiskFull;
        return code == EACCES || code == EPERM || code == EROFS ? Cause::AccessDenied : Cause::Other;
    } catch (const Exception& error) {
        return error.Cause() ? CauseOf(error.Cause()) : Cause::Other;
    } catch (...) {
        return Cause::Other;
    }
}

// A full disk is not logged here; the caller learns of it from the result. Denied access and other
// causes both give Failed and differ only in how they are logged.
Result Attempt(std::string_view failureText, const Path& path, const std::function<void()>& action) {
    try {
        action();
        return Result::Success;
    } catch (const std::exception&) {
        const Cause cause = CauseOf(std::current_exception());
        if (cause == Cause::DiskFull) return Result::DiskFull;
        const std::string message = fmt::format("{} (filename='{}')", failureText, path.string());
        if (cause == Cause::AccessDenied) {
            HVLogger::Warning(message, std::current_exception());
        } else {
            HVLogger::Exception(message, failureText, std::current_exception());
        }
        return Result::Failed;
    }
}

Result TryCreateDirectoryIfNotExist(const Path& file) {
    // Makes all missing parents of the file. A folder that already exists is no failure for
    // create_directories.
    return Attempt(
        "ResourceManagerCache.TryCreateDirectoryIfNotExist::Unable to create of directory for the resource "
        "file",
        file, [&] { create_directories(file.parent_path()); });
}

}  // namespace

Path PathOf(const Path& root, const CachedResourceInfo& entry) {
    // Normalizes by the text alone, without asking the disk, so "a/./b" and "a/b" give the same
    // path.
    return (root / FileUtils::CorrectPathDelimiter(entry.CacheFilename)).lexically_normal();
}

bool CatchException(std::string_view message, const ParamsPairList& parameters) {
    // Must run inside a catch block, because it takes the failure from current_exception.
    const bool isError = CauseOf(std::current_exception()) == Cause::Other;
    if (isError) {
        HVLogger::Exception(message, parameters, std::current_exception());
    } else {
        HVLogger::Warning(message, parameters, std::current_exception());
    }
    return isError;
}

void OrRethrow(const std::string& message, const Path& path, const std::function<void()>& action) {
    try {
        // Only a std::system_error, which includes the errors of std::filesystem, is translated
        // below; other exceptions pass through unchanged.
        action();
    } catch (const std::system_error&) {
        const std::exception_ptr failure = std::current_exception();
        const ParamsPairList parameters{{CEParamNameS::Pathname, path.string()}};
        if (CauseOf(failure) == Cause::Other) throw ResourceCacheException(message, parameters, failure);
        // A full or closed disk gets the type that BackgroundCache logs as a mere warning. The
        // original failure goes along as the cause.
        throw ResourceCacheIgnoreException(message, parameters, failure);
    }
}

Result Write(const Path& path, std::string_view bytes) {
    // Handing the folder's result on unchanged lets the caller tell DiskFull from Failed here too.
    if (const Result folder = TryCreateDirectoryIfNotExist(path); folder != Result::Success) return folder;
    return Attempt("ResourceManagerCache.SaveResourceToCache::Unable to write in the resource file", path,
                   [&] { WriteFile(path, bytes); });
}

void Move(const Path& source, const Path& target) {
    // Without the folder the move is given up and the source stays where it is. Nothing is
    // returned, so the caller is not told.
    if (TryCreateDirectoryIfNotExist(target) != Result::Success) return;
    try {
        rename(source, target);
    } catch (const std::system_error&) {
        HVLogger::Exception(
            fmt::format("ResourceManagerCache.SetResourceAsTemporary::Unable to move resource file "
                        "from (filename='{}') to (filename='{}')",
                        source.string(), target.string()),
            std::current_exception());
    }
}

void DeleteFolder(const Path& folder, std::string_view operation, std::string_view what) {
    try {
        // A folder that does not exist needs no deleting, and no warning either.
        if (!exists(folder)) return;
        HVLogger::Warning(fmt::format("ResourceManagerCache.{}::Delete the entire {} (reason={})", operation,
                                      what, RemoveResourceReason::NoLongerNeeded));
        // Takes the folder with everything in it. A failure midway is logged, not thrown, and may
        // leave some of the files behind.
        remove_all(folder);
    } catch (const std::system_error&) {
        CatchException(fmt::format("ResourceManagerCache.{}::Unable to delete the directory", operation),
                       {{CEParamNameS::Pathname, folder.string()}});
    }
}

}  // namespace zarn::CacheFiles
