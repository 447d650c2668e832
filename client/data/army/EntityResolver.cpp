/*
 * Builds an index of the rule records that can be reached from units, buildings, scrolls, peasants
 * and hero parameters, and answers lookups by type and id from it. Once the dictionary source is
 * ready, Search refills m_records, and the getters read from there. The walk follows the field
 * descriptions that the records carry, so a nested record is found without code for its type. The
 * grade is set at the levels of a building, handed down with the walk and stored beside each
 * record.
 */
#include "client/data/army/EntityResolver.h"

#include <ranges>
#include <unordered_set>

#include "client/app/utils/EntityUtils.h"
#include "client/data/ParamNames.h"
#include "client/sound/ParamNames.h"
#include "core/collections/DictionaryUtils.h"
#include "core/collections/ListUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/PeasantType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/records/FieldNumbers.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn {

/// Walks from record to record. Records can refer to each other in circles, so each is visited once, but for
/// those below the levels of a building: once for each level.
class EntityResolver::Search {
 public:
    explicit Search(Map<EntityKey, Found>& records) : m_records(records) {}

    void AddAll(const auto& roots) {
        for (const auto& root : roots) {
            // Each root starts afresh, so a record shared by two roots is registered from both.
            m_visited.clear();
            HVSafeInvoke([&] { Visit(root.get(), GradeIndex::WithoutGrade); });
        }
    }

 private:
    void Visit(HolmvikSerializable* record, GradeIndex grade) {
        auto* entity = dynamic_cast<Entity*>(record);
        // Null references and records that are not entities end the walk here. A failed insert
        // means the record was already met in this round, which is what breaks the circles.
        if (!entity || !m_visited.insert(entity).second) return;
        Register(*entity, grade);
        for (const Row& row : entity->recordType().Rows) {
            if (!row.IsMember()) continue;
            const void* place = PlaceOf(*entity, row);
            if (row.Type->Form == Wire::Entity) {
                Visit(ReferenceAt(place), grade);
            } else if (IsContainer(*row.Type) && row.Type->Member->Form == Wire::Entity && !row.Type->Value) {
                // Only plain lists of references are followed; a container that also has a value
                // type is passed over.
                VisitAll(row.Type->Container->Look(place), grade);
            }
        }
    }

    void VisitAll(const ContainerOperations::View& members, GradeIndex grade) {
        for (int index = 0; index < members.Count; ++index) {
            // Steps through raw memory by the size of one reference, which is valid because Visit
            // passes only containers whose members are entity references.
            HolmvikSerializable* const member = ReferenceAt(members.Members + index * sizeof(Ref<Entity>));
            if (dynamic_cast<BuildingLevelType*>(member)) {
                // A level must not be reached from inside another level, or its grade would be
                // ambiguous.
                HVLogger::Assert(grade == GradeIndex::WithoutGrade);
                // Forgetting what was seen lets a record shared by several levels be registered
                // for each. A weapon used by the first two levels gets grade 0, then 1, and keeps
                // the later one. The grade is the position in the list.
                m_visited.clear();
                Visit(member, static_cast<GradeIndex>(index));
            } else {
                Visit(member, grade);
            }
        }
    }

    void Register(Entity& entity, GradeIndex grade) {
        const EntityKey key(entity.EntityType(), EntityUtils::NormalizePrototypeId(entity.Id));
        const Found* before = m_records.Find(key);
        // Meeting the same object again outside any building must not wipe its grade: a record
        // with grade 2 that a scroll refers to as well stays at 2. A different object under the
        // same key replaces the entry along with its grade.
        const bool keepsGrade = grade == GradeIndex::WithoutGrade && before && before->Entity == &entity;
        m_records.Set(key, {&entity, keepsGrade ? before->Grade : grade});
    }

    Map<EntityKey, Found>& m_records;
    std::unordered_set<const Entity*> m_visited;
};

void EntityResolver::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            // Emptied first, so that no record of earlier data stays behind.
            m_records.Clear();
            Search search(m_records);
            search.AddAll(m_entities->UnitTypes());
            search.AddAll(m_entities->BuildingTypes());
            search.AddAll(m_entities->ScrollTypes());
            search.AddAll(m_entities->PeasantTypes());
            search.AddAll(m_entities->HeroParams());
        },
        Cts.Token(), m_entities);
}

// The reference points into m_records and does not survive the next refill, so callers copy what
// they need at once.
auto EntityResolver::Get(int entityType, int entityId) const -> const Found& {
    if (!m_records) throw HVException("SmartNestedEntityFinder is not initialized!");
    return GetValueEx(m_records, EntityKey(entityType, entityId));
}

Ref<Entity> EntityResolver::GetEntity(int entityType, int entityId) const {
    try {
        return Get(entityType, entityId).Entity;
    } catch (const HVException& failure) {
        HVLogger::Exception("Exception while trying to get entity",
                            {{CEParamNameI::EntityType, entityType}, {CEParamNameI::EntityId, entityId}},
                            failure);
        return nullptr;
    }
}

GradeIndex EntityResolver::GetGradeByEntity(int entityType, int entityId) const {
    return Get(entityType, entityId).Grade;
}

int EntityResolver::GetValueFromEntity(int entityType, int entityId, std::string_view fieldName,
                                       int arrayIndex) const {
    // Grows as the steps succeed, so each exception carries what was known when it was thrown.
    ParamsPairList parameters{{CEParamNameI::EntityType, entityType}, {CEParamNameI::EntityId, entityId}};
    const Ref<Entity> entity = GetEntity(entityType, entityId);
    if (!entity) throw EntityValueResolverException("Could not find entity", parameters);
    parameters.Add(CEParamNameS::FieldName, fieldName);
    const Row* field = FindField(entity->recordType(), fieldName);
    if (!field) throw EntityValueResolverException("Could not get field info", parameters);

    const void* place = PlaceOf(*entity, *field);
    // The same test as in the walk: a container with a value type does not count as a list.
    const bool isList = IsContainer(*field->Type) && !field->Type->Value;
    try {
        if (!isList) return FieldNumber(*field->Type, place);
        const ContainerOperations::View members = field->Type->Container->Look(place);
        const auto places = std::views::iota(0, members.Count);
        // The range holds the valid indexes, so GetValueEx rejects a wrong one before an address
        // is computed from it. With 3 members, index 2 reads at twice the stride and index 3
        // throws.
        return FieldNumber(*field->Type->Member,
                           members.Members + GetValueEx(places, arrayIndex) * field->Type->Stride);
    } catch (const Exception&) {
        // The index is reported only for lists; a single field ignores it.
        if (isList) parameters.Add(CEParamNameI::Index, arrayIndex);
        throw EntityValueResolverException(isList ? "Exception while trying to get value from array or list"
                                                  : "Exception while trying to get value from entity field",
                                           parameters, std::current_exception());
    }
}

}  // namespace zarn
