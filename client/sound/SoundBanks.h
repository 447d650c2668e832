#pragma once
#include <filesystem>
#include <memory>

#include "client/app/config/DeviceSound.h"
#include "client/sound/SoundData.h"
#include "core/tasks/Disposable.h"

namespace zarn {

/// Asks the audio engine for banks. A bank stays until everybody who loaded it has unloaded it.
class AudioEngineAssetCatalogBankLoader {
 public:
    explicit AudioEngineAssetCatalogBankLoader(std::filesystem::path folder) : m_folder(std::move(folder)) {}

    /// A bank that is missing is logged; the others load.
    void LoadBanks(const BankReferences& banks, bool preloadSamples) const;
    Task<> LoadBanksAsync(const BankReferences& banks, bool preloadSamples, CancellationToken token) const;
    void UnloadBanks(const BankReferences& banks) const;

 private:
    std::string FileOf(const std::string& bank) const { return (m_folder / (bank + ".json")).string(); }

    const std::filesystem::path m_folder;
};

/// Holds the banks that every scene needs.
class AudioEngineMasterBanksLoader : public IInitializable, public DisposableWithCts {
 public:
    AudioEngineMasterBanksLoader(BankReferences masterBanksReferences,
                                 std::shared_ptr<AudioEngineAssetCatalogBankLoader> bankLoader)
        : m_masterBanksReferences(std::move(masterBanksReferences)), m_bankLoader(std::move(bankLoader)) {}

    void Initialize() override;
    /// True once the load is over, however it went.
    IReadOnlyReactiveProperty<bool>& AllMasterBanksLoaded() const { return m_allMasterBanksLoaded; }

 private:
    Task<> Load();
    void DisposeInternal() override { m_bankLoader->UnloadBanks(m_masterBanksReferences); }

    const BankReferences m_masterBanksReferences;
    const std::shared_ptr<AudioEngineAssetCatalogBankLoader> m_bankLoader;
    ReactiveProperty<bool> m_allMasterBanksLoaded{false};
};

/// Makes the volumes of effects and music follow the player's settings, also while the banks are loading: the
/// first sounds do not wait for all of them.
class PersistentVCAVolumeController : public IInitializable, public IDisposable {
 public:
    PersistentVCAVolumeController(std::shared_ptr<PersistentDeviceSoundRepository> deviceSound,
                                  std::shared_ptr<AudioEngineVCAPaths> busPaths)
        : m_deviceSound(std::move(deviceSound)), m_busPaths(std::move(busPaths)) {}

    void Initialize() override;
    void Dispose() override { m_subscriptions.Clear(); }

 private:
    void Follow(IReadOnlyReactiveProperty<float>& setting, const std::string& path);

    const std::shared_ptr<PersistentDeviceSoundRepository> m_deviceSound;
    const std::shared_ptr<AudioEngineVCAPaths> m_busPaths;
    CompositeDisposable m_subscriptions;
};

}  // namespace zarn
