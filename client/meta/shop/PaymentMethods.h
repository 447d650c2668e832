#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/meta/goods/IBuyGoodsUIService.h"
#include "platform/values/Ref.h"

namespace zarn {
class ApplicationOpenURLHelper;
class BillingConfigurationDataSource;
struct BillingButtonInfo;
class IHVBillingService;
}  // namespace zarn

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::shop {

struct ShopPurchaseItem;

using BillingButtons = std::vector<Ref<BillingButtonInfo>>;

/// The ways to pay that are offered there, in the server's order. Throws until the server has named them.
BillingButtons SelectBillingButtonsList(const BillingConfigurationDataSource& configuration,
                                        goods::BuyGoodsInitiator initiator);

/// Lets the player pay in the browser. What was bought comes as soon as it is paid.
class ProviderBillingService {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<ApplicationOpenURLHelper> Browser;
    };

    explicit ProviderBillingService(Needs needs) : m(std::move(needs)) {}

    /// Ends when the page opens. Throws HVBuyGoodsException where the server refuses.
    Task<> SendProviderBillingRequest(ShopPurchaseItem item, std::string provider,
                                      CancellationToken token) const;

 private:
    const Needs m;
};

/// Asks the player how to pay.
class IPaymentMethodUIService {
 public:
    virtual ~IPaymentMethodUIService() = default;
    /// Gives the provider; none where the player does not want to pay.
    virtual Task<std::optional<std::string>> ShowPaymentMethodAndSelectProvider(BillingButtons buttons) = 0;
};

}  // namespace zarn::shop
