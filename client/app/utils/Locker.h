#pragma once
#include <set>

#include "platform/reactive/Event.h"

namespace zarn {

/// A lock that any number of owners hold at once, such as everybody who wants the camera to stand still. An
/// owner is any object; null throws ArgumentNullException. Main thread only.
class Locker {
 public:
    /// When the first owner comes and when the last one goes.
    Event<> OnLockChanged;

    /// These two say whether the owner's part changed.
    bool Lock(const void* owner);
    bool Unlock(const void* owner);

    bool HasLock(const void* owner) const;
    bool IsLocked() const { return !m_lockers.empty(); }
    int LockCount() const { return static_cast<int>(m_lockers.size()); }

 private:
    std::set<const void*> m_lockers;
};

}  // namespace zarn
