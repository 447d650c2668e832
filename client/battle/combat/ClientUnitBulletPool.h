#pragma once

#include "client/battle/entities/ComponentEvents.h"

namespace zarn {
class DataFields;
}

namespace zarn::inline battle {
struct WeaponType;
}

namespace zarn::view {

/// The shots that hover around a unit before it fires them.
class ClientUnitBulletPool final : public AbstractUnitComponent {
 public:
    void DataParts(DataFields& data);

    int WeaponIndex() const { return m_weaponIndex; }
    int Amount() const;
    void SetAmount(int amount);
    /// The one of the last slot, which it still hangs on; null, and an error in the log, where there is none.
    SceneObject* TakeBullet();
    /// Into the first free slot.
    void PutBullet(SceneObject& bullet);

    void PostInitiate(ClientUnit& unit) override;
    void Destroy() override;

 private:
    struct BulletSlot {
        Live<SceneObject> Slot, Bullet;
    };

    void OnCopied(const CopyMap& copies) override;
    void Complain(const char* message) const;

    int m_weaponIndex = 0;
    const WeaponType* m_weaponType = nullptr;
    std::vector<BulletSlot> m_bulletSlots;
};

}  // namespace zarn::view
