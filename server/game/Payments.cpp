#include "server/game/Payments.h"

#include <charconv>

#include "core/text/ConvertUtils.h"
#include "platform/values/Digest.h"
#include "server/Secrets.h"
#include "server/content/reading/Catalog.h"
#include "server/game/GameServer.h"
#include "server/game/Sales.h"
#include "server/game/account/Languages.h"
#include "shared/protocol/session/Locale.h"
#include "shared/protocol/shop/BillingMessages.h"

namespace zarn::server {
namespace {

/// Something that a player has said to want to pay for in the browser.
struct KeptBill {
    static constexpr std::string_view kShelf = "bills";

    int AccountId = 0;
    Wanted What;
    std::string Sku;
    std::string KeyDigest;  // who knows the key may pay
    bool IsPaid = false;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptBill, AccountId, What, Sku, KeyDigest, IsPaid)

std::string KeyDigestOf(std::string_view key) { return ConvertUtils::ToHexString(Sha256(key)); }

const AnswerTo<ProviderBillingRequest> kBill([](Player& player, ProviderBillingRequest& request) {
    using Answer = ProviderBillingAnswer;
    GameServer& server = player.Server;
    const Wanted wanted{.GoodsId = request.GoodsId,
                        .SalePresetId = request.SalePresetId,
                        .OfferId = request.OfferId,
                        .SaleDailyId = request.SaleDailyId};
    const bool isKnownProvider = request.Provider == BillingButtonInfo::XSOLLA;
    if (!isKnownProvider || !FindSaleToPay(server, player.AccountId, wanted, request.Sku))
        return Refusal<Answer>(Answer::STATUS_EXCEPTION);
    const std::string key = RandomName();
    const int number = server.Kept.NextNumber<KeptBill>();
    server.Kept.Edit<KeptBill>(number) = {player.AccountId, wanted, request.Sku.Str(), KeyDigestOf(key)};
    const Ref<Answer> answer = New<Answer>();
    answer->PaymentUrl = fmt::format("{}/pay/{}/{}", server.WebAddress, number, key);
    return answer;
});

std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (c == '<' || c == '>' || c == '&' || c == '"' || c == '\'') {
            escaped += fmt::format("&#{};", static_cast<int>(c));
        } else {
            escaped += c;
        }
    }
    return escaped;
}

std::string Page(std::string_view language, std::string_view title, std::string_view body) {
    return fmt::format(R"(<!DOCTYPE html>
<html lang="{2}"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>{0}</title><style>
body {{ background: #1c2430; color: #f4ead4; font: 20px sans-serif; text-align: center; margin: 15vh 1em; }}
button {{ background: #d9a520; border: 0; border-radius: 8px; padding: .7em 2em; font: bold 22px sans-serif; }}
</style></head><body><h1>{0}</h1>{1}</body></html>
)",
                       Escaped(title), body, language);
}

/// The number of the bill that the path names with its key; 0 for none.
int FindBill(GameServer& server, std::string_view path) {
    int number = 0;
    const auto [end, error] = std::from_chars(path.data(), path.data() + path.size(), number);
    if (error != std::errc() || end == path.data() + path.size() || *end != '/') return 0;
    const KeptBill* const bill = number > 0 ? server.Kept.Find<KeptBill>(number) : nullptr;
    const std::string_view key = path.substr(static_cast<std::size_t>(end - path.data()) + 1);
    const bool isGood =
        bill && bill->KeyDigest == KeyDigestOf(key) && server.Accounts.Exists(bill->AccountId);
    return isGood ? number : 0;
}

}  // namespace

std::string PaymentPage(GameServer& server, std::string_view path, bool isPaying) {
    const int number = FindBill(server, path);
    if (number == 0) return "";
    const KeptBill bill = *server.Kept.Find<KeptBill>(number);
    const std::string language = LocaleOf(server, bill.AccountId)->NameIso639.Str();
    const auto text = [&](std::string_view name) { return TextFor(server, bill.AccountId, name); };
    const auto tell = [&](std::string_view title, std::string_view about) {
        return Page(language, text(title), fmt::format("<p>{}</p>", Escaped(text(about))));
    };
    if (bill.IsPaid) return tell("Paid", "PaidAbout");
    const std::optional<OnSale> sale = FindSaleToPay(server, bill.AccountId, bill.What, bill.Sku);
    if (!sale) return tell("NotSoldAnyMore", "NotSoldAnyMoreAbout");
    if (!isPaying)
        return Page(language, text(server.Rules.Names().NameOf("Text", sale->Name).value_or("YourPurchase")),
                    fmt::format("<p>{} USD</p><form method=\"post\"><button>{}</button></form>",
                                Escaped(sale->CostReal.Str()), Escaped(text("Pay"))));
    server.Step([&] {
        server.Kept.Edit<KeptBill>(number).IsPaid = true;
        Deliver(server, bill.AccountId, *sale, fmt::format("bill/{}", number));
    });
    return PaymentPage(server, path, false);
}

}  // namespace zarn::server
