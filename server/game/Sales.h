#pragma once
#include <functional>
#include <optional>
#include <source_location>

#include "platform/values/Text.h"
#include "server/game/Player.h"
#include "server/store/KeptRecords.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn {
struct Currency;
struct SalePreset;
}  // namespace zarn

namespace zarn::server {

class Content;

/// What belongs to a sale, in its order.
std::vector<Ref<SalePreset>> PresetsOf(const Content& rules, const Text& saleId);

/// What a player wants to buy, by its ids; 0 for none.
struct Wanted {
    int GoodsId = 0;
    int SalePresetId = 0;  // and the offer that it belongs to
    int OfferId = 0;
    int SaleDailyId = 0;
    /// The player pays with money, and may take a little longer.
    bool IsForMoney = false;
    /// The money has been paid: then it is owed also where the sale has ended.
    bool IsPaid = false;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Wanted, GoodsId, SalePresetId, OfferId, SaleDailyId,
                                                IsForMoney)

/// What an account can buy now, on the servers' own terms.
struct OnSale {
    /// Of goods, a preset or a sale of the day.
    explicit OnSale(const auto& terms)
        : Products(terms.Products),
          CostType(terms.CostType),
          CostValue(terms.CostValue),
          Sku(terms.Sku),
          CostReal(terms.CostReal),
          Name(terms.Name) {}

    Ref<zarn::Products> Products;
    Ref<Currency> CostType;
    int CostValue;
    Text Sku, CostReal;
    int Name;

    bool IsSoldOut = false;
    int MostAtOnce = 1;
    /// How the client is shown what it has bought.
    int RewardType = ReactiveRewardTypes::PURCHASE;
    /// Runs in the step in which it is sold.
    std::function<void()> OnSold = nullptr;
};

/// Where a feature sells something, in its file of answers:
///
///     const Counter kOffers([](GameServer& server, int accountId, const Wanted& wanted) ->
///     std::optional<OnSale> {
///         ...
///     });
///
/// It gives nothing for what it does not offer this account.
struct Counter {
    using Finder = std::function<std::optional<OnSale>(GameServer&, int accountId, const Wanted&)>;
    explicit Counter(Finder find, std::source_location place = std::source_location::current());
};

std::optional<OnSale> FindSale(GameServer& server, int accountId, const Wanted& wanted);
/// What the account would pay for now; nothing for what is sold out, or not sold under that name.
std::optional<OnSale> FindSaleToPay(GameServer& server, int accountId, Wanted wanted, const Text& sku);
/// What is owed for a product of the phone's store that the account has paid for, also where the client no
/// longer knows what it was. Nothing for a product that is sold nowhere any more, or that the account has had
/// as often as it is sold, nor where the client names something else than what was paid.
std::optional<OnSale> FindSaleForMoney(GameServer& server, int accountId, Wanted wanted, const Text& sku);

/// Hands over what was paid for: the player sees it first, and opens the chests in it.
void Deliver(GameServer& server, int accountId, const OnSale& sale, const std::string& reason,
             int amount = 1);

}  // namespace zarn::server
