// Ready, but the game does not use it yet.
#pragma once
#include <functional>
#include <type_traits>

#include "core/collections/ListUtils.h"
#include "core/values/IsNull.h"

/// Reads on where something is there: `With(clan, &Clan::Leader)`.
namespace zarn::Monad {

/// What the evaluator makes of the object, or the default where there is no object.
template <class Object, class Function,
          class Result = std::decay_t<std::invoke_result_t<Function, const Object&>>>
Result With(const Object& object, Function evaluator, std::type_identity_t<Result> defaultValue = {}) {
    return IsNull(object) ? defaultValue : std::invoke(evaluator, object);
}

/// What the evaluator makes of an element of the list, or the default where the index lies outside.
template <IndexedItems Items, class Function>
auto With(const Items& items, int index, Function evaluator) {
    using Result = std::decay_t<std::invoke_result_t<Function, const ItemOf<Items>&>>;
    return IsValidIndex(items, index) ? std::invoke(evaluator, std::ranges::begin(items)[index]) : Result();
}

}  // namespace zarn::Monad
