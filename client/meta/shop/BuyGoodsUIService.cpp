/*
 * Buys goods for the player, either with the game's currency by a request to the server or with
 * money through the store or another provider. BuyGoodsWithConfirmAsync() puts a dialog before
 * BuyGoodsAsync(), which checks the goods, reports the tap, lets the player choose a provider
 * where needed, blocks the interface and pays. Refusals and failures of the payment arrive as
 * exceptions, and the Explain() overloads turn them into messages. The goods are checked again
 * after the player has been asked something, as they can sell out meanwhile.
 */
#include "client/meta/shop/BuyGoodsUIService.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/SmallModels.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/shop/ClientGoods.h"
#include "client/gui/ParamNames.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/widgets/Currencies.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/rewards/RewardItemDataFactory.h"
#include "client/meta/shop/Installer.h"
#include "client/meta/shop/PaymentMethods.h"
#include "client/meta/shop/PurchaseConsumeHandler.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/OnNews.h"
#include "client/net/messages/RequestRejects.h"
#include "client/phone/ParamNames.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/utils/ParamNames.h"

namespace zarn::shop {
namespace {

using Ids = LocalizationStringIds;
using enum AnalyticsEventType;

constexpr Ids kFailed = Ids::FAILED_TO_MAKE_A_PURCHASE_PLEASE_TRY_AGAIN;
constexpr Ids kCheckInternet = Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN;
// Error ids for the dialogs. The first stands for an unavailable service, whether the server or
// the store reports it.
constexpr std::uint16_t kNoConnection = 1, kRefused = 2, kStoreFailed = 3;

// Refusals with a text of their own. Other statuses get kFailed and kRefused in Explain().
const AnswerStatusErrorHandler::ContentByAnswerStatus kRefusals = {
    {BuyGoodsAnswer::STATUS_NOT_ENOUGH_MONEY, {.Header = Ids::NOT_ENOUGH_RESOURCES}},
    {ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE,
     {.Header = kFailed, .Message = kCheckInternet, .ErrorId = kNoConnection}}};

bool CostsGems(const ClientGoods& goods) { return GoodsUtils::IsPaidWith(goods, Currency::ID_HARD); }

}  // namespace

BuyGoodsUIService::BuyGoodsUIService(Needs needs,
                                     const std::shared_ptr<AnswerStatusErrorHandlerFactory>& errors)
    : m(std::move(needs)), m_errors(errors->Create(kRefusals)) {}

// Callers show nothing when this returns false. Sold-out goods are refused silently, a blocked
// action gets its feedback from the blocker, and missing currency gives a sound and a hint.
bool BuyGoodsUIService::CanBuy(const ClientGoods& goods, int amount) const {
    if (goods.IsSoldOut()) return false;
    if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return false;
    if (m.Currencies->IsEnoughCurrency(goods, m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES),
                                       amount))
        return true;
    PlaySound(SoundEventType::UINotAvailable);
    m.Hints->ShowHint(
        {.DescriptionText = Localized(HintUtils::GetStringForNotEnoughCurrencyHint(goods.CostType->Id))});
    return false;
}

bool BuyGoodsUIService::IsRealPurchase(const ClientGoods& goods) const {
    // Goods sold purely for money count whatever the toggle says, others for native purchase only
    // while REAL_PURCHASES is on. BuyGoodsAsync() chooses the way to pay by this.
    return GoodsUtils::IsPureRealProduct(goods) ||
           (GoodsUtils::IsForNativePurchase(goods) &&
            m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES));
}

/// "Crowns ×500". Packs, premium and the like have names of their own.
std::string BuyGoodsUIService::NameOf(const ClientGoods& goods, int amount) const {
    using enum ProductItemTypeEnum;
    // The first item is read before the count is checked, so the product must have at least one.
    const Ref<ProductItem>& product = goods.Products->ProductItems[0];
    const bool isCounted = goods.Products->ProductItems.Count() == 1 &&
                           (product->Type == CURRENCY || product->Type == CARD || product->Type == SCROLL);
    if (!isCounted) return Localized(goods.Name);
    // Buying 2 goods of 250 crowns each gives "Crowns ×500".
    return fmt::format("{} ×{}", m.Rewards->GetRewardDataByProductItem(product).TextTitle,
                       amount * product->Amount);
}

