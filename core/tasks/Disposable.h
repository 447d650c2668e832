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
    /// Throws ObjectDisposedException with the name of the class.
    void ThrowIfDisposed() const;

 private:
    bool m_isDisposed = false;
};

/// A service whose tasks hold the token of `Cts`. Its end cancels them, ends what was added to
/// `Subscriptions`, and then calls DisposeInternal.
class DisposableWithCts : public Disposable {
 public:
    void Dispose() final {
        Disposable::Dispose();
        Cts.Cancel();
        Cts.Dispose();
        Subscriptions.Dispose();
        DisposeInternal();
    }

 protected:
    /// All work that held the token has ended.
    virtual void DisposeInternal() {}

    CancellationTokenSource Cts;
    CompositeDisposable Subscriptions;
};

}  // namespace zarn
