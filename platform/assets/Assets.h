#pragma once
#include <any>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

#include "platform/assets/AssetCatalog.h"
#include "platform/assets/AssetHandle.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// Names an asset in a settings asset, and says of which class it is.
template <class T>
struct AssetReference {
    std::string Key;
    friend bool operator==(const AssetReference&, const AssetReference&) = default;
};

/// Assets by their keys and labels, out of all catalogs that are loaded. Nothing is there inside the call
/// that asks for it: the answer comes through the handle, one frame later or more.
class Assets : public Ambient<Assets> {
 public:
    static constexpr const char* AmbientName = "asset system";

    /// Files from the web are kept in the folder.
    explicit Assets(std::filesystem::path cacheFolder) : m_cache(std::move(cacheFolder)) {}
    ~Assets() { m_life.Cancel(); }

    /// Says how a class is made from the bytes of a file. `std::string` gets the bytes themselves.
    template <class T>
    void SetReader(std::function<std::shared_ptr<T>(const AssetLocation&, std::string bytes)> read) {
        m_readers[typeid(T)] = std::move(read);
    }
    /// May change every request to a web server before it is sent.
    void SetRequestHook(std::function<void(HttpRequest&)> hook) { m_cache.BeforeRequest = std::move(hook); }

    /// Makes the file of a delivered asset available and gives its path. It tells its progress from 0 to 1.
    using Delivery =
        std::function<Task<std::string>(std::string address, std::function<void(float)>, CancellationToken)>;
    void SetDelivery(Delivery delivery) { m_delivery = std::move(delivery); }

    /// Is told of every load that fails, with the address or the key of what was wanted.
    using FailureHandler = std::function<void(const std::string& name, const std::exception_ptr& failure)>;
    void SetFailureHandler(FailureHandler handler) { m_onFailure = std::move(handler); }

    /// Adds a catalog, from a web address or a file. It stays in force when its handle is released.
    AssetHandle<AssetCatalog> LoadCatalog(std::string address);
    /// Adds a catalog at once, from a file that comes with the application.
    void AddCatalog(const std::filesystem::path& file);

    /// The assets that have this key or label, in the order of the catalogs.
    std::vector<AssetLocation> Find(std::string_view keyOrLabel) const;

    /// Loads one asset: the first that has the key, or else the label. Several who want it share it.
    template <class T>
    AssetHandle<T> Load(const std::string& key) {
        return AssetHandle<T>(LoadOne(key, typeid(T), &MakeAsset<T>));
    }
    template <class T>
    AssetHandle<T> Load(const AssetReference<T>& reference) {
        return Load<T>(reference.Key);
    }
    /// Loads everything that has the key or label; `each` is called with every asset as it comes.
    template <class T>
    AssetHandle<std::vector<std::shared_ptr<T>>> LoadAll(const std::string& keyOrLabel,
                                                         std::function<void(T&)> each = nullptr) {
        using All = std::vector<std::shared_ptr<T>>;
        const auto all = std::make_shared<All>();
        const auto take = [this, all, each](const AssetLocation& location) {
            all->push_back(std::static_pointer_cast<T>(MakeAsset<T>(*this, location)));
            if (each) each(*all->back());
        };
        return AssetHandle<All>(
            Begin(keyOrLabel, typeid(All), Find(keyOrLabel), take, [all] { return all; }));
    }
    /// Copies a template. Releasing the handle destroys the copy.
    AssetHandle<SceneObject> Copy(const std::string& key, CopyOptions options = {});

    /// What Download would load for these keys and labels, in bytes. An unknown one throws
    /// KeyNotFoundException.
    std::int64_t DownloadSize(const std::vector<std::string>& keysOrLabels) const;
    /// Loads the files without making anything of them.
    AnyAssetHandle Download(const std::vector<std::string>& keysOrLabels);
    /// Deletes the files from the web that no catalog names any more.
    void CleanCache();

 private:
    using Maker = std::shared_ptr<void> (*)(Assets&, const AssetLocation&);
    using Operation = std::shared_ptr<detail::AssetOperation>;

    template <class T>
    static std::shared_ptr<void> MakeAsset(Assets& assets, const AssetLocation& location);
    std::string ReadBytes(const AssetLocation& location) const;
    std::vector<AssetLocation> FindAll(const std::vector<std::string>& keysOrLabels) const;

    /// The first asset with that key, or else with that label; empty when there is none.
    std::vector<AssetLocation> FindOne(const std::string& key) const;

    Operation LoadOne(const std::string& key, std::type_index type, Maker make);
    /// Loads the files, then calls `take` for each location and `finish` for the result. There must be one.
    Operation Begin(const std::string& name, std::type_index type, std::vector<AssetLocation> locations,
                    std::function<void(const AssetLocation&)> take,
                    std::function<std::shared_ptr<void>()> finish);
    Operation NewOperation(std::type_index type) const;
    Task<> Deliver(Operation operation, std::vector<AssetLocation>& locations);
    Task<> LoadFiles(Operation operation, std::vector<AssetLocation> locations);
    Task<std::shared_ptr<void>> LoadIndex(std::string address, CancellationToken life);
    void Add(AssetCatalog catalog);

    AssetCache m_cache;
    Delivery m_delivery;
    FailureHandler m_onFailure;
    std::vector<AssetCatalog> m_catalogs;
    std::map<std::type_index, std::any> m_readers;
    std::map<std::pair<std::string, std::type_index>, std::weak_ptr<detail::AssetOperation>> m_shared;
    CancellationTokenSource m_life;
};

template <class T>
std::shared_ptr<void> Assets::MakeAsset(Assets& assets, const AssetLocation& location) {
    std::shared_ptr<T> asset;
    if constexpr (std::same_as<T, SceneObject>) {
        SceneObject* found = BuiltInResources::Current().LoadTemplate(location.Resource);
        if (found) asset = found->shared_from_this();
    } else if (!location.Resource.empty()) {
        asset = BuiltInResources::Current().Load<T>(location.Resource);
    } else if constexpr (std::same_as<T, std::string>) {
        asset = std::make_shared<std::string>(assets.ReadBytes(location));
    } else {
        using Reader = std::function<std::shared_ptr<T>(const AssetLocation&, std::string)>;
        const auto reader = assets.m_readers.find(typeid(T));
        if (reader == assets.m_readers.end()) {
            throw NotSupportedException("No reader is set for the class of the asset '" + location.Key + "'");
        }
        asset = std::any_cast<const Reader&>(reader->second)(location, assets.ReadBytes(location));
    }
    if (!asset) throw InvalidCastException("The asset '" + location.Key + "' is not of the class asked for");
    return asset;
}

}  // namespace zarn
