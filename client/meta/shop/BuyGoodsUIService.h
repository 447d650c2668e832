/*
 * Takes the player through buying goods, paid either through a payment provider or with in-game
 * currency. Both public calls are coroutines that end in a bool, and the private steps split the
 * way there into a check, a choice of provider, the payment itself, analytics, and an explanation
 * of a failure. The collaborators are shared and fixed at construction, so the steps can be const
 * and pass what they need as arguments.
 */
#pragma once
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Container.h"

namespace zarn {
class AnalyticsAdaptersMediator;
class BillingConfigurationDataSource;
class IBlockUIService;
class IClientEventsService;
class IDialogWindowUIService;
class IHVBillingService;
class PersistentClientFeatureToggleRepository;
class PersistentCurrencyRepository;
class PersistentFeatureToggleRepository;
class RichHintUIService;
class ServerNotConfirmedException;
}  // namespace zarn

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::rewards {
class RewardItemDataFactory;
}

namespace zarn::view {
class MatchingActionsBlocker;
}

namespace zarn::shop {

class HVNativeBillingException;
class IPaymentMethodUIService;
class ProviderBillingService;
class PurchaseConsumeHandler;

class BuyGoodsUIService final : public goods::IBuyGoodsUIService, public DisposableWithCts {
 public:
    // Shared pointers keep the collaborators alive as long as the service, and let the types stay
    // forward declared here. The source file that uses them needs their full headers.
    struct Needs {
        std::shared_ptr<IBlockUIService> Block;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<PurchaseConsumeHandler> Store;
        std::shared_ptr<ProviderBillingService> Providers;
        std::shared_ptr<BillingConfigurationDataSource> WaysToPay;
        std::shared_ptr<IPaymentMethodUIService> PaymentMethods;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentClientFeatureToggleRepository> ClientFeatures;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<rewards::RewardItemDataFactory> Rewards;
    };
    using Interfaces = Types<goods::IBuyGoodsUIService>;
    using Goods = std::shared_ptr<ClientGoods>;

    // The factory is passed apart from the needs because it is wanted just during construction:
    // the service keeps a handler, not the factory.
    BuyGoodsUIService(Needs needs, const std::shared_ptr<AnswerStatusErrorHandlerFactory>& errors);

    // The goods come by value so that the coroutine owns a share of them. A reference could dangle
    // once the caller goes on while the purchase is suspended.
    Task<bool> BuyGoodsAsync(Goods goods, CancellationToken token, goods::BuyGoodsInitiator initiator,
                             int amount) override;
    Task<bool> BuyGoodsWithConfirmAsync(Goods goods, CancellationToken token,
                                        goods::BuyGoodsInitiator initiator, int amount) override;

 private:
    /// Tells the player why not.
    bool CanBuy(const ClientGoods& goods, int amount) const;
    bool IsRealPurchase(const ClientGoods& goods) const;
    std::string NameOf(const ClientGoods& goods, int amount) const;
    // An optional lets the absence of a provider be told apart from any provider name, so test it
    // before handing the value to PayAsync.
    Task<std::optional<std::string>> SelectPaymentProviderAsync(goods::BuyGoodsInitiator initiator) const;
    Task<> PayAsync(Goods goods, std::string provider, CancellationToken token) const;
    Task<> BuyForCurrencyAsync(Goods goods, int amount, CancellationToken token) const;

    void SendTap(const ClientGoods& goods) const;
    void SendSuccess(const ClientGoods& goods) const;
    // The overload is picked by the static type, so an exception has to be caught as its own class
    // to reach the right one.
    void Explain(const ServerNotConfirmedException& refusal) const;
    void Explain(const HVNativeBillingException& failure) const;

    const Needs m;
    // Held by value, which is why its header is included above rather than the class forward
    // declared.
    const AnswerStatusErrorHandler m_errors;
};

}  // namespace zarn::shop
