#include "server/game/Library.h"

#include "core/json/Json.h"
#include "platform/device/Files.h"
#include "platform/device/SystemLanguage.h"
#include "platform/values/Digest.h"
#include "server/content/DictionaryFiles.h"
#include "server/content/missions/Mission.h"
#include "server/content/reading/ContentFiles.h"
#include "shared/protocol/dictionaries/Dictionaries.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn::server {
namespace {

/// How offers look, for each a file, with the catalog in which clients find them. That names the files below
/// the address for which clients put that of the host they use.
void PublishOffers(WebHost& web, const Content& content) {
    JSON assets = JSON::array();
    for (const std::string& file : ContentFilesIn(content.Folder() + "/offers")) {
        const std::string name = std::filesystem::path(file).stem();
        const std::string bytes = ReadFile(file).value();
        const std::string place = fmt::format("offers/{}.json", name);
        web.Publish(place, {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
        assets.push_back({{"key", name},
                          {"labels", {"Offers"}},
                          {"file", "http://localhost/" + place},
                          {"size", bytes.size()},
                          {"hash", Sha256(bytes)}});
    }
    const std::string catalog = JSON{{"assets", assets}}.dump();
    web.Publish("catalogs/Offers.json",
                {reinterpret_cast<const std::uint8_t*>(catalog.data()), catalog.size()});
}

}  // namespace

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
    PublishOffers(web, content);
    Resources->ResourceRepositories = Resources->AssetBundlesRepositories = {web.ContentAddress()};
    Resources->CurrentStage = StageEnum::PROD;
}

}  // namespace zarn::server
