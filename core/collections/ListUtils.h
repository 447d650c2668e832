#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <ranges>
#include <unordered_set>
#include <utility>
#include <vector>

#include "core/values/IsNull.h"
#include "platform/values/Containers.h"
#include "platform/values/Exception.h"

// Operations on lists and sequences of every kind: the containers of records, which may be absent, and those
// of the standard library.

namespace zarn {

/// What is reached by an index.
template <class T>
concept IndexedItems = std::ranges::random_access_range<T> && std::ranges::sized_range<T>;

template <class Items>
using ItemOf = std::ranges::range_value_t<Items>;

template <std::ranges::sized_range Items>
int GetCollectionCount(const Items& items) {
    return static_cast<int>(std::ranges::size(items));
}
template <std::ranges::sized_range Items>
bool IsCollectionNullOrEmpty(const Items& items) {
    return GetCollectionCount(items) == 0;
}
template <IndexedItems Items>
bool IsValidIndex(const Items& items, int index) {
    return index >= 0 && index < GetCollectionCount(items);
}

/// The element at the index; an index outside throws an exception that names it and the count.
template <IndexedItems Items>
decltype(auto) GetValueEx(Items& items, int index) {
    if (!IsValidIndex(items, index)) {
        throw ArgumentOutOfRangeException(
            fmt::format("Argument is out of range (index={}, count={}).", index, GetCollectionCount(items)));
    }
    return std::ranges::begin(items)[index];
}
template <IndexedItems Items>
void SetValueEx(Items& items, int index, ItemOf<Items> value) {
    GetValueEx(items, index) = std::move(value);
}
template <IndexedItems Items>
ItemOf<Items> GetValueExSafe(const Items& items, int index, ItemOf<Items> defaultValue) {
    return IsValidIndex(items, index) ? std::ranges::begin(items)[index] : std::move(defaultValue);
}

/// The place of the first element that satisfies the condition, or -1.
template <IndexedItems Items, class Condition>
int FindIndex(const Items& items, Condition match) {
    const auto found = std::ranges::find_if(items, match);
    return found == std::ranges::end(items) ? -1 : static_cast<int>(found - std::ranges::begin(items));
}
template <IndexedItems Items>
int IndexOf(const Items& items, const ItemOf<Items>& item) {
    return FindIndex(items, [&](const auto& other) { return other == item; });
}

/// The largest of the elements' parameters; the default value where there are no elements.
template <std::ranges::forward_range Items, class Function>
auto GetMax(const Items& items, Function getParameter) {
    const auto parameters = items | std::views::transform(getParameter);
    using Parameter = ItemOf<decltype(parameters)>;
    return std::ranges::empty(items) ? Parameter() : std::ranges::max(parameters);
}

/// Takes the element out and puts it where it has that index in the end.
template <IndexedItems Items>
void Move(Items& items, int index, int destinationIndex) {
    auto* from = &GetValueEx(items, index);
    auto* to = &GetValueEx(items, destinationIndex);
    if (from < to) {
        std::rotate(from, from + 1, to + 1);
    } else {
        std::rotate(to, from, from + 1);
    }
}

namespace detail {

template <IndexedItems Items>
void MoveItem(Items& items, const ItemOf<Items>& item, int destinationIndex) {
    const int index = IndexOf(items, item);
    if (index < 0) throw ArgumentException("Can not find item to move");
    Move(items, index, destinationIndex);
}

template <class Items>
void Append(Items& items, ItemOf<Items> item) {
    if constexpr (requires { items.Add(std::move(item)); }) {
        items.Add(std::move(item));
    } else {
        items.push_back(std::move(item));
    }
}

}  // namespace detail

// These move the first element that equals the item.

template <IndexedItems Items>
void MoveToStart(Items& items, const ItemOf<Items>& item) {
    detail::MoveItem(items, item, 0);
}
template <IndexedItems Items>
void MoveToEnd(Items& items, const ItemOf<Items>& item) {
    detail::MoveItem(items, item, GetCollectionCount(items) - 1);
}
template <IndexedItems Items>
ItemOf<Items> MoveFirstToLast(Items& items) {
    const ItemOf<Items> item = GetValueEx(items, 0);
    MoveToEnd(items, item);
    return item;
}
template <IndexedItems Items>
ItemOf<Items> MoveLastToFirst(Items& items) {
    const ItemOf<Items> item = GetValueEx(items, GetCollectionCount(items) - 1);
    MoveToStart(items, item);
    return item;
}

/// Makes an absent container present.
template <class Items>
Items& CreateIfNull(Items& items) {
    if (IsNull(items)) items = Items(Present);
    return items;
}

template <class Items>
void AddIfNotNull(Items& items, const ItemOf<Items>& item) {
    if (!IsNull(item)) detail::Append(items, item);
}
template <class Items, std::ranges::input_range Range>
void AddRangeIfNotNull(Items& items, const Range& range) {
    for (const auto& item : range) AddIfNotNull(items, item);
}
/// An absent range adds nothing.
template <class Items, std::ranges::input_range Range>
void AddRangeWithNullCheck(Items& items, const Range& range) {
    for (const auto& item : range) detail::Append(items, item);
}

/// The elements that are there, what optionals hold; a view of the source.
template <std::ranges::viewable_range Range>
auto WhereNotNull(Range&& range) {
    auto present =
        std::views::filter(std::forward<Range>(range), [](const auto& item) { return !IsNull(item); });
    if constexpr (requires(ItemOf<Range> item) { item.has_value(); }) {
        return std::views::transform(std::move(present), [](const auto& item) { return *item; });
    } else {
        return present;
    }
}

/// The elements whose keys have not come before.
template <std::ranges::input_range Range, class Function>
auto DistinctBy(const Range& source, Function keySelector) {
    std::unordered_set<std::decay_t<std::invoke_result_t<Function, const ItemOf<Range>&>>> seen;
    std::vector<ItemOf<Range>> distinct;
    for (const auto& item : source) {
        if (seen.insert(std::invoke(keySelector, item)).second) distinct.push_back(item);
    }
    return distinct;
}

/// What the selector makes of the elements that satisfy the condition, and of the others.
template <std::ranges::input_range Range, class Condition, class Function>
auto Split(const Range& source, Condition predicate, Function selector) {
    using Result = std::decay_t<std::invoke_result_t<Function, const ItemOf<Range>&>>;
    std::pair<std::vector<Result>, std::vector<Result>> lists;
    for (const auto& item : source) {
        auto& list = std::invoke(predicate, item) ? lists.first : lists.second;
        list.push_back(std::invoke(selector, item));
    }
    return lists;
}

}  // namespace zarn
