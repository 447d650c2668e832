#pragma once
#include <algorithm>
#include <ranges>
#include <vector>

namespace zarn::view::CollectionUtils {

/// Of pointers to views, in their order.
std::vector<int> GetEntityIdsByEntityList(const std::ranges::range auto& entities) {
    std::vector<int> ids;
    for (const auto* entity : entities) ids.push_back(entity->Id());
    return ids;
}

/// The first becomes the last.
template <class T>
std::vector<T> ShiftCollectionLeft(std::vector<T> items) {
    if (!items.empty()) std::ranges::rotate(items, items.begin() + 1);
    return items;
}

/// The last becomes the first.
template <class T>
std::vector<T> ShiftCollectionRight(std::vector<T> items) {
    if (!items.empty()) std::ranges::rotate(items, items.end() - 1);
    return items;
}

}  // namespace zarn::view::CollectionUtils
