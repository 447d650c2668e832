#pragma once

#include <span>
#include <string>

#include "client/battle/entities/ComponentEventExecutor.h"
#include "core/geometry/Points.h"
#include "core/pools/SceneObjectPool.h"
#include "core/scene/ComponentLookup.h"

namespace zarn {
struct Prototype;
}

namespace zarn::view {

class AbstractClientWeapon;
class BulletMagnet;
class ClientBattleSide;
class ClientEntityReference;
class EntityHunterList;
class RendererEffects;

/// What the battle shows of one thing of the simulation. A view comes from a pool, is bound to an id for a
/// while, and then serves another: whoever outlives a call keeps a ClientEntityReference.
class ClientEntity : public Component, public IReusable {
 public:
    static constexpr int NULL_ID = -1;

    int Id() const { return m_id; }
    bool IsLivingEntity() const { return m_id != NULL_ID; }
    ClientEntityReference EntityReference();

    /// Grows with every change that somebody may want to notice.
    int Version() const { return m_version; }
    void IncreaseVersion();

    Vector3 Position() const { return GetTransform().Position(); }
    view::RendererEffects& RendererEffects() const { return *m_rendererEffects; }
    bool IsRendererVisible() const;
    virtual std::string ToString() const;

    void Create() override;
    void Destroy() override { m_id = NULL_ID; }

 protected:
    void SetId(int id) { m_id = id; }

    // Components beside the view. One that is missing is added; where it is strictly required that is an
    // error.
    template <class T>
    T& Required() const {
        return *EngineUtils::CheckedGetComponentOnce<T>(Object(), GetterComponentOption::Required,
                                                        ShortTypeName());
    }
    template <class T>
    T& StrictlyRequired() const {
        return *EngineUtils::CheckedGetComponentOnce<T>(Object(), GetterComponentOption::StrictlyRequired,
                                                        ShortTypeName());
    }

    view::RendererEffects* m_rendererEffects = nullptr;

 private:
    int m_id = NULL_ID, m_version = 0;
};

/// Holds for as long as the view shows the same thing.
class ClientEntityReference {
 public:
    explicit ClientEntityReference(ClientEntity& entity)
        : m_refId(entity.Id()), m_entity(&entity), m_entityClass(entity.ShortTypeName()) {}

    int RefId() const { return m_refId; }
    bool CheckReference() const { return m_entity && m_entity->Id() == m_refId; }
    ClientEntity* TryGetEntity() const { return CheckReference() ? m_entity.Get() : nullptr; }
    /// Throws ObjectDisposedException when it holds no more.
    ClientEntity& Entity() const;
    std::string ToString() const;

 private:
    int m_refId;
    Live<ClientEntity> m_entity;
    std::string_view m_entityClass;
};

/// What is still known of an entity when its view is gone.
struct EntityInfo {
    int Id;
    const zarn::Prototype* Prototype;
};

/// What a weapon can aim at.
class IClientVictimable {
 public:
    virtual ~IClientVictimable() = default;
    virtual Vector3 TargetPosition() const = 0;
    // A point of the ground has neither.
    virtual EntityHunterList* Hunters() { return nullptr; }
    virtual std::optional<view::EntityInfo> EntityInfo() const { return std::nullopt; }
};

using Victim = std::shared_ptr<IClientVictimable>;

class ClientEmptyTarget final : public IClientVictimable {
 public:
    explicit ClientEmptyTarget(Vector3 targetPosition) : m_targetPosition(targetPosition) {}
    Vector3 TargetPosition() const override { return m_targetPosition; }

 private:
    Vector3 m_targetPosition;
};

/// The weapons that aim at an entity, so that all of them let go when it is released.
class EntityHunterList {
 public:
    void HunterTargeted(AbstractClientWeapon& weapon);
    void HunterUntargeted(AbstractClientWeapon& weapon);
    void FreeVictim();

 private:
    std::vector<Live<AbstractClientWeapon>> m_hunters;
    bool m_isBusy = false;
};

/// A unit, a building or a corpse.
class IEntityLivingWeaponOwner : public ClientEntity, public IClientVictimable {
 public:
    virtual ClientBattleSide& Side() const = 0;
    virtual bool IsDead() const = 0;
    /// Whatever the camera does.
    virtual bool IsVisibleForUser() const = 0;
    virtual float Angle() const { return 0; }
    virtual Vector3 Orientation() const { return kUp; }
    virtual bool WeaponEnabled() const { return false; }
    /// One of its weapons has a new target, or none.
    virtual void HunterTargeting(IClientVictimable*) {}

    int DynamicCategory() const { return m_dynamicCategory; }
    int LastDamageTick() const { return m_lastDamageTick; }
    view::BulletMagnet& BulletMagnet() const { return *m_bulletMagnet; }
    ComponentEventExecutor& EventExecutor() { return m_eventExecutor; }

    /// By the index that the simulation gives them; null where the model has none.
    std::span<AbstractClientWeapon* const> Weapons() const { return m_weapons; }
    /// As Weapons; throws for an index that the entity does not have.
    AbstractClientWeapon* Weapon(int index) const;

    Victim AsVictim() { return {shared_from_this(), this}; }
    Vector3 TargetPosition() const override;
    EntityHunterList* Hunters() override { return &m_hunters; }

 protected:
    static constexpr int kNoCategory = -128;

    template <class Action>
    void ForEachWeapon(Action action) const {
        for (AbstractClientWeapon* weapon : m_weapons) {
            if (weapon) std::invoke(action, *weapon);
        }
    }

    int m_dynamicCategory = kNoCategory;
    int m_lastDamageTick = 0;
    std::vector<AbstractClientWeapon*> m_weapons;
    EntityHunterList m_hunters;
    view::BulletMagnet* m_bulletMagnet = nullptr;
    ComponentEventExecutor m_eventExecutor;
};

}  // namespace zarn::view
