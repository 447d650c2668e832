/*
 * Turns the standard content into the files that clients download and puts them on the content
 * host. The constructor goes through dictionaries, texts and offers in that order; it notes in
 * Resources where the dictionaries and texts ended up, and gathers in Entities what the
 * dictionaries contain. Dictionaries and texts are serialized once per process and then shared
 * through MadeOnce, while the offers are read from disk again for each Library.
 */
#include "server/game/Library.h"

#include "core/json/Json.h"
#include "core/text/ConvertUtils.h"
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

using TextsFile = std::vector<std::uint8_t>;

// Keeps the context of the writing beside the bytes: a Library publishes the bytes, and takes over
// the entities to know what a client with this file has.
struct DictionaryFile {
    explicit DictionaryFile(DictionaryEnum which) {
        const Content& content = Content::Standard();
        const Ref<IObject> dictionary = which == DictionaryEnum::MAP_DICTIONARY
                                            ? MakeMapDictionary(content)
                                            : MakeDictionary(which, content);
        Output output(Bytes);
        SerializerManager(Entities).writeObject(output, dictionary.get());
        Entities.resetWritten();
    }

    HolmvikByteBuffer Bytes;
    SerializationContext Entities;
};

/// All servers of a process publish the same files, so each is made only once.
template <class File, class Key>
const File& MadeOnce(Key key, const std::function<std::unique_ptr<const File>()>& make) {
    // Each pair of File and Key types has its own lock and map. The lock is held while make runs,
    // so make must not ask for another file of the same types.
    static std::mutex lock;
    static std::map<Key, std::unique_ptr<const File>> files;
    const std::scoped_lock guard(lock);
    // The entry is null at first and stays so if make throws, so the next call tries again.
    // Nothing is erased, which keeps the returned reference valid for later callers.
    std::unique_ptr<const File>& file = files[key];
    if (!file) file = make();
    return *file;
}

/// How offers look, for each a file, with the catalog in which clients find them. That names the files below
/// the address for which clients put that of the host they use.
void PublishOffers(WebHost& web, const Content& content) {
    // An array from the start, so a folder without offers gives an empty list in the catalog and
    // not null.
    JSON assets = JSON::array();
    for (const std::string& file : ContentFilesIn(content.Folder() + "/offers")) {
        const std::string name = std::filesystem::path(file).stem();
        const std::string bytes = ReadFile(file).value();
        // A file Winter.json gets the key Winter and the place offers/Winter.json. Size and hash
        // are taken from the same bytes that are published, so they agree with the download.
        const std::string place = fmt::format("offers/{}.json", name);
        web.Publish(place, ConvertUtils::BytesOf(bytes));
        assets.push_back({{"key", name},
                          {"labels", {"Offers"}},
                          {"file", "http://localhost/" + place},
                          {"size", bytes.size()},
                          {"hash", Sha256(bytes)}});
    }
    const std::string catalog = JSON{{"assets", assets}}.dump();
    web.Publish("catalogs/Offers.json", ConvertUtils::BytesOf(catalog));
}

}  // namespace

Library::Library(WebHost& web, const NamedValues* textIds, bool hasTesters) {
    const Content& content = Content::Standard();
    const auto publish = [&](DictionaryEnum which) {
        const auto& file = MadeOnce<DictionaryFile>(
            which, [which] { return std::make_unique<const DictionaryFile>(which); });
        // Needed for each Library, also where the file was already made for an earlier one.
        Entities.AddEntitiesOf(file.Entities);
        Resources->DictionariesByName.Add(
            which, web.PublishResource(fmt::format("data/binary/{}.bin", which), file.Bytes.Bytes()));
    };
    for (const DictionaryEnum which : kPublishedDictionaries) publish(which);
    if (hasTesters) publish(DictionaryEnum::MAP_DICTIONARY);
    if (textIds) {
        for (const Ref<HolmvikLocale>& locale : LocalesOf(content)) {
            if (!HasTexts(locale->Language, content)) continue;
            const LocaleEngineEnum language = locale->Language;
            const auto& texts = MadeOnce<TextsFile>(language, [&] {
                return std::make_unique<const TextsFile>(FileOf(*MakeTexts(language, *textIds, content)));
            });
            const std::string name = fmt::format("data/binary/{}.bin", static_cast<SystemLanguage>(language));
            Resources->Locales.Add(language, web.PublishResource(name, texts));
        }
    }
    PublishOffers(web, content);
    Resources->ResourceRepositories = Resources->AssetBundlesRepositories = {web.ContentAddress()};
    Resources->CurrentStage = StageEnum::PROD;
}

}  // namespace zarn::server
