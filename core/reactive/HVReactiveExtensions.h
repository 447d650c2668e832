#pragma once
#include <memory>
#include <ranges>
#include <utility>
#include <vector>

#include "core/collections/DictionaryUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/reactive/ReactiveCollection.h"
#include "platform/reactive/ReactiveDictionary.h"

// What views and repositories do with reactive values again and again. GetValueEx and GetValueExSafe take
// reactive dictionaries too.

namespace zarn {

/// Takes the first equal element out for each item. The items may be a view of the collection itself.
template <class T, std::ranges::input_range Items>
void RemoveRange(ReactiveCollection<T>& collection, Items&& items) {
    std::vector<T> removed;
    for (const auto& item : items) removed.push_back(item);
    for (const T& item : removed) collection.Remove(item);
}

template <class T>
void AddIfNotContains(ReactiveCollection<T>& collection, T element) {
    if (!collection.Contains(element)) collection.Add(std::move(element));
}

/// Starts the task that `onNext` makes of every value. The stream does not wait for it, and its failure is
/// logged. `onNext` and what it holds live until its last task has ended.
template <class T, class Function>
[[nodiscard]] Subscription SubscribeHVForget(const Observable<T>& source, Function onNext) {
    const auto kept = std::make_shared<Function>(std::move(onNext));
    return source.Subscribe([kept](const T& value) { TaskUtils::HVForget((*kept)(value), kept); });
}

/// Calls `onNext` with the whole collection after every change.
template <class T, class Action>
[[nodiscard]] Subscription SubscribeToReactiveCollection(ReactiveCollection<T>& source, Action onNext) {
    const auto changed = [&source, onNext](const auto&) { onNext(source); };
    CompositeDisposable changes;
    changes += source.ObserveAdd().Subscribe(changed);
    changes += source.ObserveMove().Subscribe(changed);
    changes += source.ObserveRemove().Subscribe(changed);
    changes += source.ObserveReplace().Subscribe(changed);
    changes += source.ObserveReset().Subscribe(changed);
    return Joined(std::move(changes));
}

}  // namespace zarn
