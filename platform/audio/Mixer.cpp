/*
 * Turns WAV files into stereo floats and adds up the voices that play. Play puts a voice into the
 * shared list, the other calls change it, and Mix moves each unpaused one on, adds its samples and
 * drops it once it is over. Mix runs on the SDL device's thread when there is one, and from Pass
 * otherwise, so the voices are touched only under m_lock. A voice that is cut short leaves a copy
 * behind in the list, which fades out while the voice itself is already silent.
 */
#include "platform/audio/Mixer.h"

#include <SDL.h>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

// 1/240 at 48000 samples a second: a change from 0 to 1 takes 240 samples, or 5 ms.
constexpr float kSlide = 1 / (0.005f * Sound::kRate);  // of the volume, at each sample
// In frames: 48000 / 20 = 2400, or 50 ms.
constexpr std::int64_t kMoment = Sound::kRate / 20;

// The clamp keeps the last step from overshooting: from 0.5 to 0.501 it adds 0.001, not the full
// 0.0042.
float Toward(float volume, float wanted) { return volume + std::clamp(wanted - volume, -kSlide, kSlide); }

}  // namespace

std::shared_ptr<const Sound> Sound::Load(const std::string& wavFile) {
    SDL_AudioSpec format;
    Uint8* bytes = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV(wavFile.c_str(), &format, &bytes, &size)) {
        throw FormatException("The sound '" + wavFile + "' cannot be read: " + SDL_GetError());
    }
    // Held from here on, so that the bytes are freed when the conversion throws, too.
    const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> data(bytes, &SDL_FreeWAV);
    const std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> converter(
        SDL_NewAudioStream(format.format, format.channels, format.freq, AUDIO_F32SYS, 2, kRate),
        &SDL_FreeAudioStream);
    // The flush hands out what the converter still holds back for resampling; without it the end
    // of the sound would be missing from the count below.
    if (!converter || SDL_AudioStreamPut(converter.get(), bytes, static_cast<int>(size)) < 0 ||
        SDL_AudioStreamFlush(converter.get()) < 0) {
        throw FormatException("The sound '" + wavFile + "' cannot be converted: " + SDL_GetError());
    }
    auto sound = std::make_shared<Sound>();
    // The stream counts bytes: one second is 48000 * 2 * 4 = 384000 of them, or 96000 floats.
    sound->Samples.resize(static_cast<std::size_t>(SDL_AudioStreamAvailable(converter.get())) /
                          sizeof(float));
    SDL_AudioStreamGet(converter.get(), sound->Samples.data(),
                       static_cast<int>(sound->Samples.size() * sizeof(float)));
    return sound;
}

