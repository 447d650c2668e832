#pragma once
#include "shared/wire/records/Record.h"

// Lines of numbers that tell how good a unit, a building or a scroll is, and what an upgrade changes. Names,
// hints and descriptions are ids of texts.

namespace zarn {

/// A titled group of lines.
struct DeltaFieldGroup : IObject {
    RECORD_CLASS(DeltaFieldGroup)
    int Id{};
    int Name{};
    int TabIndex{};
    int GroupIndex{};  // its place on the tab
};

/// A kind of line, such as armor.
struct DeltaFieldTemplate : IObject {
    RECORD_CLASS(DeltaFieldTemplate)
    CONSTANTS(POSITIVE_IS_GOOD = 0, NEGATIVE_IS_GOOD = 1)

    int Id{};
    int FieldGroupId{};
    Text FieldName;     // of the record that the line tells of
    Text TemplateName;  // the view, or "formula:X+X/Y;format:F4"
    std::int8_t BenefitInversion{};
    std::int8_t IsBad{};  // not 0 for a drawback

    int Name{};
    int UnitString{};  // stands behind the number
    int Hint{};
    int Description{};
    Text SpriteName;
};

/// The line of one entity.
struct DeltaFieldValue : IObject {
    RECORD_CLASS(DeltaFieldValue)
    int Id{};
    int TemplateId{};
    Ref<zarn::Entity> Entity;           // that the line is shown for
    Ref<zarn::Entity> EntityWithField;  // where the number comes from: a unit's weapon, for example
    Array<Text> Arguments;              // "ArrayIndex=1", "Grade=0", "String=...", "Refs=Y:uf2"
};

struct DeltaUnitFieldValue : DeltaFieldValue {
    RECORD_CLASS(DeltaUnitFieldValue)
};
struct DeltaBuildingFieldValue : DeltaFieldValue {
    RECORD_CLASS(DeltaBuildingFieldValue)
};
struct DeltaScrollFieldValue : DeltaFieldValue {
    RECORD_CLASS(DeltaScrollFieldValue)
};
struct DeltaFeatureFieldValue : DeltaFieldValue {
    RECORD_CLASS(DeltaFeatureFieldValue)
};

ENUM(FeatureHintTypeEnum, Active = 1, Passivation = 2, Feature = 3)

/// Explains what is special about an entity.
struct FeatureHint : IObject {
    RECORD_CLASS(FeatureHint)
    int Id{};
    Ref<zarn::Entity> Entity;
    FeatureHintTypeEnum HintType{};
    int Title{};
    int SubTitle{};
    int Description{};
    Text SpriteName;
    Array<int> DeltaFieldValues;  // ids of the lines that go with it
};

}  // namespace zarn
