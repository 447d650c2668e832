#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "platform/tasks/Task.h"

namespace zarn {

/// Counts players and collects errors.
class IAppAnalytics {
 public:
    virtual ~IAppAnalytics() = default;
    /// The id that the service gave this device; fails with the service's reason.
    virtual Task<std::string> RequestDeviceId() = 0;
    /// Goes with every error from now on.
    virtual void SetErrorEnvironment(const std::string& key, const std::string& value) = 0;
};

/// Sends a report when the application crashes.
class ICrashReports {
 public:
    virtual ~ICrashReports() = default;
    /// 0 when everything is there that the service needs.
    virtual Task<int> CheckDependencies() = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    /// A line of the trail that led to a crash.
    virtual void Log(const std::string& line) = 0;
};

struct StoreTransaction {
    std::string ProductId, CurrencyCode;
    int Quantity = 1;
    double UnitPrice = 0;
    std::optional<std::string> TransactionId;
    std::string Receipt;
    std::optional<std::string> Signature;
};

/// Tells which advertisement brought the player.
class IAttribution {
 public:
    using Info = std::map<std::string, std::string>;

    virtual ~IAttribution() = default;
    /// Called at the start and whenever the application comes back to the front.
    virtual void Connect(const std::string& applicationKey) = 0;
    virtual std::string InstallationId() const = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SendEvent(const std::string& name, std::optional<std::string> value) = 0;
    virtual void Report(const StoreTransaction& transaction) = 0;
    /// May answer several times, with nothing while it does not know.
    virtual void RequestInfo(std::function<void(const Info&)> answer) = 0;
};

}  // namespace zarn
