/*
 * Makes particles, moves them each frame and draws them as quads with a soft dot. Three flags
 * steer a system: m_isNew asks for a start at the next update, m_isPlaying lets it emit, and
 * m_isRunning keeps OnUpdate going until the last particle is gone. OnUpdate moves the old
 * particles first, then lets Emit and EmitOne add new ones, then reports the end through Stopped.
 * Positions are kept in the world or in the object's space, as SimulatesInWorld says, and the
 * latter are converted when drawn or measured.
 */
#include "platform/render/ParticleSystem.h"

#include <boost/container/small_vector.hpp>

#include "platform/render/DrawList.h"
#include "platform/render/ParticleLook.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

constexpr Vector3 kGravity{0, -9.81f, 0};

}  // namespace

void ParticleSystem::OnCreated() {
    static unsigned made = 0;
    m_random.seed(++made * 2654435761u);  // so that no two copies look alike
    if (!Object().GetComponent<ParticleSystemRenderer>()) Object().AddComponent<ParticleSystemRenderer>();
}

void ParticleSystem::OnEnabled() {
    // The start waits for the first update, so whoever adds the component can still change its
    // settings or stop it.
    m_isNew = true;
    m_isPlaying = m_isRunning = false;  // a copy may be one of a playing system
}

void ParticleSystem::OnDisabled() {
    m_isPlaying = m_isRunning = false;
    Particles.clear();
}

template <class Call>
void ParticleSystem::ForEach(bool withChildren, Call call) {
    if (!withChildren) return call(*this);
    for (ParticleSystem* system : Object().GetComponentsInChildren<ParticleSystem>(Inactive::Include))
        call(*system);
}

void ParticleSystem::Play(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) {
        system.m_isNew = false;
        if (system.m_isPlaying || !system.IsActiveAndEnabled()) return;
        system.m_isPlaying = system.m_isRunning = true;
        system.m_time = system.m_owed = 0;
    });
}

void ParticleSystem::Stop(bool withChildren) {
    // m_isRunning stays, so particles already in the air go on and run out.
    ForEach(withChildren, [](ParticleSystem& system) { system.m_isPlaying = system.m_isNew = false; });
}

void ParticleSystem::Clear(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) { system.Particles.clear(); });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    bool isAlive = false;
    const_cast<ParticleSystem*>(this)->ForEach(withChildren, [&isAlive](const ParticleSystem& system) {
        isAlive = isAlive || system.IsPlaying() || !system.Particles.empty();
    });
    return isAlive;
}

Vector3 ParticleSystem::ToWorld(Vector3 position) const {
    return SimulatesInWorld ? position : GetTransform().TransformPoint(position);
}

void ParticleSystem::OnUpdate() {
    if (std::exchange(m_isNew, false) && PlaysOnCreation) Play(false);
    if (!m_isRunning) return;
    const float elapsed = static_cast<float>(FrameLoop::Current().Delta().count()) * SimulationSpeed;

    // The exponential makes drag independent of the frame rate: two steps of 0.1 slow a particle
    // as much as one of 0.2.
    const float kept = std::exp(-Drag * elapsed);
    for (Particle& particle : Particles) {
        particle.RemainingLifetime -= elapsed;
        particle.Velocity = particle.Velocity * kept + kGravity * (GravityModifier * elapsed);
        particle.Position += (particle.Velocity + VelocityOverLifetime.Velocity) *
                             (VelocityOverLifetime.SpeedMultiplier * elapsed);
    }
    std::erase_if(Particles, [](const Particle& particle) { return particle.RemainingLifetime <= 0; });

    if (m_isPlaying) {
        // Both count from the end of the delay. With a delay of 0.5 and steps of 0.25, the third
        // step runs from 0 to 0.25.
        const float from = std::exchange(m_time, m_time + elapsed) - StartDelay, to = m_time - StartDelay;
        if (Emission.Enabled && to > 0) Emit(std::max(from, 0.0f), Loops ? to : std::min(to, Duration));
        if (!Loops && to >= Duration) m_isPlaying = false;
    }
    if (!m_isPlaying && Particles.empty()) {
        // Cleared before the handlers run, so one of them may call Play, and the end of a run is
        // reported once.
        m_isRunning = false;
        Stopped.RaiseGuarded("A handler of a stopped particle system failed");
    }
}

void ParticleSystem::Emit(float from, float to) {
    const auto room = [this] { return static_cast<int>(Particles.size()) < MaxParticles; };
    // Fractions are carried over: 2.5 owed gives 2 particles now and leaves 0.5. The limit keeps a
    // long step from owing more than there can be room for.
    m_owed = std::min(m_owed + std::max(to - from, 0.0f) * Emission.Rate, static_cast<float>(MaxParticles));
    for (; m_owed >= 1; --m_owed) {
        // What finds no room is lost, not put off.
        if (room()) EmitOne();
    }
    for (const Burst& burst : Emission.Bursts) {
        // One at the very start belongs to the first step.
        const float round = Loops && Duration > 0 ? std::floor((to - burst.Time) / Duration) * Duration : 0;
        // With a duration of 5, a burst at 1 and a step from 10.9 to 11.1, the round is 10 and the
        // burst comes at 11. Before its first time the round would be -5, which the max turns into
        // 0.
        const float time = burst.Time + std::max(round, 0.0f);
        // A step takes in its end but not its beginning, so a burst on the border of two steps
        // comes once.
        if (time > to || (time <= from && !(from == 0 && time == 0))) continue;
        for (int i = 0; i < burst.Count && room(); ++i) EmitOne();
    }
}

