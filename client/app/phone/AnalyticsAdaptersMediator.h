/*
 * Declares the events, their parameters and the interface through which the client reports them.
 * Parameters travel in a std::map, so an implementation meets them sorted by key, not in the order
 * they were added.
 */
#pragma once
#include <map>
#include <string>

#include "platform/values/Enum.h"

namespace zarn {

/// The services get the member's name.
ENUM(AnalyticsEventType, System_0_Initialization_Ping_Error = 29, System_1_Initialization_Ping_Complete,
     System_2_Initialization_Open_Main, System_3_Initialization_Registration_Error,
     System_4_Initialization_Registration_Complete, System_5_Initialization_Online_Profile)
ENUM(AnalyticsParamNameI, GoldCount, CrystalsCount, MillisecondsCount)
using AnalyticsParams = std::map<AnalyticsParamNameI, std::int64_t>;

/// Tells the phone's analytics services what happens.
class IAnalyticsAdaptersMediator {
 public:
    virtual ~IAnalyticsAdaptersMediator() = default;
    virtual void UpdateAccountId(int accountId) = 0;
    virtual void UpdateSessionId(const std::string& sessionId) = 0;
    // The default holds for calls through this interface; an override does not inherit it.
    virtual void SendCustomEvent(AnalyticsEventType eventType, const AnalyticsParams& parameters = {}) = 0;
};

}  // namespace zarn
