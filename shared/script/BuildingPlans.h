#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline script {

struct GAIBuildingUpgrade;

/// An entry of a bot base's building plan.
struct GAIBuilding : IObject {
    static constexpr std::int8_t GAI_BUILDING_CONSTR = 0;
    static constexpr std::int8_t GAI_BUILDING_UPGRADE = 1;

    int Id{};  // of the building within the plan; its upgrades have the same
    int Tick{};
    std::int8_t Level{};

    virtual std::int8_t Btype() const = 0;
    /// A copy without the id.
    Ref<GAIBuilding> cloneMe() const;
    /// The upgrade to the next level.
    Ref<GAIBuildingUpgrade> upgradeMe() const;
};

struct GAIBuildingConstr : GAIBuilding {
    RECORD_CLASS(GAIBuildingConstr)
    int TypeId{};
    int X{};  // its upper left cell
    int Y{};
    std::int16_t Angle{};  // degrees
    std::int8_t Btype() const override { return GAI_BUILDING_CONSTR; }
};

struct GAIBuildingUpgrade : GAIBuilding {
    RECORD_CLASS(GAIBuildingUpgrade)
    std::int8_t Btype() const override { return GAI_BUILDING_UPGRADE; }
};

/// The building plan of a bot base. Battles carry it; bots build by their construction schedules.
struct GAIBuildingsBase : IObject {
    RECORD_CLASS(GAIBuildingsBase)
    static constexpr int DAMAGE_DELAY = 400;

    int Delay{};
    List<Ref<GAIBuilding>> Buildings;
    Map<int, Ref<GAIBuildingConstr>> Constrs;  // by id; absent until init

    void init();
};

}  // namespace zarn::inline script
