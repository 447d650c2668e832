#include "client/app/assetcatalog/AssetDelivery.h"

#include <nlohmann/json.hpp>

#include "client/app/ParamNames.h"
#include "client/net/ParamNames.h"
#include "core/files/FileUtils.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/DataFields.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

constexpr std::string_view kInPackage = "jar:", kBundleEnding = ".bundle";

/// Those who look for a bundle, by their names in the log.
constexpr const char *kPackageHandler = "LocalAssetBundleResourceHandler",
                     *kStoreHandler = "StoreAssetPackBundleResourceHandler";

void LogSuccess(ParamsPairList parameters) {
    HVLogger::Debug("AssetBundleResourceHandlerBase.CompleteOperation::Asset bundle loaded successful.",
                    parameters);
    parameters.Add(CEParamNameS::Result, true);
    HVLogger::Debug("ModularAssetBundleResource.OnCompleted::Resource loading completed.", parameters);
}

void LogFailure(const ParamsPairList& parameters, const IOException& failure) {
    ParamsPairList withError = parameters;
    withError.Add(CEParamNameS::Error, failure.Message());
    HVLogger::Error(
        "AssetBundleResourceHandlerBase.CompleteOperation::Resource loading completed with error.",
        withError);
    HVLogger::Exception("ModularAssetBundleResource.OnCompleted::Resource loading failed.", parameters,
                        std::current_exception());
}

}  // namespace

void AssetDeliveryConfig::Asset::DataParts(DataFields& data) {
    data("Name", Name);
    data("DeliveryMode", Modes);
}

void AssetDeliveryConfig::DataParts(DataFields& data) { data("Packs", Packs); }

AssetDeliveryConfig AssetDeliveryConfig::GetConfig() {
    if (const auto config = BuiltInResources::Current().Load<AssetDeliveryConfig>(NAME)) return *config;
    HVLogger::Error("AssetDeliveryConfig.GetConfig::Failed to load asset delivery config");
    return {};
}

DeliveryMode AssetDeliveryConfig::GetAssetDeliveryMode(std::string_view assetName) const {
    DeliveryMode modes = DeliveryMode::DoNotInclude;
    const auto found = std::ranges::find(Packs, assetName, &Asset::Name);
    if (found == Packs.end()) return modes;
    for (const DeliveryMode mode : found->Modes) modes = modes | mode;
    return modes;
}

bool AssetDeliveryConfig::ExistsAsset(std::string_view assetName) const {
    return std::ranges::count(Packs, assetName, &Asset::Name) > 0;
}

std::string AssetDeliveryConfig::FormatBundleName(std::string_view name) {
    std::string formatted = ToLower(name);
    std::ranges::replace_if(
        formatted, [](char letter) { return std::string_view(" \\/-").contains(letter); }, '_');
    return formatted;
}

Task<std::string> UniversalBundleProvider::Provide(std::string address, Progress onProgress,
                                                   CancellationToken token) {
    const std::string path = FileUtils::CorrectPathDelimiter(address);
    const std::string inPackage = path.starts_with(kInPackage) ? path.substr(kInPackage.size()) : "";
    const std::string name =
        FileUtils::GetFileNameWithoutExtension(FileUtils::GetFileName(inPackage.empty() ? path : inPackage));
    const DeliveryMode mode = GetDeliveryMode(name);
    const bool isBuiltIn = FileUtils::StaysInsideFolder(inPackage) && HasFlag(mode, DeliveryMode::BuiltIn);
    if (!isBuiltIn && !(path.ends_with(kBundleEnding) && HasFlag(mode, DeliveryMode::StoreAssetPack))) {
        HVLogger::Error("ModularAssetBundleResource.Start::ModularAssetBundle not have required module.",
                        {{CEParamNameS::AssetName, name}});
        throw ArgumentException(fmt::format("Invalid path: {0}", address));
    }

    const ParamsPairList parameters{{CEParamNameS::Provider, isBuiltIn ? kPackageHandler : kStoreHandler},
                                    {CEParamNameS::AssetName, name}};
    HVLogger::Debug("ModularAssetBundleResource.Start::Try load asset bundle.", parameters);
    try {
        std::filesystem::path file = m_package / inPackage;
        if (isBuiltIn) {
            HVLogger::Debug("LocalAssetBundleResourceHandler.BeginOperation::Try load local asset bundle.",
                            {{CEParamNameS::AssetName, path}});
        } else {
            file = co_await FromStore(name, onProgress, token);
        }
        if (!is_regular_file(file)) throw IOException("Asset bundle failed to load.");
        onProgress(1);
        LogSuccess(parameters);
        co_return file.string();
    } catch (const IOException& failure) {
        LogFailure(parameters, failure);
        throw;
    }
}

Task<std::filesystem::path> UniversalBundleProvider::FromStore(const std::string& assetName,
                                                               Progress onProgress, CancellationToken token) {
    const std::string packName = AssetDeliveryConfig::FormatBundleName(assetName);
    const ParamsPair source(CEParamNameS::Source, packName);
    HVLogger::Debug("StoreAssetPackBundleResourceHandler.OnAssetBundleRequestCompleted::Try load asset pack.",
                    {source});
    const AssetPack pack =
        co_await m_store.Retrieve(packName, [&](float share) { onProgress(share / 2); }, token);
    HVLogger::Debug(
        "StoreAssetPackBundleResourceHandler.OnStoreAssetPackRequestCompleted::AssetPack request completed.",
        {source, {CEParamNameS::Result, pack.Status}, {CEParamNameS::Error, pack.Error}});
    if (pack.Error != AssetPackError::None)
        throw IOException(fmt::format("Error downloading pack: {0}", pack.Error));
    if (pack.Status != AssetPackStatus::Available) {
        throw IOException(fmt::format("Error downloading status: {0}", pack.Status));
    }
    HVLogger::Debug(
        "StoreAssetPackBundleResourceHandler.OnStoreAssetPackRequestCompleted::Try load asset bundle from "
        "asset pack.",
        {source, {CEParamNameS::AssetName, packName}});
    co_return pack.Folder / packName;
}

DeliveryMode UniversalBundleProvider::GetDeliveryMode(std::string_view assetName) {
    if (!m_config) m_config = AssetDeliveryConfig::GetConfig();
    return m_config->GetAssetDeliveryMode(assetName);
}

}  // namespace zarn
