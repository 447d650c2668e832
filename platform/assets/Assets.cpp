#include "platform/assets/Assets.h"

#include <set>

#include "platform/device/Files.h"

namespace zarn {
namespace {

/// Lets the operation end as the work does.
void Run(std::shared_ptr<detail::AssetOperation> operation, Task<std::shared_ptr<void>> work,
         std::string name, Assets::FailureHandler onFailure) {
    Forget([](std::shared_ptr<detail::AssetOperation> ending, Task<std::shared_ptr<void>> running,
              std::string wanted, Assets::FailureHandler report) -> Task<> {
        std::exception_ptr failure;
        try {
            ending->Result = co_await std::move(running);
        } catch (...) {
            failure = std::current_exception();
        }
        if (failure && report && !ending->Life.IsCancellationRequested()) report(wanted, failure);
        ending->Finish(failure ? AssetStatus::Failed : AssetStatus::Succeeded, failure);
    }(std::move(operation), std::move(work), std::move(name), std::move(onFailure)));
}

}  // namespace

std::vector<AssetLocation> Assets::Find(std::string_view keyOrLabel) const {
    std::vector<AssetLocation> found;
    for (const AssetCatalog& catalog : m_catalogs) {
        for (const AssetLocation& location : catalog.Assets) {
            if (location.Answers(keyOrLabel)) found.push_back(location);
        }
    }
    return found;
}

std::vector<AssetLocation> Assets::FindOne(const std::string& key) const {
    const std::vector<AssetLocation> found = Find(key);
    if (found.empty()) return {};
    const auto exact = std::ranges::find(found, key, &AssetLocation::Key);
    return {exact == found.end() ? found.front() : *exact};
}

std::vector<AssetLocation> Assets::FindAll(const std::vector<std::string>& keysOrLabels) const {
    std::vector<AssetLocation> all;
    std::set<std::string> addresses;
    for (const std::string& key : keysOrLabels) {
        const std::vector<AssetLocation> found = Find(key);
        if (found.empty()) throw KeyNotFoundException("There is no asset '" + key + "'");
        for (const AssetLocation& location : found) {
            if (addresses.insert(location.Address).second) all.push_back(location);
        }
    }
    return all;
}

std::string Assets::ReadBytes(const AssetLocation& location) const {
    if (location.IsRemote()) return m_cache.Read(location);
    std::optional<std::string> bytes = ReadFile(location.Address);
    if (!bytes) throw IOException("The file of the asset '" + location.Key + "' is missing");
    return std::move(*bytes);
}

void Assets::Add(AssetCatalog catalog) {
    const auto known = std::ranges::find(m_catalogs, catalog.Address, &AssetCatalog::Address);
    if (known == m_catalogs.end()) {
        m_catalogs.push_back(std::move(catalog));
    } else {
        *known = std::move(catalog);
    }
}

void Assets::AddCatalog(const std::filesystem::path& file) {
    const std::optional<std::string> index = ReadFile(file);
    if (!index) throw IOException("There is no asset catalog " + file.string());
    Add(AssetCatalog::Parse(file.string(), *index));
}

AssetHandle<AssetCatalog> Assets::LoadCatalog(std::string address) {
    const Operation operation = NewOperation(typeid(AssetCatalog));
    Run(operation, LoadIndex(address, operation->Life.Token()), address, m_onFailure);
    return AssetHandle<AssetCatalog>(operation);
}

Task<std::shared_ptr<void>> Assets::LoadIndex(std::string address, CancellationToken life) {
    co_await NextFrame(life);
    if (!AssetLocation::IsWebAddress(address)) {
        AddCatalog(address);
    } else {
        const HttpResponse response = co_await Http::Current().Fetch(m_cache.RequestFor(address), life);
        AssetCache::CheckLoaded(response, address);
        Add(AssetCatalog::Parse(address, response.Body));
    }
    co_return std::make_shared<AssetCatalog>(*std::ranges::find(m_catalogs, address, &AssetCatalog::Address));
}

Assets::Operation Assets::NewOperation(std::type_index type) const {
    const auto operation = std::make_shared<detail::AssetOperation>(type);
    operation->Life = CancellationTokenSource::LinkedTo({m_life.Token()});
    return operation;
}

Assets::Operation Assets::Begin(const std::string& name, std::type_index type,
                                std::vector<AssetLocation> locations,
                                std::function<void(const AssetLocation&)> take,
                                std::function<std::shared_ptr<void>()> finish) {
    const auto work = [](Assets& assets, Operation operation, std::vector<AssetLocation> from,
                         std::function<void(const AssetLocation&)> one,
                         std::function<std::shared_ptr<void>()> end) -> Task<std::shared_ptr<void>> {
        co_await NextFrame(operation->Life.Token());
        if (from.empty()) throw KeyNotFoundException("There is no asset with this key");
        co_await assets.Deliver(operation, from);
        co_await assets.LoadFiles(operation, from);
        for (const AssetLocation& location : from) one(location);
        co_return end();
    };
    const Operation operation = NewOperation(type);
    Run(operation, work(*this, operation, std::move(locations), std::move(take), std::move(finish)), name,
        m_onFailure);
    return operation;
}

Task<> Assets::Deliver(Operation operation, std::vector<AssetLocation>& locations) {
    for (AssetLocation& location : locations) {
        if (!location.IsDelivered) continue;
        if (!m_delivery) throw NotSupportedException("Nobody delivers the asset '" + location.Key + "'");
        const auto onProgress = [&operation](float progress) { operation->DeliveryProgress = progress; };
        location.Address = co_await m_delivery(location.Address, onProgress, operation->Life.Token());
    }
}

Task<> Assets::LoadFiles(Operation operation, std::vector<AssetLocation> locations) {
    for (const AssetLocation& location : locations) {
        if (location.IsRemote() && !m_cache.Has(location)) {
            operation->Downloads.push_back(m_cache.Download(location));
        }
    }
    const CancellationToken life = operation->Life.Token();
    for (std::size_t i = 0; i < operation->Downloads.size(); ++i) {
        const Task<> end = operation->Downloads[i]->End;
        co_await WithCancellation(end, life);
    }
}

Assets::Operation Assets::LoadOne(const std::string& key, std::type_index type, Maker make) {
    std::weak_ptr<detail::AssetOperation>& shared = m_shared[{key, type}];
    if (const Operation known = shared.lock();
        known && known->References > 0 && known->Status != AssetStatus::Failed) {
        ++known->References;
        return known;
    }
    const auto asset = std::make_shared<std::shared_ptr<void>>();
    const Operation operation = Begin(
        key, type, FindOne(key),
        [this, make, asset](const AssetLocation& location) { *asset = make(*this, location); },
        [asset] { return std::exchange(*asset, nullptr); });
    shared = operation;
    return operation;
}

AssetHandle<SceneObject> Assets::Copy(const std::string& key, CopyOptions options) {
    const auto copy = std::make_shared<Live<SceneObject>>();
    const Live<SceneObject> parent = options.Parent ? &options.Parent->Object() : nullptr;
    const auto take = [this, copy, parent, options](const AssetLocation& location) {
        if (parent.HasReference() && !parent) throw InvalidOperationException("The parent is destroyed");
        const auto original = std::static_pointer_cast<SceneObject>(MakeAsset<SceneObject>(*this, location));
        *copy = &SceneObject::Copy(*original, options);
    };
    const Operation operation =
        Begin(key, typeid(SceneObject), FindOne(key), take, [copy] { return (*copy)->shared_from_this(); });
    operation->Undo = [copy] {
        if (*copy) (*copy)->Destroy();
    };
    return AssetHandle<SceneObject>(operation);
}

std::int64_t Assets::DownloadSize(const std::vector<std::string>& keysOrLabels) const {
    std::int64_t size = 0;
    for (const AssetLocation& location : FindAll(keysOrLabels)) {
        if (location.IsRemote() && !m_cache.Has(location)) size += location.Size;
    }
    return size;
}

AnyAssetHandle Assets::Download(const std::vector<std::string>& keysOrLabels) {
    const std::string name = keysOrLabels.empty() ? "" : keysOrLabels.front();
    return AnyAssetHandle(Begin(
        name, typeid(void), FindAll(keysOrLabels), [](const AssetLocation&) {}, [] { return nullptr; }));
}

void Assets::CleanCache() {
    std::vector<AssetLocation> named;
    for (const AssetCatalog& catalog : m_catalogs) {
        named.insert(named.end(), catalog.Assets.begin(), catalog.Assets.end());
    }
    m_cache.KeepOnly(named);
}

}  // namespace zarn
