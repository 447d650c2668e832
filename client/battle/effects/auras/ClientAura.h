#pragma once

#include "client/battle/entities/ClientEntity.h"
#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/entities/EntityDictionary.h"
#include "platform/values/Ambient.h"

namespace zarn::inline battle {
struct AuraType;
}

namespace zarn::view {

class ClientAura;

ENUM(AuraOwner, None, Unit, Hero, Building)

using AbstractAuraComponent = AbstractEntityComponent<ClientAura>;

// What the components of an aura can hear of it.
struct IAuraBirth {
    virtual void Birth() = 0;

 protected:
    ~IAuraBirth() = default;
};

struct IAuraDestroy {
    /// One of them has to get rid of it, sooner or later.
    virtual void Destroy(ClientAura& aura) = 0;

 protected:
    ~IAuraDestroy() = default;
};

struct IAuraShown {
    virtual void SetShown(bool shown) = 0;

 protected:
    ~IAuraShown() = default;
};

/// The circle of an aura, around a point or an entity. The fog hides it, and the player can hide those of
/// heroes in the settings.
class ClientAura final : public ClientEntity {
 public:
    /// Its template is 1 wide, and its object is scaled; with this its scalable flash does that instead.
    bool ScaleOnlyByScalableFlashTemplateSettings = false;

    /// From the aura's template, on the ground at that point.
    static ClientAura& CreateAura(const AuraType& auraType, Point2I logicPoint, int radius);
    void Initiate(int id, const AuraType& auraType, Point2I cell, ClientBattleSide& side,
                  IEntityLivingWeaponOwner* target);
    void Free();
    void DestroyTemplate();

    ClientBattleSide& Side() const { return *m_side; }
    const AuraType& Prototype() const { return *m_prototype; }

 private:
    void OnLateUpdate() override;
    void ShowAsFits(const IEntityLivingWeaponOwner* target);
    bool IsFogVisible(const IEntityLivingWeaponOwner* target) const;

    ClientBattleSide* m_side = nullptr;
    const AuraType* m_prototype = nullptr;
    Point2I m_cell;
    AuraOwner m_auraOwner{};
    std::optional<ClientEntityReference> m_target;
    bool m_isShown = true;
    ComponentEventExecutor m_eventExecutor;
};

/// The auras of the battle that is shown.
class BattleAuras : public EntityDictionary<ClientAura>, public Ambient<BattleAuras> {
 public:
    static constexpr const char* AmbientName = "auras";

    /// Does nothing without one of that id: the simulation ends an aura of some heroes that it has never
    /// announced, and announces that of others twice.
    void End(int id) const;
    /// Destroys all at once, also those that are fading.
    void Clear();
};

}  // namespace zarn::view
