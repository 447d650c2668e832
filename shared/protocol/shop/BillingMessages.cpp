/*
 * Describes the messages for three ways to pay, along with the billing configuration, the account
 * query and the gift of an avatar element. In-game currency goes through BuyGoodsRequest, a
 * purchase in the phone's store through PurchaseRequest, and a web provider through
 * ProviderBillingRequest, whose answer brings the PaymentUrl. PurchaseAnswer repeats TransactionId
 * and Sku, so it can be matched to its purchase. The header only declares types such as Goods,
 * SaleDaily and Account, so the includes here supply them in full. UserAccountAnswer is the one
 * record without a TEXT template and writes its text in its own ToString().
 */
#include "shared/protocol/shop/BillingMessages.h"

#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/wire/records/RecordText.h"

namespace zarn {

// The count travels in two fields, Amount (1) and AmountInt (6), and HowMany() takes Amount unless
// it is 0. Amount 3 with AmountInt 0 gives 3; Amount 0 with AmountInt 200 gives 200, which would
// not fit the 8 bits of Amount, whose largest value is 127. If both are set, Amount wins: 3 and
// 200 give 3. A sender that uses AmountInt must therefore leave Amount at 0. The text prints both
// fields, so a log shows which one was filled. If both are 0, HowMany() returns 0.
RECORD(BuyGoodsRequest, PlayerMessages, "com.holmvik.zarn.messages.billing", 1200,
       {
           FIELD(1, Amount),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Goods),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, Preset),
           FIELD(6, AmountInt),
           FIELD(7, OfferId),
           FIELD(8, SaleDaily),
           DOMAINS(DomainEnum::BILLING),
           TEXT("BuyGoodsRequest{amountInt=<AmountInt>, amount=<Amount>, goods=<Goods>, "
                "preset=<Preset>, saleDaily=<SaleDaily>, offerId=<OfferId>} <Message>"),
       })

RECORD(BuyGoodsAnswer, PlayerMessages, "com.holmvik.zarn.messages.billing", 1201,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(BuyGoodsRequest),
           DOMAINS(DomainEnum::BILLING),
           TEXT("BuyGoodsAnswer{} <ConfirmationMessage>"),
       })

RECORD(PurchaseRequest, PlayerMessages, "com.holmvik.zarn.messages.billing", 1202,
       {
           FIELD(1, AdditionalInfoSource),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Currency),
           FIELD(4, Free),
           FIELD(5, GoodsId),
           FIELD(6, Price),
           FIELD(7, Receipt),
           FIELD(8, SalePresetId),
           FIELD(9, ServerSequenceNumber),
           FIELD(10, Sku),
           FIELD(11, Store),
           FIELD(12, TransactionId),
           FIELD(13, OfferId),
           FIELD(14, SaleDailyId),
           DOMAINS(DomainEnum::BILLING),
           TEXT("PurchaseRequest{transactionId='<TransactionId>', sku='<Sku>', "
                "receipt='<Receipt:secret>', store=<Store>, free=<Free>, "
                "additionalInfoSource=<AdditionalInfoSource>, goodsId=<GoodsId>, "
                "salePresetId=<SalePresetId>, price=<Price>, currency='<Currency>', "
                "offerId=<OfferId>, saleDailyId=<SaleDailyId>}<Message>"),
       })

RECORD(PurchaseAnswer, PlayerMessages, "com.holmvik.zarn.messages.billing", 1203,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Sku),
           FIELD(4, Status),
           FIELD(5, TransactionId),
           ANSWERS(PurchaseRequest),
           DOMAINS(DomainEnum::BILLING),
           TEXT("PurchaseAnswer{transactionId='<TransactionId>', sku='<Sku>'}<ConfirmationMessage>"),
       })

RECORD(ProviderBillingRequest, PlayerMessages, "com.holmvik.zarn.messages.billing", 1205,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Currency),
           FIELD(3, GoodsId),
           FIELD(4, Price),
           FIELD(5, Provider),
           FIELD(6, SalePresetId),
           FIELD(7, ServerSequenceNumber),
           FIELD(8, Sku),
           FIELD(9, OfferId),
           FIELD(10, SaleDailyId),
           FIELD(11, TestPurchase),
           FIELD(12, LocalizedDescription),
           DOMAINS(DomainEnum::BILLING),
           TEXT("ProviderBillingRequest{provider='<Provider>', sku='<Sku>', currency='<Currency>', "
                "price=<Price>, goodsId=<GoodsId>, salePresetId=<SalePresetId>, "
                "saleDailyId=<SaleDailyId>, offerId=<OfferId>, isTestPurchase=<TestPurchase>, "
                "localizedDescription='<LocalizedDescription>'}"),
       })

RECORD(ProviderBillingAnswer, PlayerMessages, "com.holmvik.zarn.messages.billing", 1206,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PaymentUrl),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ProviderBillingRequest),
           DOMAINS(DomainEnum::BILLING),
           TEXT("ProviderBillingAnswer{paymentUrl='<PaymentUrl>'}<ConfirmationMessage>"),
       })

RECORD(BillingButtonInfo, PlayerMessages, "com.holmvik.zarn.messages.billing", 8049,
       {
           FIELD(1, Desc),
           FIELD(2, Name),
           FIELD(3, Provider),
           FIELD(4, TapInitiatorFlag),
           TEXT("BillingButtonInfo{name='<Name>', desc='<Desc>', provider='<Provider>', "
                "tapInitiatorFlag=<TapInitiatorFlag>}"),
       })

RECORD(SetBillingConfiguration, PlayerMessages, "com.holmvik.zarn.messages.billing", 1018,
       {
           FIELD(1, BillingConfiguration),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetBillingConfiguration{billingConfiguration=<BillingConfiguration>}"),
       })

RECORD(SaleDailyStoreNotification, PlayerMessages, "com.holmvik.zarn.messages.billing", 1204,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, SaleDailyId),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SaleDailyStoreRequest{saleDailyId='<SaleDailyId>'}"),
       })

RECORD(UserAccountRequest, PlayerMessages, "com.holmvik.zarn.messages.billing", 21,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("UserAccountRequest{} <Message>"),
       })

RECORD(UserAccountAnswer, PlayerMessages, "com.holmvik.zarn.messages.billing", 22,
       {
           FIELD(1, Account),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(UserAccountRequest),
       })

RECORD(GiveAvatarElement, PlayerMessages, "com.holmvik.zarn.messages.billing", 1010,
       {
           FIELD(1, AvatarElement),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("GiveAvatarElement{avatarElement=<AvatarElement:id>} <Message>"),
       })

std::string UserAccountAnswer::ToString() const {
    // The account is printed through toShortString(), which is why this text is built by hand.
    // Account may be null, for instance in an answer just created, and the check then puts an
    // empty string in its place: the text begins with UserAccountAnswer{account=}. Doubled braces
    // are how fmt writes a single literal brace, while the plain {} pairs take the two arguments
    // in order. RecordText adds the part of ConfirmationMessage, as the placeholder of that name
    // does in the templates of the other answers.
    return fmt::format("UserAccountAnswer{{account={}}} {}", Account ? Account->toShortString() : "",
                       RecordText(*this, "ConfirmationMessage"));
}

}  // namespace zarn
