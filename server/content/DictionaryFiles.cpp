#include "server/content/DictionaryFiles.h"

#include "platform/values/ParseNumber.h"
#include "server/content/Dictionaries.h"
#include "server/content/reading/Catalog.h"
#include "server/content/reading/ContentFiles.h"
#include "server/content/reading/RecordReader.h"
#include "shared/protocol/dictionaries/Dictionaries.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn::server {
namespace {

template <class Dictionary>
Ref<Dictionary> Filled(const Content& content) {
    const Ref<Dictionary> dictionary = New<Dictionary>();
    FillDictionary(*dictionary, content.Names().Entities());
    return dictionary;
}

Ref<MetaDictionary> MakeMeta(const Content& content) {
    const Ref<MetaDictionary> meta = Filled<MetaDictionary>(content);
    const std::string file = content.Folder() + "/texts/Locales.json";
    const JSON json = ReadContentFile(file);
    meta->Locales = RecordReader(content.Names()).Read<List<Ref<HolmvikLocale>>>(Source(json, file));
    return meta;
}

}  // namespace

Ref<IObject> MakeDictionary(DictionaryEnum which, const Content& content) {
    switch (which) {
        case DictionaryEnum::EQUIP_DICTIONARY:
            return Filled<EquipDictionary>(content);
        case DictionaryEnum::MISSION_DICTIONARY:
            return Filled<MissionDictionary>(content);
        case DictionaryEnum::META_DICTIONARY:
            return MakeMeta(content);
        case DictionaryEnum::SHOP_DICTIONARY:
            return Filled<ShopDictionary>(content);
        case DictionaryEnum::BATTLE_DICTIONARY:
            return Filled<BattleDictionary>(content);
        case DictionaryEnum::TALENTS_DICTIONARY:
            return Filled<TalentsDictionary>(content);
        default:
            throw ArgumentException(fmt::format("The content has no {}", which));
    }
}

Ref<LocalizationDictionary> MakeEnglishTexts(const NamedValues& clientIds, const Content& content) {
    Map<int, Text> texts = content.Texts();
    const std::string file = content.Folder() + "/texts/English.json";
    const JSON json = ReadContentFile(file);
    for (const auto& [name, text] : Source(json, file).Members()) {
        const std::optional<int> id = clientIds.ValueOf(name).or_else([&] { return ParseNumber<int>(name); });
        if (!id) text.Fail("the client has no text of this name");
        if (content.Texts().Contains(*id)) text.Fail("a text of the content has the same id");
        texts.Set(*id, text.String());
    }
    return New<LocalizationDictionary>(std::move(texts));
}

std::vector<std::uint8_t> FileOf(const IObject& dictionary) {
    HolmvikByteBuffer buffer;
    Output output(buffer);
    SerializationContext context;
    SerializerManager(context).writeObject(output, &dictionary);
    return {buffer.Bytes().begin(), buffer.Bytes().end()};
}

}  // namespace zarn::server
