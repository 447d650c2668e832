#pragma once
#include <string>

#include "shared/protocol/dictionaries/EntityUtils.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct PublicAccount;

namespace EntityUtils {

inline constexpr int NULL_ID = -1;

/// By the ids alone; two absent ones are equal.
template <class T>
bool EntityEquals(const Ref<T>& one, const Ref<T>& other) {
    return one == other || (one && other && one->Id == other->Id);
}
/// For entities that may be of different classes, which are never equal.
bool EntityEquals(const Entity* one, const Entity* other);
inline bool EntityEqualsFast(const Entity& one, const Entity& other) { return one.Id == other.Id; }

/// Marks the texts that are about an entity; players see no id in them.
inline std::string EntityIdFmt(std::string text, const Entity*) { return text; }
/// "UnitType(12)", or "null".
std::string ToStringEntity(const Entity* entity);
std::string ToStringEntityId(const Entity* entity);
inline int ToEntityIdNullable(const Entity* entity, int nullId = NULL_ID) {
    return entity ? entity->Id : nullId;
}

/// The id in the rule tables, of a type that a side of a battle has as its own.
constexpr int NormalizePrototypeId(int id) { return id % 10'000; }
/// The id in the rule tables, without the faction.
constexpr int NormalizeFactlessPrototypeId(int id) { return NormalizePrototypeId(id) % 1000; }

/// Of a unit, a building or a scroll; others throw ArgumentOutOfRangeException.
FactionEnum GetFactionByPrototype(const Prototype& prototype);
int GetEntityTypeByCardType(CardTypeEnum cardType);

bool IsOurAccount(const PublicAccount& account);

}  // namespace EntityUtils

namespace GUIUtils {

/// What follows the first slash.
constexpr std::string_view ModelNameToSpriteName(std::string_view modelName) {
    return modelName.substr(modelName.find('/') + 1);
}

}  // namespace GUIUtils
}  // namespace zarn
