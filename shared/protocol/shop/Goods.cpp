/*
 * Describes what the shop sells, the groups it is laid out in and the refund prices, as fields and
 * texts. All three records derive from Entity and end their text with its part. The header only
 * declares Currency and Products, so the includes supply the full types that the Goods members
 * refer to.
 */
#include "shared/protocol/shop/Goods.h"

#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {

// Field numbers have gaps and need not be in order: there is no 6 here, and 13 comes after 16.
// Name and Desc are ids of texts, so they print as bare numbers, while Sku is a text in quotes.
// GiveItems can hold goods, even these goods themselves, which then print as dots.
RECORD(Goods, Shop, "com.holmvik.zarn.entities", 66,
       {
           FIELD(1, CostReal),
           FIELD(2, Desc),
           FIELD(3, Fract),
           FIELD(4, GiveItems),
           FIELD(5, Icon),
           FIELD(7, Visible),
           FIELD(8, Name),
           FIELD(9, Order),
           FIELD(10, Profit),
           FIELD(11, Protocol),
           FIELD(12, Sku),
           FIELD(14, CostType),
           FIELD(15, CostValue),
           FIELD(16, Products),
           FIELD(13, GroupId),
           FIELD(17, TemplateName),
           FIELD(18, Available),
           FIELD(19, ProfitLevel),
           FIELD(20, YookassaName),
           TEXT("Goods{name=<Name>, desc=<Desc>, icon='<Icon>', protocol=<Protocol>, order=<Order>, "
                "groupId=<GroupId>, sku='<Sku>', fract=<Fract>, costReal='<CostReal>', "
                "profit=<Profit>, giveItems=<GiveItems>, visible=<Visible>, available=<Available>, "
                "costType=<CostType>, costValue=<CostValue>, templateName='<TemplateName>', "
                "profitLevel=<ProfitLevel>, yookassaName='<YookassaName>'} <Entity>"),
       })

RECORD(ShopGroup, Shop, "com.holmvik.zarn.entities", 67,
       {
           FIELD(1, GroupIndex),
           FIELD(3, Name),
           FIELD(4, TemplateName),
           FIELD(5, SpriteName),
           FIELD(6, Type),
           TEXT("ShopGroup{type=<Type:enum>, groupIndex=<GroupIndex>, name=<Name>, "
                "spriteName='<SpriteName>', templateName='<TemplateName>'} <Entity>"),
       })

RECORD(RefundPrice, Shop, "com.holmvik.zarn.entities", 600,
       {
           FIELD(2, Price),
           FIELD(3, Type),
           FIELD(4, TypeId),
           TEXT("RefundPrice{type=<Type>, typeId=<TypeId>, price=<Price>} <Entity>"),
       })

}  // namespace zarn
