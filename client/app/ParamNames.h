#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of the configuration, settings and downloaded files.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    IsZipped, IncludeInBuild)
PARAM_NAMES(CEParamNameF,
    DownloadTime)
PARAM_NAMES(CEParamNameI,
    CountInData, CountInTemplate, Duration, VertexCount, EstimateSize, EstimateCount, DownloadedSize,
    DownloadedCount, MissionId, FirstLoadingTime)
PARAM_NAMES(CEParamNameS,
    Urls, Repository, ResourceCategory, Crc, CalculatedCrc, FileCrc, Faction, Provider, MissionType,
    AssetName, AssetKey, FileType, CdnLink, DownloadLink, AssetCatalogStage, FirstLoader, SecondLoader,
    DataSource, AssetCatalogProfileName, AssetCatalogGroupName, AssetCatalogVersion,
    RemoteCatalogVersion, ClientFeature, ConditionName)
// clang-format on

}  // namespace zarn
