#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/values/Containers.h"
#include "platform/values/Enum.h"
#include "platform/values/Text.h"

// What stands in the texts of DeltaFieldTemplate and DeltaFieldValue.

namespace zarn {

/// The place of a level within its building.
ENUM(GradeIndex, WithoutGrade = -1, _1 = 0, _2 = 1, _3 = 2, _4 = 3, _5 = 4)

/// The lists in which the lines of units, buildings, scrolls and features stand.
ENUM(DeltaFieldSourceType, UnitFields = 0, BuildingFields = 1, ScrollFields = 2, FeatureFields = 3)

/// Gives a variable of a formula the value of another line.
struct DeltaFieldReference {
    std::string Name;
    DeltaFieldSourceType Source{};
    int DeltaFieldId{};

    friend bool operator==(const DeltaFieldReference&, const DeltaFieldReference&) = default;
};

struct DeltaFieldArguments {
    std::optional<zarn::GradeIndex> GradeIndex;
    int ArrayIndex{};
    Text String;
    std::vector<DeltaFieldReference> Refs;
};

struct DeltaFieldFormula {
    std::string Formula;
    std::string Format;  // of the number that comes out
};

struct DeltaFieldUtils {
    static bool IsWithFormula(std::string_view formula) { return formula.starts_with("formula:"); }
    /// "formula:X--Y;format:F4" is the formula "X+Y" and the format "F4".
    static DeltaFieldFormula GetFormula(std::string_view templateName);
    /// Throws HVException, with the text that it cannot read.
    static DeltaFieldArguments ParseDeltaFieldArguments(const Array<Text>& args);
};

}  // namespace zarn
