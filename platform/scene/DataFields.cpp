#include "platform/scene/DataFields.h"

#include <algorithm>

namespace zarn {

DataFields::DataFields(const Json& object) : m_object(object) {
    if (!object.is_object()) throw FormatException("There must be an object here, in braces");
}

const DataFields::Json* DataFields::Take(std::string_view name) {
    const auto found = m_object.find(name);
    if (found == m_object.end()) return nullptr;
    m_taken.push_back(name);
    return &*found;
}

void DataFields::ThrowIfAnyIsLeft() const {
    for (const auto& [name, value] : m_object.items()) {
        if (std::ranges::find(m_taken, name) == m_taken.end()) {
            throw FormatException("There is no '" + name + "' to set");
        }
    }
}

void DataFields::ThrowNotFound(const Json& name) {
    throw FormatException("There is no '" + name.get<std::string>() + "'");
}

void DataFields::Convert(const Json& json, Color& value) {
    const std::optional<Color> color = ParseColor(json.get<std::string>());
    if (!color) ThrowNotFound(json);
    value = *color;
}

}  // namespace zarn
