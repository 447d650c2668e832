#pragma once
#include <string>
#include <utility>

#include "platform/values/Exception.h"

namespace zarn {

/// A service of the platform that is found without being handed around: `Http::Current()`. The newest one
/// that exists is the current one, so a test simply makes its own. The class states what it is, for the
/// failure where there is none: `static constexpr const char* AmbientName = "HTTP client";`
template <class T>
class Ambient {
 public:
    Ambient(const Ambient&) = delete;
    Ambient& operator=(const Ambient&) = delete;

    static bool Exists() { return s_current != nullptr; }
    static T& Current() {
        if (!s_current) throw InvalidOperationException(std::string("There is no ") + T::AmbientName);
        return static_cast<T&>(*s_current);
    }

 protected:
    Ambient() : m_previous(std::exchange(s_current, this)) {}
    ~Ambient() {
        // A newer one may still refer to this one as its predecessor.
        Ambient** place = &s_current;
        while (*place && *place != this) place = &(*place)->m_previous;
        if (*place) *place = m_previous;
    }

 private:
    static inline Ambient* s_current = nullptr;
    Ambient* m_previous;
};

}  // namespace zarn
