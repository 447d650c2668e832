#pragma once
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "platform/injection/Container.h"

// The two services that collect errors. They do nothing but on a phone, and of the session's id, which opens
// the session, they get only a checksum.

namespace zarn {

class AppAnalyticsAdapter : public IAnalyticsAdapter, public IInitializable, public DisposableWithCts {
 public:
    using Interfaces = Types<IAnalyticsAdapter>;

    void Initialize() override;
    void UpdateSessionId(const std::string& sessionId) override;
    void UpdateAccountId(int accountId) override;
    void UpdateBattleId(const std::string& battleId) override;

 private:
    Task<> RequestDeviceId();
    void DisposeInternal() override;

    bool m_isInitialized = false;
};

/// Leaves a trail of what the application did before a crash.
class CrashReportAdapter : public IAnalyticsAdapter, public IInitializable, public DisposableWithCts {
 public:
    using Interfaces = Types<IAnalyticsAdapter>;

    explicit CrashReportAdapter(std::shared_ptr<ApplicationEventDispatcher> applicationEventDispatcher)
        : m_applicationEventDispatcher(std::move(applicationEventDispatcher)) {}

    void Initialize() override;
    void UpdateSessionId(const std::string& sessionId) override;
    void UpdateBattleId(const std::string& battleId) override;

    // Silent until the service is ready.
    static void SetUserId(int userId);
    static void SetCustomKey(const std::string& key, const std::string& value);

 private:
    Task<> CheckDependencies();
    void LeaveTrail();
    void DisposeInternal() override;

    static inline bool s_isInitialized = false;
    const std::shared_ptr<ApplicationEventDispatcher> m_applicationEventDispatcher;
    CompositeDisposable m_trail;
};

}  // namespace zarn
