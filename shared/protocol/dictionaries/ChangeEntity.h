#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// New values for a record of the rule tables, while a session runs.
struct ChangeEntity : IObject {
    RECORD_CLASS(ChangeEntity)
    Ref<zarn::Entity> Entity;
    Map<Text, int> ValuesMap;  // by the names of the properties

    // The resources that it belongs to
    int ResourceVersion{};
    int BuildNumber{};
    Map<Text, Map<StageEnum, int>> StagedResourceVersions;

    ChangeEntity() = default;
    ChangeEntity(Ref<zarn::Entity> entity, Map<Text, int> valuesMap,
                 Map<Text, Map<StageEnum, int>> stagedResourceVersions)
        : Entity(std::move(entity)),
          ValuesMap(std::move(valuesMap)),
          StagedResourceVersions(std::move(stagedResourceVersions)) {}
};

struct ChangeEntityNotification : OutgoingMessage {
    RECORD_CLASS(ChangeEntityNotification)
    List<Ref<ChangeEntity>> Entities;

    ChangeEntityNotification() = default;
    explicit ChangeEntityNotification(List<Ref<ChangeEntity>> entities) : Entities(std::move(entities)) {}
};

}  // namespace zarn
