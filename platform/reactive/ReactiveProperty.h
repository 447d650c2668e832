#pragma once
#include <utility>

#include "platform/reactive/Observable.h"

namespace zarn {

/// A value that views follow. Subscribing delivers the current value at once, inside the call; setting an
/// equal value notifies nobody.
template <class T>
class ReactiveProperty {
 public:
    using Observer = typename Observable<T>::Observer;

    ReactiveProperty() = default;
    explicit ReactiveProperty(T value) : m_value(std::move(value)) {}

    const T& Value() const { return m_value; }
    void SetValue(T value) {
        if (!(m_value == value)) SetValueAndForceNotify(std::move(value));
    }
    ReactiveProperty& operator=(T value) {
        SetValue(std::move(value));
        return *this;
    }
    /// Notifies also when the value is equal to the old one.
    void SetValueAndForceNotify(T value) {
        m_value = std::move(value);
        m_changes.OnNext(m_value);
    }

    Subscription Subscribe(Observer observer) const {
        // The observer stands in the list before it sees the current value, so a change that it makes itself
        // reaches it as well.
        Subscription subscription = m_changes.Subscribe(observer);
        observer(m_value);
        return subscription;
    }
    /// The property as a stream; it must outlive new subscriptions to that stream.
    Observable<T> AsObservable() const {
        return Observable<T>([this](Observer observer) { return Subscribe(std::move(observer)); });
    }
    /// The values to come, without the current one.
    Observable<T> Changes() const { return m_changes.AsObservable(); }

 private:
    T m_value{};
    mutable Subject<T> m_changes;
};

/// A property for those who may only read it.
template <class T>
using IReadOnlyReactiveProperty = const ReactiveProperty<T>;

}  // namespace zarn
