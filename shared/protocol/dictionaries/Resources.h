#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// A file on the content hosts.
struct ResourceDescription : IObject {
    RECORD_CLASS(ResourceDescription)
    Text Filename;  // below the address of a repository
    bool Zipped{};
    Text Crc;  // the MD5 digest of the file as stored, in Base64

    ResourceDescription() = default;
    ResourceDescription(Text filename, bool zipped, Text crc)
        : Filename(std::move(filename)), Zipped(zipped), Crc(std::move(crc)) {}

    /// Whether both mean the same file with the same content.
    bool Equals(const ResourceDescription& other) const {
        return Filename == other.Filename && Crc == other.Crc;
    }
};

/// A file together with its content.
struct ResourceDataDescription : ResourceDescription {
    RECORD_CLASS(ResourceDataDescription)
    Array<std::int8_t> Data;
    Array<std::int8_t> UnzipData;
};

/// Where a client finds the files that belong to its session.
struct ResourcesConfiguration : IObject {
    RECORD_CLASS(ResourcesConfiguration)
    List<Text> ResourceRepositories;  // addresses, in the order in which they are tried
    List<Text> AssetBundlesRepositories;
    Map<DictionaryEnum, Ref<ResourceDescription>> DictionariesByName;
    Map<LocaleEngineEnum, Ref<ResourceDescription>> Locales;
    Map<LocaleEngineEnum, Ref<ResourceDescription>> NewLocales;

    Ref<ResourceDescription> BaseDictionary;
    Map<StageEnum, Ref<ResourceDescription>> BaseDictionaryByStage;
    Ref<ResourceDescription> ClientDictionary;
    Map<StageEnum, Ref<ResourceDescription>> ClientDictionaryByStage;

    int BuildNumber{};
    int ResourceVersion{};
    StageEnum CurrentStage{};
    Map<Text, Map<StageEnum, int>> StagedResourceVersions;
};

}  // namespace zarn
