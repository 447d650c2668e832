/*
 * Looks for a pack as a folder in the store and answers one frame later at the earliest. A missing
 * pack is told by the status, with the progress left at 0.
 */
#include "platform/device/AssetPacks.h"

#include "platform/tasks/Waits.h"

namespace zarn {

Task<AssetPack> AssetPacks::Retrieve(std::string name, std::function<void(float)> onProgress,
                                     CancellationToken token) const {
    const std::filesystem::path folder = m_store / name;
    onProgress(0);
    co_await NextFrame(token);
    if (!is_directory(folder)) co_return AssetPack{AssetPackStatus::Failed, AssetPackError::PackUnavailable};
    onProgress(1);
    co_return AssetPack{AssetPackStatus::Available, AssetPackError::None, folder};
}

}  // namespace zarn
