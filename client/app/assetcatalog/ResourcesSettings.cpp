#include "client/app/assetcatalog/ResourcesSettings.h"
#include "client/app/ParamNames.h"

#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

namespace zarn {
namespace {

using Fields = CustomParamObjectBase;
using Categories = std::vector<ResourceCategorySettings>;

/// By its name or its number.
template <class E>
E EnumOf(const JSON& json, std::string_view field, E otherwise) {
    return Fields::GetEnum<E>(json, field).value_or(Fields::CastTypeFromInt(json, field, otherwise));
}

std::string TextOf(const JSON& json, std::string_view field, const std::string& otherwise) {
    const Text text = Fields::GetString(json, field);
    return text ? text.Str() : otherwise;
}

ResourceCategorySettings ParseCategory(const JSON& json) {
    const ResourceCategorySettings usual;
    const ResourceCategorySettings category{TextOf(json, "CategoryName", usual.CategoryId),
                                            EnumOf(json, "Stage", usual.Stage),
                                            TextOf(json, "Version", usual.Version),
                                            EnumOf(json, "DownloadMode", usual.DownloadMode),
                                            Fields::Get<bool>(json, "IsEnabled").value_or(usual.IsEnabled),
                                            TextOf(json, "ConditionName", usual.ConditionName)};
    category.Validate();
    return category;
}

/// The first of a name wins, so what the server names takes the place of what was known.
Categories ParseCategories(const JSON& json, const Categories& known) {
    Categories categories;
    const auto add = [&categories](const ResourceCategorySettings& category) {
        if (std::ranges::count(categories, category.CategoryId, &ResourceCategorySettings::CategoryId) == 0) {
            categories.push_back(category);
        }
    };
    if (const auto list = json.find("CategoryConfigurations"); list != json.end() && list->is_array()) {
        for (const JSON& element : *list) {
            if (element.is_object()) add(ParseCategory(element));
        }
    }
    std::ranges::for_each(known, add);
    return categories;
}

}  // namespace

void ResourceCategorySettings::Validate() const {
    if (CategoryId.empty()) throw ArgumentException("category");
    if (Version.empty()) throw ArgumentException("version");
    if (Stage == AssetCatalogStageEnum::NONE)
        throw ArgumentException("AssetCatalogStageEnum {stage} is invalid value!");
    if (DownloadMode == zarn::DownloadMode::Custom && ConditionName.empty()) {
        throw ArgumentException("ConditionName is invalid value: " + ConditionName +
                                " while DownloadMode is Custom!");
    }
}

bool ResourceDispatcherCrpSettings::ParseFromJson(const JSON& json) {
    IsEnabled = Get<bool>(json, "IsEnabled").value_or(false);
    const std::vector<std::string> links = GetArray<std::string>(json, "CdnLinks").value_or(CdnLinks);
    if (links.empty()) {
        HVLogger::Error("m_cdnLinks array is empty! Parameter set to default.",
                        {{CEParamNameS::Urls, fmt::format("[{}]", fmt::join(CdnLinks, ", "))}});
    } else {
        CdnLinks = links;
    }
    LogInvalidBehaviorAttempts = Get<bool>(json, "LogInvalidBehaviorAttempts").value_or(false);
    ConfigResourceCategories = ParseCategories(json, ConfigResourceCategories);
    return true;
}

const ResourceCategorySettings* ResourceDispatcherCrpSettings::Find(const CategoryId& categoryId) const {
    const auto found =
        std::ranges::find(ConfigResourceCategories, categoryId, &ResourceCategorySettings::CategoryId);
    return found == ConfigResourceCategories.end() ? nullptr : &*found;
}

}  // namespace zarn
