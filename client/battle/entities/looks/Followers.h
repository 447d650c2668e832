#pragma once

#include "client/battle/entities/ClientEntity.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// Keeps an effect with an entity. It forgets that when it goes back to its pool.
class TargetFollower : public Component, public IReusable {
 public:
    Vector3 Offset{0};

    virtual void SetTarget(IEntityLivingWeaponOwner* target);
    void Create() override {}
    void Destroy() override { m_entity.reset(); }

 protected:
    std::optional<ClientEntityReference> m_entity;
};

/// At the point where shots hit it, for as long as it is there.
class EntityFollower final : public TargetFollower {
 public:
    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;
};

/// At its feet, or with any other object.
class TransformFollower final : public TargetFollower {
 public:
    bool UpdateRotation = false;
    bool UpdateScale = false;  // it becomes as wide as the target's collider
    float MinScale = 1;
    void DataParts(DataFields& data);

    void SetTarget(IEntityLivingWeaponOwner* target) override;
    void SetTarget(const Transform& target);
    void Destroy() override;

 private:
    void OnLateUpdate() override;

    Live<SceneObject> m_target;
};

/// Stands where another object does.
class PositionOnSubject final : public Component {
 public:
    void DataParts(DataFields& data);
    void SetSubject(const Transform* subject);

 private:
    void OnCopied(const CopyMap& copies) override { copies.Redirect(m_subject); }
    void OnCreated() override { SetEnabled(m_subject.HasReference()); }
    void OnLateUpdate() override;

    Live<SceneObject> m_subject;
};

/// Turns its object to the battle's camera.
class TransformBillboard final : public Component {
 public:
    bool HorizontalOnly = false;
    void DataParts(DataFields& data);

 private:
    void OnUpdate() override;
};

/// A painted shadow, which is turned away from the sun.
class FakeShadow final : public Component {
 public:
    static constexpr const char* TAG_MAIN_LIGHT = "MainLight";

    /// Lays one under something of that size, where the device draws no real ones; else null.
    static FakeShadow* AddIfNeeded(Transform& parent, float width, float height);

    void Initiate();
    void SetActive(bool active) const { Object().SetActive(active); }

 private:
    void OnFirstFrame() override { Initiate(); }
};

}  // namespace zarn::view
