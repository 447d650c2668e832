#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "platform/assets/AssetCatalog.h"
#include "platform/http/Http.h"

namespace zarn {

/// A file on its way from a web server. Dropping the last reference aborts it.
struct AssetDownload {
    std::int64_t Size = 0;
    std::shared_ptr<HttpTransfer> Transfer;
    Task<> End;

    std::int64_t DownloadedBytes() const { return Transfer->DownloadedBytes(); }
};

/// The files of assets that came from the web, kept in a folder.
class AssetCache {
 public:
    explicit AssetCache(std::filesystem::path folder) : m_folder(std::move(folder)) {}

    /// May change the request for a file before it is sent, for one from another server.
    std::function<void(HttpRequest&)> BeforeRequest;
    HttpRequest RequestFor(std::string address) const;
    /// Throws IOException unless the answer is the file.
    static void CheckLoaded(const HttpResponse& response, const std::string& address);

    bool Has(const AssetLocation& location) const { return std::filesystem::exists(PathOf(location)); }
    std::string Read(const AssetLocation& location) const;
    /// Loads the file; several who want it share one download.
    std::shared_ptr<AssetDownload> Download(const AssetLocation& location);
    /// Deletes all files but those of the locations.
    void KeepOnly(const std::vector<AssetLocation>& locations);

 private:
    std::filesystem::path PathOf(const AssetLocation& location) const;

    std::filesystem::path m_folder;
    std::map<std::filesystem::path, std::weak_ptr<AssetDownload>> m_running;
};

}  // namespace zarn
