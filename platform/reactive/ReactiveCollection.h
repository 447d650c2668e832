/*
 * Keeps a vector and reports its changes through one Subject for each kind of change and one more
 * for the count. Add goes through Insert and Remove through RemoveAt, so those two do the telling
 * for both. Indices are checked before the vector is touched, so a wrong one throws without a
 * change or an event. Where the count changes, the specific event comes first and the new count
 * second.
 */
#pragma once
#include <algorithm>
#include <utility>
#include <vector>

#include "platform/reactive/Observable.h"
#include "platform/values/Exception.h"

namespace zarn {

/// An ordered collection that tells every change, after it has happened. Subscribing delivers nothing by
/// itself.
template <class T>
class ReactiveCollection {
 public:
    struct AddEvent {
        int Index;
        T Value;
    };
    using RemoveEvent = AddEvent;
    struct ReplaceEvent {
        int Index;
        T OldValue;
        T NewValue;
    };
    struct MoveEvent {
        int OldIndex;
        int NewIndex;
        T Value;
    };

    const std::vector<T>& Items() const { return m_items; }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }
    int Count() const { return static_cast<int>(m_items.size()); }
    const T& operator[](int index) const { return m_items[Checked(index, Count())]; }
    bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }

    void Add(T item) { Insert(Count(), std::move(item)); }
    void Insert(int index, T item) {
        // One past the last item is allowed here: with 2 items the indices 0 to 2 pass, and 2
        // appends. The vector gets a copy, because the item itself then moves into the event.
        m_items.insert(m_items.begin() + Checked(index, Count() + 1), item);
        m_added.OnNext({index, std::move(item)});
        m_countChanged.OnNext(Count());
    }
    /// Takes the first equal item out; says whether there was one.
    bool Remove(const T& item) {
        const auto found = std::find(begin(), end(), item);
        if (found == end()) return false;
        RemoveAt(static_cast<int>(found - begin()));
        return true;
    }
    void RemoveAt(int index) {
        T item = std::move(m_items[Checked(index, Count())]);
        m_items.erase(m_items.begin() + index);
        m_removed.OnNext({index, std::move(item)});
        m_countChanged.OnNext(Count());
    }
    void Replace(int index, T item) {
        T old = std::exchange(m_items[Checked(index, Count())], item);
        m_replaced.OnNext({index, std::move(old), std::move(item)});
    }
    void Move(int oldIndex, int newIndex) {
        // Both indices are checked before the item is moved out, or a bad target would leave a
        // hollow item behind. The target counts in the list without the item: moving 0 to 1 in {6,
        // 5} leaves {5} and then gives {5, 6}.
        Checked(newIndex, Count());
        T item = std::move(m_items[Checked(oldIndex, Count())]);
        m_items.erase(m_items.begin() + oldIndex);
        m_items.insert(m_items.begin() + newIndex, item);
        m_moved.OnNext({oldIndex, newIndex, std::move(item)});
    }
    // Observers get one reset and no removal for each item. The reset comes even when the
    // collection was empty, the count only when it really drops to 0.
    void Clear() {
        const bool hadItems = !m_items.empty();
        m_items.clear();
        m_reset.OnNext({});
        if (hadItems) m_countChanged.OnNext(0);
    }

    Observable<AddEvent> ObserveAdd() { return m_added.AsObservable(); }
    Observable<RemoveEvent> ObserveRemove() { return m_removed.AsObservable(); }
    Observable<ReplaceEvent> ObserveReplace() { return m_replaced.AsObservable(); }
    Observable<MoveEvent> ObserveMove() { return m_moved.AsObservable(); }
    Observable<Nothing> ObserveReset() { return m_reset.AsObservable(); }
    Observable<int> ObserveCountChanged() { return m_countChanged.AsObservable(); }

 private:
    static int Checked(int index, int end) {
        if (index < 0 || index >= end) throw IndexOutOfRangeException("The index is outside the collection");
        return index;
    }

    std::vector<T> m_items;
    Subject<AddEvent> m_added;
    Subject<RemoveEvent> m_removed;
    Subject<ReplaceEvent> m_replaced;
    Subject<MoveEvent> m_moved;
    Subject<Nothing> m_reset;
    Subject<int> m_countChanged;
};

}  // namespace zarn
