#pragma once
#include <memory>
#include <type_traits>

#include "platform/values/Exception.h"

namespace zarn {

/// A reference to a scene object, a component or an asset that reads as absent once that is destroyed. It
/// does not keep anything alive: scene objects belong to their scene.
template <class T>
class Live {
 public:
    Live() = default;
    Live(std::nullptr_t) {}
    Live(T* object) : m_object(object) {
        if (object) m_life = object->weak_from_this();
    }
    template <class Other>
        requires std::is_convertible_v<Other*, T*>
    Live(const Live<Other>& other) : m_object(other.m_object), m_life(other.m_life) {}

    /// The object, or null when there is none any more.
    T* Get() const { return m_object && !m_life.expired() && !m_object->IsDestroyed() ? m_object : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) throw NullReferenceException("The object is absent or destroyed");
        return *object;
    }

    /// Whether something was referred to, destroyed or not.
    bool HasReference() const { return m_object != nullptr; }
    void Reset() { *this = Live(); }

    /// Two references are equal when they are to the same object; destroyed ones are equal to none.
    friend bool operator==(const Live& one, const Live& other) { return one.Get() == other.Get(); }
    friend bool operator==(const Live& live, const T* object) { return live.Get() == object; }
    friend bool operator==(const Live& live, std::nullptr_t) { return live.Get() == nullptr; }

 private:
    template <class>
    friend class Live;

    T* m_object = nullptr;
    std::weak_ptr<const void> m_life;
};

}  // namespace zarn
