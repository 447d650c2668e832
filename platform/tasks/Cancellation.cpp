#include "platform/tasks/Cancellation.h"

#include <memory>

namespace zarn {

void detail::CancellationState::Cancel() {
    if (std::exchange(Cancelled, true)) return;
    const Ref<CancellationState> self(this);
    std::exception_ptr firstFailure;
    while (!Hooks.empty()) {
        CancellationHook& hook = Hooks.front();
        Hooks.pop_front();  // running the hook may destroy it
        try {
            hook.OnCancelled();
        } catch (...) {
            if (!firstFailure) firstFailure = std::current_exception();
        }
    }
    if (firstFailure) std::rethrow_exception(firstFailure);
}

Subscription CancellationToken::Register(std::function<void()> callback) const {
    struct Registration final : detail::CancellationHook {
        explicit Registration(std::function<void()> run) : Run(std::move(run)) {}
        void OnCancelled() override {
            const auto run = std::move(Run);  // it may end this registration
            run();
        }
        std::function<void()> Run;
    };

    if (!m_state) return {};
    if (m_state->Cancelled) {
        callback();
        return {};
    }
    auto registration = std::make_shared<Registration>(std::move(callback));
    m_state->Hooks.push_back(*registration);
    return Subscription([registration]() mutable { registration.reset(); });
}

CancellationTokenSource CancellationTokenSource::LinkedTo(std::initializer_list<CancellationToken> tokens) {
    CancellationTokenSource source;
    for (const CancellationToken& token : tokens) {
        source.m_kept += token.Register([state = source.m_state] { state->Cancel(); });
    }
    return source;
}

CancellationToken CancellationTokenSource::Token() const {
    ThrowIfDisposed();
    return CancellationToken(m_state);
}

void CancellationTokenSource::Cancel() {
    ThrowIfDisposed();
    m_state->Cancel();
}

void CancellationTokenSource::Dispose() {
    m_disposed = true;
    m_kept.Dispose();
}

void CancellationTokenSource::ThrowIfDisposed() const {
    if (m_disposed) throw ObjectDisposedException("The cancellation source is disposed of");
}

}  // namespace zarn
