/*
 * Controls one playing of an event: an instance starts, stops and pauses its voice in the engine's
 * mixer and works out how loud each ear hears it. The place comes from the instance or the object
 * that it follows, and the ear is the listener that was enabled last. End cuts the instance off
 * from its engine; from then on the calls that give a result answer InstanceInvalid.
 */
#include "platform/audio/AudioEngine.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

std::vector<AudioListener*> g_listeners;

/// Nobody wants to hear a game in the background, least of all during a call.
bool IsPutAway() { return Application::Exists() && Application::Current().IsPaused(); }

}  // namespace

// When the newest listener is disabled, the one enabled before it takes over again.
AudioListener* AudioListener::Current() { return g_listeners.empty() ? nullptr : g_listeners.back(); }
void AudioListener::OnEnabled() { g_listeners.push_back(this); }
void AudioListener::OnDisabled() { std::erase(g_listeners, this); }

// The voice is tested first, as End clears the engine along with it.
bool SoundInstance::IsPlaying() const { return m_voice && !m_engine->m_mixer.IsOver(*m_voice); }

void SoundInstance::SetPosition(Vector3 position) {
    Detach();
    m_position = position;
}

void SoundInstance::Follow(SceneObject& object) {
    if (!object.IsActive())
        throw InvalidOperationException("A sound cannot follow the inactive object '" + object.Name + "'");
    // From now on UpdateNearness overwrites the position with the object's.
    m_followed = &object;
}

AudioResult SoundInstance::SetParameter(std::string_view name, float) {
    if (!m_isValid) return AudioResult::InstanceInvalid;
    return m_event->Parameters.contains(name) ? AudioResult::Ok : AudioResult::ParameterNotFound;
}

AudioResult SoundInstance::SetParameter(std::string_view name, std::string_view label) {
    if (!m_isValid) return AudioResult::InstanceInvalid;
    const auto found = m_event->Parameters.find(name);
    if (found == m_event->Parameters.end()) return AudioResult::ParameterNotFound;
    if (std::ranges::find(found->second, label) == found->second.end()) return AudioResult::LabelNotFound;
    // The exchange stands first so that the label is kept even when the event does not loop. The
    // same label again changes nothing, so the loop is not restarted.
    const bool changesSound =
        std::exchange(m_label, label) != label && m_event->Loops && !m_event->ByLabel.empty();
    if (changesSound && IsPlaying()) {
        // Stop has to come while m_voice is still the old one, which then fades out as the new one
        // slides in.
        Stop(SoundStop::FadeOut);
        const auto former = std::exchange(m_voice, m_engine->Play(*this));
        // Before UpdateVolume, so that the new voice rises from silence to its volume instead of
        // jumping there.
        m_engine->m_mixer.TakeOver(*m_voice, *former);
        UpdateVolume();
    }
    return AudioResult::Ok;
}

AudioResult SoundInstance::Start() {
    if (!m_isValid) return AudioResult::InstanceInvalid;
    Stop(SoundStop::Immediately);
    // Brings m_nearness up to date before the engine is asked for room.
    UpdateNearness();
    // Loops start without asking. A sound that finds no room still answers Ok, but IsPlaying stays
    // false.
    if (!m_event->Loops && !m_engine->MakeRoomFor(*this)) return AudioResult::Ok;
    m_voice = m_engine->Play(*this);
    UpdateVolume();
    return AudioResult::Ok;
}

AudioResult SoundInstance::Stop(SoundStop stop) {
    if (!m_isValid) return AudioResult::InstanceInvalid;
    const Seconds fade = stop == SoundStop::FadeOut ? AudioEngine::kFadeOut : Seconds(0);
    // The voice is kept, so IsPlaying remains true until a fade has run out; without a fade it is
    // false right away.
    if (m_voice) m_engine->m_mixer.Stop(*m_voice, fade);
    return AudioResult::Ok;
}

AudioResult SoundInstance::SetPaused(bool isPaused) {
    if (!m_isValid) return AudioResult::InstanceInvalid;
    m_isPaused = isPaused;
    if (m_voice) m_engine->m_mixer.SetPaused(*m_voice, isPaused);
    return AudioResult::Ok;
}

AudioResult SoundInstance::Release() {
    if (!m_isValid) return AudioResult::InstanceInvalid;
    m_isReleased = true;
    // One that still plays remains valid and is only marked as released.
    if (!IsPlaying()) End();
    return AudioResult::Ok;
}

void SoundInstance::End() {
    // Has to come first, as Stop does nothing once the instance is invalid and needs the engine.
    Stop(SoundStop::Immediately);
    m_voice = nullptr;
    m_engine = nullptr;
    m_isValid = false;
}

// Must not be called after End, which clears the engine.
bool SoundInstance::IsCrowdedOut() const { return m_engine->IsCrowdedOut(*this); }

// Stores the nearness and returns the side, from -1 at the left to 1 at the right. Without a
// range, a listener or a finite position, the sound is near and in the middle.
float SoundInstance::UpdateNearness() {
    if (m_followed) m_position = m_followed->GetTransform().Position();
    float near = 1, side = 0;
    const AudioListener* listener = AudioListener::Current();
    if (m_event->Range > 0 && listener && std::isfinite(m_position.x)) {
        const Transform& ear = listener->GetTransform();
        const Vector3 way = m_position - ear.Position();
        const float distance = glm::length(way);
        // With a range of 20, a distance of 5 gives 0.75, and from 20 on it is silent.
        near = std::clamp(1 - distance / m_event->Range, 0.0f, 1.0f);
        // The share of the way that leads to the right: 3 to the right and 4 ahead give 3 / 5 =
        // 0.6. At the ear itself there is no direction, and no division by zero.
        if (distance > 0) side = glm::dot(way, ear.Right()) / distance;
    }
    m_nearness = near;
    return side;
}

// Needs a voice, so it comes after Play.
void SoundInstance::UpdateVolume() {
    constexpr float kShadow = 0.7f;  // of the head: no ear is deaf to what is at the other side
    const float side = UpdateNearness() * kShadow;
    const float groupVolume = m_event->Group.empty() ? 1 : m_engine->Group(m_event->Group).Volume;
    // Only the volume goes to zero; the voice runs on and is heard further along when it returns.
    const float volume = IsSilenced() || IsPutAway() ? 0 : groupVolume;
    // Only the far ear is turned down: fully to the right, side is 0.7, so the left gets 0.3 and
    // the right stays at 1 rather than 1.7.
    m_engine->m_mixer.SetVolume(*m_voice, volume * m_nearness * std::min(1 - side, 1.0f),
                                volume * m_nearness * std::min(1 + side, 1.0f));
}

}  // namespace zarn
