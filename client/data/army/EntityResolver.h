#pragma once
#include "client/app/sources/DictionaryDataSources.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/economy/DeltaFieldUtils.h"
#include "shared/protocol/economy/DiffConverter.h"

namespace zarn {

/// A number of a record could not be read.
HV_EXCEPTION(EntityValueResolverException, HVException, "EntityValueResolverException");

/// Finds the rule records of the session, also those that stand inside others, such as the weapon of a unit.
class EntityResolver : public IInitializable, public DisposableWithCts {
 public:
    explicit EntityResolver(std::shared_ptr<BattleDictionaryDataSource> entities)
        : m_entities(std::move(entities)) {}

    void Initialize() override;

    /// Logs what it does not know, and gives none.
    Ref<Entity> GetEntity(int entityType, int entityId) const;
    /// The level of a building that the record belongs to; where it belongs to several, the last one. Throws
    /// HVKeyNotFoundException for an unknown record.
    GradeIndex GetGradeByEntity(int entityType, int entityId) const;
    /// The number in a field, or in one place of it when it is a list.
    int GetValueFromEntity(int entityType, int entityId, std::string_view fieldName,
                           int arrayIndex = 0) const;

 private:
    struct Found {
        Ref<zarn::Entity> Entity;
        GradeIndex Grade = GradeIndex::WithoutGrade;
    };
    class Search;

    const Found& Get(int entityType, int entityId) const;

    const std::shared_ptr<BattleDictionaryDataSource> m_entities;
    Map<EntityKey, Found> m_records;
};

}  // namespace zarn
