#pragma once
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "core/parameters/ParamsPairList.h"
#include "platform/values/Containers.h"
#include "platform/values/Named.h"

namespace zarn {

enum class AnalyticsEventType : int;
struct HVPurchaseInfo;

ENUM(AnalyticsParamNameS, TransactionId)
ENUM(AnalyticsParamNameI, GoldCount, CrystalsCount, MillisecondsCount)

/// The details of an event. Adding a name twice throws.
class AnalyticsParams {
 public:
    using Value = std::variant<std::string, std::int32_t, std::int64_t>;

    void Add(AnalyticsParamNameS name, const auto& value) {
        m_values.Add(EnumText(name), ToText(value).Str());
    }
    void Add(AnalyticsParamNameI name, std::int32_t value) { m_values.Add(EnumText(name), value); }
    void Add(AnalyticsParamNameI name, std::int64_t value) { m_values.Add(EnumText(name), value); }
    void Add(AnalyticsParamNameI name, std::uint64_t value) { Add(name, static_cast<std::int64_t>(value)); }

    const Map<std::string, Value>& Values() const { return m_values; }
    /// "GoldCount=5, TransactionId='a'"
    std::string ToString(bool quotesNumbers = false) const;

 private:
    Map<std::string, Value> m_values;
};

/// One outside service. It takes what it has a use for.
class IAnalyticsAdapter : public Named {
 public:
    virtual void SendCustomEvent(const std::string& /*eventName*/, const AnalyticsParams&) {}
    virtual void SendPurchaseEvent(const HVPurchaseInfo&) {}
    virtual void UpdateSessionId(const std::string&) {}
    virtual void UpdateAccountId(int) {}
    virtual void UpdateBattleId(const std::string&) {}
};

/// Tells all outside analytics services. One that fails is logged, and disturbs neither the others nor the
/// caller. Main thread only.
class AnalyticsAdaptersMediator {
 public:
    explicit AnalyticsAdaptersMediator(std::vector<std::shared_ptr<IAnalyticsAdapter>> adapters)
        : m_analyticsAdapters(std::move(adapters)) {}

    void UpdateAccountId(int accountId) const;
    void UpdateBattleId(const std::string& battleId) const;
    void UpdateSessionId(const std::string& sessionId) const;
    void SendCustomEvent(AnalyticsEventType eventType, const AnalyticsParams& parameters = {}) const;
    /// For a purchase that the server has confirmed.
    void SendPurchaseEvent(const HVPurchaseInfo& purchaseInfo) const;

 private:
    void TellAll(std::string_view operation, const ParamsPairList& details,
                 const std::function<void(IAnalyticsAdapter&)>& tell) const;

    const std::vector<std::shared_ptr<IAnalyticsAdapter>> m_analyticsAdapters;
};

}  // namespace zarn
