#pragma once
#include "platform/injection/Lifecycle.h"
#include "platform/reactive/Event.h"
#include "platform/tasks/Cancellation.h"

namespace zarn {

/// A service that ends once; disposing of it again throws.
class Disposable : public IDisposable, public EventListener {
 public:
    void Dispose() override {
        ThrowIfDisposed();
        m_isDisposed = true;
    }

 protected:
    bool IsDisposed() const { return m_isDisposed; }
    /// Throws ObjectDisposedException with the name of the class, where it has one.
    void ThrowIfDisposed() const;

 private:
    bool m_isDisposed = false;
};

/// One whose tasks and subscriptions hold the token of `Cts`, so that they end with it. A class that has more
/// to do in the end overrides Dispose and calls this one first.
class DisposableWithCtsOld : public Disposable {
 public:
    void Dispose() override {
        Disposable::Dispose();
        Cts.Cancel();
        Cts.Dispose();
    }

 protected:
    CancellationTokenSource Cts;
};

/// A service whose tasks hold the token of `Cts`. Its end cancels them and then calls DisposeInternal.
class DisposableWithCts : public DisposableWithCtsOld {
 public:
    void Dispose() final {
        DisposableWithCtsOld::Dispose();
        DisposeInternal();
    }

 protected:
    /// All work that held the token has ended.
    virtual void DisposeInternal() {}
};

}  // namespace zarn
