#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <optional>

#include "client/app/resources/CachedResources.h"
#include "client/app/resources/ResourceHelper.h"

namespace zarn {

/// Those below 0 are warnings in the log.
ENUM(RemoveResourceReason, UncachedFile = -1, DirectoryNotFound = -2, FileNotFound = -3, BadContent = -4,
     Exception = -5, InconsistentCrc = 1, Resave = 2, NoLongerNeeded = 3)

ENUM(SaveResourceToCacheResult, Success, DiskFull, Failed)

/// Downloaded files on the disk, as the host had them. A file is written whole or not at all, and is checked
/// when it is read; the start mends whatever folder and index disagree on. So a run may end at any moment.
///
/// Every call waits for the disk, and one thread at a time may make them.
class ResourceManagerCache {
 public:
    static constexpr std::uintmax_t kLargestFile = 16 << 20;

    /// Gets the text of the index whenever that is to be kept.
    using IndexKeeper = std::function<void(std::string index)>;

    /// Throws where the folder cannot be put in order; the index is then empty.
    ResourceManagerCache(std::filesystem::path root, std::filesystem::path temporaryRoot,
                         std::string_view index, IndexKeeper keepIndex);

    /// A file with another checksum is removed, where that is compared.
    std::optional<std::string> TryLoadResourceFromCache(const ResourceDescription& resource, bool compareCrc);
    SaveResourceToCacheResult SaveResourceToCache(const ResourceDescription& resource,
                                                  std::string_view bytes);

    /// A temporary file is gone after this run.
    void SetResourceAsTemporary(const ResourceDescription& resource);
    void SetResourceAsPersistant(const ResourceDescription& resource);

    /// Leaves a temporary one alone.
    void Remove(const ResourceDescription& resource, RemoveResourceReason reason);
    void Clear();
    void ClearTemporaryResources();

    /// Hands over the index if it has changed.
    void Save();

 private:
    using Path = std::filesystem::path;

    void ReadIndex(std::string_view text);
    void OptimizeCache();
    void CreateRoot();
    void EmptyRoot();
    void DropDuplicates();
    void MatchFilesWithIndex();
    void DropAllEntries(std::string_view operation, RemoveResourceReason reason);

    std::optional<CachedResourceInfo> FindPersistent(std::string_view resourceFilename) const;
    std::optional<std::string> ReadCachedFile(const CachedResourceInfo& entry, const Path& path);
    void Remove(const CachedResourceInfo& entry, RemoveResourceReason reason);
    void AddEntry(const ResourceDescription& resource);
    bool DropEntry(const CachedResourceInfo& entry);

    const Path m_root, m_temporaryRoot;
    const IndexKeeper m_keepIndex;
    CachedResources m_index;
    std::map<std::string, CachedResourceInfo> m_temporary;
    bool m_isModified = false;
};

}  // namespace zarn
