/*
 * Turns bank names into files of one folder and asks the audio engine to load or unload them,
 * loads the master banks at the start, and ties two volume groups to the player's settings. The
 * master loader works through the catalog loader and gives the same banks back on disposal.
 */
#include "client/sound/SoundBanks.h"

#include "core/tasks/TaskUtils.h"
#include "platform/audio/AudioEngine.h"

namespace zarn {

void AudioEngineAssetCatalogBankLoader::LoadBanks(const BankReferences& banks, bool preloadSamples) const {
    for (const std::string& bank : banks) {
        // Inside the loop, so that a failure costs one bank. Only ArgumentException is caught;
        // another exception ends the loop and reaches the caller.
        try {
            AudioEngine::Current().LoadBank(FileOf(bank), preloadSamples);
        } catch (const ArgumentException&) {
            HVLogger::Exception(fmt::format("Exception while trying to load bank: {}", bank),
                                std::current_exception());
        }
    }
}

Task<> AudioEngineAssetCatalogBankLoader::LoadBanksAsync(const BankReferences& banks, bool preloadSamples,
                                                         CancellationToken token) const {
    LoadBanks(banks, preloadSamples);
    // Both waits ask the engine as a whole, so banks requested by others prolong them too.
    // Cancelling ends the wait but unloads nothing.
    co_await WaitUntil([] { return AudioEngine::Current().AreAllBanksLoaded(); }, token);
    co_await WaitWhile([] { return AudioEngine::Current().AreSoundsLoading(); }, token);
}

void AudioEngineAssetCatalogBankLoader::UnloadBanks(const BankReferences& banks) const {
    for (const std::string& bank : banks) AudioEngine::Current().UnloadBank(FileOf(bank));
}

void AudioEngineMasterBanksLoader::Initialize() { TaskUtils::HVForget(Load()); }

Task<> AudioEngineMasterBanksLoader::Load() {
    try {
        co_await m_bankLoader->LoadBanksAsync(m_masterBanksReferences, true, Cts.Token());
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception("Exception while loading master banks", std::current_exception());
    }
    // Reached after success, cancellation and failure alike; otherwise whoever waits for the flag
    // could wait forever.
    m_allMasterBanksLoaded.SetValueAndForceNotify(true);
}

void PersistentVCAVolumeController::Initialize() {
    Follow(m_deviceSound->MusicVolume, m_busPaths->MusicVCA);
    Follow(m_deviceSound->SoundVolume, m_busPaths->SFXVca);
}

void PersistentVCAVolumeController::Follow(IReadOnlyReactiveProperty<float>& setting,
                                           const std::string& path) {
    // The path is captured by value because the subscription outlives this call.
    m_subscriptions +=
        setting.Subscribe([path](float volume) { AudioEngine::Current().Group(path).Volume = volume; });
}

}  // namespace zarn
