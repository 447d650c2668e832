// Ready, but the game does not use it yet.
#pragma once
#include "client/app/sources/DictionaryDataSources.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/dictionaries/BaseConfiguration.h"

namespace zarn {

struct DeltaFieldValue;

/// The lines of numbers that are shown for units, buildings, scrolls and equipment.
class IDeltaFieldsDataSource : public IAsyncDataSource {
 public:
    const auto& DeltaFieldGroups() const { return m_rules->DeltaFieldGroups; }
    const auto& DeltaFieldTemplates() const { return m_rules->DeltaFieldTemplates; }
    const auto& UnitDeltaFieldValues() const { return m_rules->UnitDeltaFieldValues; }
    const auto& BuildingDeltaFieldValues() const { return m_rules->BuildingDeltaFieldValues; }
    const auto& DeltaFeatureFieldValues() const { return m_rules->DeltaFeatureFieldValues; }
    const auto& EquipmentFieldValues() const { return m_rules->EquipmentFieldValues; }
    const auto& FeatureHints() const { return m_rules->FeatureHints; }
    const auto& DeltaScrollFieldValues() const { return m_rules->DeltaScrollFieldValues; }
    const auto& TemplateByFieldNames() const { return m_rules->TemplateByFieldNames; }
    /// What kind of line it is. One of which nobody knows that has a template all the same.
    const DeltaFieldTemplate& TemplateOf(const DeltaFieldValue& line) const;

 protected:
    IDeltaFieldsDataSource(Ref<BaseConfiguration> rules, DataSourceBehaviour behaviour)
        : IAsyncDataSource(std::move(behaviour)), m_rules(std::move(rules)) {}

    const Ref<BaseConfiguration> m_rules;
};

/// Two lines about the first unit, for work on their views. They are added whenever the entities are new.
class DeltaFieldsTestDataSource : public IDeltaFieldsDataSource, public DisposableWithCts {
 public:
    explicit DeltaFieldsTestDataSource(std::shared_ptr<BattleDictionaryDataSource> entitiesDataSource);

 private:
    void OnDataReady();

    const std::shared_ptr<BattleDictionaryDataSource> m_entities;
};

}  // namespace zarn
