/*
 * Holds the loaded assets by key and lets go of them when a token is cancelled, the active scene
 * changes, a caller asks or the dispatcher is disposed. These ways all end in ReleaseAsset, which
 * takes the entry out of the map before it touches the callbacks or the handle, so a second
 * release of the same key does nothing.
 */
#include "client/app/assetcatalog/GetAssetOperations.h"

#include "client/app/assetcatalog/ResourceLoadingLogger.h"
#include "platform/scene/Scenes.h"

namespace zarn {

GetAssetOperationsDispatcher::GetAssetOperationsDispatcher() {
    Scenes::Current().ActiveChanged.Add(this, &GetAssetOperationsDispatcher::OnActiveSceneChanged);
}

void GetAssetOperationsDispatcher::Hold(const std::string& key, const AnyAssetHandle& handle,
                                        AssetLifetime lifetime, const CancellationToken& token,
                                        std::function<void()> onCompleted) {
    Held& held = m_operations.emplace(key, Held{handle, lifetime}).first->second;
    // With a token that is cancelled already, the entry goes at once and the completion callback
    // is not registered.
    if (token.IsCancellationRequested()) return ReleaseAsset(key);
    held.Callbacks += handle.OnCompleted(std::move(onCompleted));
    held.Callbacks += token.Register([this, key] { ReleaseAsset(key); });
}

// Taken by value, because callers pass strings that the entry itself owns, such as its map key or
// the copy in its token callback.
void GetAssetOperationsDispatcher::ReleaseAsset(std::string assetKey) {
    auto held = m_operations.extract(assetKey);
    if (!held) return;
    try {
        held.mapped().Callbacks.Dispose();
        held.mapped().Handle.Release();
    } catch (...) {
        LogFailure("GetAssetOperationsDispatcher:: Dispose operation with key complete with exception.",
                   assetKey);
    }
}

void GetAssetOperationsDispatcher::OnActiveSceneChanged(const std::string&, Scene&) {
    std::vector<std::string> ended;
    for (const auto& [key, held] : m_operations) {
        if (held.Lifetime == AssetLifetime::Scene) ended.push_back(key);
    }
    // Releasing erases from the map, which would invalidate the iterator of the loop above.
    for (const std::string& key : ended) ReleaseAsset(key);
}

void GetAssetOperationsDispatcher::Dispose() {
    while (!m_operations.empty()) ReleaseAsset(m_operations.begin()->first);
}

void GetAssetOperationsDispatcher::LogFailure(std::string_view message, std::string_view assetKey) {
    ResourceLoadingLogger::LogException(std::current_exception(), message, assetKey);
}

void ThrowOperationNotValid() {
    static constexpr const char* kMessage = "Operation is not valid. Create new operation.";
    HVLogger::Error(kMessage);
    throw InvalidOperationException(kMessage);
}

}  // namespace zarn
