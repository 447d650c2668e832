#pragma once

#include "client/battle/entities/ComponentEvents.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// The shots that a unit has ready, and that hover around it: the wisps of a dryad.
class ClientUnitBulletPool final : public AbstractUnitComponent {
 public:
    TYPE_NAME("ClientUnitBulletPool")
    static constexpr int kAmountAtBirth = 5;

    void SetAmount(int amount) const;
    void PostInitiate(ClientUnit&) override { SetAmount(kAmountAtBirth); }

    void DataParts(DataFields& data);

 private:
    void OnCopied(const CopyMap& copies) override { copies.Redirect(m_bulletSlots); }

    Live<SceneObject> m_bulletSlots;  // each child is one
};

}  // namespace zarn::view
