#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/device/Ads.h"
#include "platform/device/Analytics.h"
#include "platform/device/Notifications.h"
#include "platform/device/Store.h"
#include "platform/math/Math.h"
#include "platform/tasks/Task.h"
#include "platform/values/Ambient.h"
#include "platform/values/DateTime.h"

namespace zarn {

class IVibrator {
 public:
    virtual ~IVibrator() = default;
    virtual bool IsPresent() const = 0;
    virtual void Vibrate(std::int64_t milliseconds) = 0;
    /// Pauses and vibrations in turn, in milliseconds, beginning with a pause; played once.
    virtual void Vibrate(const std::vector<std::int64_t>& pattern) = 0;
    virtual void Cancel() = 0;
};

class IGyroscope {
 public:
    virtual ~IGyroscope() = default;
    virtual bool IsPresent() const = 0;
    virtual bool IsEnabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    /// Around the device's axes, in radians a second; none while it is switched off.
    virtual Vector3 RotationRate() const = 0;
    virtual Vector3 UserAcceleration() const = 0;
    virtual float UpdateInterval() const = 0;  // seconds
};

enum class GamesSignInStatus { Success, InternalError, Cancelled };

/// The account that the player has for all games on the phone.
class IGamesService {
 public:
    virtual ~IGamesService() = default;
    /// 0 when the service is there and up to date, else its reason.
    virtual int Availability() const = 0;
    virtual bool IsSignedIn() const = 0;
    virtual std::string UserId() const = 0;
    virtual std::string UserName() const = 0;
    virtual std::string UserImageUrl() const = 0;
    virtual Task<GamesSignInStatus> SignInSilently() = 0;
    virtual Task<GamesSignInStatus> SignIn() = 0;
    /// A code that works once, with which a server can check the player.
    virtual Task<std::string> RequestServerCode() = 0;
};

/// Asks the player for a review in the store, in two steps; both end with the store's error code or 0.
class IReviewService {
 public:
    virtual ~IReviewService() = default;
    virtual Task<int> RequestFlow() = 0;
    virtual Task<int> LaunchFlow() = 0;
};

struct AppUpdateInfo {
    int ErrorCode = 0;     // 0 when the store answered
    int Availability = 1;  // 0 unknown, 1 none, 2 available, 3 under way
};

/// Updates the application from the store.
class IUpdateService {
 public:
    virtual ~IUpdateService() = default;
    virtual Task<AppUpdateInfo> RequestInfo() = 0;
    /// Ends with the store's error code or 0.
    virtual Task<int> StartImmediateUpdate() = 0;
};

struct AdvertisingInfo {
    std::string Identifier;
    bool IsTrackingEnabled = false;
    std::string Error;
};

/// What the phone's system is asked for. Each answer is none where there is no phone.
class IPhoneSystem {
 public:
    virtual ~IPhoneSystem() = default;
    virtual std::optional<DateTime> InstallTime() const = 0;
    virtual std::optional<std::int64_t> RuntimeMaxMemory() const = 0;  // bytes
    /// Ends the process at once; the rest of the application is not asked.
    virtual void EndProcess() = 0;
    virtual Task<AdvertisingInfo> RequestAdvertisingInfo() = 0;
};

/// The services of the phone that the application runs on. All answers come on the main thread, one frame or
/// more after the question, and may never come: whoever asks has a time limit of its own.
class Phone : public Ambient<Phone> {
 public:
    static constexpr const char* AmbientName = "phone";
    virtual ~Phone() = default;

    virtual IPhoneSystem& System() = 0;
    virtual INotificationSystem& Notifications() = 0;
    virtual IPermissionSystem& Permissions() = 0;
    virtual IVibrator& Vibrator() = 0;
    virtual IGyroscope& Gyroscope() = 0;
    virtual IStore& Store() = 0;
    virtual IAdService& Ads() = 0;
    virtual IAppAnalytics& Analytics() = 0;
    virtual ICrashReports& CrashReports() = 0;
    virtual IAttribution& Attribution() = 0;
    virtual IGamesService& Games() = 0;
    virtual IReviewService& Reviews() = 0;
    virtual IUpdateService& Updates() = 0;
};

}  // namespace zarn
