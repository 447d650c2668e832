#pragma once
#include <filesystem>
#include <functional>
#include <string>

#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(AssetPackStatus, Pending, Retrieving, Available, Failed)
ENUM(AssetPackError, None, PackUnavailable)

struct AssetPack {
    AssetPackStatus Status = AssetPackStatus::Pending;
    AssetPackError Error = AssetPackError::None;
    std::filesystem::path Folder;  // where its files are, once it is available
};

/// The parts of the application that the phone's store delivers by themselves. Here the store is a folder,
/// and each pack a folder in it.
class AssetPacks {
 public:
    explicit AssetPacks(std::filesystem::path store) : m_store(std::move(store)) {}

    /// Ends one frame later or more. The progress goes from 0 to 1.
    Task<AssetPack> Retrieve(std::string name, std::function<void(float)> onProgress,
                             CancellationToken token) const;

 private:
    const std::filesystem::path m_store;
};

}  // namespace zarn
