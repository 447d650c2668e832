#include "client/battle/combat/ClientUnitBulletPool.h"

#include "client/battle/combat/ClientBullet.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/entry/scene/BattleTemplateLoader.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/units/ClientUnit.h"
#include "client/gui/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/pools/SceneObjectPoolController.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

namespace {

const TemplateClass<ClientUnitBulletPool> kClientUnitBulletPool;

}  // namespace

void ClientUnitBulletPool::DataParts(DataFields& data) {
    data("Weapon", m_weaponIndex);
    std::vector<Live<SceneObject>> slots;
    data("Slots", slots);
    for (const Live<SceneObject>& slot : slots) m_bulletSlots.push_back({slot, nullptr});
}

void ClientUnitBulletPool::OnCopied(const CopyMap& copies) {
    for (BulletSlot& slot : m_bulletSlots) copies.Redirect(slot.Slot);
}

void ClientUnitBulletPool::Complain(const char* message) const {
    HVLogger::Error(message, {{CEParamNameS::Identifier, std::to_string(m_owner->Id())},
                              {CEParamNameI::Index, m_weaponIndex}});
}

void ClientUnitBulletPool::PostInitiate(ClientUnit& unit) {
    constexpr int kFirstAmount = 5;
    const AbstractClientWeapon* const weapon =
        m_weaponIndex < std::ssize(unit.Weapons()) ? unit.Weapon(m_weaponIndex) : nullptr;
    m_weaponType = weapon ? &weapon->Prototype() : nullptr;
    weapon ? SetAmount(kFirstAmount) : Complain("BasicBulletPool.Initiate::Weapon not found by weaponIndex");
}

int ClientUnitBulletPool::Amount() const {
    return std::ranges::count_if(m_bulletSlots, [](const BulletSlot& slot) { return bool(slot.Bullet); });
}

void ClientUnitBulletPool::SetAmount(int amount) {
    if (amount > std::ssize(m_bulletSlots))
        return Complain(
            "ClientUnitBulletPool.SetAmount::Amount more than slots count, please add more slots");
    SceneObjectPoolController& pool = *ClientBattleContext::PoolController;
    while (Amount() > std::max(amount, 0)) pool.DestroyWithoutPool(*TakeBullet());
    while (m_weaponType && Amount() < amount) {
        const ObjectTemplate original =
            ClientBattleContext::Session.TemplateLoaderContext->GetFireTemplates(*m_weaponType->Visual)
                .Bullet;
        SceneObject* const bullet = original ? pool.Instantiate(*original, {}) : nullptr;
        if (!bullet) return;
        PutBullet(*bullet);
        if (auto* const looks = bullet->GetComponent<BulletTemplateSettings>()) looks->Play();
    }
}

SceneObject* ClientUnitBulletPool::TakeBullet() {
    for (auto slot = m_bulletSlots.rbegin(); slot != m_bulletSlots.rend(); ++slot) {
        if (slot->Bullet) return std::exchange(slot->Bullet, nullptr).Get();
    }
    Complain("ClientUnitBulletPool.TakeBullet::There is no free bullets in slots");
    return nullptr;
}

void ClientUnitBulletPool::PutBullet(SceneObject& bullet) {
    const auto slot = std::ranges::find_if(m_bulletSlots, [](const BulletSlot& one) { return !one.Bullet; });
    if (slot == m_bulletSlots.end()) return;
    slot->Bullet = &bullet;
    Transform& place = slot->Slot->GetTransform();
    InstantiateLocation(&place, place.Position(), place.Rotation()).ApplyTo(bullet.GetTransform());
}

void ClientUnitBulletPool::Destroy() {
    SetAmount(0);
    AbstractUnitComponent::Destroy();
}

}  // namespace zarn::view
