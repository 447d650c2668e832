// Ready, but the game does not use it yet.
#pragma once
#include <filesystem>
#include <map>
#include <memory>

#include "client/app/resources/builtin/HVResourceUrlLoader.h"

namespace zarn {

HV_EXCEPTION(HVResourceNotLoadedException, HVException, "HVResourceNotLoadedException");

/// Direct: the address gives the file. Version: it gives a list of entries, {"name": {"url": ..., "hash":
/// ...}}.
ENUM(HVResourceDescriptionType, Direct, Version)

/// A settings asset for a resource that comes with the application and can be brought up to date from the web
/// where the installation may be written to, as on a developer's machine.
class HVResourceDescription : public std::enable_shared_from_this<HVResourceDescription> {
 public:
    HVResourceDescriptionType Type = HVResourceDescriptionType::Direct;
    HVResourceData Data;
    void DataParts(DataFields& data);

    /// Unless it is forced, no more often than the data says. Callers share an update that runs, and the
    /// failure of one. Where no address answers, the copies stay as they are.
    Task<> UpdateResource(CancellationToken token, bool force);

    // Without an entry these give the first. One that is missing throws HVResourceNotLoadedException.

    /// The only entry answers to every name.
    std::string GetAsBytesArray(const std::string& entry) const;
    std::string GetAsRawString(const std::string& entry) const;

 private:
    Task<> UpdateResourceInternalAsync(bool force);
    Task<> UpdateEntry(std::string name, std::string url, std::string hash);
    std::filesystem::path Folder() const;
    std::filesystem::path FileOf(const std::string& entry) const;
    std::vector<std::string> StoredEntries() const;

    std::optional<Seconds> m_lastUpdate;
    Task<> m_updateTask;
    std::map<std::string, std::string> m_crc;  // of the entries that were fetched in this run
};

/// Part of a settings asset: either a built-in resource as it is, or one with a description.
struct HVResourceDescriptionWrapper {
    std::string Asset;
    bool Zipped = false;
    /// Its Path and Name lead to the description.
    std::optional<HVResourceData> Remote = {};
    void DataParts(DataFields& data);

    Task<std::string> GetAsBytesAsync(CancellationToken token, std::string entry = "") const;
    Task<std::string> GetAsRawString(CancellationToken token, std::string entry = "") const;

    // Of one with a description.

    /// None, and logged, where it is missing.
    std::shared_ptr<HVResourceDescription> GetResourceDescription() const;
    std::string GetResourceDescriptionResourcesPath() const;
    /// Empty without a path or a name.
    std::string GetResourceDescriptionFullPath() const;

 private:
    Task<std::shared_ptr<HVResourceDescription>> UpdatedDescription(CancellationToken token) const;
};

namespace HVResourceWrappersFactory {

/// That is done while the content is made: the application always throws InvalidOperationException.
[[noreturn]] HVResourceDescriptionWrapper Create(HVResourceDescriptionType type, const HVResourceData& data);

}  // namespace HVResourceWrappersFactory

namespace HVResourcesUtils {

/// The name among the built-in resources: "client/resources/Battles" and "list" give "Battles/list". Empty,
/// and logged, for a path that is not among them.
std::string GetResourcesPathFromFullPath(std::string_view path, std::string_view assetName);

}  // namespace HVResourcesUtils

namespace HVSUtils {

/// Throws CompressionException for what is damaged or too large.
std::string Unzip(std::string_view zippedBytes);

}  // namespace HVSUtils
}  // namespace zarn