Mixer::~Mixer() {
    // Zero also means that no audio subsystem is held, as OpenDevice gives it back when it fails.
    if (m_device == 0) return;
    // The callback uses this object, so the device has to be closed before the members go.
    SDL_CloseAudioDevice(m_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool Mixer::OpenDevice() {
    if (m_device != 0) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = Sound::kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    // SDL counts in bytes and a pair takes 8, so a buffer of 8192 bytes asks for 1024 pairs.
    wanted.callback = [](void* mixer, Uint8* output, int size) {
        static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<float*>(output),
                                        size / static_cast<int>(2 * sizeof(float)));
    };
    // No changes to the format are allowed, so SDL converts for the hardware and Mix can count on
    // float pairs at kRate.
    m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (m_device == 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    // A device opens paused; the callback starts to run here.
    SDL_PauseAudioDevice(m_device, 0);
    return true;
}

std::shared_ptr<Voice> Mixer::Play(std::shared_ptr<const Sound> sound, Seconds length, bool loops,
                                   bool isPaused) {
    auto voice = std::make_shared<Voice>();
    // The given length counts only where there is no sound: 1.5 seconds become 72000 frames. This
    // has to be read before the sound is moved away below.
    voice->m_length = sound ? sound->FrameCount() : static_cast<std::int64_t>(length.count() * Sound::kRate);
    if (sound && !sound->Samples.empty()) voice->m_sound = std::move(sound);
    voice->m_loops = loops;
    voice->m_isPaused = isPaused;
    if (loops) voice->m_heardLeft = voice->m_heardRight = 0;  // it begins where its last bar still rings on
    const std::scoped_lock lock(m_lock);
    m_voices.push_back(voice);
    return voice;
}

void Mixer::TakeOver(Voice& voice, const Voice& former) {
    const std::scoped_lock lock(m_lock);
    if (voice.m_length == 0) return;
    voice.m_played = former.m_played;
    // After 100000 frames, a new loop of 48000 comes in at frame 4000. The check for zero above
    // keeps this from dividing by it.
    voice.m_position = former.m_played % voice.m_length;
    // Makes the next SetVolume slide up from the zero below, since the voice enters in the middle
    // of a wave.
    voice.m_hasBegun = true;
    voice.m_heardLeft = voice.m_heardRight = 0;
}

void Mixer::SetVolume(Voice& voice, float left, float right) {
    const std::scoped_lock lock(m_lock);
    voice.m_left = left;
    voice.m_right = right;
    // A sound that plays once and has not been mixed yet takes its volume at once, so its first
    // beat is not softened. Others slide there in MixVoice.
    if (voice.m_hasBegun || voice.m_loops) return;
    voice.m_heardLeft = left;
    voice.m_heardRight = right;
}

void Mixer::SetPaused(Voice& voice, bool isPaused) {
    const std::scoped_lock lock(m_lock);
    // The new state is stored in any case, but only a change from running to paused goes on from
    // here.
    if (std::exchange(voice.m_isPaused, isPaused) || !isPaused || voice.m_isOver) return;
    // Copied before the heard volume is set to zero, so that the copy fades from what is heard
    // now; the voice itself slides up from silence when it resumes.
    AddRestOf(voice);
    voice.m_heardLeft = voice.m_heardRight = 0;
}

/// What is still heard of one that is silent from now on.
void Mixer::AddRestOf(const Voice& voice) {
    // Needs m_lock held by the caller. A voice that was never mixed has nothing to fade.
    if (!voice.m_hasBegun) return;
    const auto rest = std::make_shared<Voice>(voice);
    rest->m_isPaused = false;
    // Falls from the fade reached so far: from 1 it takes 240 samples, from 0.5 only 120.
    rest->m_fadeStep = kSlide;
    m_voices.push_back(rest);
}

void Mixer::Stop(Voice& voice, Seconds fade) {
    const std::scoped_lock lock(m_lock);
    if (voice.m_isOver) return;
    // A paused voice goes at once, as Mix passes it over and a fade would never end; SetPaused has
    // already left its rest.
    if (fade <= Seconds(0) || voice.m_isPaused) {
        if (!voice.m_isPaused) AddRestOf(voice);
        voice.m_isOver = true;
        std::erase_if(m_voices, [&voice](const auto& other) { return other.get() == &voice; });
    } else {
        // Half a second gives 1/24000 a sample. The voice is not over until MixVoice has run the
        // fade down.
        voice.m_fadeStep = static_cast<float>(1 / (fade.count() * Sound::kRate));
    }
}

bool Mixer::IsOver(const Voice& voice) const {
    const std::scoped_lock lock(m_lock);
    return voice.m_isOver;
}

bool Mixer::HasJustBegun(const Voice& voice) const {
    const std::scoped_lock lock(m_lock);
    // A voice that fades does not count, which also leaves out the copies from AddRestOf.
    return voice.m_position < kMoment && voice.m_fadeStep == 0;
}

bool Mixer::HasJustBegun(const Sound& sound) const {
    const std::scoped_lock lock(m_lock);
    return std::ranges::any_of(m_voices, [&sound](const auto& voice) {
        return voice->m_sound.get() == &sound && voice->m_position < kMoment && voice->m_fadeStep == 0;
    });
}

void Mixer::Pass(Seconds time) {
    // The device's callback already moves the voices on; they would run too fast with both.
    if (m_device != 0) return;
    m_owed += time;
    // Only whole frames pass: 0.0001 seconds are 4.8, so 4 pass and 0.8 stay owed. The small
    // addition keeps a rounding error from turning 800 into 799.
    const auto count = static_cast<std::int64_t>(m_owed.count() * Sound::kRate + 1e-6);
    m_owed -= Seconds(static_cast<double>(count) / Sound::kRate);
    Mix(nullptr, count);
}

void Mixer::Mix(float* output, std::int64_t count) {
    // MixVoice adds to what is there, so the buffer must start out silent.
    if (output) std::fill_n(output, count * 2, 0.0f);
    const std::scoped_lock lock(m_lock);
    for (const auto& voice : m_voices) {
        if (!voice->m_isPaused) MixVoice(*voice, output, count);
    }
    // Done after the loop, as erasing within it would upset the iteration.
    std::erase_if(m_voices, [](const auto& voice) { return voice->m_isOver; });
    if (output) Limit(output, count);
}

void Mixer::Limit(float* output, std::int64_t count) {
    constexpr float kRecovery = 2.0f / Sound::kRate;
    for (; count > 0; --count, output += 2) {
        const float loudest = std::max({std::abs(output[0]), std::abs(output[1]), 1.0f});
        // Drops at once but recovers slowly: a peak of 2 halves the gain, and the way back to 1
        // takes 12000 samples, a quarter of a second. As loudest is at least 1, the gain never
        // exceeds 1. Both sides share it, which keeps the balance.
        m_headroom = std::min(m_headroom + kRecovery, 1 / loudest);
        output[0] *= m_headroom;
        output[1] *= m_headroom;
    }
}

void Mixer::MixVoice(Voice& voice, float* output, std::int64_t count) {
    voice.m_hasBegun = true;
    while (count > 0 && !voice.m_isOver) {
        // Ends at the loop's end at the latest: at frame 900 of 1000, a count of 300 is split into
        // 100 and 200.
        const std::int64_t part = std::min(count, voice.m_length - voice.m_position);
        const float* samples = voice.m_sound ? voice.m_sound->Samples.data() + voice.m_position * 2 : nullptr;
        for (std::int64_t i = 0; output && samples && i < part; ++i) {
            const float fade = std::max(voice.m_fade - voice.m_fadeStep * static_cast<float>(i), 0.0f);
            voice.m_heardLeft = Toward(voice.m_heardLeft, voice.m_left);
            voice.m_heardRight = Toward(voice.m_heardRight, voice.m_right);
            *output++ += samples[2 * i] * voice.m_heardLeft * fade;
            *output++ += samples[2 * i + 1] * voice.m_heardRight * fade;
        }
        // The fade and the position move on even when nothing is written, so unheard voices end on
        // time.
        voice.m_fade -= voice.m_fadeStep * static_cast<float>(part);
        voice.m_position += part;
        voice.m_played += part;
        count -= part;
        if (voice.m_position >= voice.m_length) {
            voice.m_position = 0;
            // An empty loop must end here, since its parts are 0 and count would never shrink.
            voice.m_isOver = !voice.m_loops || voice.m_length == 0;
        }
        // The margin ends a fade whose rounded steps do not quite add up to 1.
        voice.m_isOver = voice.m_isOver || voice.m_fade <= 1e-5f;
    }
}

}  // namespace zarn
