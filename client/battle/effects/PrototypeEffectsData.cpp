#include "client/battle/effects/PrototypeEffectsData.h"

#include "client/app/utils/EntityUtils.h"
#include "client/sound/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/DataFields.h"

namespace zarn::view {

void PrototypeEffectDataBase::DataParts(DataFields& data) {
    data("Title", Title);
    data("PrototypeId", PrototypeId);
}

void PrototypeEffectDataOfOneTemplate::DataParts(DataFields& data) {
    PrototypeEffectDataBase::DataParts(data);
    data("Template", Template);
}

void PrototypeEffectDataFire::DataParts(DataFields& data) {
    PrototypeEffectDataBase::DataParts(data);
    data("Fire", TemplateFire);
    data("Bullet", TemplateBullet);
    const std::string boom = data.Get<std::string>("Boom").value_or("");
    const auto boomOn = [&](std::string_view name) { return data.Get<std::string>(name).value_or(boom); };
    TemplateBoomGround = boomOn("BoomGround");
    TemplateBoomLive = boomOn("BoomLive");
    TemplateBoomUndead = boomOn("BoomUndead");
    TemplateBoomVehicle = boomOn("BoomVehicle");
    TemplateBoomShip = boomOn("BoomShip");
    TemplateBoomBuilding = boomOn("BoomBuilding");
    TemplateBoomWater = boomOn("BoomWater");
    TemplateBoomAir = boomOn("BoomAir");
    data("Funnel", TemplateFunnel);
    data("ImpactEffect", TemplateImpactEffect);
    ImpactVisualControlledByClientController = !TemplateImpactEffect.empty();
}

template <class Record>
auto PrototypeEffectsDataContainerBase<Record>::Load()
    -> std::shared_ptr<const PrototypeEffectsDataContainerBase> {
    static const std::string name = fmt::format("PrototypeEffectsData{}Container", Record::kKind);
    const auto container = BuiltInResources::Current().Load<PrototypeEffectsDataContainerBase>(name);
    HVLogger::AssertIsNotNull(container, name);
    return container;
}

template <class Record>
void PrototypeEffectsDataContainerBase<Record>::DataParts(DataFields& data) {
    data("Default", m_default);
    data("Records", m_records);
    for (const Record& record : m_records) {
        if (!m_indexByPrototypeId.emplace(record.PrototypeId, m_indexByPrototypeId.size()).second)
            throw FormatException(fmt::format("Two records are for the id {}", record.PrototypeId));
    }
}

template <class Record>
const Record& PrototypeEffectsDataContainerBase<Record>::GetEffectsDataById(int prototypeId) const {
    const int id = EntityUtils::NormalizePrototypeId(prototypeId);
    const auto found = m_indexByPrototypeId.find(id);
    if (found != m_indexByPrototypeId.end()) return m_records[found->second];
    HVLogger::Error(
        fmt::format("PrototypeEffectData{}.GetEffectInternal::Not found vfx client data", Record::kKind),
        {{CEParamNameI::EntityId, id}});
    return m_default;
}

template <class Record>
const Record& PrototypeEffectsDataContainerBase<Record>::GetEffectsDataByPrototype(
    const Entity& prototype) const {
    return GetEffectsDataById(prototype.Id);
}

template class PrototypeEffectsDataContainerBase<PrototypeEffectDataScroll>;
template class PrototypeEffectsDataContainerBase<PrototypeEffectDataFire>;
template class PrototypeEffectsDataContainerBase<PrototypeEffectDataBuff>;
template class PrototypeEffectsDataContainerBase<PrototypeEffectDataAura>;

}  // namespace zarn::view
