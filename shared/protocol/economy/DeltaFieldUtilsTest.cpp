#include "shared/protocol/economy/DeltaFieldUtils.h"

#include <gtest/gtest.h>

#include "core/logging/HVException.h"
#include "core/testing/TestLog.h"

namespace zarn {
namespace {

TEST(DeltaFieldUtilsTest, AFormulaStandsWithItsFormat) {
    EXPECT_FALSE(DeltaFieldUtils::IsWithFormula("delta_field_default"));
    const DeltaFieldFormula formula = DeltaFieldUtils::GetFormula("formula:X--X/Y;format:F4");
    EXPECT_EQ(formula.Formula, "X+X/Y");
    EXPECT_EQ(formula.Format, "F4");
    EXPECT_THROW(DeltaFieldUtils::GetFormula("formula:X"), FormatException);
}

TEST(DeltaFieldUtilsTest, ReadsTheArgumentsOfALine) {
    const DeltaFieldArguments none = DeltaFieldUtils::ParseDeltaFieldArguments({});
    EXPECT_FALSE(none.GradeIndex);

    const DeltaFieldArguments arguments = DeltaFieldUtils::ParseDeltaFieldArguments(
        {"ArrayIndex=3", "Grade=1", "Grade=2", "String=a=b", "Refs=hp:uf12,dmg:bf3"});
    EXPECT_EQ(arguments.ArrayIndex, 3);
    EXPECT_EQ(arguments.GradeIndex, GradeIndex::_3);
    EXPECT_EQ(arguments.String, "a=b");
    EXPECT_EQ(arguments.Refs,
              (std::vector<DeltaFieldReference>{{"hp", DeltaFieldSourceType::UnitFields, 12},
                                                {"dmg", DeltaFieldSourceType::BuildingFields, 3}}));

    TestLog log;
    DeltaFieldUtils::ParseDeltaFieldArguments({"Foo=1"});
    EXPECT_EQ(log.Entries.size(), 1u);
}

TEST(DeltaFieldUtilsTest, RefusesWhatItCannotRead) {
    for (const char* text : {"", "Grade", "Grade=x", "Refs=", "Refs=hp", "Refs=hp:", "Refs=hp:u",
                             "Refs=hp:uf", "Refs=hp:xx1", "Refs=hp:uf1,"}) {
        EXPECT_THROW(DeltaFieldUtils::ParseDeltaFieldArguments({text}), HVException) << text;
    }
}

}  // namespace
}  // namespace zarn
