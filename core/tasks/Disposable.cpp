#include "core/tasks/Disposable.h"

#include "platform/values/Named.h"

namespace zarn {

void Disposable::ThrowIfDisposed() const {
    if (!m_isDisposed) return;
    const auto* named = dynamic_cast<const Named*>(this);
    throw ObjectDisposedException("Cannot access a disposed object: " +
                                  std::string(named ? named->TypeName() : "a service"));
}

}  // namespace zarn
