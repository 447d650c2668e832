/*
 * Looks up the template that a line names, and fills a small set of rules by hand for work on
 * views. The test source begins with an empty BaseConfiguration and waits for the unit data. Once
 * that arrives, it adds templates, lines and their group to m_rules and reports itself ready.
 * TemplateOf searches the same m_rules, so it knows just the templates that were put there.
 */
#include "client/data/tools/DeltaFieldsDataSources.h"

#include "client/data/army/stats/ClientDeltaFieldsInvalidData.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/DeltaFields.h"

namespace zarn {
namespace {

constexpr int kUnitId = 1, kGroupId = 1, kNameStringId = 5001;

}  // namespace

const DeltaFieldTemplate& IDeltaFieldsDataSource::TemplateOf(const DeltaFieldValue& line) const {
    // With templates 10 and 11, a line with TemplateId 77 finds nothing and gets the invalid
    // template, so there is no null to handle.
    const auto known = std::ranges::find(DeltaFieldTemplates(), line.TemplateId,
                                         [](const Ref<DeltaFieldTemplate>& kind) { return kind->Id; });
    return known == DeltaFieldTemplates().end() ? ClientDeltaFieldsInvalidData::InvalidTemplate() : **known;
}

DeltaFieldsTestDataSource::DeltaFieldsTestDataSource(
    std::shared_ptr<BattleDictionaryDataSource> entitiesDataSource)
    : IDeltaFieldsDataSource(New<BaseConfiguration>(), {.Resettable = false}),
      m_entities(std::move(entitiesDataSource)) {
    // The token ends the subscription on Dispose, after which new entity data adds no lines.
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_entities);
}

void DeltaFieldsTestDataSource::OnDataReady() {
    const Ref<UnitType> unit = m_entities->UnitTypesDictionary()[kUnitId];
    const auto addLine = [&](int id, int templateId, const char* formula, Array<Text> arguments) {
        DeltaFieldTemplate& kind = *m_rules->DeltaFieldTemplates.Add(New<DeltaFieldTemplate>());
        kind.Id = templateId;
        kind.FieldGroupId = kGroupId;
        kind.FieldName = "gold";
        kind.Name = kNameStringId;
        kind.TemplateName = formula;

        DeltaUnitFieldValue& line = *m_rules->UnitDeltaFieldValues.Add(New<DeltaUnitFieldValue>());
        line.Id = id;
        line.TemplateId = templateId;
        line.Entity = line.EntityWithField = unit;
        line.Arguments = std::move(arguments);
    };
    addLine(1, 10, "formula:X+X/Y;format:F4", {Text("Refs=Y:uf2")});
    addLine(2, 11, "formula:X;format:F4", {});

    // Both templates name this group by kGroupId, so the two ids must stay equal.
    DeltaFieldGroup& group = *m_rules->DeltaFieldGroups.Add(New<DeltaFieldGroup>());
    group.Id = kGroupId;
    group.GroupIndex = 1;
    group.TabIndex = 2;
    SetDataReady();
}

}  // namespace zarn
