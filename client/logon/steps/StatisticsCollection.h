#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/app/config/DeviceQuality.h"
#include "client/data/HVSocialProfile.h"
#include "core/parameters/ParamsPairList.h"
#include "platform/values/Enum.h"
#include "shared/wire/types/CommonEnums.h"
#include "shared/wire/types/Features.h"

namespace zarn {

/// What the configuration of the client says.
struct ClientConfigurationFacts {
    StageEnum RemoteAssetCatalogStage = StageEnum::PROD;
    std::string SystemLanguage, GameLanguage = "English";
    DeviceCanAffordShadowsBy DeviceCanAffordShadows = DeviceCanAffordShadowsBy::No;
    std::vector<CommonFeature> SupportedCommonFeatures;
    std::vector<BattleLogicFeature> SupportedBattleLogicFeatures;
};

/// Gathers what there is to know of the build, the player's profile and the device, for the log and for an
/// event after the login. Main thread only.
class StatisticsCollection {
 public:
    StatisticsCollection(std::function<ClientConfigurationFacts()> configuration,
                         std::shared_ptr<IPersistentDeviceQualityRepository> deviceQuality,
                         std::shared_ptr<IPersistentSocialProfileRepository> persistentProfileRepository)
        : m_configuration(std::move(configuration)),
          m_deviceQuality(std::move(deviceQuality)),
          m_persistentProfileRepository(std::move(persistentProfileRepository)) {}

    /// Appends the facts. A failure is logged and ends the list early.
    void GetClientInfo(ParamsPairList& clientInfo, bool isFromLogon) const;
    /// Writes them to the log, one a line.
    void LogClientInfo() const;

 private:
    void AddBuild(ParamsPairList& clientInfo, const ClientConfigurationFacts& configuration) const;
    void AddSocialProfile(ParamsPairList& clientInfo) const;
    void AddSystem(ParamsPairList& clientInfo, const ClientConfigurationFacts& configuration) const;
    void AddTargetFrameRate(ParamsPairList& clientInfo) const;

    const std::function<ClientConfigurationFacts()> m_configuration;
    const std::shared_ptr<IPersistentDeviceQualityRepository> m_deviceQuality;
    const std::shared_ptr<IPersistentSocialProfileRepository> m_persistentProfileRepository;
};

/// The symbols that this program was compiled with: "HV_PRODUCTION;NDEBUG;"
namespace CompilationDirectivesInfo {

std::string GetDirectivesInfo();

}  // namespace CompilationDirectivesInfo
}  // namespace zarn
