#include "shared/protocol/economy/DiffConverter.h"

#include <gtest/gtest.h>

#include "shared/protocol/economy/FunctionDescriptor.h"

namespace zarn {
namespace {

Ref<FunctionDescriptor> Descriptor(const char* function, const char* field, int value) {
    const Ref<FunctionDescriptor> descriptor = New<FunctionDescriptor>();
    descriptor->FunctionName = function;
    descriptor->FieldName = field;
    descriptor->EntityType = 11;
    descriptor->EntityId = 2;
    descriptor->Value = value;
    return descriptor;
}

TEST(DiffConverterTest, AddsAndReplacesInTheOrderOfTheDescriptors) {
    const FieldDifferences differences = DiffConverter::Convert(
        {Descriptor("add", "Life", 5), Descriptor("add", "Life", 3), Descriptor("set", "Life", 10),
         Descriptor("add", "life", 2), Descriptor("add", "gold", -4)});
    EXPECT_EQ(differences, (FieldDifferences{{{11, 2, "Life"}, 12}, {{11, 2, "Gold"}, -4}}));
    EXPECT_THROW(DiffConverter::Convert({Descriptor("perc", "Life", 5)}), DiffConverterException);
}

}  // namespace
}  // namespace zarn
