#pragma once
#include "shared/wire/records/Kind.h"

namespace zarn {

/// Refers to a list that several records hold together: a copy is the same list, and `->` reaches it. It is
/// absent until made with `Present`. On the wire it is a plain list, so each record that is read has its own.
template <class T>
class SharedList {
 public:
    SharedList() = default;
    SharedList(PresentTag) : m_shared(New<Shared>()) {}

    explicit operator bool() const { return m_shared != nullptr; }
    List<T>& operator*() const { return m_shared->Members; }
    List<T>* operator->() const { return &m_shared->Members; }
    /// Lets go of the list; its other holders keep it.
    void Reset() { m_shared = nullptr; }

 private:
    struct Shared : RefCounted {
        List<T> Members{Present};
    };

    Ref<Shared> m_shared;
};

namespace detail {

template <class T>
inline constexpr ContainerOperations kSharedListOperations{
    .Look = [](const void* container) -> ContainerOperations::View {
        const auto& list = *static_cast<const SharedList<T>*>(container);
        return list ? kSequenceOperations<List<T>>.Look(&*list) : ContainerOperations::View{};
    },
    .Make = [](void* container, int count) -> ContainerOperations::View {
        auto& list = *static_cast<SharedList<T>*>(container);
        list = SharedList<T>(Present);
        return kSequenceOperations<List<T>>.Make(&*list, count);
    },
    .Add = nullptr,
    .Reset = [](void* container) { static_cast<SharedList<T>*>(container)->Reset(); },
};

template <class T>
struct KindFor<SharedList<T>> {
    static constexpr Kind Make() {
        Kind kind = KindFor<List<T>>::Make();
        kind.Size = sizeof(SharedList<T>);
        kind.Container = &kSharedListOperations<T>;
        return kind;
    }
};

}  // namespace detail
}  // namespace zarn