void ParticleSystem::EmitOne() {
    const auto side = [this] {
        return 2 * static_cast<float>(m_random()) / static_cast<float>(m_random.max()) - 1;
    };
    Vector3 inBall;
    // Points in the cube are drawn until one lies in the ball, which spreads them evenly over it.
    do {
        inBall = {side(), side(), side()};
    } while (glm::dot(inBall, inBall) > 1);
    const Vector3 place = Shape.Position + inBall * Shape.Radius * Shape.Scale;
    // With a Variety of 0.2 this lies between 0.8 and 1, drawn anew at each call.
    const auto varied = [&] { return 1 - Variety * std::abs(side()); };
    const float scale = ScalesWithObject ? GetTransform().LossyScale().x : 1;
    const Vector3 velocity = Mix(kForward, inBall, Spread) * StartSpeed * varied();
    const float lifetime = StartLifetime * varied();
    const bool isInWorld = SimulatesInWorld;
    // In the world a particle is placed once and no longer follows its object; otherwise the
    // object's transform turns and scales it later.
    Particles.push_back({.Position = isInWorld ? GetTransform().TransformPoint(place) : place,
                         .Velocity = isInWorld ? GetTransform().Rotation() * velocity * scale : velocity,
                         .Lifetime = lifetime,
                         .RemainingLifetime = lifetime,
                         .Size = StartSize * scale * varied(),
                         .Color = StartColor,
                         .Rotation = StartRotation ? *StartRotation : side() * glm::pi<float>()});
}

Bounds ParticleSystemRenderer::WorldBounds() const {
    const ParticleSystem* system = Object().GetComponent<ParticleSystem>();
    Bounds box{GetTransform().Position(), Vector3(0.5f)};
    if (!system || system->Particles.empty()) return box;
    Vector3 low = system->Particles.front().Position, high = low;
    for (const Particle& particle : system->Particles) {
        low = glm::min(low, particle.Position);
        high = glm::max(high, particle.Position);
    }
    const Bounds around = Bounds::Between(low, high);
    box.Encapsulate(system->SimulatesInWorld ? around : around.Transformed(GetTransform().WorldMatrix()));
    box.Extents += system->Particles.front().Size.x / 2;
    return box;
}

const Texture& SoftDot() {
    static const Texture dot = [] {
        constexpr int kSize = 64;
        const auto picture = std::make_shared<Picture>(kSize, kSize);
        for (int y = 0; y < kSize; ++y) {
            for (int x = 0; x < kSize; ++x) {
                // Pixel centres are mapped to the range from -1 to 1, so the distance is 0 in the
                // middle and 1 at the rim, where the dot is clear.
                const float distance = glm::length((Vector2(x, y) + 0.5f) / (kSize / 2.0f) - 1.0f);
                picture->Row(y)[x] = ToPixel({1, 1, 1, 1 - glm::smoothstep(0.35f, 1.0f, distance)});
            }
        }
        return picture;
    }();
    return dot;
}

void ParticleSystemRenderer::Draw(const Camera& camera, DrawList& list) {
    const ParticleSystem* system = Object().GetComponent<ParticleSystem>();
    if (!system || system->Particles.empty()) return;
    const Vector3 across = system->LiesFlat ? kRight : camera.GetTransform().Right(),
                  along = system->LiesFlat ? kForward : camera.GetTransform().Up();
    const Vector3 eye = camera.GetTransform().Position();
    boost::container::small_vector<DrawList::Corner, 128> corners;
    for (const Particle& particle : system->Particles) {
        const float sine = std::sin(particle.Rotation), cosine = std::cos(particle.Rotation);
        const Vector3 right = across * cosine - along * sine, up = across * sine + along * cosine;
        const ParticleLook look(*system, particle);
        Vector3 middle = system->ToWorld(particle.Position);
        // A positive offset pulls the particle towards the camera.
        if (system->CameraOffset != 0) middle += glm::normalize(eye - middle) * system->CameraOffset;
        const auto corner = [&](float u, float v) -> DrawList::Corner {
            return {middle + right * look.Size.x * (u - 0.5f) + up * look.Size.y * (v - 0.5f),
                    {u, v},
                    look.Color};
        };
        corners.insert(corners.end(), {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
    }
    list.AddQuads(*this, {corners.data(), corners.size()}, SoftDot());
}

}  // namespace zarn
