#include "shared/protocol/economy/DeltaFieldUtils.h"

#include <boost/algorithm/string/replace.hpp>
#include <utility>

#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "core/text/Numbers.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

std::pair<std::string_view, std::string_view> SplitAt(char divider, std::string_view text) {
    const std::size_t place = text.find(divider);
    if (place == text.npos) throw FormatException(fmt::format("'{}' has no '{}'", text, divider));
    return {text.substr(0, place), text.substr(place + 1)};
}

DeltaFieldSourceType ToDeltaFieldSourceEnum(std::string_view sourceType) {
    if (sourceType == "uf") return DeltaFieldSourceType::UnitFields;
    if (sourceType == "bf") return DeltaFieldSourceType::BuildingFields;
    if (sourceType == "sf") return DeltaFieldSourceType::ScrollFields;
    if (sourceType == "ff") return DeltaFieldSourceType::FeatureFields;
    throw ArgumentOutOfRangeException(fmt::format("sourceType: {}", sourceType));
}

/// "Y:uf2,Z:bf3"
std::vector<DeltaFieldReference> ParseReferences(std::string_view text) {
    std::vector<DeltaFieldReference> references;
    for (std::size_t end = 0; end != text.npos; text.remove_prefix(std::min(end + 1, text.size()))) {
        end = text.find(',');
        const auto [name, field] = SplitAt(':', text.substr(0, end));
        references.push_back({std::string(name), ToDeltaFieldSourceEnum(field.substr(0, 2)),
                              ParseInt(field.substr(std::min<std::size_t>(2, field.size())))});
    }
    return references;
}

void ParseArgument(std::string_view argument, DeltaFieldArguments& arguments) {
    const auto [name, value] = SplitAt('=', argument);
    if (name == "ArrayIndex") {
        arguments.ArrayIndex = ParseInt(value);
    } else if (name == "Grade") {
        arguments.GradeIndex = static_cast<GradeIndex>(ParseInt(value));
    } else if (name == "String") {
        arguments.String = value;
    } else if (name == "Refs") {
        arguments.Refs = ParseReferences(value);
    } else {
        HVLogger::Warning("DeltaFieldUtils.ParseDeltaFieldArguments::Unknown argument name!",
                          {{CEParamNameS::ArgumentName, name}, {CEParamNameS::ArgumentValue, value}});
    }
}

}  // namespace

DeltaFieldFormula DeltaFieldUtils::GetFormula(std::string_view templateName) {
    constexpr std::string_view kFormula = "formula:", kFormat = ";format:";
    const std::string text = boost::replace_all_copy(std::string(templateName), "--", "+");
    const std::size_t format = text.find(kFormat);
    if (!IsWithFormula(text) || format == text.npos)
        throw FormatException(fmt::format("'{}' has no formula with a format", templateName));
    return {text.substr(kFormula.size(), format - kFormula.size()), text.substr(format + kFormat.size())};
}

DeltaFieldArguments DeltaFieldUtils::ParseDeltaFieldArguments(const Array<Text>& args) {
    DeltaFieldArguments arguments;
    for (const Text& argument : args) {
        try {
            ParseArgument(argument, arguments);
        } catch (const Exception&) {
            throw HVException("DeltaFieldUtils.ParseDeltaFieldArguments::Can not parse delta field arguments",
                              {{CEParamNameS::Args, argument}}, std::current_exception());
        }
    }
    return arguments;
}

}  // namespace zarn