Task<bool> BuyGoodsUIService::BuyGoodsWithConfirmAsync(Goods goods, CancellationToken token,
                                                       goods::BuyGoodsInitiator initiator, int amount) {
    if (!CanBuy(*goods, amount)) co_return false;
    const CostButtonArgs price = CostButtonViewUtils::GetCostButtonArgsForGood(
        *goods, StorePrices(*m.Billing, *goods),
        {.IsRealPurchaseEnabled = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES),
         .Amount = amount});
    const auto answer = co_await m.Dialogs->ShowConfirmationAsync(
        Localized(Ids::ARE_YOU_SURE_YOU_WANT_TO_BUY_AN_ITEM, NameOf(*goods, amount), TextOfPrices(price)),
        token);
    if (answer != UIDialogWindowResult::Ok) co_return false;
    // BuyGoodsAsync() calls CanBuy() again, since the balance may have changed while the dialog
    // was open. It gets the service's own token: the caller's covers the dialog, not the purchase
    // once confirmed.
    co_return co_await BuyGoodsAsync(std::move(goods), Cts.Token(), initiator, amount);
}

Task<bool> BuyGoodsUIService::BuyGoodsAsync(Goods goods, CancellationToken token,
                                            goods::BuyGoodsInitiator initiator, int amount) {
    if (!CanBuy(*goods, amount)) co_return false;
    // Reported before a provider is chosen, so a tap counts even if the player then goes no
    // further.
    SendTap(*goods);
    std::optional<std::string> provider;
    const bool isForMoney = IsRealPurchase(*goods);
    if (isForMoney) {
        provider = co_await SelectPaymentProviderAsync(initiator);
        // Leaving without a provider is no failure and ends without a message.
        if (!provider || provider->empty() || goods->IsSoldOut()) co_return false;
        // Stands outside the try block, so that this cancellation reaches the caller and is not
        // shown as a failed purchase.
        token.ThrowIfCancellationRequested();
    }
    // Comes after the choice of a provider, which needs the player's taps. The block is held by a
    // local and so lasts through the payment and the handlers below.
    const Subscription blocking = m.Block->BlockUI({.Depth = GUIManagedWindowDepth::ImportantWindow});
    try {
        co_await (isForMoney ? PayAsync(goods, *provider, token) : BuyForCurrencyAsync(goods, amount, token));
        // The news of what is left may wait behind other windows. Nobody shall pay again meanwhile.
        const bool isPaidLater = provider && *provider != BillingButtonInfo::STORE;
        // With one purchase left, the goods count as sold out at once. For a provider other than
        // the store the count stays, since the payment is still to come.
        if (!isPaidLater && !goods->IsSoldOut()) goods->DecreasePurchasesIfFinite();
        SendSuccess(*goods);
        co_return true;
    } catch (const HVBuyGoodsException& refusal) {
        Explain(refusal);
    } catch (const HVNativeBillingException& failure) {
        Explain(failure);
    } catch (const std::exception&) {
        HVLogger::Exception(std::current_exception());
        m.Dialogs->ShowMessage(kFailed);
    }
    co_return false;
}

Task<std::optional<std::string>> BuyGoodsUIService::SelectPaymentProviderAsync(
    goods::BuyGoodsInitiator initiator) const {
    BillingButtons buttons = SelectBillingButtonsList(*m.WaysToPay, initiator);
    // With no more than one way to pay there is nothing to choose, and a toggle can switch the
    // choice off. Both cases lead to the store.
    if (buttons.size() < 2 ||
        m.ClientFeatures->IsFeatureEnabled(ClientFeatureToggleTypes::DisablePaymentMethodSelect))
        co_return std::string(BillingButtonInfo::STORE);
    co_return co_await m.PaymentMethods->ShowPaymentMethodAndSelectProvider(std::move(buttons));
}

Task<> BuyGoodsUIService::PayAsync(Goods goods, std::string provider, CancellationToken token) const {
    const ShopPurchaseItem item(*goods);
    return provider == BillingButtonInfo::STORE
               ? m.Store->PurchaseAsync(item, token)
               : m.Providers->SendProviderBillingRequest(item, std::move(provider), token);
}

