#include "client/battle/combat/ClientWeapons.h"

#include "client/battle/map/BattleMap3DUtils.h"
#include "client/battle/units/ClientUnit.h"
#include "core/geometry/Util3d.h"
#include "platform/scene/FindNearest.h"

namespace zarn::view {

std::vector<const Transform*> AbstractClientWeapon::FindMuzzles(const std::vector<std::string>& names) const {
    const auto complain = [this](std::string_view what) {
        HVLogger::ErrorFmt("{}::{} (sceneObject='{}')", ShortTypeName(), what, Object().Name);
    };
    std::vector<const Transform*> muzzles;
    for (const std::string& name : names) muzzles.push_back(Joint(name));
    if (muzzles.empty()) complain("m_muzzles is empty");
    if (std::erase(muzzles, nullptr)) complain("in m_muzzles has an empty reference");
    return muzzles;
}

Transform* AbstractClientWeapon::Joint(const std::string& name) const {
    const SceneObject* const joint = name.empty() ? nullptr : FindNamed(GetTransform(), name);
    return joint ? &joint->GetTransform() : nullptr;
}

void AbstractClientWeapon::Create() {
    m_states = {};
    m_angle = 0;
    LastShootTick = 0;
    NextMuzzleReset();
}

void AbstractClientWeapon::Initiate(IEntityLivingWeaponOwner& owner, const WeaponType& prototype,
                                    float angle) {
    m_owner = &owner;
    m_prototype = &prototype;
    m_states = ClientWeaponStates::Invisible;
    m_currentMuzzle = nullptr;
    m_angle = angle;
}

void AbstractClientWeapon::OwnerBirth() {
    m_states.Set(ClientWeaponStates::OwnerLiving);
    HVLogger::AssertIsNull(m_target);
    NextMuzzleReset();
}

void AbstractClientWeapon::OwnerKilled() {
    m_states.Clear(ClientWeaponStates::OwnerLiving);
    Targeting(nullptr);
    m_currentMuzzle = nullptr;
}

void AbstractClientWeapon::Destroy() {
    SetEnabled(true);
    OnTargetChanged.Clear();
    Targeting(nullptr);
    m_owner = nullptr;
    m_prototype = nullptr;
    m_states = {};
}

void AbstractClientWeapon::SetAngle(float angle) {
    m_angle = angle;
    m_owner->EventExecutor().Execute(&IWeaponRotatable::ToRotate, Index, angle);
}

void AbstractClientWeapon::Targeting(Victim target) {
    if (target == m_target) return;
    if (m_target && m_target->Hunters()) m_target->Hunters()->HunterUntargeted(*this);
    m_target = std::move(target);
    if (m_target && m_target->Hunters()) m_target->Hunters()->HunterTargeted(*this);
    OnTargetChanged.Raise(*this);
}

const Transform* AbstractClientWeapon::GetNextMuzzle() {
    if (m_muzzles.empty()) return nullptr;
    return m_currentMuzzle = m_muzzles[m_nextMuzzleIndex++ % m_muzzles.size()];
}

void AbstractClientWeapon::NextMuzzleReset() {
    m_currentMuzzle = nullptr;
    m_nextMuzzleIndex = 0;
}

void AbstractClientEnginedWeapon::OnCreated() {
    AbstractClientWeapon::OnCreated();
    m_weaponTransformHorz = Joint(TurretName);
    m_weaponTransformVert = Joint(BarrelName);
    if (m_weaponTransformHorz) m_originalRotationHorz = m_weaponTransformHorz->LocalEulerAngles();
}

void AbstractClientEnginedWeapon::Destroy() {
    AbstractClientWeapon::Destroy();
    if (m_weaponTransformHorz) m_weaponTransformHorz->SetLocalEulerAngles(m_originalRotationHorz);
    m_verticalAngle = 0;
    m_currentRotation.reset();
    m_loweringTime = 0;
}

void AbstractClientEnginedWeapon::OnLateUpdate() {
    if (!m_weaponTransformHorz && !m_weaponTransformVert) return;
    if (States() != ClientWeaponStates::OwnerLiving || !Owner().WeaponEnabled()) return;
    if (m_weaponTransformHorz) UpdateHorzRotation();
    if (m_weaponTransformVert) Target() ? RaiseBarrel() : LowerBarrel();
}

void AbstractClientEnginedWeapon::UpdateHorzRotation() {
    const float turn = Util3d::NormalizeAngle360(Angle() - Owner().Angle());
    m_weaponTransformHorz->SetLocalEulerAngles(m_originalRotationHorz + RotationFactorHorz * turn);
}

void AbstractClientEnginedWeapon::RaiseBarrel() {
    m_verticalAngle = EngineType == ClientWeaponEngineType::Ballistic ? BallisticAngle() : DirectedAngle();
    const float angle = DivideFactor == 0 ? m_verticalAngle : m_verticalAngle / DivideFactor;
    m_currentRotation = m_weaponTransformVert->LocalRotation() *
                        glm::angleAxis(angle * kDegreesToRadians, RotationFactorVert);
    m_weaponTransformVert->SetLocalRotation(*m_currentRotation);
}

void AbstractClientEnginedWeapon::LowerBarrel() {
    constexpr float kAtRest = 0.999999f;
    if (!m_currentRotation) return;
    const auto* const unit = dynamic_cast<const ClientUnit*>(&Owner());
    const bool isOwnerMoving = unit && unit->ProcessState() == ClientUnitProcessState::Moving;
    const Quaternion posed = m_weaponTransformVert->LocalRotation();
    const float likeness = std::abs(glm::dot(*m_currentRotation, posed));
    if (likeness > kAtRest || isOwnerMoving || m_loweringTime > MAX_ROTATION_TIME) {
        m_currentRotation.reset();
        m_loweringTime = 0;
        return;
    }

    const float elapsed = FrameLoop::Current().Delta().count();
    const float left = 2 * std::acos(likeness) * kRadiansToDegrees;
    m_currentRotation = glm::slerp(*m_currentRotation, posed, std::min(1.0f, RotationSpeed * elapsed / left));
    m_weaponTransformVert->SetLocalRotation(*m_currentRotation);
    m_loweringTime += elapsed;
}

/// Of all together, and of no particular length.
Vector3 AbstractClientEnginedWeapon::MuzzleDirection() {
    if (m_muzzles.empty() && !std::exchange(m_hasReportedNoMuzzles, true)) {
        constexpr std::string_view kNone = "WeaponEngineDirectedToTarget.CalculateVerticalAngle::No muzzles";
        HVLogger::Error(
            fmt::format("{} (entityId={}, sceneObject={})", kNone, Owner().Id(), Owner().Object().Name),
            kNone);
    }
    Vector3 direction(m_muzzles.empty() ? kRight : Vector3(0));
    for (const Transform* muzzle : m_muzzles) direction += muzzle->Right();
    return direction;
}

float AbstractClientEnginedWeapon::DirectedAngle() {
    using BattleMap3DUtils::Normalized;
    constexpr float kPointsBackwards = 120;

    const Vector3 muzzles = MuzzleDirection();
    const Vector3 up = Owner().Orientation(),
                  toTarget = Target()->TargetPosition() - m_weaponTransformVert->Position();

    // The target is moved on its level into the plane in which the barrel tilts.
    const Vector3 normal = Normalized(glm::cross(muzzles, up)), level(normal.x, 0, normal.z);
    if (level == Vector3(0)) return 0;
    const Vector3 aim = Normalized(toTarget - level * (glm::dot(normal, toTarget) / glm::dot(level, level)));
    if (aim == Vector3(0)) return 0;

    float angle = std::acos(std::clamp(glm::dot(Normalized(muzzles), aim), -1.0f, 1.0f)) * kRadiansToDegrees;
    if (angle > kPointsBackwards) angle = 180 - angle;
    if (glm::dot(up, toTarget) > 0 && !IsNewTypeRig) angle = -angle;
    return std::clamp(angle, VerticalAngleMin, VerticalAngleMax);
}

float AbstractClientEnginedWeapon::BallisticAngle() const {
    constexpr float kNearest = 3 * 3, kFarthest = 12 * 12;
    const Vector2 offset = Util3d::Vector3To2(Target()->TargetPosition() - Owner().Position());
    const float reach = (glm::dot(offset, offset) - kNearest) / (kFarthest - kNearest);
    return Mix(VerticalAngleMin, VerticalAngleMax, std::clamp(reach, 0.0f, 1.0f));
}

void ClientUnitWeapon::Initiate(IEntityLivingWeaponOwner& owner, const WeaponType& prototype, float angle) {
    AbstractClientEnginedWeapon::Initiate(owner, prototype, angle);
    DisableIfOf(ClientUnitWeaponStateOwnership::SpecialState);
}

}  // namespace zarn::view
