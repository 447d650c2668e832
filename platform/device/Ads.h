#pragma once
#include <string>
#include <vector>

#include "platform/reactive/Observable.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(AdFormat, Rewarded, Interstitial)

/// What happens to an advertisement, in this order; Rewarded and Closed come in either order.
ENUM(AdEventKind, Ready, LoadFailed, Opened, ShowFailed, Rewarded, Closed)

struct AdEvent {
    AdFormat Format = AdFormat::Rewarded;
    AdEventKind Kind = AdEventKind::Ready;
    std::string Info;   // for logs
    int ErrorCode = 0;  // of the two failures
    std::string Placement, RewardName;
    int RewardAmount = 0;
};

struct AdStartResult {
    bool Success = false;
    bool IsQualityEnabled = false;
    int ErrorCode = 0;
    std::string ErrorMessage;
};

/// The service that finds and shows advertisements.
class IAdService {
 public:
    virtual ~IAdService() = default;

    virtual void ValidateIntegration() = 0;
    virtual void SetManualLoading(AdFormat format, bool manual) = 0;
    /// `Started` tells the end of it.
    virtual void Start(std::string applicationKey, std::string userId, std::vector<AdFormat> formats) = 0;
    virtual Observable<AdStartResult> Started() = 0;
    /// The group of players that the service counts this one to.
    virtual Observable<std::string> SegmentReceived() = 0;

    virtual bool IsReady(AdFormat format) const = 0;
    virtual void Load(AdFormat format) = 0;
    virtual void Show(AdFormat format) = 0;
    virtual Observable<AdEvent> Events() = 0;
};

}  // namespace zarn
