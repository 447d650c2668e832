#pragma once
#include <memory>

#include "shared/wire/records/Kind.h"

namespace zarn {

/// An array that keeps up to `Usual` members within itself, so that a record and its members lie together in
/// memory. On the wire it is a plain array; like that it starts absent.
template <class T, int Usual>
class InlineArray {
 public:
    InlineArray() = default;
    InlineArray(const InlineArray& other) {
        if (other.IsPresent()) Make(other.m_count);
        std::copy(other.begin(), other.end(), begin());
    }
    InlineArray& operator=(const InlineArray&) = delete;

    bool IsPresent() const { return m_count > 0 || m_far; }
    int Count() const { return m_count; }

    T* data() { return m_count <= Usual ? m_near : m_far.get(); }
    const T* data() const { return m_count <= Usual ? m_near : m_far.get(); }
    T* begin() { return data(); }
    T* end() { return data() + m_count; }
    const T* begin() const { return data(); }
    const T* end() const { return data() + m_count; }

    T& operator[](int index) { return data()[Checked(index)]; }
    const T& operator[](int index) const { return data()[Checked(index)]; }

    /// Makes the array present, with that many members at their defaults.
    void Make(int count) {
        if (count < 0) ThrowOutside();
        Reset();
        if (count == 0 || count > Usual) m_far = std::make_unique<T[]>(count);
        m_count = count;
    }
    /// Makes the array absent.
    void Reset() {
        m_count = 0;
        std::ranges::fill(m_near, T{});
        m_far.reset();
    }

 private:
    int Checked(int index) const {
        if (static_cast<unsigned>(index) >= static_cast<unsigned>(m_count)) ThrowOutside();
        return index;
    }
    [[noreturn, gnu::noinline]] static void ThrowOutside() {
        throw IndexOutOfRangeException("An index is outside its array");
    }

    int m_count = 0;
    T m_near[Usual]{};
    std::unique_ptr<T[]> m_far;  // for more members; an array that is present and empty has it too
};

template <class T, int Usual>
struct detail::KindFor<InlineArray<T, Usual>> {
    static constexpr Kind Make() {
        Kind kind = KindFor<Array<T>>::Make();
        kind.Size = sizeof(InlineArray<T, Usual>);
        kind.Container = &kSequenceOperations<InlineArray<T, Usual>>;
        return kind;
    }
};

}  // namespace zarn
