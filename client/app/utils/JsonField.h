// Ready, but the game does not use it yet.
#pragma once
#include "core/json/Json.h"
#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "shared/utils/ParamNames.h"

namespace zarn::JsonUtils {

class InvalidFieldValue : public HVException {
 public:
    TYPE_NAME("InvalidFieldValue")
    explicit InvalidFieldValue(std::string_view fieldName)
        : HVException("Invalid field value", {{CEParamNameS::FieldName, fieldName}}), FieldName(fieldName) {}

    const std::string FieldName;
};

/// A field that must be there, and that `convert` must accept; else a warning and InvalidFieldValue.
template <class T>
T GetFieldValue(
    const JSON& json, std::string_view fieldName,
    const std::function<T(const JSON&)>& convert = [](const JSON& value) { return value.get<T>(); }) {
    const auto field = json.find(fieldName);
    if (field == json.end() || field->is_null()) {
        HVLogger::Warning(fmt::format("Field is not found (fieldName={})", fieldName));
        throw InvalidFieldValue(fieldName);
    }
    try {
        return convert(*field);
    } catch (const std::exception&) {
        HVLogger::Warning(fmt::format("Exception while converting field type (fieldName={}, fieldObjType={})",
                                      fieldName, field->type_name()),
                          std::current_exception());
        throw InvalidFieldValue(fieldName);
    }
}

}  // namespace zarn::JsonUtils
