/*
 * Ties the sound settings to named data fields, from the list of scenes down to the parameters of
 * a single event. Each DataParts passes its members on under fixed keys, which have to match the
 * assets even if a member is renamed. Beyond that, the code finds the settings of a scene by its
 * name and rejects an impact configuration that lists an entity twice.
 */
#include "client/sound/SoundData.h"

#include "client/app/shell/SceneUtils.h"
#include "client/sound/SoundEventType.h"
#include "platform/scene/DataFields.h"

namespace zarn {

// LabeledValue and Value are both passed on, whatever ParamType says.
void SoundEventParams::DataParts(DataFields& data) {
    data("ParamName", ParamName);
    data("ParamType", ParamType);
    data("LabeledValue", LabeledValue);
    data("Value", Value);
}

void SoundEventData::DataParts(DataFields& data) {
    data("EventTypes", EventTypes);
    data("PlayType", PlayType);
    data("EventReference", EventReference);
    data("Params", Params);
}

void SoundEventsList::DataParts(DataFields& data) {
    data("Ids", Ids);
    data("Comment", Comment);
    data("EventDatas", EventDatas);
}

void SoundsCollection::DataParts(DataFields& data) {
    data("GroupType", GroupType);
    data("EventsById", EventsById);
}

void LocalizedSoundsCollection::DataParts(DataFields& data) {
    data("Language", Language);
    data("SoundsCollection", SoundsCollection);
}

void BanksLanguagePair::DataParts(DataFields& data) {
    data("BanksReferences", BanksReferences);
    data("Language", Language);
}

void SoundsSceneSettings::DataParts(DataFields& data) {
    data("SoundsCollections", SoundsCollections);
    data("DependentBanks", DependentBanks);
    data("LocalizedSoundsCollections", LocalizedSoundsCollections);
    data("DependentLocalizedBanks", DependentLocalizedBanks);
    data("LogNotFoundEvents", LogNotFoundEvents);
}

void SoundSceneData::DataParts(DataFields& data) {
    data("Scene", Scene);
    data("IgnoreSceneInitialization", IgnoreSceneInitialization);
    data("SoundsSceneSettings", SoundsSceneSettings);
}

// Compares names, not enum values, and returns the first match, so a second entry for the same
// scene is not reached. The pointer leads into SceneSettings and is good only as long as that
// vector is not changed.
const SoundSceneData* SoundSceneInstallerConfig::GetSoundSceneData(std::string_view sceneName) const {
    for (const SoundSceneData& data : SceneSettings) {
        if (SceneUtils::GetSceneName(data.Scene) == sceneName) return &data;
    }
    return nullptr;
}

void SoundSceneInstallerConfig::DataParts(DataFields& data) {
    data("LogSoundEvents", LogSoundEvents);
    data("SceneSettings", SceneSettings);
}

void AudioEngineVCAPaths::DataParts(DataFields& data) {
    data("SFXVca", SFXVca);
    data("MusicVCA", MusicVCA);
}

void AudioEngineInstallerConfig::DataParts(DataFields& data) {
    data("BusPaths", BusPaths);
    data("MasterBanks", MasterBanks);
}

void ClientEntityInfo::DataParts(DataFields& data) {
    data("EntityType", EntityType);
    data("EntityId", EntityId);
    data("EntityMaterial", EntityMaterial);
}

bool ImpactSoundSystemConfig::ValidateInput(const std::vector<ClientEntityInfo>& infos,
                                            std::string& errorMessage) {
    // The material is not part of the key: two entries that differ only in material still count as
    // duplicates.
    const auto keyOf = [](const ClientEntityInfo& info) { return std::pair(info.EntityType, info.EntityId); };
    std::string lines;
    for (const ClientEntityInfo& info : infos) {
        // Comparing addresses tells whether this is the first entry with its key, so each
        // duplicate is listed once. For 1/5, 2/5, 1/5 the first entry counts two and adds "1/5",
        // the second counts one, and the third is not the first of its key. The loop must go by
        // reference, as the address of a copy would not match.
        const bool isFirst = &*std::ranges::find(infos, keyOf(info), keyOf) == &info;
        if (isFirst && std::ranges::count(infos, keyOf(info), keyOf) > 1)
            lines += fmt::format("\n{}/{}", info.EntityType, info.EntityId);
    }
    // errorMessage is left untouched when there are no duplicates.
    if (!lines.empty()) errorMessage = "Дублирующиеся сущности: (тип/id)" + lines;
    return lines.empty();
}

void ImpactSoundSystemConfig::DataParts(DataFields& data) {
    data("EntityInfos", EntityInfos);
    // Has to follow the line above, because when data is read the entries are there only after it.
    if (std::string message; !ValidateInput(EntityInfos, message)) throw FormatException(message);
}

}  // namespace zarn
