#pragma once
#include "core/collections/ListUtils.h"
#include "core/logging/HVLogger.h"
#include "core/values/EnumUtils.h"
#include "core/values/Pairs.h"
#include "platform/math/Random.h"

namespace zarn {
namespace EngineUtils {

/// Any element; nothing for an empty list.
template <IndexedItems Items>
ItemOf<Items> RandomObject(const Items& objects) {
    const int count = GetCollectionCount(objects);
    if (count == 0) return {};
    return std::ranges::begin(objects)[count == 1 ? 0 : Random::Range(0, count)];
}

/// One of those that are present; the random generator is asked only where there is a choice.
template <class Pointer>
Pointer RandomObject2(Pointer obj1, Pointer obj2) {
    if (!obj1 || !obj2) return obj1 ? obj1 : obj2;
    return Random::Range(0, 2) == 0 ? obj1 : obj2;
}
template <class Pointer>
Pointer RandomObject3(Pointer obj1, Pointer obj2, Pointer obj3) {
    if (!obj1) return RandomObject2(obj2, obj3);
    if (!obj2) return RandomObject2(obj1, obj3);
    if (!obj3) return RandomObject2(obj1, obj2);
    const int choice = Random::Range(0, 3);
    return choice == 0 ? obj1 : choice == 1 ? obj2 : obj3;
}

/// The value of one of the pairs, each as likely as its weight says; null where there is none. `index` gets
/// its place, -1 for an empty collection.
template <std::ranges::forward_range Pairs>
auto RandomProbabilityObject(const Pairs& values, int* index = nullptr)
    -> decltype(&std::ranges::begin(values)->Value) {
    int place = -1;
    int& chosen = index ? *index : place;
    chosen = -1;
    if (std::ranges::empty(values)) return nullptr;

    double total = 0;
    for (const auto& pair : values) total += pair.Probability;
    // In double precision, so that no remainder is left behind the last pair.
    double left = std::min<double>(Random::Range(0.0f, static_cast<float>(total)), total);
    for (const auto& pair : values) {
        ++chosen;
        if (pair.Probability < 0) {
            HVLogger::Error("EngineUtils.RandomProbabilityObject::ProbabilityPair has negative probability");
        }
        if (left <= pair.Probability) return &pair.Value;
        left -= pair.Probability;
    }
    ++chosen;
    HVLogger::Error("EngineUtils.RandomProbabilityObject::Failed to calculate probabilistic element");
    return nullptr;
}

}  // namespace EngineUtils

namespace ClientEnumUtils {

template <NamedEnum E>
E GetRandomEnumValue() {
    return static_cast<E>(EngineUtils::RandomObject(GetEnumIntValues<E>()));
}

}  // namespace ClientEnumUtils
}  // namespace zarn
