#pragma once

#include "client/battle/combat/BulletMagnet.h"
#include "client/battle/entities/ClientEntity.h"
#include "client/battle/entities/ComponentEvents.h"

namespace zarn::view {

/// What the simulation says of a shot's course. Times are milliseconds.
struct BulletCourse {
    Vector3 RawTargetPosition{0}, RawTargetPositionNext{0};
    int Duration = 0;
    int DurationLong = 0;  // of one that flies past
    int DurationNext = 0;  // 0 where there is no next point
    bool OnTarget = false;
};

/// Flies a shot on the game's clock, so that it ends where the simulation lets it explode. It runs from the
/// first Targeting until it has arrived.
class AbstractBulletEngine : public AbstractBulletComponent {
 public:
    void Initiate(ClientBullet& bullet) override;
    void Destroy() override;
    virtual void EngineInitiate(const IEntityLivingWeaponOwner& shooter, Vector3 originalPosition,
                                bool missed);
    void ChainInitiate(const ClientBullet& chainBullet, bool missed);
    virtual void Targeting(IEntityLivingWeaponOwner* target, const BulletCourse& course);
    virtual ExplosionPoint GetExplosionPoint(const IEntityLivingWeaponOwner* hitDynamic) const = 0;

    Vector3 OriginalPosition() const { return m_originalPosition; }
    Vector3 TargetPosition() const { return m_targetPosition; }
    bool Missed() const { return m_missed; }
    const std::optional<EntityInfo>& TargetInfo() const { return m_targetInfo; }

 protected:
    void OnCreated() override { SetEnabled(false); }
    void OnUpdate() final;
    /// Its view goes, and nothing explodes.
    void EndQuietly();
    virtual void Begin(Vector3 originalPosition, bool missed);
    virtual Vector3 CalculateTargetPosition(IEntityLivingWeaponOwner* target, Vector3 point,
                                            bool onTarget) = 0;
    virtual void Fly(int elapsed) = 0;

    int Elapsed() const;
    /// Where the ground ends, the point itself.
    static Vector3 GroundUnder(Vector3 point);
    static ExplosionPoint Downwards(Vector3 point);

    Vector3 m_originalPosition{0}, m_targetPosition{0}, m_rawTargetPosition{0};
    std::int64_t m_startTime = 0;
    int m_duration = 0, m_durationLong = 0;
    bool m_missed = false;
    std::optional<EntityInfo> m_targetInfo;
};

class LinearBulletEngine final : public AbstractBulletEngine {
 public:
    void Targeting(IEntityLivingWeaponOwner* target, const BulletCourse& course) override;
    ExplosionPoint GetExplosionPoint(const IEntityLivingWeaponOwner* hitDynamic) const override;

 private:
    Vector3 CalculateTargetPosition(IEntityLivingWeaponOwner* target, Vector3 point, bool onTarget) override;
    void Fly(int elapsed) override;
};

/// A straight line with a parabola on top.
class AbstractBallisticBulletEngine : public AbstractBulletEngine {
 public:
    void EngineInitiate(const IEntityLivingWeaponOwner& shooter, Vector3 originalPosition,
                        bool missed) override;
    void Targeting(IEntityLivingWeaponOwner* target, const BulletCourse& course) override;

 protected:
    void Begin(Vector3 originalPosition, bool missed) override;
    Vector3 CalculateTargetPosition(IEntityLivingWeaponOwner* target, Vector3 point, bool onTarget) override;
    void Fly(int elapsed) override;

 private:
    Vector3 m_offsetTargetPosition{0};
    float m_gravity = 0, m_ticksToTop = 0;
};

class BallisticBulletEngine final : public AbstractBallisticBulletEngine {
 public:
    ExplosionPoint GetExplosionPoint(const IEntityLivingWeaponOwner* hitDynamic) const override;

 private:
    Vector3 CalculateTargetPosition(IEntityLivingWeaponOwner* target, Vector3 point, bool onTarget) override;
};

/// Comes down from straight above.
class BallisticHighBulletEngine final : public AbstractBallisticBulletEngine {
 public:
    ExplosionPoint GetExplosionPoint(const IEntityLivingWeaponOwner* hitDynamic) const override;

 private:
    Vector3 CalculateTargetPosition(IEntityLivingWeaponOwner* target, Vector3 point, bool onTarget) override;
};

/// For a shot that the simulation aims anew in every tick. Its velocity goes over evenly from each step to
/// the next, so that its way has no corners.
class SelfDirectedBulletEngine final : public AbstractBulletEngine {
 public:
    void Targeting(IEntityLivingWeaponOwner* target, const BulletCourse& course) override;
    ExplosionPoint GetExplosionPoint(const IEntityLivingWeaponOwner* hitDynamic) const override;

 private:
    enum class CurveMode { Clear, Straight, Single, Double };
    /// Velocities are by the tick.
    struct Knot {
        Vector3 Position{0}, Velocity{0};
    };

    void Begin(Vector3 originalPosition, bool missed) override;
    Vector3 CalculateTargetPosition(IEntityLivingWeaponOwner* target, Vector3 point, bool onTarget) override;
    void Fly(int elapsed) override;
    void StartCurve(Knot from, int durationNext);
    void AddNextSegment(int durationNext);
    Knot CurveAt(int elapsed) const;
    std::optional<RayHit> BulletMagnetRaycast(const BulletMagnet& magnet) const;

    CurveMode m_curveMode = CurveMode::Clear;
    std::array<Knot, 3> m_knots;
    std::optional<ClientEntityReference> m_followed;
    bool m_onTarget = false;
    std::optional<float> m_height;  // of the target, when it was last known
};

}  // namespace zarn::view
