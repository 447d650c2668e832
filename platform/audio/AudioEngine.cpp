#include "platform/audio/AudioEngine.h"

#include <filesystem>
#include <tuple>

#include "platform/audio/Synthesizer.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {
namespace {

template <class T>
bool IsReady(const std::future<T>& result) {
    return result.valid() && result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace

AudioEngine::AudioEngine(Output output) : m_output(output) {
    m_step = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { Update(); });
}

AudioEngine::~AudioEngine() {
    for (const auto& instance : m_instances) instance->End();
}

void AudioEngine::LoadBank(const std::string& file, bool preloadsSounds) {
    if (!std::filesystem::is_regular_file(file))
        throw ArgumentException("There is no sound bank '" + file + "'");
    Bank& bank = m_banks[file];
    if (bank.Loads++ > 0) return;
    bank.Preloads = preloadsSounds;
    bank.Reading = std::async(std::launch::async, &SoundBank::Load, file);
}

void AudioEngine::UnloadBank(const std::string& file) {
    const auto found = m_banks.find(file);
    if (found == m_banks.end() || --found->second.Loads > 0) return;
    for (const auto& instance : m_instances) {
        if (BankOf(instance->Event()) == &found->second) instance->End();
    }
    m_banks.erase(found);
}

bool AudioEngine::AreAllBanksLoaded() const {
    return std::ranges::none_of(m_banks, [](const auto& bank) { return bank.second.Reading.valid(); });
}

bool AudioEngine::AreSoundsLoading() const {
    return std::ranges::any_of(m_banks, [](const auto& entry) {
        const Bank& bank = entry.second;
        return bank.Loading.valid() || (bank.Preloads && bank.Reading.valid());
    });
}

AudioEngine::LoadedSounds AudioEngine::LoadSounds(const SoundBank& bank,
                                                  const std::vector<std::string>& files, Output output) {
    LoadedSounds loaded;
    for (const std::string& file : files) {
        std::shared_ptr<const Sound>& sound = loaded.Files[file];
        try {
            const auto recipe = bank.Recipes.find(file);
            if (sound) continue;
            sound = recipe == bank.Recipes.end() ? Sound::Load(file)
                    : output == Output::Device   ? recipe->second->Render()
                                                 : recipe->second->RenderSilence();
        } catch (...) {
            loaded.Failures.push_back(std::current_exception());
        }
    }
    return loaded;
}

void AudioEngine::Collect(Bank& bank) {
    if (IsReady(bank.Reading)) {
        Guarded("A sound bank cannot be loaded", [&bank] { bank.Content = bank.Reading.get(); });
        if (bank.Preloads)
            bank.Loading =
                std::async(std::launch::async, &LoadSounds, bank.Content, bank.Content.Files(), m_output);
    }
    if (IsReady(bank.Loading)) {
        LoadedSounds loaded = bank.Loading.get();
        bank.Files.merge(loaded.Files);
        for (const auto& failure : loaded.Failures) ReportFailure(failure, "A sound cannot be loaded");
    }
}

void AudioEngine::Update() {
    for (auto& [file, bank] : m_banks) Collect(bank);
    m_mixer.Pass(FrameLoop::Current().Delta(FrameClock::Unscaled));
    std::erase_if(m_instances, [](const SoundInstanceRef& instance) {
        if (instance->IsPlaying()) return false;
        if (instance->m_isReleased) instance->End();
        return !instance->IsValid() || instance.use_count() == 1;
    });
    for (const SoundInstanceRef& instance : m_instances) {
        if (instance->IsPlaying()) instance->UpdateVolume();
    }
}

std::shared_ptr<const SoundEvent> AudioEngine::Find(std::string_view pathOrId) const {
    for (const auto& [file, bank] : m_banks) {
        for (const auto& event : bank.Content.Events) {
            if (event->Path == pathOrId || event->Id == pathOrId) return event;
        }
    }
    return nullptr;
}

AudioEngine::Bank* AudioEngine::BankOf(const SoundEvent& event) {
    for (auto& [file, bank] : m_banks) {
        const auto isIt = [&event](const auto& other) { return other.get() == &event; };
        if (std::ranges::any_of(bank.Content.Events, isIt)) return &bank;
    }
    return nullptr;
}

std::shared_ptr<const Sound> AudioEngine::SoundOf(Bank& bank, const std::string& file) {
    if (!bank.Files.contains(file)) {
        LoadedSounds loaded = LoadSounds(bank.Content, {file}, m_output);
        bank.Files.merge(loaded.Files);
        for (const auto& failure : loaded.Failures) ReportFailure(failure, "A sound cannot be loaded");
    }
    return bank.Files[file];
}

std::shared_ptr<const Sound> AudioEngine::FindSound(std::string_view key) {
    for (auto& [file, bank] : m_banks) {
        const auto found = bank.Content.Sounds.find(key);
        if (found != bank.Content.Sounds.end()) return SoundOf(bank, found->second);
    }
    return nullptr;
}

std::shared_ptr<const Sound> AudioEngine::NextSoundOf(const SoundEvent& event) {
    Bank* bank = BankOf(event);
    if (!bank || event.Sounds.empty()) return nullptr;
    return SoundOf(*bank, event.Sounds[m_plays[event.Path]++ % event.Sounds.size()]);
}

bool AudioEngine::IsLoaded(const SoundEvent& event) {
    const Bank* const bank = BankOf(event);
    return bank && std::ranges::all_of(
                       event.Sounds, [bank](const std::string& file) { return bank->Files.contains(file); });
}

Seconds AudioEngine::LengthOf(const SoundEvent& event) {
    Bank* bank = BankOf(event);
    const auto sound = bank && !event.Sounds.empty() ? SoundOf(*bank, event.Sounds.front()) : nullptr;
    return sound ? Seconds(static_cast<double>(sound->FrameCount()) / Sound::kRate) : event.Length;
}

SoundInstanceRef AudioEngine::Create(std::shared_ptr<const SoundEvent> event) {
    if (!event || !BankOf(*event)) throw ArgumentException("No loaded bank has the sound event");
    m_instances.push_back(SoundInstanceRef(new SoundInstance(*this, std::move(event))));
    return m_instances.back();
}

std::vector<std::string> AudioEngine::Playing() const {
    std::vector<std::string> paths;
    for (const auto& instance : m_instances) {
        if (instance->IsPlaying() && !instance->m_isPaused && !instance->IsSilenced())
            paths.push_back(instance->Event().Path);
    }
    return paths;
}

bool AudioEngine::IsCrowdedOut(const SoundInstance& loop) const {
    const int most = loop.Event().Most;
    const auto goesFirst = [&loop](const SoundInstance* other) {
        return std::tuple(other->m_nearness, other) > std::tuple(loop.m_nearness, &loop);
    };
    return most > 0 && !loop.m_isReleased && std::ranges::count_if(HeardBeside(loop), goesFirst) >= most;
}

/// Of a volley from one place, each further shot would only be louder, and take the place of one elsewhere.
bool AudioEngine::IsOneWith(const SoundInstance& former, const SoundInstance& sound) const {
    constexpr float kSamePlace = 0.5f;
    return sound.Event().Range > 0 && former.m_label == sound.m_label &&
           glm::distance(former.m_position, sound.m_position) < kSamePlace &&
           m_mixer.HasJustBegun(*former.m_voice);
}

bool AudioEngine::MakeRoomFor(const SoundInstance& sound) const {
    const int most = sound.Event().Most;
    const std::vector<SoundInstance*> others = HeardBeside(sound);
    if (std::ranges::any_of(others, [&](const SoundInstance* other) { return IsOneWith(*other, sound); }))
        return false;
    if (most == 0 || std::ssize(others) < most) return true;
    SoundInstance& farthest = **std::ranges::min_element(others, {}, &SoundInstance::m_nearness);
    // In a throng they would only cut each other short.
    if (sound.m_nearness < 2 * farthest.m_nearness) return false;
    farthest.Stop(SoundStop::FadeOut);
    farthest.m_voice = nullptr;  // it fades out on its own
    return true;
}

std::vector<SoundInstance*> AudioEngine::HeardBeside(const SoundInstance& sound) const {
    std::vector<SoundInstance*> others;
    for (const SoundInstanceRef& other : m_instances) {
        const bool isEnding = other->Event().Loops && other->m_isReleased;
        if (&other->Event() == &sound.Event() && other.get() != &sound && other->m_nearness > 0 &&
            other->IsPlaying() && !isEnding)
            others.push_back(other.get());
    }
    return others;
}

std::shared_ptr<Voice> AudioEngine::Play(const SoundInstance& instance) {
    const SoundEvent& event = instance.Event();
    const auto label = event.ByLabel.find(instance.m_label);
    const auto chosen = label == event.ByLabel.end() ? nullptr : Find(label->second);
    auto sound = instance.SoundSource ? instance.SoundSource() : NextSoundOf(chosen ? *chosen : event);
    if (sound && m_output == Output::Device && !std::exchange(m_hasTriedDevice, true)) m_mixer.OpenDevice();
    // Several of a kind at once, as when a presentation is skipped, would only be louder than one.
    if (sound && event.Range == 0 && !event.Loops && m_mixer.HasJustBegun(*sound))
        sound = std::make_shared<Sound>(Sound{.SilentFrames = sound->FrameCount()});
    return m_mixer.Play(std::move(sound), event.Length, event.Loops, instance.m_isPaused);
}

}  // namespace zarn
