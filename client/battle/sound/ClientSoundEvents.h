#pragma once

#include "client/battle/entities/ComponentEvents.h"

namespace zarn::view {

class AbstractClientWeapon;

/// An enemy cries out when it sets upon somebody, and not again until it has had a rest.
class ClientSoundEvents final : public AbstractUnitComponent {
 public:
    void Create() override;
    void PostInitiate(ClientUnit& unit) override;

 private:
    void OnCreated() override;
    void OnTargetChanged(AbstractClientWeapon&);
    Routine CalmDown();

    std::vector<AbstractClientWeapon*> m_weapons;
    bool m_hasAgro = false;
    RoutineHandle m_calmingDown;
};

}  // namespace zarn::view
