#pragma once

#include <string>
#include <vector>

#include "client/battle/entities/ClientEntity.h"
#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/entities/StateFlags.h"
#include "client/battle/units/ClientUnitStates.h"

namespace zarn::inline battle {
struct WeaponType;
}

namespace zarn::view {

FLAGS(ClientWeaponStates, None = 0, OwnerLiving = 1, WeaponDisabled = 2, Invisible = 4)
ENUM(ClientWeaponEngineType, DirectedToTarget, Ballistic)

/// One weapon of a unit or a building: what it aims at, and where its shots leave the model. A muzzle is a
/// joint, and shoots along its right.
class AbstractClientWeapon : public Component, public IReusable {
 public:
    int Index = 0;  // among its owner's weapons
    std::vector<std::string> MuzzleNames;
    int LastShootTick = 0;

    virtual void Initiate(IEntityLivingWeaponOwner& owner, const WeaponType& prototype, float angle);
    void OwnerBirth();
    void OwnerKilled();
    void Create() override;
    void Destroy() override;

    bool HasOwner() const { return m_owner != nullptr; }
    IEntityLivingWeaponOwner& Owner() const { return *m_owner; }
    const WeaponType& Prototype() const { return *m_prototype; }
    void SetWeaponType(const WeaponType& prototype) { m_prototype = &prototype; }
    ClientWeaponStates States() const { return m_states.Value(); }

    /// Where it points, in the world.
    float Angle() const { return m_angle; }
    void SetAngle(float angle);

    IClientVictimable* Target() const { return m_target.get(); }
    const Victim& TargetVictim() const { return m_target; }
    void Targeting(Victim target);
    Event<AbstractClientWeapon&> OnTargetChanged;

    /// They take turns. A flash takes the next one and its bullet the current one; null without any.
    virtual const Transform* GetNextMuzzle();
    const Transform* CurrentMuzzle() const { return m_currentMuzzle; }
    void NextMuzzleReset();
    virtual bool IsMuzzleRotatedToTarget() const { return false; }

 protected:
    void OnCreated() override { m_muzzles = FindMuzzles(MuzzleNames); }
    /// Null for no name.
    Transform* Joint(const std::string& name) const;
    /// Those that are missing are logged, and so is an empty list.
    std::vector<const Transform*> FindMuzzles(const std::vector<std::string>& names) const;

    StateFlags<ClientWeaponStates> m_states;
    std::vector<const Transform*> m_muzzles;

 private:
    IEntityLivingWeaponOwner* m_owner = nullptr;
    const WeaponType* m_prototype = nullptr;
    float m_angle = 0;
    Victim m_target;
    std::size_t m_nextMuzzleIndex = 0;
    const Transform* m_currentMuzzle = nullptr;
};

/// Turns a turret as it aims, and tilts a barrel to its target on top of what the animation has done to it.
class AbstractClientEnginedWeapon : public AbstractClientWeapon {
 public:
    static constexpr float MAX_ROTATION_TIME = 3;  // seconds in which a barrel may sink back

    std::string TurretName, BarrelName;  // either may be missing
    Vector3 RotationFactorHorz = kUp, RotationFactorVert = kForward;
    ClientWeaponEngineType EngineType{};
    float VerticalAngleMin = -90, VerticalAngleMax = 90, DivideFactor = 1;
    float RotationSpeed = 10000;  // degrees a second
    bool IsNewTypeRig = false;

    float VerticalAngle() const { return m_verticalAngle; }
    void Destroy() override;

 protected:
    void OnCreated() override;
    void OnLateUpdate() override;

 private:
    void UpdateHorzRotation();
    void RaiseBarrel();
    void LowerBarrel();
    Vector3 MuzzleDirection();
    float DirectedAngle();
    float BallisticAngle() const;

    Transform *m_weaponTransformHorz = nullptr, *m_weaponTransformVert = nullptr;
    Vector3 m_originalRotationHorz{0};
    float m_verticalAngle = 0;
    std::optional<Quaternion> m_currentRotation;  // of the barrel, while it is not at rest
    float m_loweringTime = 0;
    bool m_hasReportedNoMuzzles = false;
};

class ClientUnitWeapon : public AbstractClientEnginedWeapon,
                         public IUnitVisable,
                         public IUnitSpecToMode,
                         public IUnitSpecFromMode {
 public:
    ClientUnitWeaponStateOwnership StateOwnership{};

    void Initiate(IEntityLivingWeaponOwner& owner, const WeaponType& prototype, float angle) override;
    void BecameVisible() override { m_states.Clear(ClientWeaponStates::Invisible); }
    void BecameInvisible() override { m_states.Set(ClientWeaponStates::Invisible); }
    void ToSpecMode(int) override { DisableIfOf(ClientUnitWeaponStateOwnership::NormalState); }
    void FromSpecMode(int) override { DisableIfOf(ClientUnitWeaponStateOwnership::SpecialState); }

 private:
    void DisableIfOf(ClientUnitWeaponStateOwnership state) {
        m_states.Set(ClientWeaponStates::WeaponDisabled, StateOwnership == state);
    }
};

class ClientBuildingWeapon final : public AbstractClientEnginedWeapon, public IBuildingVisable {
 public:
    void VisibleChanged(ClientBuildingVisibleState visibleState, bool isCameraVisible) override {
        if (isCameraVisible)
            m_states.Set(ClientWeaponStates::Invisible, visibleState != ClientBuildingVisibleState::Visible);
    }
};

}  // namespace zarn::view
