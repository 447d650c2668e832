#include "server/game/Library.h"

#include "server/content/DictionaryFiles.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn::server {

Library::Library(WebHost& web, const Content& content, const NamedValues* textIds) {
    for (const DictionaryEnum which : kPublishedDictionaries) {
        HolmvikByteBuffer file;
        Output output(file);
        SerializationContext context;
        SerializerManager(context).writeObject(output, MakeDictionary(which, content).get());
        Entities.AddEntitiesOf(context);
        Resources->DictionariesByName.Add(
            which, web.PublishResource(fmt::format("data/binary/{}.bin", which), file.Bytes()));
    }
    if (textIds) {
        const std::vector<std::uint8_t> english = FileOf(*MakeEnglishTexts(*textIds, content));
        Resources->Locales.Add(LocaleEngineEnum::English,
                               web.PublishResource("data/binary/English.bin", english));
    }
    Resources->ResourceRepositories = Resources->AssetBundlesRepositories = {web.ContentAddress()};
    Resources->CurrentStage = StageEnum::PROD;
}

}  // namespace zarn::server
