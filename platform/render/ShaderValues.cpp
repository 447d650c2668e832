/*
 * Numbers the names of shader properties and keeps values under those numbers.
 */
#include "platform/render/ShaderValues.h"

#include <unordered_map>

namespace zarn {

ShaderProperty::ShaderProperty(std::string_view name) {
    static std::unordered_map<std::string, int> ids;
    // The size is taken before the insertion: the first name gets 0, the second 1, and a known
    // name keeps its number. Numbers follow the order of first use and may differ in another run.
    Id = ids.try_emplace(std::string(name), static_cast<int>(ids.size())).first->second;
}

void ShaderValues::Set(int id, Value value) {
    const auto found = std::ranges::find(m_entries, id, &Entry::Id);
    if (found == m_entries.end()) {
        m_entries.push_back({id, std::move(value)});
    } else {
        // The new value may be of another type; reading the old type then gives its default.
        found->Value = std::move(value);
    }
}

void ShaderValues::Merge(const ShaderValues& other) {
    for (const Entry& entry : other.m_entries) Set(entry.Id, entry.Value);
}

GlobalShaderValues& GlobalShaderValues::Current() {
    static GlobalShaderValues values;
    return values;
}

Color Material::MainColor() const {
    static const ShaderProperty color("_Color");
    return Has(color) ? GetColor(color) : Color{};
}

}  // namespace zarn
