#include "platform/scene/ThemeFile.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "platform/values/Exception.h"
#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

using Json = ThemeFile::Json;

/// "$Gold", but not "$4.99".
bool IsReference(const Json& json) {
    const auto* text = json.get_ptr<const std::string*>();
    return text && text->size() > 1 && text->front() == '$' && (*text)[1] >= 'A' && (*text)[1] <= 'Z';
}

std::string WithOpacity(const std::string& color, std::string_view percent) {
    constexpr std::size_t kOpaqueLength = std::string_view("#rrggbb").size();
    const auto share = ParseNumber<int>(percent.substr(0, percent.size() - 1));
    if (!percent.ends_with('%') || !share || *share < 0 || *share > 100 || color.size() != kOpaqueLength) {
        throw FormatException(fmt::format("'{}' cannot be had at '{}'", color, percent));
    }
    return fmt::format("{}{:02x}", color, *share * 255 / 100);
}

}  // namespace

ThemeFile::ThemeFile(const std::string& bytes) : m_groups(std::make_unique<Json>(Json::parse(bytes))) {
    FillIn(*m_groups);
}

ThemeFile::~ThemeFile() = default;

const Json* ThemeFile::Find(std::string_view group, std::string_view name) const {
    const auto members = m_groups->find(group);
    if (members == m_groups->end()) return nullptr;
    const auto found = members->find(name);
    return found == members->end() ? nullptr : &*found;
}

const Json& ThemeFile::Value(std::string_view name) const {
    for (const char* group : {"Colors", "Sizes", "Fonts"}) {
        if (const Json* value = Find(group, name)) return *value;
    }
    throw FormatException(fmt::format("The theme has no '{}'", name));
}

Json ThemeFile::ValueOfReference(std::string_view reference) const {
    const std::size_t blank = reference.find(' ');
    const Json& value = Value(reference.substr(0, blank));
    if (blank == std::string_view::npos) return value;
    return WithOpacity(value.get<std::string>(), reference.substr(blank + 1));
}

void ThemeFile::FillIn(Json& json) const {
    if (IsReference(json)) {
        json = ValueOfReference(json.get<std::string>().substr(1));
    } else if (json.is_structured()) {
        for (Json& inner : json) FillIn(inner);
    }
}

Json ThemeFile::Read(const std::string& bytes) const {
    Json json = Json::parse(bytes);
    FillIn(json);
    return json;
}

}  // namespace zarn
