#include "client/app/utils/Locker.h"

#include "core/tasks/SafeInvoke.h"

namespace zarn {

bool Locker::Lock(const void* owner) {
    if (HasLock(owner)) return false;
    m_lockers.insert(owner);
    if (LockCount() == 1) HVSafeInvoke([this] { OnLockChanged.Raise(); });
    return true;
}

bool Locker::Unlock(const void* owner) {
    if (!HasLock(owner)) return false;
    m_lockers.erase(owner);
    if (!IsLocked()) HVSafeInvoke([this] { OnLockChanged.Raise(); });
    return true;
}

bool Locker::HasLock(const void* owner) const {
    if (!owner) throw ArgumentNullException("lockObject");
    return m_lockers.contains(owner);
}

}  // namespace zarn
