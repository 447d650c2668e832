/*
 * Keeps resource files in two folders: persistent ones, listed in m_index, and temporary ones,
 * listed in m_temporary. The list that holds a name decides in which folder its file is looked
 * for, so the methods change list and file together and keep a name out of both lists at once.
 * Changes of the index set m_isModified. There are no locks here; the manager reaches this code
 * through jobs posted to BackgroundCache.
 */
#include "client/app/resources/ResourceManagerCache.h"

#include "client/app/resources/CacheFiles.h"
#include "core/files/FileUtils.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/Files.h"

namespace zarn {
namespace {

using CacheFiles::PathOf;
using Reason = RemoveResourceReason;

// A new entry uses the name of the resource for both of its name fields.
CachedResourceInfo EntryOf(const ResourceDescription& resource) {
    return {resource.Crc, resource.Filename.Str(), resource.Filename.Str()};
}

void LogRemoval(std::string_view message, Reason reason, ParamsPair subject) {
    const ParamsPairList parameters{{CEParamNameS::Reason, reason}, std::move(subject)};
    // The sign of the reason sets the level: negative ones are warnings, zero and above are
    // information.
    if (std::to_underlying(reason) < 0) {
        HVLogger::Warning(message, parameters);
    } else {
        HVLogger::Info(message, parameters);
    }
}

}  // namespace

// With compareCrc the checksum is compared twice: first that of the entry, which costs no disk
// access, then that of the bytes read. An entry with "A" is removed at once when "B" is asked for,
// and so is a file whose bytes no longer match its entry.
std::optional<std::string> ResourceManagerCache::TryLoadResourceFromCache(const ResourceDescription& resource,
                                                                          bool compareCrc) {
    const std::optional<CachedResourceInfo> persistent = FindPersistent(resource.Filename);
    if (!persistent && !m_temporary.contains(resource.Filename.Str())) return std::nullopt;
    // A copy, because Remove erases the original from its list while still using the entry.
    const CachedResourceInfo entry = persistent ? *persistent : m_temporary[resource.Filename.Str()];

    if (!compareCrc || entry.Crc == resource.Crc) {
        std::optional<std::string> bytes =
            ReadCachedFile(entry, PathOf(persistent ? m_root : m_temporaryRoot, entry));
        // A failed read returns here as well, before the removal below, so a file that cannot be
        // read at the moment is not deleted for it.
        if (!bytes || !compareCrc || resource.Crc == ResourceHelper::GetBase64Md5(*bytes)) return bytes;
    }
    Remove(entry, Reason::InconsistentCrc);
    return std::nullopt;
}

std::optional<std::string> ResourceManagerCache::ReadCachedFile(const CachedResourceInfo& entry,
                                                                const Path& path) {
    std::uintmax_t size = 0;
    try {
        size = file_size(path);
    } catch (const std::system_error& failure) {
        CacheFiles::CatchException(
            "ResourceManagerCache.TryLoadResourceFromCache::Unable to open of the resource file",
            {{CEParamNameS::Filename, path.string()}});
        // Only a missing file costs the entry its place in the index. After other errors, such as
        // denied access, it stays for a later try.
        if (failure.code() == std::errc::no_such_file_or_directory) DropEntry(entry);
        return std::nullopt;
    }
    // Checked before reading, so that an oversized file is never brought into memory. Its entry
    // and file are kept.
    if (size > kLargestFile) {
        HVLogger::Error(
            fmt::format("Cached file is too large (fileSize={}, maxBufferSize={}, cachedResource={})", size,
                        kLargestFile, entry.ToString()),
            "Cached file is too large");
        return std::nullopt;
    }
    std::optional<std::string> bytes = ReadFile(path);
    if (!bytes) {
        HVLogger::Error(fmt::format("Unable read from cache file (length={})", size),
                        "Unable read from cache file");
    }
    return bytes;
}

SaveResourceToCacheResult ResourceManagerCache::SaveResourceToCache(const ResourceDescription& resource,
                                                                    std::string_view bytes) {
    // Checked again here because AddResource does not go through CheckResourceInfo.
    if (!FileUtils::StaysInsideFolder(resource.Filename)) {
        HVLogger::Error("ResourceManagerCache.SaveResourceToCache::The name leads out of the cache",
                        {{CEParamNameS::Filename, resource.Filename}});
        return SaveResourceToCacheResult::Failed;
    }
    // The old entry and file go before the write, so a failed write leaves the resource uncached
    // and no old checksum pointing at new bytes.
    Remove(resource, Reason::Resave);
    // Remove above looks only at persistent entries, so a temporary one is forgotten separately.
    // Its file stays until the temporary folder is deleted.
    m_temporary.erase(resource.Filename.Str());
    const SaveResourceToCacheResult result = CacheFiles::Write(PathOf(m_root, EntryOf(resource)), bytes);
    // Listed only once the file is written, so the index does not name a file that could not be
    // saved.
    if (result == SaveResourceToCacheResult::Success) AddEntry(resource);
    return result;
}

void ResourceManagerCache::SetResourceAsTemporary(const ResourceDescription& resource) {
    static constexpr std::string_view kWho = "ResourceManagerCache::SetResourceAsTemporary";
    if (m_temporary.contains(resource.Filename.Str())) {
        return HVLogger::Info(
            fmt::format("{}::resource already is temporary - {}", kWho, resource.ToString()));
    }
    const std::optional<CachedResourceInfo> entry = FindPersistent(resource.Filename);
    if (!entry) {
        return HVLogger::Error(fmt::format(
            "{}::resource can not be set as temporary because it's not cached::ResourceDescription - {}",
            kWho, resource.ToString()));
    }
    // The entry is a copy, so it can still be used for the map and both paths after it has left
    // the index.
    DropEntry(*entry);
    m_temporary[entry->ResourceFilename] = *entry;
    CacheFiles::Move(PathOf(m_root, *entry), PathOf(m_temporaryRoot, *entry));
}

void ResourceManagerCache::SetResourceAsPersistant(const ResourceDescription& resource) {
    static constexpr std::string_view kWho = "ResourceManagerCache::SetResourceAsPersistant";
    if (FindPersistent(resource.Filename)) {
        return HVLogger::Info(
            fmt::format("{}::resource already is persistent - {}", kWho, resource.ToString()));
    }
    // Taking the node out keeps its entry usable for the source path below, though the map no
    // longer has it.
    const auto temporary = m_temporary.extract(resource.Filename.Str());
    if (!temporary) {
        return HVLogger::Error(fmt::format(
            "{}::resource can not be set as persistent because it's not temporary::ResourceDescription - {}",
            kWho, resource.ToString()));
    }
    // The new entry takes its checksum from the given description and not from the temporary
    // entry.
    AddEntry(resource);
    CacheFiles::Move(PathOf(m_temporaryRoot, temporary.mapped()), PathOf(m_root, EntryOf(resource)));
}

// Acts on persistent copies; for another name it does nothing and logs nothing.
void ResourceManagerCache::Remove(const ResourceDescription& resource, Reason reason) {
    if (const std::optional<CachedResourceInfo> entry = FindPersistent(resource.Filename))
        Remove(*entry, reason);
}

void ResourceManagerCache::Remove(const CachedResourceInfo& entry, Reason reason) {
    // Has to come first, since its answer tells which list and which folder the entry belongs to.
    const bool wasPersistent = DropEntry(entry);
    if (!wasPersistent) m_temporary.erase(entry.ResourceFilename);
    LogRemoval("ResourceManagerCache.Remove::Delete cached resource", reason,
               {CEParamNameS::Resource, entry});

    const Path path = PathOf(wasPersistent ? m_root : m_temporaryRoot, entry);
    const ParamsPair file(CEParamNameS::Filename, path.string());
    LogRemoval("ResourceManagerCache.Remove::Delete file", reason, file);
    try {
        // A file that is already gone is no error for remove. If deleting fails, the entry is
        // still gone, so the file is not found by later loads.
        remove(path);
    } catch (const std::system_error&) {
        CacheFiles::CatchException("ResourceManagerCache.Remove::Unable to delete of the resource file",
                                   {{CEParamNameS::Reason, reason}, file});
    }
}

void ResourceManagerCache::Clear() {
    DropAllEntries("Clear", Reason::NoLongerNeeded);
    m_temporary.clear();  // their folder is inside
    CacheFiles::DeleteFolder(m_root, "Clear", "cache directory");
}

void ResourceManagerCache::ClearTemporaryResources() {
    // The index does not list temporary files, so it stays unmodified.
    m_temporary.clear();
    CacheFiles::DeleteFolder(m_temporaryRoot, "ClearTemporaryResources", "temporary cache directory");
}

// Returns a copy, so callers may drop the entry from the index and go on using it.
std::optional<CachedResourceInfo> ResourceManagerCache::FindPersistent(
    std::string_view resourceFilename) const {
    const auto found =
        std::ranges::find(m_index.Resources, resourceFilename, &CachedResourceInfo::ResourceFilename);
    return found == m_index.Resources.end() ? std::nullopt : std::optional(*found);
}

// Does not look for duplicates: SaveResourceToCache removes the name first, and
// SetResourceAsPersistant stops if it is already there.
void ResourceManagerCache::AddEntry(const ResourceDescription& resource) {
    m_index.Resources.push_back(EntryOf(resource));
    m_isModified = true;
}

// Matches by name alone, whatever the checksum, and tells whether something was erased. The flag
// is combined with its old value, so a miss does not hide an earlier change.
bool ResourceManagerCache::DropEntry(const CachedResourceInfo& entry) {
    const bool wasThere = std::erase_if(m_index.Resources, [&](const CachedResourceInfo& other) {
        return other.ResourceFilename == entry.ResourceFilename;
    });
    m_isModified |= wasThere;
    return wasThere;
}

void ResourceManagerCache::DropAllEntries(std::string_view operation, Reason reason) {
    // An empty index is neither logged nor marked as modified.
    if (m_index.Resources.empty()) return;
    HVLogger::Warning(
        fmt::format("ResourceManagerCache.{}::Delete all cached resources (reason={})", operation, reason));
    m_index.Resources.clear();
    m_isModified = true;
}

}  // namespace zarn
