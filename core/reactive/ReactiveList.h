// Ready, but the game does not use it yet.
#pragma once
#include <ranges>

#include "platform/reactive/ReactiveCollection.h"

namespace zarn {

/// A collection whose content can be replaced as a whole.
template <class T>
class ReactiveList : public ReactiveCollection<T> {
 public:
    /// Every single change is told as well. The items may be a view of the list itself.
    template <std::ranges::input_range Items = std::initializer_list<T>>
    void Set(const Items& items) {
        std::vector<T> added;
        for (const T& item : items) added.push_back(item);
        this->Clear();
        for (T& item : added) this->Add(std::move(item));
        m_set.OnNext(this->Items());
    }
    /// Tells of each Set, once the list holds the new elements.
    Observable<std::vector<T>> ObserveSet() { return m_set.AsObservable(); }

 private:
    Subject<std::vector<T>> m_set;
};

}  // namespace zarn
