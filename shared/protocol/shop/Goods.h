#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct Currency;
struct Products;

/// Something that the shop sells, for in-game currency or for real money.
struct Goods : Entity {
    RECORD_CLASS(Goods)
    static constexpr int TEST_GOODS_TYPE = -1;
    static constexpr int PASS_POINTS_ID = 9900;  // what the battle pass sells to reach its next level,
    static constexpr int GOLD_PASS_ID = 9903;    // and for its other track

    Ref<zarn::Products> Products;  // what the buyer gets
    Map<Ref<Entity>, int> GiveItems;
    int Fract{};  // the faction's number

    // The price
    Ref<Currency> CostType;
    int CostValue{};
    Text Sku;           // the product's id in the phone's store
    Text YookassaName;  // and with the payment provider of that name
    Text CostReal;      // shown where the store tells no price

    // In the shop
    int GroupId{};
    int Order{};
    std::int8_t Visible{};
    int Available{};
    int Protocol{};
    int Profit{};
    int ProfitLevel{};
    int Name{};  // id of a text, like Desc
    int Desc{};
    Text Icon;
    Text TemplateName;  // of the view

    Goods() = default;
    explicit Goods(int id) { Id = id; }
    Goods(int id, int groupId) : GroupId(groupId) { Id = id; }

    /// Whether it is sold for real money.
    bool Real() const { return !Sku.IsEmpty(); }
};

/// How a group's goods are laid out.
ENUM(ShopGroupTypeEnum, ALL_GROUP = 1, ONE_LINE = 2, TWO_LINE = 3)

struct ShopGroup : Entity {
    RECORD_CLASS(ShopGroup)
    ShopGroupTypeEnum Type{};
    int GroupIndex{};
    int Name{};  // id of a text
    Text SpriteName;
    Text TemplateName;
};

/// What a player gets back for something that was taken away.
struct RefundPrice : Entity {
    RECORD_CLASS(RefundPrice)
    int Type{};
    int TypeId{};
    int Price{};
};

}  // namespace zarn
