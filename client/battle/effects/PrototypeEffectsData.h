#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/values/Named.h"

// Which templates show the fires, buffs, auras and scrolls of the rules; client/resources has the four lists.

namespace zarn {
class DataFields;
struct Entity;
}  // namespace zarn

namespace zarn::view {

struct PrototypeEffectDataBase {
    std::string Title;  // for whoever edits the list
    int PrototypeId = 0;
    void DataParts(DataFields& data);
};

struct PrototypeEffectDataOfOneTemplate : PrototypeEffectDataBase {
    std::string Template;
    void DataParts(DataFields& data);
};

struct PrototypeEffectDataScroll : PrototypeEffectDataOfOneTemplate {
    static constexpr std::string_view kKind = "Scroll";
};
struct PrototypeEffectDataBuff : PrototypeEffectDataOfOneTemplate {
    static constexpr std::string_view kKind = "Buff";
};
struct PrototypeEffectDataAura : PrototypeEffectDataOfOneTemplate {
    static constexpr std::string_view kKind = "Aura";
};

struct PrototypeEffectDataFire : PrototypeEffectDataBase {
    static constexpr std::string_view kKind = "Fire";

    /// In a file "Boom" stands for all explosions that it does not name.
    std::string TemplateFire, TemplateBullet, TemplateBoomGround, TemplateBoomLive, TemplateBoomUndead,
        TemplateBoomVehicle, TemplateBoomShip, TemplateBoomBuilding, TemplateBoomWater, TemplateBoomAir,
        TemplateFunnel;
    /// Whatever it damages wears the impact effect for a while.
    bool ImpactVisualControlledByClientController = false;
    std::string TemplateImpactEffect;
    void DataParts(DataFields& data);
};

template <class Record>
class PrototypeEffectsDataContainerBase {
 public:
    /// The one among the resources; fails an assertion where there is none.
    static std::shared_ptr<const PrototypeEffectsDataContainerBase> Load();
    void DataParts(DataFields& data);

    /// For an id without a record the default one, and an error in the log.
    const Record& GetEffectsDataById(int prototypeId) const;
    const Record& GetEffectsDataByPrototype(const Entity& prototype) const;
    const std::vector<Record>& GetAllData() const { return m_records; }

 private:
    Record m_default;
    std::vector<Record> m_records;
    std::map<int, std::size_t> m_indexByPrototypeId;
};

using PrototypeEffectsDataScrollContainer = PrototypeEffectsDataContainerBase<PrototypeEffectDataScroll>;
using PrototypeEffectsDataFireContainer = PrototypeEffectsDataContainerBase<PrototypeEffectDataFire>;
using PrototypeEffectsDataBuffContainer = PrototypeEffectsDataContainerBase<PrototypeEffectDataBuff>;
using PrototypeEffectsDataAuraContainer = PrototypeEffectsDataContainerBase<PrototypeEffectDataAura>;

}  // namespace zarn::view
