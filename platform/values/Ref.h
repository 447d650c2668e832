#pragma once
// Boost calls this for an absent reference. Unless the compiler is told beforehand that it throws, it has to
// read everything anew after each `->`.
namespace boost {
[[gnu::noreturn, gnu::cold]] void assertion_failed(const char*, const char*, const char*, long);
}

#include <atomic>
#include <boost/intrusive_ptr.hpp>
#include <concepts>
#include <utility>

namespace zarn {

/// An object that lives as long as references to it do. The count is atomic: the logic thread and the main
/// thread both hold rule types. A class derives from it through its first base, so that the count stands at
/// the object's start; references then work where the class is only declared.
class RefCounted {
 public:
    RefCounted() = default;
    RefCounted(const RefCounted&) {}  // a copy has no references yet
    RefCounted& operator=(const RefCounted&) { return *this; }
    virtual ~RefCounted() = default;

    int ReferenceCount() const { return m_references.load(std::memory_order_acquire); }

 private:
    friend void intrusive_ptr_add_ref(const void* object) noexcept;
    friend void intrusive_ptr_release(const void* object) noexcept;

    /// Ends the object. What only it held ends within the same call, without one call inside another for
    /// every link of a long chain.
    void Destroy() const noexcept;

    mutable std::atomic<int> m_references{0};
};

inline void intrusive_ptr_add_ref(const void* object) noexcept {
    static_cast<const RefCounted*>(object)->m_references.fetch_add(1, std::memory_order_relaxed);
}

inline void intrusive_ptr_release(const void* object) noexcept {
    auto* counted = static_cast<const RefCounted*>(object);
    if (counted->m_references.fetch_sub(1, std::memory_order_acq_rel) == 1) counted->Destroy();
}

/// A reference to a RefCounted object, absent until set. Using an absent one throws NullReferenceException.
template <class T>
using Ref = boost::intrusive_ptr<T>;

namespace detail {

/// Ends a new object whose count does not stand at its start, and throws.
[[noreturn]] void RefuseMisplacedCount(const RefCounted* object);

}  // namespace detail

template <std::derived_from<RefCounted> T, class... Arguments>
Ref<T> New(Arguments&&... arguments) {
    T* const object = new T(std::forward<Arguments>(arguments)...);
    const RefCounted* const counted = object;
    if (static_cast<const void*>(counted) != object) detail::RefuseMisplacedCount(counted);
    return Ref<T>(object);
}

}  // namespace zarn
