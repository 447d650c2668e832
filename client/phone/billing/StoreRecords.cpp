/*
 * Reads the price text that a store shows as a plain number and uses it to repair a product's
 * numeric price. ParseOriginalPrice does the reading for both other price methods: the check after
 * receipt writes its result into PriceValue, while the label method falls back on it when
 * PriceValue is not above zero. The check belongs before anything that relies on PriceValue, since
 * it replaces a missing amount or one given in cents.
 */
#include "client/phone/billing/StoreRecords.h"

#include <charconv>
#include <cmath>

#include "client/phone/ParamNames.h"
#include "core/app/ApplicationUtils.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

constexpr float kDecimalsBelow = 300;
constexpr std::size_t kLongestPrice = 20;
constexpr float kNoPrice = 0.000001f;
constexpr float kCentsRatio = 99;

/// Cuts the sign off that the text begins with, if it is one of these.
bool Take(std::string_view& text, std::initializer_list<std::string_view> signs) {
    const auto sign =
        std::ranges::find_if(signs, [text](std::string_view one) { return text.starts_with(one); });
    if (sign != signs.end()) text.remove_prefix(sign->size());
    return sign != signs.end();
}

// The signs are strings, not characters, because a no-break space takes two bytes in UTF-8 and has
// to be cut off whole.
bool TakeGap(std::string_view& text) {
    return Take(text, {"?", " ", "\t", "\r", "\n", "\u00A0", "\u2007", "\u2009", "\u202F", "\u3000"});
}

bool TakeSeparator(std::string_view& text) { return Take(text, {",", ".", "\u066B", "\u066C"}); }

// Independent of the locale. Empty text or a number too large for a float gives nothing, while a
// point at the end, as in "5.", does no harm.
std::optional<float> NumberOf(const std::string& text) {
    float number = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc() ? std::optional(number) : std::nullopt;
}

}  // namespace

std::string HVSkuDetails::GetPriceValueForStore() const {
    // Put this way round, the test sends NaN to the text as well.
    if (!(PriceValue > 0)) return ParseOriginalPrice(OriginalPrice);
    // 4.5 becomes "4.50" and 5 becomes "5", but 349.5 is over the limit and is rounded to "350".
    const bool showsDecimals = PriceValue != std::trunc(PriceValue) && PriceValue < kDecimalsBelow;
    return showsDecimals ? fmt::format("{:.2f}", PriceValue) : fmt::format("{:.0f}", std::round(PriceValue));
}

std::string HVSkuDetails::ParseOriginalPrice(std::string_view price) {
    // Without a digit the search gives npos, which min turns into the whole length, so nothing is
    // left to read.
    price.remove_prefix(std::min(price.find_first_of("0123456789"), price.size()));
    std::string number;
    for (std::size_t kept = 0; kept < kLongestPrice; ++kept) {
        while (TakeGap(price)) {
        }
        if (TakeSeparator(price)) {
            // The latest separator counts as the decimal point. When the comma of "1.234,56"
            // comes, number is "1.234"; it turns into "1234." and ends as "1234.56".
            std::erase(number, '.');
            number += '.';
        } else if (!price.empty() && price.front() >= '0' && price.front() <= '9') {
            number += price.front();
            price.remove_prefix(1);
        } else {
            break;
        }
    }
    return number;
}

void HVSkuDetails::CheckPricesAfterReceiveFromStore(const HVPackagesLoggerAdapter& logger) {
    const std::string text = ParseOriginalPrice(OriginalPrice);
    const std::optional<float> shown = NumberOf(text);
    if (!shown) return;
    if (PriceValue < kNoPrice) {
        PriceValue = *shown;
        logger.Warning(
            fmt::format("HVSkuDetails::CheckPricesAfterReceiveFromStore: Fix price from formatted "
                        "price. New PriceValue: {}",
                        PriceValue),
            {{CEParamNameF::PriceValue, PriceValue}, {CEParamNameS::Price, text}, {CEParamNameS::Sku, Sku}});
    } else if (CurrencyCode == "EUR" && std::abs(PriceValue / *shown) > kCentsRatio) {
        // Shared by all products: the first mismatch is reported, later ones are repaired
        // silently.
        static bool wasLogged = false;
        if (!std::exchange(wasLogged, true)) {
            logger.Error(
                "HVSkuDetails::CheckPricesAfterReceiveFromStore: Price and PriceValue are not the same!",
                {{CEParamNameF::PriceValue, PriceValue},
                 {CEParamNameS::Price, text},
                 {CEParamNameS::OriginalPrice, OriginalPrice},
                 {CEParamNameS::OriginalPriceValue, OriginalPriceValue},
                 {CEParamNameS::Sku, Sku}});
        }
        // Comes after the report, which needs the old value. For 499 against "4,99 €" the ratio is
        // about 100, above 99, so 4.99 is stored.
        PriceValue = *shown;
    }
}

std::string HVSkuDetails::ToString() const {
    return fmt::format(
        "HVSkuDetails{{sku: {}, itemType: {}, price: {}, priceValue: {}, currencyCode: {}, "
        "originalPrice: {}, originalPriceValue: {}}}",
        Sku.Str(), ItemType, Price.Str(), PriceValue, CurrencyCode.Str(), OriginalPrice.Str(),
        OriginalPriceValue);
}

// An empty id is replaced by a fresh one each time, so two records made from the same purchase
// without an id do not compare equal by it.
HVPurchase::HVPurchase(std::string transactionId, Text orderId, std::string sku, HVBillingGameStore gameStore,
                       std::string payload, Text signature)
    : TransactionId(transactionId.empty() ? "fk_" + ApplicationUtils::NewGuid() : std::move(transactionId)),
      OrderId(std::move(orderId)),
      Sku(std::move(sku)),
      GameStore(gameStore),
      Payload(std::move(payload)),
      Signature(std::move(signature)) {}

}  // namespace zarn
