#pragma once
#include <atomic>
#include <boost/intrusive_ptr.hpp>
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

 private:
    friend void intrusive_ptr_add_ref(const void* object) noexcept;
    friend void intrusive_ptr_release(const void* object) noexcept;

    mutable std::atomic<int> m_references{0};
};

inline void intrusive_ptr_add_ref(const void* object) noexcept {
    static_cast<const RefCounted*>(object)->m_references.fetch_add(1, std::memory_order_relaxed);
}

inline void intrusive_ptr_release(const void* object) noexcept {
    auto* counted = static_cast<const RefCounted*>(object);
    if (counted->m_references.fetch_sub(1, std::memory_order_acq_rel) == 1) delete counted;
}

/// A reference to a RefCounted object, absent until set. Using an absent one throws NullReferenceException.
template <class T>
using Ref = boost::intrusive_ptr<T>;

template <class T, class... Arguments>
Ref<T> New(Arguments&&... arguments) {
    return Ref<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace zarn
