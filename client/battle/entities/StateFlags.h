#pragma once

#include "platform/values/Enum.h"

namespace zarn::view {

/// A set of the members of an enum that FLAGS has declared.
template <NamedEnum Flags>
class StateFlags {
 public:
    StateFlags(Flags value = {}) : m_bits(static_cast<int>(value)) {}

    Flags Value() const { return static_cast<Flags>(m_bits); }
    /// Any of them.
    bool Has(Flags flags) const { return HasFlag(Value(), flags); }
    Flags Only(Flags flags) const { return static_cast<Flags>(m_bits & static_cast<int>(flags)); }

    void Set(Flags flags, bool on = true) {
        m_bits = on ? m_bits | static_cast<int>(flags) : m_bits & ~static_cast<int>(flags);
    }
    void Clear(Flags flags) { Set(flags, false); }

    friend bool operator==(StateFlags, StateFlags) = default;

 private:
    int m_bits;
};

}  // namespace zarn::view
