#pragma once
#include "shared/wire/records/Message.h"

// How players pay.

namespace zarn {

struct Account;
struct AvatarElement;
struct BillingConfiguration;
struct Goods;
struct SaleDaily;
struct SalePreset;

/// Buys something for in-game currency.
struct BuyGoodsRequest : Message {
    RECORD_CLASS(BuyGoodsRequest)
    using Answer = struct BuyGoodsAnswer;
    Ref<zarn::Goods> Goods;
    Ref<SalePreset> Preset;
    Ref<zarn::SaleDaily> SaleDaily;
    int OfferId{};

    std::int8_t Amount{};  // as old clients sent it; 0 where AmountInt holds it
    int AmountInt{};

    int HowMany() const { return Amount != 0 ? Amount : AmountInt; }
};

struct BuyGoodsAnswer : ConfirmationMessage {
    RECORD_CLASS(BuyGoodsAnswer)
    /// An exception has two numbers: this 4 and the 100 that every answer knows.
    STATUSES(STATUS_NOT_ENOUGH_MONEY = 1, STATUS_NOT_VALID_PROFILE = 2, STATUS_STRANGE_REQUEST_DATA = 3,
             STATUS_EXCEPTION = 4, STATUS_CHEATER_ON_THE_BOARD = 5, STATUS_LEVEL_TOO_LOW = 6,
             STATUS_START_PACK_UNAVAILABLE = 7, STATUS_MATCHED_TO_BATTLE = 8,
             STATUS_DAILY_OFFER_ALREADY_BOUGHT = 9, STATUS_FAILURE = 10)
};

ENUM(StoreEnum, UNKNOWN = 0, PLAY_MARKET = 1, APPLE_STORE = 2, MAC_APP_STORE = 3, APP_GALLERY = 4)

/// From where the client knew what the player had bought.
ENUM(AdditionalInfoSourceEnum, UNKNOWN = 0, PLAYER_PREFS = 1, I_CLOUD_KEY_VALUE = 2, GAME_STORE_DATA = 3,
     DEFAULT = 4)

/// The player has bought something in the phone's store. What it was is told by ids, 0 for none.
struct PurchaseRequest : Message {
    RECORD_CLASS(PurchaseRequest)
    using Answer = struct PurchaseAnswer;
    Text TransactionId;
    Text Sku;
    Text Receipt;
    StoreEnum Store{};
    bool Free{};
    float Price{};
    Text Currency;

    AdditionalInfoSourceEnum AdditionalInfoSource{};
    int GoodsId{};
    int SalePresetId{};
    int SaleDailyId{};
    int OfferId{};
};

struct PurchaseAnswer : ConfirmationMessage {
    RECORD_CLASS(PurchaseAnswer)
    STATUSES(STATUS_INVALID_PURCHASE = 1, STATUS_KNOWN_PURCHASE = 2, STATUS_PENDING_PURCHASE = 3)

    Text TransactionId;
    Text Sku;

    PurchaseAnswer() = default;
    PurchaseAnswer(Text transactionId, Text sku)
        : TransactionId(std::move(transactionId)), Sku(std::move(sku)) {}
};

/// Asks for the page on which the player pays a web provider.
struct ProviderBillingRequest : Message {
    RECORD_CLASS(ProviderBillingRequest)
    using Answer = struct ProviderBillingAnswer;
    Text Provider;  // of the button that the player chose
    Text Sku;
    float Price{};
    Text Currency;
    Text LocalizedDescription;
    bool TestPurchase{};

    int GoodsId{};
    int SalePresetId{};
    int SaleDailyId{};
    int OfferId{};
};

struct ProviderBillingAnswer : ConfirmationMessage {
    RECORD_CLASS(ProviderBillingAnswer)
    Text PaymentUrl;
};

/// A way to pay that the player can choose.
struct BillingButtonInfo : IObject {
    RECORD_CLASS(BillingButtonInfo)
    static constexpr std::string_view STORE = "store";  // the phone's own
    static constexpr std::string_view YOOKASSA = "yookassa";
    static constexpr std::string_view YOOKASSA_FAST = "yookassaFast";
    static constexpr std::string_view YOOKASSA_CARD = "yookassaCard";
    static constexpr std::string_view XSOLLA = "xsolla";
    CONSTANTS(FLAG_DEFAULT = 0, FLAG_NON_UNIVERSAL_WINDOW = 1, FLAG_UNIVERSAL_WINDOW = 2)

    Text Name;
    Text Desc;
    Text Provider;
    int TapInitiatorFlag{};  // where it is offered: bits for the shop and for offers, 0 for everywhere
};

struct SetBillingConfiguration : OutgoingMessage {
    RECORD_CLASS(SetBillingConfiguration)
    Ref<zarn::BillingConfiguration> BillingConfiguration;
};

struct SaleDailyStoreNotification : Message {
    RECORD_CLASS(SaleDailyStoreNotification)
    int SaleDailyId{};
};

struct UserAccountRequest : Message {
    RECORD_CLASS(UserAccountRequest)
    using Answer = struct UserAccountAnswer;
};

struct UserAccountAnswer : ConfirmationMessage {
    RECORD_CLASS(UserAccountAnswer)
    Ref<zarn::Account> Account;

    std::string ToString() const override;
};

/// The player gets a picture or a frame for the avatar.
struct GiveAvatarElement : OutgoingMessage {
    RECORD_CLASS(GiveAvatarElement)
    Ref<zarn::AvatarElement> AvatarElement;

    GiveAvatarElement() = default;
    explicit GiveAvatarElement(Ref<zarn::AvatarElement> avatarElement)
        : AvatarElement(std::move(avatarElement)) {}
};

}  // namespace zarn
