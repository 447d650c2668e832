#include "shared/protocol/dictionaries/Resources.h"

namespace zarn {

RECORD(ResourceDescription, CommonCore, "com.holmvik.zarn.entities.dictionary", 5009,
       {
           FIELD(1, Crc),
           FIELD(2, Filename),
           FIELD(3, Zipped),
           TEXT("ResourceDescription{filename='<Filename>', zipped=<Zipped>, crc='<Crc>'}"),
       })

RECORD(ResourceDataDescription, CommonCore, "com.holmvik.zarn.entities.dictionary", 5015,
       {
           FIELD(1, Crc),
           FIELD(2, Data),
           FIELD(3, Filename),
           FIELD(4, UnzipData),
           FIELD(5, Zipped),
           TEXT("ResourceDataDescription{} <ResourceDescription>"),
       })

RECORD(ResourcesConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8018,
       {
           FIELD(1, AssetBundlesRepositories),
           FIELD(2, BaseDictionary),
           FIELD(3, ResourceRepositories),
           FIELD(4, ClientDictionary),
           FIELD(5, ResourceVersion),
           FIELD(6, Locales),
           FIELD(7, BuildNumber),
           FIELD(8, StagedResourceVersions),
           FIELD(9, ClientDictionaryByStage),
           FIELD(10, CurrentStage),
           FIELD(11, BaseDictionaryByStage),
           FIELD(12, DictionariesByName),
           FIELD(13, NewLocales),
           TEXT("ResourcesConfiguration{resourceRepositories=<ResourceRepositories>, "
                "locales=<Locales>, resourceVersion=<ResourceVersion>, buildNumber=<BuildNumber>, "
                "stagedResourceVersions=<StagedResourceVersions>, "
                "dictionariesByName=<DictionariesByName>}"),
       })

}  // namespace zarn
