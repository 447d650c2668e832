#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/device/SystemLanguage.h"
#include "platform/values/Text.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

inline namespace battle {
enum class DifficultyBattleEnum : int;
}
enum class SocialPlatformType : int;
struct ServerConfig;

ENUM(EnablingEnum, Enabled, NotEnabled)
ENUM(GraphicPresetEnum, Low, Medium, High, None)
/// Which installation of the servers the login service leads to.
ENUM(InstanceStageEnum, PROD, CBT, NONE)

/// Switches of this device, for testers and special builds.
ENUM(ClientFeatureToggleTypes, DisableEntityOpenWindow, DisableOpenFactionWindow, DisableFirstMissionAutoRun,
     ForceCacheClientDeltaFieldsData, FastUIMode, DisablePaymentMethodSelect)

/// Which servers, content and identity this run uses. ClientConfigAndPrefsLoader fills it; nobody is told
/// about a change. Main thread only.
class ClientConfiguration {
 public:
    static constexpr DatasetEnum DEFAULT_DATASET = DatasetEnum::DEV;
    static constexpr StageEnum DEFAULT_ASSET_CATALOG_STAGE = StageEnum::PROD;
    static constexpr auto kNoSocialPlatform = static_cast<SocialPlatformType>(-1);

    /// Throws NullReferenceException where there is none.
    static ClientConfiguration& Instance() { return *SharedInstance(); }
    static const std::shared_ptr<ClientConfiguration>& SharedInstance();
    /// The first one stays.
    static void InitializeClientConfiguration(std::shared_ptr<ClientConfiguration> configuration);
    static void Clear();

    /// Makes one device several players: it is added to the device's id, and names a folder for their files.
    Text ClientPrefix;
    /// Stands in for the device's id unless it is empty.
    Text Duid;

    // For builds without a social platform.
    SocialPlatformType SocialProfileType = kNoSocialPlatform;
    Text SocialProfileUUID;
    bool StandaloneSocialAuthEnabled = false;
    Text SocialProfileAvatarUrl;

    Text Country;
    zarn::SystemLanguage SystemLanguage{};

    bool IsUseRemoteConfig = false;  // or the built-in list of servers
    Text ServersConfigBuiltInFileName;
    std::shared_ptr<zarn::ServerConfig> ServerConfig;  // none until the logon has loaded it
    InstanceStageEnum InstanceTargetStage = InstanceStageEnum::NONE;

    // For a battle that does not say it itself.
    Text MapPath, GaiFile, MapTemplatesPath;
    int MapRotation = 0;
    DifficultyBattleEnum Difficulty{};
    int LogicVersion = 0;

    DatasetEnum Dataset{};
    std::optional<std::map<DictionaryEnum, StageEnum>> StageByDictionary;
    StageEnum OfferDataStage{};
    StageEnum RemoteAssetCatalogStage{};
    Text AssetCatalogVersion;

    EnablingEnum TutorialEnabling{};
    EnablingEnum OfferAutoShowEnabling{};
    GraphicPresetEnum GraphicPreset{};  // None lets the device decide
    std::map<ClientFeatureToggleTypes, bool> ConfigClientFeatureTogglesMap;

    /// The hosts of the asset catalog. They belong to the list of servers: without one there are none, and
    /// setting them does nothing.
    std::vector<std::string> CdnLinks() const;
    void SetCdnLinks(std::vector<std::string> links);
};

}  // namespace zarn
