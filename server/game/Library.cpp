#include "server/game/Library.h"

#include "platform/device/SystemLanguage.h"
#include "server/content/DictionaryFiles.h"
#include "server/content/missions/Mission.h"
#include "shared/protocol/dictionaries/Dictionaries.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn::server {

Library::Library(WebHost& web, const Content& content, const NamedValues* textIds, bool hasTesters) {
    const auto publish = [&](DictionaryEnum which, const IObject& dictionary) {
        HolmvikByteBuffer file;
        Output output(file);
        SerializationContext context;
        SerializerManager(context).writeObject(output, &dictionary);
        Entities.AddEntitiesOf(context);
        Resources->DictionariesByName.Add(
            which, web.PublishResource(fmt::format("data/binary/{}.bin", which), file.Bytes()));
    };
    for (const DictionaryEnum which : kPublishedDictionaries) publish(which, *MakeDictionary(which, content));
    if (hasTesters) publish(DictionaryEnum::MAP_DICTIONARY, *MakeMapDictionary(content));
    if (textIds) {
        for (const Ref<HolmvikLocale>& locale : LocalesOf(content)) {
            if (!HasTexts(locale->Language, content)) continue;
            const std::string file =
                fmt::format("data/binary/{}.bin", static_cast<SystemLanguage>(locale->Language));
            Resources->Locales.Add(
                locale->Language,
                web.PublishResource(file, FileOf(*MakeTexts(locale->Language, *textIds, content))));
        }
    }
    Resources->ResourceRepositories = Resources->AssetBundlesRepositories = {web.ContentAddress()};
    Resources->CurrentStage = StageEnum::PROD;
}

}  // namespace zarn::server