Task<> BuyGoodsUIService::BuyForCurrencyAsync(Goods goods, int amount, CancellationToken token) const {
    const Ref<BuyGoodsRequest> request = New<BuyGoodsRequest>();
    // In this class Goods names the pointer type of the parameters, so the type of the request
    // needs its namespace.
    request->Goods = boost::dynamic_pointer_cast<zarn::Goods>(goods->BaseEntity);
    request->Preset = goods->SalePreset();
    request->SaleDaily = goods->SaleDaily;
    request->OfferId = ShopPurchaseItem(*goods).OfferId;
    request->AmountInt = amount;
    const auto answer = co_await m.Messages->Ask(request, token);
    // A refusal becomes an HVBuyGoodsException, which BuyGoodsAsync() catches apart from other
    // errors and explains by its status.
    MessageHelper::ThrowIfNotConfirmed<HVBuyGoodsException>(*answer);
}

void BuyGoodsUIService::SendTap(const ClientGoods& goods) const {
    // Goods without a Sku are not reported with a store price. Those for gems give Event_11, all
    // others Event_16.
    if (goods.Sku.IsEmpty()) {
        return m.Analytics->SendCustomEvent(CostsGems(goods) ? Event_11_Crystals_In_App_Purchase_Start
                                                             : Event_16_Gold_In_App_Purchase_Start);
    }
    const HVSkuDetails* const details = m.Billing->GetSkuDetails(goods.Sku.Str());
    // Without details from the store there is no price to send, so neither event goes out.
    if (!details) return;
    m.Events->SendBillingEvent(ClientEventBillingName::TapPurchaseProduct, "", "",
                               {{CEParamNameS::CurrencyCode, details->CurrencyCode},
                                {CEParamNameS::Identifier, goods.Identifier()},
                                {CEParamNameI::OfferId, ShopPurchaseItem(goods).OfferId},
                                {CEParamNameS::Sku, goods.Sku},
                                {CEParamNameS::PriceStoreLocal, details->Price},
                                {CEParamNameF::PriceStoreLocalValue, details->PriceValue},
                                {CEParamNameF::PriceBaseUsd, details->OriginalPriceValue}});
    m.Analytics->SendCustomEvent(Event_1_Money_In_App_Purchase_Start);
}

/// What is paid with money is told where the server confirms it.
void BuyGoodsUIService::SendSuccess(const ClientGoods& goods) const {
    if (!goods.Sku.IsEmpty()) return;
    AnalyticsParams price;
    price.Add(CostsGems(goods) ? AnalyticsParamNameI::CrystalsCount : AnalyticsParamNameI::GoldCount,
              goods.CostValue);
    m.Analytics->SendCustomEvent(
        CostsGems(goods) ? Event_12_Crystals_In_App_Purchase_Success : Event_17_Gold_In_App_Purchase_Success,
        price);
}

void BuyGoodsUIService::Explain(const ServerNotConfirmedException& refusal) const {
    // Must be called from a catch block, because the log takes the exception being handled and not
    // the parameter.
    HVLogger::Exception(std::current_exception());
    m_errors.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(refusal.Status()), DomainEnum::BILLING,
                                            kFailed, kRefused);
}

void BuyGoodsUIService::Explain(const HVNativeBillingException& failure) const {
    // Cancelling is the player's own decision, so it is logged without a dialog.
    if (failure.FailureReason == HVPurchaseFailureReason::UserCancelled)
        return HVLogger::Info("Purchase was canceled by User");
    HVLogger::Error("HandleNativeBillingException: Purchase result failed with FailureReason",
                    {{CEParamNameS::Reason, failure.FailureReason}});
    // Gives the same error id and advice as STATUS_SERVICE_UNAVAILABLE in kRefusals. The remaining
    // reasons share kStoreFailed.
    if (failure.FailureReason == HVPurchaseFailureReason::PurchasingUnavailable) {
        m.Dialogs->ShowError(kFailed, DomainEnum::BILLING, kNoConnection, nullptr, kCheckInternet);
    } else {
        m.Dialogs->ShowError(kFailed, DomainEnum::BILLING, kStoreFailed);
    }
}

void UsePurchases(Container& scene) {
    scene.BindInterfacesAndSelfTo<PurchaseConsumeHandler>();
    scene.Bind<ProviderBillingService>();
    scene.BindInterfacesTo<BuyGoodsUIService>();
    // The ways to pay can change while the game runs; a new configuration from the server replaces
    // the data in the source.
    net::OnNews(scene, [](SetBillingConfiguration& news, BillingConfigurationDataSource& waysToPay) {
        waysToPay.SetData(news.BillingConfiguration);
    });
}

}  // namespace zarn::shop
