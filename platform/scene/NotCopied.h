#pragma once
#include <utility>

namespace zarn {

/// A member of a component that its copies begin without: what it is doing, not what its template says.
template <class T>
class NotCopied : public T {
 public:
    using T::T;
    using T::operator=;
    NotCopied() = default;
    NotCopied(const NotCopied&) : T() {}
    NotCopied& operator=(const NotCopied&) { return *this; }
    NotCopied& operator=(T&& value) {
        T::operator=(std::move(value));
        return *this;
    }
};

}  // namespace zarn
