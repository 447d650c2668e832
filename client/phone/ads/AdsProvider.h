#pragma once
#include <map>
#include <memory>
#include <string>

#include "core/logging/PackagesLogger.h"
#include "platform/reactive/Event.h"
#include "platform/tasks/Task.h"

namespace zarn {

struct HVAdLoggerPrefix {
    static constexpr std::string_view PREFIX = "[HVAds] ";
};

/// A line for the log of advertisements.
template <class... Arguments>
std::string AdsLine(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
    return std::string(HVAdLoggerPrefix::PREFIX) + fmt::format(format, std::forward<Arguments>(arguments)...);
}

FLAGS(HVAdShowOptions, None = 0, Required = 1, ShowOnlyIfAlreadyLoaded = 2, ShowWaitingWindow = 4,
      Default = 7)
ENUM(HVAdLoadingStatus, Success, PluginDisabled, RequestFailure, Failed, Timeout)
/// Only ContentShow means that it was watched.
ENUM(HVAdShowStatus, NotSpecified = -99, NoNeedToShow = -1, PluginDisabled, RequestFailure, ShowFailed,
     ContentShow, ContentDismiss, Failed, Rejected, Timeout, NotReady)

struct HVAdShowParams {
    zarn::HVAdShowOptions HVAdShowOptions{};
};

struct HVAdShowResult {
    HVAdShowStatus Status = HVAdShowStatus::NotSpecified;
    Text ErrorMessage = {};

    std::string ToString() const {
        return fmt::format("Status : {}\n{}{}", Status,
                           ErrorMessage.IsEmpty() ? "" : "ErrorMessage : ", ErrorMessage.Str());
    }
};

/// One format of one network. Opening a session loads an advertisement; showing it closes the session.
class IHVAdsService {
 public:
    virtual ~IHVAdsService() = default;
    virtual std::string ServiceId() const = 0;
    virtual void OpenAdSession() = 0;
    virtual void CloseAdSession() = 0;
    virtual bool HasOpenedAdSession() const = 0;
    virtual Task<HVAdShowResult> ShowAdsAsync(HVAdShowParams parameters) = 0;
    /// Another service takes its place.
    virtual void Close() = 0;
};

/// Shows advertisements through the current service, which is the first that was added until it is changed.
class HVAdsProvider {
 public:
    using Services = std::map<std::string, std::shared_ptr<IHVAdsService>>;

    explicit HVAdsProvider(std::shared_ptr<HVPackagesLoggerAdapter> logger) : m_logger(std::move(logger)) {}

    Event<> AdsServiceChanged;
    const Services& AdsServices() const { return m_services; }
    IHVAdsService* CurrentAdsService() const { return m_currentAdsService; }
    bool HasAdsService() const { return m_currentAdsService != nullptr; }
    void AddService(std::shared_ptr<IHVAdsService> service);
    void ChangeAdsService(const std::string& serviceId);

    bool HasOpenedAdSession() const {
        return m_currentAdsService && m_currentAdsService->HasOpenedAdSession();
    }
    void OpenAdsSession();
    void CloseAdsSession();
    Task<HVAdShowResult> ShowAdsAsync(HVAdShowParams parameters = {});

 private:
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    Services m_services;
    IHVAdsService* m_currentAdsService = nullptr;
};

}  // namespace zarn
