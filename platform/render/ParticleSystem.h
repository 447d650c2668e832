#pragma once
#include <random>
#include <vector>

#include "platform/math/Curve.h"
#include "platform/reactive/Event.h"
#include "platform/render/Renderer.h"

namespace zarn {

struct Particle {
    Vector3 Position{0}, Velocity{0};
    float Lifetime = 0, RemainingLifetime = 0;  // seconds
    Vector3 Size{1};
    zarn::Color Color;
    float Rotation = 0;  // radians
};

/// Throws out particles, forwards from its object. They live on game time, seen or not. Its settings can be
/// changed at any time and count for the particles to come.
class ParticleSystem final : public Component {
 public:
    float Duration = 5;  // of one round of emission, in seconds
    bool Loops = true;
    /// Plays whenever its object becomes active.
    bool PlaysOnCreation = true;
    float SimulationSpeed = 1;
    int MaxParticles = 1000;
    /// Whether particles stay behind when the object moves on.
    bool SimulatesInWorld = false;
    /// Whether they are larger and faster by the scale that the object has along x.
    bool ScalesWithObject = false;
    /// They lie level, like marks on the ground, where they would face the camera.
    bool LiesFlat = false;
    /// They are drawn so much nearer to the camera, that they do not vanish in what they come out of.
    float CameraOffset = 0;

    // What a particle begins with.
    float StartDelay = 0, StartLifetime = 5, StartSpeed = 5;
    Vector3 StartSize{1};
    zarn::Color StartColor;
    std::optional<float> StartRotation = 0;  // radians; without one each is turned by chance
    float Variety = 0;                       // the share by which life, speed and size may fall short
    float GravityModifier = 0;
    float Drag = 0;    // how fast they slow down: 1 takes two thirds of the speed in a second
    float Spread = 0;  // 0 throws them straight forwards, 1 in all directions alike

    struct Burst {
        float Time = 0;
        int Count = 0;
    };
    struct {
        bool Enabled = true;
        float Rate = 10;  // particles in a second
        std::vector<Burst> Bursts;
    } Emission;

    /// Particles begin somewhere in a flattened ball around the position.
    struct {
        float Radius = 1;
        Vector3 Position{0}, Scale{1};
    } Shape;

    struct {
        Vector3 Velocity{0};
        float SpeedMultiplier = 1;
    } VelocityOverLifetime;

    /// Both multiply what a particle began with, over the part of its life that has passed.
    std::optional<Gradient> ColorOverLifetime;
    std::optional<AnimationCurve> SizeOverLifetime;

    // With the children, the systems below this object do the same.
    void Play(bool withChildren = true);
    /// Living particles run out.
    void Stop(bool withChildren = true);
    void Clear(bool withChildren = true);

    /// Between Play and Stop, or the end of the duration.
    bool IsPlaying() const { return m_isPlaying || (m_isNew && PlaysOnCreation); }
    /// Whether there are particles, or will be.
    bool IsAlive(bool withChildren = true) const;
    /// Raised once when a system that was playing has neither emission nor particles left.
    Event<> Stopped;

    /// The living particles, to be read and changed.
    NotCopied<std::vector<Particle>> Particles;
    /// From where their positions count: the object, or the world.
    Vector3 ToWorld(Vector3 position) const;

 protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

 private:
    template <class Call>
    void ForEach(bool withChildren, Call call);
    void Emit(float from, float to);
    void EmitOne();

    std::minstd_rand m_random;  // of its own: it must not disturb anybody's
    bool m_isNew = false, m_isPlaying = false, m_isRunning = false;
    float m_time = 0;  // of the play, delay included
    float m_owed = 0;  // parts of particles that the rate has added up to
};

/// A white disc whose edge fades out.
const Texture& SoftDot();

/// Draws the particles of its object: its material's texture, or a soft dot. Every particle system has one.
class ParticleSystemRenderer final : public Renderer {
 public:
    Bounds WorldBounds() const override;
    void Draw(const Camera& camera, DrawList& list) override;
};

}  // namespace zarn
