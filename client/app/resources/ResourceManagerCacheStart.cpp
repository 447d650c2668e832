// How the cache begins: the last run may have ended at any moment, and anybody may have been at the folder.

#include <set>

#include "client/app/resources/CacheFiles.h"
#include "core/xml/XmlUtils.h"

namespace zarn {

using Reason = RemoveResourceReason;
namespace fs = std::filesystem;

// Brings index and folder into agreement before the first load. If that fails, the handler hands
// over an empty index and rethrows, so no cache object comes about, and a later start with that
// index removes whatever the folder holds.
ResourceManagerCache::ResourceManagerCache(Path root, Path temporaryRoot, std::string_view index,
                                           IndexKeeper keepIndex)
    : m_root(std::move(root)), m_temporaryRoot(std::move(temporaryRoot)), m_keepIndex(std::move(keepIndex)) {
    HVLogger::Debug("ResourceManagerCache.Initiate::cachePath='" + m_root.string() + "'");
    if (!index.empty()) ReadIndex(index);
    ClearTemporaryResources();
    try {
        OptimizeCache();
    } catch (...) {
        HVLogger::Warning(
            fmt::format("ResourceManagerCache.Initiate::Delete all cached resources (reason={})",
                        Reason::Exception),
            std::current_exception());
        // Save does nothing unless the flag is set, so both assignments must come before it. The
        // keeper then has the empty index before the exception leaves.
        m_index = {};
        m_isModified = true;
        Save();
        throw;
    }
    Save();
}

// Resources is assigned only after the whole text was parsed, so a damaged text leaves the index
// empty and OptimizeCache goes on to EmptyRoot. The flag makes the closing Save replace the
// damaged text.
void ResourceManagerCache::ReadIndex(std::string_view text) {
    try {
        m_index.Resources = XmlUtils::DeserializeFromString<CachedResources>(text).Resources;
    } catch (const FormatException&) {
        static constexpr std::string_view kMessage = "An error occurred while parsing cache pref xml";
        HVLogger::Exception(fmt::format("{}:\n{}\n", kMessage, text), kMessage, std::current_exception());
        m_isModified = true;
    }
}

void ResourceManagerCache::OptimizeCache() {
    std::error_code unreachable;
    // With an error code a path that cannot be examined counts as no directory instead of throwing
    // here; CreateRoot then succeeds or reports the failure.
    if (!is_directory(m_root, unreachable)) return CreateRoot();
    if (m_index.Resources.empty()) return EmptyRoot();
    // Duplicates go first because MatchFilesWithIndex ticks each file off once: a second entry for
    // the same path would be reported as missing. The files of dropped duplicates then have no
    // entry and are deleted as strays.
    DropDuplicates();
    MatchFilesWithIndex();
}

void ResourceManagerCache::CreateRoot() {
    CacheFiles::OrRethrow("ResourceManagerCache.OptimizeCache::Unable to create the directory", m_root,
                          [this] { create_directories(m_root); });
    // A folder that was just created has none of the files the entries name.
    DropAllEntries("OptimizeCache", Reason::DirectoryNotFound);
}

void ResourceManagerCache::EmptyRoot() {
    CacheFiles::OrRethrow(
        "ResourceManagerCache.OptimizeCache::Unable to delete file or subfolder", m_root, [this] {
            if (is_empty(m_root)) return;
            HVLogger::Warning(
                fmt::format("ResourceManagerCache.OptimizeCache::Delete all files and subfolders (reason={})",
                            Reason::UncachedFile));
            // The paths are collected before the first removal, since it is unspecified whether a
            // directory iterator notices changes made during the walk. The root itself stays.
            for (const Path& item : std::vector<Path>(fs::directory_iterator(m_root), {})) remove_all(item);
        });
}

/// Names that differ only in the case of their letters are one file on some disks.
void ResourceManagerCache::DropDuplicates() {
    // Names are counted before anything is erased, so a whole group goes and not all but one:
    // "Twin" and "twin" both count 2, and both are dropped.
    std::multiset<std::string> resourceNames, cacheNames;
    for (const CachedResourceInfo& entry : m_index.Resources) {
        resourceNames.insert(ToLower(entry.ResourceFilename));
        cacheNames.insert(ToLower(entry.CacheFilename));
    }
    std::string dropped;
    std::erase_if(m_index.Resources, [&](const CachedResourceInfo& entry) {
        const bool isDuplicate = resourceNames.count(ToLower(entry.ResourceFilename)) > 1 ||
                                 cacheNames.count(ToLower(entry.CacheFilename)) > 1;
        if (isDuplicate) dropped += "\n" + entry.ToString();
        return isDuplicate;
    });
    if (dropped.empty()) return;
    m_isModified = true;
    static constexpr std::string_view kMessage =
        "ResourceManagerCache.OptimizeCache::Delete duplicate cached resources";
    HVLogger::Error(fmt::format("{}:{}", kMessage, dropped), kMessage);
}

/// Afterwards every entry names a file that was found below the root, so none leads out of it.
void ResourceManagerCache::MatchFilesWithIndex() {
    std::set<Path> found;
    for (const fs::directory_entry& item : fs::recursive_directory_iterator(m_root)) {
        // A set compares paths element by element, not by the file they lead to, hence the normal
        // form.
        if (!item.is_directory()) found.insert(item.path().lexically_normal());
    }
    std::erase_if(m_index.Resources, [&](const CachedResourceInfo& entry) {
        // Erasing answers whether the file exists and also ticks it off, so what remains in the
        // set has no entry.
        if (found.erase(CacheFiles::PathOf(m_root, entry)) > 0) return false;
        HVLogger::Warning(fmt::format(
            "ResourceManagerCache.OptimizeCache::Delete cached resource (reason={}, cachedResource={})",
            Reason::FileNotFound, entry.ToString()));
        // The assignment yields true, which also tells erase_if to drop the entry.
        return m_isModified = true;
    });
    for (const Path& stray : found) {
        HVLogger::Warning(
            fmt::format("ResourceManagerCache.OptimizeCache::Delete file (reason={}, filename='{}')",
                        Reason::UncachedFile, stray.string()));
        CacheFiles::OrRethrow("ResourceManagerCache.OptimizeCache::Unable to delete file", stray,
                              [&] { remove(stray); });
    }
}

void ResourceManagerCache::Save() {
    // The flag is cleared as it is read, so a second call without a change in between hands over
    // nothing.
    if (!std::exchange(m_isModified, false)) return;
    std::string index = XmlUtils::SerializeToString(m_index);
    HVLogger::Debug("ResourceManagerCache.Save::isModified=True, cachePref=" + index);
    m_keepIndex(std::move(index));
}

}  // namespace zarn
