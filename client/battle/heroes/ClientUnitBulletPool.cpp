#include "client/battle/heroes/ClientUnitBulletPool.h"

#include "client/battle/units/ClientUnit.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<ClientUnitBulletPool> kBulletPool;

}  // namespace

void ClientUnitBulletPool::DataParts(DataFields& data) { data("Slots", m_bulletSlots); }

void ClientUnitBulletPool::SetAmount(int amount) const {
    const Transform& slots = m_bulletSlots->GetTransform();
    if (amount > slots.ChildCount()) {
        return HVLogger::Error(
            "ClientUnitBulletPool.SetAmount::Amount more than slots count, please add more slots",
            {{CEParamNameS::Identifier, std::to_string(m_owner->Id())}});
    }
    for (int slot = 0; slot < slots.ChildCount(); ++slot) slots.Child(slot).Object().SetActive(slot < amount);
}

}  // namespace zarn::view
