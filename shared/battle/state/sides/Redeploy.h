#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BoostType;
struct Building;
struct BuildingType;
enum class ActEnum : int;

/// A lost headquarters that is being replaced and brought to its old level.
struct RedeployHQ : IObject {
    RECORD_CLASS(RedeployHQ)
    bool Active{};
    Ref<Building> Bu;
    Ref<Building> BuOld;
    std::int8_t Level{};
    int TickNextUpg{};
    int Accelerate{};
};

/// Lost supply buildings that are being replaced.
struct RedeploySupply : IObject {
    RECORD_CLASS(RedeploySupply)
    bool Active{};
    int Amount{};
    Map<Ref<BuildingType>, int> Types;
    int Accelerate{};
};

/// What a side replaces by its boosts.
struct RedeployInfo : IObject {
    RECORD_CLASS(RedeployInfo)
    Ref<RedeployHQ> RedeployHq;
    Ref<zarn::RedeploySupply> RedeploySupply;
};

/// How much a boost would replace now.
struct RedeployBoostAmount : IObject {
    RECORD_CLASS(RedeployBoostAmount)
    Ref<BoostType> Type;
    ActEnum Act{};
    std::int16_t Effect{};
    int Amount{};
};

}  // namespace zarn::inline battle
