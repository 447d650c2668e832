#pragma once
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/tasks/Clock.h"

namespace zarn {

/// Sound data as it is played: pairs of left and right, kRate of them in a second.
struct Sound {
    static constexpr int kRate = 48000;
    std::vector<float> Samples;
    /// The length of one that has no samples, as nobody can hear it.
    std::int64_t SilentFrames = 0;

    std::int64_t FrameCount() const { return Samples.empty() ? SilentFrames : std::ssize(Samples) / 2; }
    /// Throws when the file is none.
    static std::shared_ptr<const Sound> Load(const std::string& wavFile);
};

/// One sound on its way. Only the mixer looks inside.
class Voice {
    friend class Mixer;
    std::shared_ptr<const Sound> m_sound;                     // none: silence of that length
    std::int64_t m_length = 0, m_position = 0, m_played = 0;  // in its loop; in all
    float m_left = 1, m_right = 1;                            // as it was set
    float m_heardLeft = 1, m_heardRight = 1;                  // on the way there
    float m_fade = 1, m_fadeStep = 0;
    bool m_loops = false, m_hasBegun = false, m_isPaused = false, m_isOver = false;
};

/// Adds up what is playing. Nothing breaks off within a wave, which would crack: it takes a moment to fall
/// silent, and to be louder or softer. The sound device asks for it on a thread of its own; without one the
/// sounds go on as time passes.
class Mixer {
 public:
    Mixer() = default;
    ~Mixer();
    Mixer(const Mixer&) = delete;

    /// False when there is no device; the mixer stays silent then.
    bool OpenDevice();

    std::shared_ptr<Voice> Play(std::shared_ptr<const Sound> sound, Seconds length, bool loops,
                                bool isPaused);
    /// Loops that follow each other keep the beat: the new one comes in where it would be, had it played all
    /// along.
    void TakeOver(Voice& voice, const Voice& former);
    void SetVolume(Voice& voice, float left, float right);
    void SetPaused(Voice& voice, bool isPaused);
    void Stop(Voice& voice, Seconds fade);
    bool IsOver(const Voice& voice) const;
    /// At about this moment.
    bool HasJustBegun(const Voice& voice) const;
    /// Whether that is true of a voice that plays it.
    bool HasJustBegun(const Sound& sound) const;

    /// Lets time pass where no device does.
    void Pass(Seconds time);
    /// Fills `output` with that many pairs of samples; null lets them pass unheard.
    void Mix(float* output, std::int64_t count);

 private:
    void AddRestOf(const Voice& voice);
    static void MixVoice(Voice& voice, float* output, std::int64_t count);
    void Limit(float* output, std::int64_t count);

    mutable std::mutex m_lock;
    std::vector<std::shared_ptr<Voice>> m_voices;
    std::uint32_t m_device = 0;
    float m_headroom = 1;  // turns everything down while the sum would clip
    Seconds m_owed{0};     // less than a sample
};

}  // namespace zarn
