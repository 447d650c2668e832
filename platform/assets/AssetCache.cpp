#include "platform/assets/AssetCache.h"

#include "platform/device/Files.h"
#include "platform/values/Digest.h"

namespace zarn {
namespace {

Task<> Store(std::shared_ptr<HttpTransfer> transfer, AssetLocation location, std::filesystem::path path) {
    // The transfer belongs to those who want the file: when they have gone, it is aborted.
    const std::weak_ptr<HttpTransfer> watched = std::exchange(transfer, nullptr);
    const Task<> end = watched.lock()->Wait();
    co_await end;
    const std::shared_ptr<HttpTransfer> done = watched.lock();
    if (!done) throw AbandonedException("Nobody wants the file any more");

    const HttpResponse& response = done->Response();
    AssetCache::CheckLoaded(response, location.Address);
    if (!location.Hash.empty() && Sha256(response.Body) != location.Hash) {
        throw IOException("The file " + location.Address + " is not the one that the catalog names");
    }
    WriteFile(path, response.Body);
}

}  // namespace

HttpRequest AssetCache::RequestFor(std::string address) const {
    constexpr std::int64_t kLargestFile = 256 << 20;
    HttpRequest request{.Url = std::move(address), .LargestAnswer = kLargestFile};
    if (BeforeRequest) BeforeRequest(request);
    return request;
}

void AssetCache::CheckLoaded(const HttpResponse& response, const std::string& address) {
    if (response.IsSuccess()) return;
    throw IOException(fmt::format("Loading {} failed: {} {}{}", address, response.Status, response.Reason,
                                  response.FailureText));
}

std::filesystem::path AssetCache::PathOf(const AssetLocation& location) const {
    return m_folder / Sha256(location.Address + location.Hash);
}

std::string AssetCache::Read(const AssetLocation& location) const {
    std::optional<std::string> bytes = ReadFile(PathOf(location));
    if (!bytes) throw IOException("The file of the asset '" + location.Key + "' is gone");
    return std::move(*bytes);
}

std::shared_ptr<AssetDownload> AssetCache::Download(const AssetLocation& location) {
    const std::filesystem::path path = PathOf(location);
    std::weak_ptr<AssetDownload>& running = m_running[path];
    if (auto download = running.lock(); download && !download->End.IsDone()) return download;

    const auto download = std::make_shared<AssetDownload>();
    download->Size = location.Size;
    download->Transfer = Http::Current().Send(RequestFor(location.Address));
    download->End = Store(download->Transfer, location, path);
    running = download;
    return download;
}

void AssetCache::KeepOnly(const std::vector<AssetLocation>& locations) {
    std::set<std::filesystem::path> kept;
    for (const AssetLocation& location : locations) kept.insert(PathOf(location));
    std::error_code error;
    std::vector<std::filesystem::path> unused;
    for (const auto& file : std::filesystem::directory_iterator(m_folder, error)) {
        if (!kept.contains(file.path())) unused.push_back(file.path());
    }
    for (const auto& path : unused) std::filesystem::remove(path, error);
}

}  // namespace zarn
