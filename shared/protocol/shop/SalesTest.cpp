#include "shared/protocol/shop/Sales.h"

#include <gtest/gtest.h>

#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn {
namespace {

TEST(SalePresetTest, TakesFromItsGoodsWhatItDoesNotState) {
    const Ref<Goods> goods = New<Goods>(1);
    goods->Sku = "gold.small";
    goods->CostValue = 100;
    goods->Visible = 1;
    goods->CostType = New<Currency>();
    goods->GiveItems = {{New<Currency>(), 5}};
    goods->Products = New<Products>();

    SalePreset preset;
    preset.CostValue = 50;
    preset.Sku = "";
    preset.GiveItems.Clear();
    preset.init();
    EXPECT_EQ(preset.CostValue, 50);
    EXPECT_FALSE(preset.Real()) << "without goods nothing changes";

    preset.Goods = goods;
    preset.init();
    EXPECT_EQ(preset.CostValue, 50);
    EXPECT_EQ(preset.Sku, "gold.small");
    EXPECT_TRUE(preset.Real());
    EXPECT_EQ(preset.Visible, 1);
    EXPECT_EQ(preset.CostType, goods->CostType);
    EXPECT_EQ(preset.GiveItems, goods->GiveItems);
    EXPECT_EQ(preset.Products, nullptr) << "a preset has a bundle of its own, or none";
}

/// The group was added before the price but stands behind it.
TEST(GoodsTest, AnOlderPeerGetsTheGroupWithoutThePrice) {
    const auto sizeAt = [](int version) {
        SerializationContext context;
        context.SetMaxVersion(Goods::Record, version);
        HolmvikByteBuffer buffer;
        Output output(buffer);
        SerializerManager(context).writeEntity(output, New<Goods>().get());
        return output.Position();
    };
    const int sizes[] = {sizeAt(12), sizeAt(13), sizeAt(14), sizeAt(15)};
    EXPECT_EQ(sizes[1] - sizes[0], 4);  // the group
    EXPECT_EQ(sizes[2] - sizes[1], 1);  // no currency
    EXPECT_EQ(sizes[3] - sizes[2], 4);  // the amount
}

}  // namespace
}  // namespace zarn
