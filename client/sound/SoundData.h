#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/app/config/ZarnScene.h"
#include "client/sound/SoundTypes.h"
#include "platform/device/SystemLanguage.h"

// The settings assets that say which event of a bank is played for what. The first match always wins.

namespace zarn {

class DataFields;

/// Files in `content/sounds/`, without their ending.
using BankReferences = std::vector<std::string>;

ENUM(SoundEventParamType, Continuous, Discrete, Labeled)

struct SoundEventParams {
    std::string ParamName;
    SoundEventParamType ParamType{};
    std::string LabeledValue = "";
    float Value = 0;

    void DataParts(DataFields& data);
};

struct SoundEventData {
    std::vector<SoundEventType> EventTypes;  // that sound alike
    SoundEventPlayType PlayType{};
    std::string EventReference;
    std::vector<SoundEventParams> Params = {};  // in the order of a request's values

    void DataParts(DataFields& data);
};

struct SoundEventsList {
    /// Without any it is for whoever has no sound of its own, so that a new unit is not mute.
    std::vector<int> Ids;
    std::vector<SoundEventData> EventDatas;
    std::string Comment = "";

    void DataParts(DataFields& data);
};

struct SoundsCollection {
    SoundsGroupType GroupType{};
    std::vector<SoundEventsList> EventsById;

    void DataParts(DataFields& data);
};
using SoundsCollectionRefs = std::vector<std::shared_ptr<SoundsCollection>>;

struct LocalizedSoundsCollection {
    SystemLanguage Language{};
    SoundsCollectionRefs SoundsCollection;

    void DataParts(DataFields& data);
};

struct BanksLanguagePair {
    BankReferences BanksReferences;
    SystemLanguage Language{};

    void DataParts(DataFields& data);
};

struct SoundsSceneSettings {
    SoundsCollectionRefs SoundsCollections;
    BankReferences DependentBanks;
    std::vector<LocalizedSoundsCollection> LocalizedSoundsCollections;
    std::vector<BanksLanguagePair> DependentLocalizedBanks;
    bool LogNotFoundEvents = false;

    void DataParts(DataFields& data);
};

struct SoundSceneData {
    ZarnScene Scene = ZarnScene::None;
    bool IgnoreSceneInitialization = false;
    std::shared_ptr<zarn::SoundsSceneSettings> SoundsSceneSettings;

    void DataParts(DataFields& data);
};

struct SoundSceneInstallerConfig {
    static constexpr const char* NAME = "module_config_sound_system";

    bool LogSoundEvents = false;
    std::vector<SoundSceneData> SceneSettings;

    /// Null for a scene without sounds of its own.
    const SoundSceneData* GetSoundSceneData(std::string_view sceneName) const;
    void DataParts(DataFields& data);
};

/// The groups of the banks whose volumes the player sets.
struct AudioEngineVCAPaths {
    std::string SFXVca, MusicVCA;

    void DataParts(DataFields& data);
};

struct AudioEngineInstallerConfig {
    static constexpr const char* NAME = "module_config_audioengine";

    AudioEngineVCAPaths BusPaths;
    BankReferences MasterBanks;

    void DataParts(DataFields& data);
};

struct ClientEntityInfo {
    int EntityType = 0, EntityId = 0;
    zarn::EntityMaterial EntityMaterial{};

    void DataParts(DataFields& data);
};

/// What units and buildings are made of, for the sound of a hit.
struct ImpactSoundSystemConfig {
    static constexpr const char* NAME = "Sounds/ImpactSoundSystemConfig";

    std::vector<ClientEntityInfo> EntityInfos;

    /// False, with a list of them, where entities stand there twice.
    static bool ValidateInput(const std::vector<ClientEntityInfo>& infos, std::string& errorMessage);
    void DataParts(DataFields& data);
};

}  // namespace zarn
