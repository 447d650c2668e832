#include "shared/protocol/economy/FunctionProcessor.h"

#include <gtest/gtest.h>

#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn {
namespace {

Ref<FunctionDescriptor> Change(std::string_view function, std::string_view field, int value) {
    const Ref<FunctionDescriptor> descriptor = New<FunctionDescriptor>();
    descriptor->FunctionName = function;
    descriptor->FieldName = field;
    descriptor->Value = value;
    return descriptor;
}

TEST(FunctionProcessorTest, ChangesANumber) {
    struct Case {
        std::string_view Function;
        int Value, Old, Expected;
    };
    for (const auto& [function, value, old, expected] : std::initializer_list<Case>{
             {"add", -3, 10, 7},
             {"set", 5, 10, 5},
             {"perc", 15, 200, 230},
             {"perc", 15, 7, 8},                          // 1.05 is 1
             {"perc", -10, 25, 23},                       // and -2.5 is -2
             {"perc", 50, 2'000'000'000, 2'012'157'521},  // the product wraps around
         }) {
        Currency currency;
        currency.LimitNumber = old;
        FunctionProcessor().ApplyFunction(currency, Change(function, "limitNumber", value));
        EXPECT_EQ(currency.LimitNumber, expected) << function << " " << value << " on " << old;
    }
}

TEST(FunctionProcessorTest, TakesPercentagesOfTheSource) {
    Currency changed, source;
    changed.LimitNumber = 50;
    source.LimitNumber = 100;
    FunctionProcessor().ApplyFunction(changed, Change("perc", "limitNumber", 10), &source);
    EXPECT_EQ(changed.LimitNumber, 60);
}

TEST(FunctionProcessorTest, ChangesFieldsOfEveryKindThatHoldsANumber) {
    const FunctionProcessor processor;
    QuestType quest;
    processor.ApplyFunction(quest, Change("set", "isPremium", 1));
    processor.ApplyFunction(quest, Change("set", "requiredType", 2));
    processor.ApplyFunction(quest, Change("add", "conditionAmount", 4));  // of the base
    EXPECT_TRUE(quest.Premium);
    EXPECT_EQ(quest.RequiredType, RequiredTypeEnum::BUILDING);
    EXPECT_EQ(quest.ConditionAmount, 4);

    Goods goods;
    goods.CostReal = "12";
    processor.ApplyFunction(goods, Change("add", "costReal", 3));
    EXPECT_EQ(goods.CostReal, "15");
}

TEST(FunctionProcessorTest, AFailureTellsWhatItWasAboutAndChangesNothing) {
    Goods goods(7);
    goods.Visible = 1;
    goods.Products = New<Products>();
    const Currency currency;
    struct Case {
        Ref<FunctionDescriptor> Descriptor;
        const Entity* Source;
        std::string_view Message;
    };
    for (const auto& [descriptor, source, message] : std::initializer_list<Case>{
             {Change("set", "colour", 1), nullptr, "Unknown field"},
             {Change("set", "products", 1), nullptr, "Invalid field type"},
             {Change("add", "visible", 299), nullptr, "Exception while changing type of property value"},
             {Change("set", "visible", 0), &currency,
              "entityToChange and entitySource should have the same type!"},
         }) {
        try {
            FunctionProcessor().ApplyFunction(goods, descriptor, source);
            ADD_FAILURE() << "Not refused: " << message;
        } catch (const FunctionProcessorException& failure) {
            EXPECT_EQ(failure.ShortMessage(), fmt::format("FunctionProcessor.ApplyFunction::{}", message));
            EXPECT_EQ(failure.FunctionDescriptor, descriptor);
        }
    }
    EXPECT_THROW(FunctionProcessor().ApplyFunction(goods, Change("mul", "visible", 2)),
                 HVKeyNotFoundException);
    EXPECT_EQ(goods.Visible, 1);
}

TEST(FunctionProcessorTest, CopiesAFieldBetweenRecordsOfOneEntity) {
    Goods from(7), to(7), other(8);
    from.CostValue = 30;
    FunctionProcessor().CopyField(from, to, "costValue");
    EXPECT_EQ(to.CostValue, 30);
    EXPECT_THROW(FunctionProcessor().CopyField(from, other, "costValue"), AssertException);
    EXPECT_THROW(FunctionProcessor().CopyField(from, to, "colour"), FunctionProcessorException);
}

}  // namespace
}  // namespace zarn
