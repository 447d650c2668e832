#include "core/tasks/Disposable.h"

#include "platform/diagnostics/Demangled.h"
#include "platform/values/Named.h"

namespace zarn {

void Disposable::ThrowIfDisposed() const {
    if (!m_isDisposed) return;
    const auto* named = dynamic_cast<const Named*>(this);
    throw ObjectDisposedException("Cannot access a disposed object: " +
                                  (named ? std::string(named->TypeName()) : Demangled(typeid(*this).name())));
}

}  // namespace zarn
