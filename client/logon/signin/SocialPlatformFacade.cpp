#include "client/logon/signin/SocialPlatformFacade.h"

#include "core/tasks/Period.h"
#include "platform/device/Application.h"
#include "platform/tasks/Timers.h"

namespace zarn::net {
namespace {

/// A time limit that does not run while the application is in the background.
class SignInWaiter {
 public:
    SignInWaiter(const CancellationToken& caller, int timeoutMs)
        : m_end(std::make_shared<CancellationTokenSource>(CancellationTokenSource::LinkedTo({caller}))),
          m_timeout(timeoutMs) {
        Start();
    }

    /// Cancelled by the caller, or when the time is up.
    CancellationToken Token() const { return m_end->Token(); }

 private:
    void Start() {
        if (m_timeout.count() >= 1)
            RunAfter(m_timeout, [end = m_end] { end->Cancel(); }, m_running.BeginAnew(), FrameClock::Game);
    }

    const std::shared_ptr<CancellationTokenSource> m_end;  // cancelling it may end this object
    Period m_running;
    const std::chrono::milliseconds m_timeout;
    const Subscription m_pauses = Application::Current().PauseChanged.Subscribe([this](bool paused) {
        m_running.End();
        if (!paused) Start();
    });
};

}  // namespace

Task<HVSignInResult> HVSocialPlatformFacade::SignInInternalAsync(
    Task<HVSignInResult> (IHVSocialPlatform::*signIn)(), CancellationToken token, int timeoutMs) {
    const SignInWaiter waiter(token, timeoutMs);
    try {
        co_return co_await WithCancellation((*m_socialPlatform.*signIn)(), waiter.Token());
    } catch (const OperationCanceledException&) {
        if (token.IsCancellationRequested()) throw;
        co_return HVSignInResult{.Status = HVSignInStatus::Timeout,
                                 .ErrorMessage = "Sign in canceled by timeout"};
    } catch (const std::exception& failure) {
        co_return HVSignInResult{.Status = HVSignInStatus::Fail,
                                 .ErrorMessage = fmt::format("Exception: {}", failure.what())};
    }
}

}  // namespace zarn::net
