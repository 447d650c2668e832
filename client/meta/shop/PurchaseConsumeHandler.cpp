/*
 * Takes what the store sells to the server and, depending on its answer, closes it in the store.
 * PurchaseAsync only starts a purchase and then waits on m_inFlight; the outcome comes through the
 * events of the billing service. New purchases and those still open from before take the same
 * path: SendPurchaseRequestAndConsume asks the server, and HandlePurchaseAnswer closes the
 * purchase and ends the wait for that Sku, if there is one. Initialize has to run before
 * PurchaseAsync, since without its subscriptions a started purchase would end only by cancelling
 * or by the time limit.
 */
#include "client/meta/shop/PurchaseConsumeHandler.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/SmallModels.h"
#include "client/data/shop/ClientGoods.h"
#include "client/meta/ParamNames.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/phone/ParamNames.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "core/text/ConvertUtils.h"
#include "platform/values/ParseNumber.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/utils/ParamNames.h"

namespace zarn::shop {
namespace {

using Reason = HVPurchaseFailureReason;

constexpr HVBillingStore kStore = HVBillingStore::GooglePlayStore;

// What the store keeps of a purchase until it delivers it.
constexpr const char *kPresetId = "salePresetId", *kSaleDailyId = "saleDailyId", *kGoodsId = "goodsId",
                     *kOfferId = "offerId";

// The ids travel as text under the keys above, and RequestFor reads them back under the same keys
// from AdditionalInfo. A PresetId of 12 is stored as "12" and becomes 12 again.
PurchaseContext ContextOf(const ShopPurchaseItem& item) {
    return {{kPresetId, std::to_string(item.PresetId)},
            {kSaleDailyId, std::to_string(item.SaleDailyId)},
            {kGoodsId, std::to_string(item.GoodsId)},
            {kOfferId, std::to_string(item.OfferId)}};
}

// A missing key and a text that is no number both give 0, which is also how ShopPurchaseItem
// writes "none", so damaged context does not stop the request.
int NumberIn(const PurchaseContext& context, const char* key) {
    const auto found = context.find(key);
    return found == context.end() ? 0 : ParseNumber<int>(found->second).value_or(0);
}

/// In the form in which the store takes identifiers.
std::string Obfuscated(int first, int second) {
    // The separator keeps pairs apart that would otherwise read alike: 1 and 23 become "1#23", 12
    // and 3 become "12#3". The encoding is applied to the joined text, and the "A" is put before
    // the result.
    return "A" + ConvertUtils::ToBase64String(fmt::format("{}#{}", first, second));
}

StoreEnum StoreOf(const HVPurchase& purchase) {
    switch (purchase.GameStore) {
        case HVBillingGameStore::GooglePlay:
            return StoreEnum::PLAY_MARKET;
        case HVBillingGameStore::AppleAppStore:
            return StoreEnum::APPLE_STORE;
        case HVBillingGameStore::MacAppStore:
            return StoreEnum::MAC_APP_STORE;
        default:
            // An unknown store is logged but still reported as PLAY_MARKET, so that the purchase
            // goes to the server and is not dropped here.
            HVLogger::Error(fmt::format("Incorrect game store type: {}", purchase.GameStore),
                            std::string_view("Incorrect game store type"));
            return StoreEnum::PLAY_MARKET;
    }
}

AdditionalInfoSourceEnum SourceOf(const HVPurchase& purchase) {
    return purchase.AdditionalInfoSource == HVPurchaseAdditionalInfoSource::ICloudKeyValue
               ? AdditionalInfoSourceEnum::I_CLOUD_KEY_VALUE
               : AdditionalInfoSourceEnum::PLAYER_PREFS;
}

Ref<PurchaseRequest> RequestFor(const HVPurchase& purchase, const HVSkuDetails& details) {
    const Ref<PurchaseRequest> request = New<PurchaseRequest>();
    request->TransactionId = purchase.TransactionId;
    request->Sku = purchase.Sku;
    request->Price = details.PriceValue;
    request->Currency = details.CurrencyCode;
    request->Receipt = purchase.Payload;
    request->Store = StoreOf(purchase);
    // Without stored context the ids and their source keep the defaults of a new request; the
    // server then has only the transaction, product, price, receipt and store to go by.
    if (!purchase.AdditionalInfo) return request;
    request->SalePresetId = NumberIn(*purchase.AdditionalInfo, kPresetId);
    request->SaleDailyId = NumberIn(*purchase.AdditionalInfo, kSaleDailyId);
    request->GoodsId = NumberIn(*purchase.AdditionalInfo, kGoodsId);
    request->OfferId = NumberIn(*purchase.AdditionalInfo, kOfferId);
    request->AdditionalInfoSource = SourceOf(purchase);
    return request;
}

/// What the server's answer means for a purchase.
struct Verdict {
    // Separate from IsSuccess, because a purchase can be closed in the store although the one who
    // waits for it gets an error.
    bool IsConsumed;  // the store may close it
    bool IsSuccess = false;
    Reason FailureReason = Reason::Unknown;
    std::string Message = {};
};

// Turns the status into two decisions: whether the store may close the purchase, and what the
// buyer is told. Confirmed, invalid and known purchases are closed, but only a confirmed one is a
// success. Pending, exception and unknown statuses leave it open, so that it can be reported again
// when open purchases are next taken up.
Verdict HandlePurchaseAnswerReceivedStatus(const PurchaseAnswer& answer) {
    constexpr const char *kNotConfirmed = "The server has not confirmed consume purchase",
                         *kException = "The server send exception status";
    // Logs the warning and hands back the same text, which becomes the message of the verdict.
    const auto ignored = [&](std::string_view state) {
        std::string why =
            fmt::format("Purchase for sku: {} ignored because it's in {} state.", answer.Sku, state);
        HVLogger::Warning("PurchaseAnswer " + why);
        return why;
    };
    const ParamsPairList status{{CEParamNameS::Status, answer.Status}};
    switch (answer.Status) {
        case PurchaseAnswer::STATUS_CONFIRMED:
            return {.IsConsumed = true, .IsSuccess = true};
        case PurchaseAnswer::STATUS_INVALID_PURCHASE:
            HVLogger::Error(kNotConfirmed, status);
            return {true, false, Reason::SignatureInvalid, kNotConfirmed};
        case PurchaseAnswer::STATUS_KNOWN_PURCHASE:
            return {true, false, Reason::DuplicateTransaction, ignored("processing")};
        case PurchaseAnswer::STATUS_PENDING_PURCHASE:
            return {false, false, Reason::ExistingPurchasePending, ignored("pending")};
        case PurchaseAnswer::STATUS_EXCEPTION:
            HVLogger::Error(kException, status);
            return {false, false, Reason::Exception, kException};
        default:
            HVLogger::Error(kNotConfirmed,
                            {{CEParamNameS::Status, answer.Status}, {CEParamNameS::Sku, answer.Sku}});
            return {false, false, Reason::Unknown, kNotConfirmed};
    }
}

// Works for any pointer to something with an Id; null gives 0.
int IdOf(const auto& entity) { return entity ? entity->Id : 0; }

}  // namespace

// The cast gives null where the base entity is not Goods, so GoodsId becomes 0. The offer has a
// marker of its own for "none", which is turned into 0 here, so that all four ids follow one rule.
ShopPurchaseItem::ShopPurchaseItem(const ClientGoods& goods)
    : Sku(goods.Sku.Str()),
      GoodsId(IdOf(boost::dynamic_pointer_cast<Goods>(goods.BaseEntity))),
      PresetId(IdOf(goods.SalePreset())),
      SaleDailyId(IdOf(goods.SaleDaily)),
      OfferId(goods.OfferId == ClientGoods::kNoOffer ? 0 : goods.OfferId) {}

void PurchaseConsumeHandler::Initialize() {
    m.Billing->OnPurchaseFailed.Add(this, &PurchaseConsumeHandler::OnPurchaseFailed);
    m.Billing->OnAddNotConsumedPurchase.Add(this, &PurchaseConsumeHandler::OnAddNotConsumedPurchase);
    SubscribeToAllDataReady(
        [this] {
            // Purchases that were open before the subscription brought no event to this handler,
            // so they are fetched from the billing service. One that is reported both ways is
            // sorted out in HandlePurchaseAnswer.
            for (const HVPurchase& purchase : m.Billing->PeekNotConsumedPurchases())
                OnAddNotConsumedPurchase(purchase);
        },
        Cts.Token(), m.ReadyToAct);
}

Task<> PurchaseConsumeHandler::PurchaseAsync(ShopPurchaseItem item, CancellationToken token) {
    using enum ClientEventBillingName;
    // Stands before the guard that clears m_inFlight, so a refused second call leaves the first
    // purchase waiting undisturbed.
    if (m_inFlight) {
        throw HVException(
            fmt::format("Exception in TryGetPurchaseResultFromStoreAsync {} not null", m_inFlight->Sku));
    }
    // The local pointer keeps the object alive for the wait even after m_inFlight is cleared. It
    // has to be set before InitiatePurchase, so that a failure reported during that call already
    // finds somebody waiting.
    const auto purchase = m_inFlight = std::make_shared<InFlight>(item.Sku);
    // Clears the field on every way out, exceptions included; otherwise each later purchase would
    // be refused as a second one.
    const Subscription end([this] { m_inFlight = nullptr; });
    // The wait ends by whichever comes first: the caller's token, the disposal of this handler, or
    // the time limit set below.
    CancellationTokenSource limit = CancellationTokenSource::LinkedTo({token, Cts.Token()});
    limit.CancelAfter(std::chrono::milliseconds(ClientConfigurationStatic::BILLING_RESPONSE_TIMEOUT),
                      FrameClock::Game);
    // Cancelling ends only the wait, not the purchase in the store. The Try form matters, because
    // a result or failure may have completed End already, and the first to arrive counts.
    const Subscription cancelling = limit.Token().Register([purchase] { purchase->End.TrySetCanceled(); });
    try {
        InitiatePurchase(item);
        co_await purchase->End.Task();
    } catch (const HVNativeBillingException& failure) {
        SendException(
            item,
            failure.FailureReason == Reason::PurchasingUnavailable ? BillingUnavailable : BillingException,
            failure.ErrorMessage);
        throw;
    } catch (const std::exception& failure) {
        SendException(item, BillingException, failure.what());
        throw HVException(failure.what(), std::current_exception());
    }
}

// Both checks throw before the store is asked for anything. Unavailable billing has a reason of
// its own, from which PurchaseAsync picks the event BillingUnavailable; a service that is not
// initialized is reported as BillingException.
void PurchaseConsumeHandler::InitiatePurchase(const ShopPurchaseItem& item) const {
    if (!m.Billing->IsBillingAvailable()) {
        throw HVNativeBillingException(Reason::PurchasingUnavailable,
                                       fmt::format("Billing is not available (store={})!", kStore));
    }
    if (!m.Billing->IsInitialized()) {
        throw HVNativeBillingException(
            Reason::Exception,
            "CheckBillingWorkState::Failed to buy item. Billing service is not initialized.",
            {{CEParamNameS::Store, kStore}, {CEParamNameS::Sku, item.Sku}});
    }
    // All four ids go to the store twice: readable in the context, and in pairs within the two
    // encoded identifiers.
    m.Billing->InitiatePurchase(item.Sku, "", ContextOf(item),
                                {{"ObfuscatedAccountId", Obfuscated(item.GoodsId, item.PresetId)},
                                 {"ObfuscatedProfileId", Obfuscated(item.SaleDailyId, item.OfferId)}});
}

void PurchaseConsumeHandler::SendException(const ShopPurchaseItem& item, ClientEventBillingName name,
                                           const std::string& message) const {
    m.Events->SendBillingEvent(name, message, "",
                               {{CEParamNameS::Store, kStore}, {CEParamNameS::Sku, item.Sku}});
}

/// A purchase that took too long has no product.
void PurchaseConsumeHandler::OnPurchaseFailed(Reason reason, const std::string& error, const Text& sku) {
    // A failure without a product ends whatever purchase is in flight. One with a product ends the
    // wait only if the Sku matches, so a late failure for another product does not touch the
    // current buyer.
    const auto failed = sku.IsEmpty() ? m_inFlight : InFlightOf(sku.Str());
    if (failed) failed->End.TrySetException(HVNativeBillingException(reason, error));
}

void PurchaseConsumeHandler::OnAddNotConsumedPurchase(const HVPurchase& purchase) {
    // Nobody awaits this task, so the event returns at once and several purchases can be under way
    // together. The handler's own token stops them when it is disposed.
    TaskUtils::HVForget(SendPurchaseRequestAndConsume(purchase, Cts.Token()));
}

// Takes the purchase by value, because the coroutine goes on after its caller has returned and a
// reference could then point to nothing.
Task<> PurchaseConsumeHandler::SendPurchaseRequestAndConsume(HVPurchase purchase, CancellationToken token) {
    try {
        const HVPurchaseInfo info{purchase, DetailsOf(purchase)};
        HVLogger::InfoFmt("{}:: purchaseInfo={}", "SendPurchaseRequestAndConsume", info.ToString());
        const auto isOwn = [id = purchase.TransactionId](const PurchaseAnswer& answer) {
            // A server that has failed does not say at which one; nothing is lost by trying all again.
            const bool hasFailed = answer.Status == PurchaseAnswer::STATUS_EXCEPTION;
            // With transactions A and B under way, an answer for A matches only A's request. An
            // exception status without a transaction matches both; each then gets a verdict that
            // leaves its purchase open.
            return answer.TransactionId == id || (hasFailed && answer.TransactionId.IsEmpty());
        };
        const auto answer = co_await m.Messages->SendAndReceiveAsync<PurchaseAnswer>(
            RequestFor(purchase, info.SkuDetails), token, isOwn);
        HandlePurchaseAnswer(*answer, info);
    } catch (const OperationCanceledException&) {
        // The one who waits is cancelled too, as no answer will complete End any more. The
        // purchase has not been closed in the store on this path.
        if (const auto waiting = InFlightOf(purchase.Sku)) waiting->End.TrySetCanceled();
    }
}

HVSkuDetails PurchaseConsumeHandler::DetailsOf(const HVPurchase& purchase) const {
    if (const HVSkuDetails* details = m.Billing->GetSkuDetails(purchase.Sku)) return *details;
    HVLogger::Warning("CheckSkuDetails: Failed to get skuDetails from store",
                      {{CEParamNameS::Sku, purchase.Sku}, {CEParamNameS::Store, purchase.GameStore}});
    return {.Sku = purchase.Sku, .Price = "0", .CurrencyCode = "USD"};
}

void PurchaseConsumeHandler::HandlePurchaseAnswer(const PurchaseAnswer& answer,
                                                  const HVPurchaseInfo& purchase) const {
    // After a lost connection a purchase may have been reported twice, and the other answer has come.
    const auto open = m.Billing->PeekNotConsumedPurchases();
    // Once the first answer has closed the purchase, its transaction is no longer in the open
    // list. A second answer for it then stops here and neither closes it again, nor sends events,
    // nor ends a newer wait for the same product.
    if (std::ranges::find(open, purchase.TransactionId(), &HVPurchase::TransactionId) == open.end()) return;

    const Verdict verdict = HandlePurchaseAnswerReceivedStatus(answer);
    const auto waiting = InFlightOf(purchase.Purchase.Sku);
    // Closing and reporting come before End is completed, because the buyer's code may go on as
    // soon as that happens and should find the purchase settled. A purchase with nobody waiting,
    // such as one from an earlier run, is closed all the same.
    if (verdict.IsConsumed) m.Billing->ConsumePurchase(purchase.Purchase);
    if (verdict.IsSuccess) {
        SendSuccess(answer, purchase);
        if (waiting) waiting->End.TrySetResult();
    } else if (waiting) {
        waiting->End.TrySetException(HVNativeBillingException(verdict.FailureReason, verdict.Message));
    }
    HVLogger::InfoFmt("PurchaseAnswer: {}", answer.ToString());
}

// Reached only for a confirmed purchase that was still open, so that one transaction is not
// counted twice. RealPrice comes from the goods dictionary, while the other prices are those of
// the store's details.
void PurchaseConsumeHandler::SendSuccess(const PurchaseAnswer& answer, const HVPurchaseInfo& purchase) const {
    const HVPurchase& bought = purchase.Purchase;
    const HVSkuDetails& details = purchase.SkuDetails;
    m.Events->SendBillingEvent(ClientEventBillingName::PurchaseSucceeded, bought.Payload, "",
                               {{CEParamNameS::Sku, bought.Sku},
                                {CEParamNameS::OrderId, bought.OrderId},
                                {CEParamNameS::TransactionId, bought.TransactionId},
                                {CEParamNameS::CurrencyCode, details.CurrencyCode},
                                {CEParamNameS::OriginalPriceValue, details.OriginalPriceValue},
                                {CEParamNameF::PriceValue, details.PriceValue},
                                {CEParamNameS::OriginalPrice, details.OriginalPrice},
                                {CEParamNameS::RealPrice, GetRealPriceBySku(bought.Sku)},
                                {CEParamNameI::ConfirmStatus, answer.Status}});
    m.Analytics->SendPurchaseEvent(purchase);
}

/// The price in the rules; none for what only a sale has.
Text PurchaseConsumeHandler::GetRealPriceBySku(const std::string& sku) const {
    // The first goods with this Sku decide; an empty text is returned where none has it.
    for (const Ref<Goods>& goods : m.Goods->Goods()) {
        if (goods->Sku == sku) return goods->CostReal;
    }
    return {};
}

}  // namespace zarn::shop
