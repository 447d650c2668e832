#pragma once
#include <string>
#include <vector>

#include "client/app/config/remote/CustomParamObjectBase.h"

namespace zarn {

/// OnStart content is downloaded with the whole cache, OnDemand only when it is asked for. Custom is like
/// OnStart while its condition holds, and otherwise not there.
ENUM(DownloadMode, OnStart, OnDemand, Custom)
ENUM(AssetCatalogStageEnum, NONE = 0, CBT = 1, PROD = 3)

/// The name of a category, which is also the label of its assets.
using CategoryId = std::string;
/// Keys or labels of assets.
using ResourceKeys = std::vector<std::string>;

/// A group of content with a catalog of its own.
struct ResourceCategorySettings {
    zarn::CategoryId CategoryId = "Slideshow";
    AssetCatalogStageEnum Stage = AssetCatalogStageEnum::PROD;
    std::string Version = "1";
    zarn::DownloadMode DownloadMode = zarn::DownloadMode::OnDemand;
    bool IsEnabled = false;
    std::string ConditionName;  // for Custom

    /// Throws ArgumentException for settings that name no catalog, or no condition where they need one.
    void Validate() const;
};

/// The settings of the resource dispatcher, as the remote parameter AssetCatalog_Configuration changes them.
struct ResourceDispatcherCrpSettings : CustomParamObjectBase {
    bool ParseFromJson(const JSON& json) override;
    /// Null where there is none.
    const ResourceCategorySettings* Find(const CategoryId& categoryId) const;

    bool IsEnabled = false;
    std::vector<std::string> CdnLinks{"https://content-1.zarn.invalid/AssetCatalog/",
                                      "https://content-2.zarn.invalid/AssetCatalog/"};
    /// Without it failures are only results.
    bool LogInvalidBehaviorAttempts = false;
    std::vector<ResourceCategorySettings> ConfigResourceCategories{ResourceCategorySettings()};
};

}  // namespace zarn
