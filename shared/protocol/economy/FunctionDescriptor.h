#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

/// What a FunctionDescriptor can do.
struct FunctionNames {
    static constexpr std::string_view Add = "add";
    static constexpr std::string_view Set = "set";
    static constexpr std::string_view Perc = "perc";  // adds a percentage
};

/// Changes one number of one rule record: upgrades and equipment are lists of these.
struct FunctionDescriptor : IObject {
    RECORD_CLASS(FunctionDescriptor)
    Text FunctionName;
    Text ClassName;  // for people; the record is found by its type and id
    Text FieldName;
    int EntityId{};
    int EntityType{};
    int Value{};
};

}  // namespace zarn
