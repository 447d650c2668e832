#pragma once
#include <string>
#include <string_view>

#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn {
struct Account;
struct Entity;
struct FeaturePackType;
struct ProductItem;
struct Products;
enum class ProductItemTypeEnum : int;
}  // namespace zarn

namespace zarn::server {

class GameServer;

/// What an account owns, and the one way to change it: every change is noted in the ledger, and the player is
/// told the new amounts. Nothing is ever below zero.
class Purse {
 public:
    Purse(GameServer& server, int accountId) : m_server(server), m_accountId(accountId) {}

    int Amount(ProductItemTypeEnum type, int typeId) const;
    /// Of a currency.
    int Amount(int currencyId) const;

    /// Takes the whole price, or nothing and says no. An entry of the price is a currency, cards or whatever
    /// else can be owned more than once.
    bool Pay(const Products& price, std::string_view reason);
    bool Pay(int currencyId, int amount, std::string_view reason);

    /// Gives all of it, once for each reason: a repeat changes nothing and says no. Rewards that depend on
    /// the league, random cards and chests are settled now (Rewards.h).
    bool Grant(const Products& products, std::string_view reason);
    bool Grant(int currencyId, int amount, std::string_view reason);
    bool HasGranted(std::string_view reason) const;

 private:
    std::string ClaimOf(std::string_view reason) const;
    /// Throws ArgumentException where it cannot be owned, or there is not enough of it.
    void Change(const ProductItem& item, std::string_view reason);
    void TellAmounts(const Products& changed);
    void AddPack(Account& account, const FeaturePackType& pack);
    void SetPack(Account& account, const FeaturePackType& pack, const FeaturePackType& term, int end);

    GameServer& m_server;
    int m_accountId;
};

}  // namespace zarn::server
