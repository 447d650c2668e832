#include "shared/script/BuildingPlans.h"

#include "shared/wire/records/RecordGraph.h"

namespace zarn::inline script {

RECORD(GAIBuildingConstr, BattleLogic, "com.holmvik.zarn.entities.gai", 1011,
       {
           FIELD(1, Angle),
           FIELD(2, Id),
           FIELD(3, Level),
           FIELD(4, Tick),
           FIELD(5, TypeId),
           FIELD(6, X),
           FIELD(7, Y),
       })

RECORD(GAIBuildingUpgrade, BattleLogic, "com.holmvik.zarn.entities.gai", 1012,
       {
           FIELD(1, Id),
           FIELD(2, Level),
           FIELD(3, Tick),
       })

RECORD(GAIBuildingsBase, BattleLogic, "com.holmvik.zarn.entities.gai", 3121,
       {
           FIELD(1, Buildings),
           FIELD(2, Delay),
           TRANSIENT(Constrs),
       })

Ref<GAIBuilding> GAIBuilding::cloneMe() const {
    const Ref<GAIBuilding> copy = boost::static_pointer_cast<GAIBuilding>(DeepCopy(*this));
    copy->Id = 0;
    return copy;
}

Ref<GAIBuildingUpgrade> GAIBuilding::upgradeMe() const {
    const Ref<GAIBuildingUpgrade> upgrade = New<GAIBuildingUpgrade>();
    upgrade->Id = Id;
    upgrade->Tick = Tick;
    upgrade->Level = static_cast<std::int8_t>(Level + 1);
    return upgrade;
}

void GAIBuildingsBase::init() {
    if (Constrs) return;
    Constrs.Clear();
    for (const Ref<GAIBuilding>& building : Buildings) {
        if (building->Btype() != GAIBuilding::GAI_BUILDING_CONSTR) continue;
        Constrs.Set(building->Id, boost::static_pointer_cast<GAIBuildingConstr>(building));
    }
}

}  // namespace zarn::inline script
