/*
 * Builds dictionaries, locales and texts from the content, and turns a dictionary into bytes. The
 * lists of a dictionary come from the entities the content names, by way of FillDictionary. Texts
 * start out in English and another language only replaces entries by their id, so whatever it
 * leaves out stays English. MakeTexts brings the client's texts and those of the content, which
 * are translated in separate files, together in one map.
 */
#include "server/content/DictionaryFiles.h"

#include <filesystem>

#include "platform/device/SystemLanguage.h"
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
    // Set after the fill, so that the locales read from their own file stand here whatever the
    // fill has put in the field.
    meta->Locales = LocalesOf(content);
    return meta;
}

/// Files of texts are named after the language; those of what the content names end in "Content".
std::string TextsFile(const Content& content, LocaleEngineEnum language, std::string_view kind = "") {
    // The cast keeps the number and changes only the enum, so both enums must give a language the
    // same number, or the wrong file is read.
    return fmt::format("{}/texts/{}{}.json", content.Folder(), static_cast<SystemLanguage>(language), kind);
}

/// Calls that with the names and the texts of a file.
void ForEachText(const std::string& file,
                 const std::function<void(std::string_view, const Source&)>& action) {
    const JSON json = ReadContentFile(file);
    for (const auto& [name, text] : Source(json, file).Members()) action(name, text);
}

std::optional<int> IdOf(std::string_view name, const NamedValues& clientIds) {
    // The names go first, and only a key that is none of them is read as a number: "12" gives the
    // id 12 unless clientIds has a value of that name.
    return clientIds.ValueOf(name).or_else([&] { return ParseNumber<int>(name); });
}

/// A text that English has no more is of no use, and one that is empty waits for its translator.
void Translate(Map<int, Text>& texts, std::optional<int> id, const Source& text) {
    if (id && texts.Contains(*id) && !text.String().empty()) texts.Set(*id, text.String());
}

}  // namespace

List<Ref<HolmvikLocale>> LocalesOf(const Content& content) {
    const std::string file = content.Folder() + "/texts/Locales.json";
    const JSON json = ReadContentFile(file);
    const Source written(json, file);
    const auto locales = RecordReader(content.Names()).Read<List<Ref<HolmvikLocale>>>(written);
    // An empty list can be read without an error, so it is refused here, where the failure can
    // still be tied to the file.
    if (locales.IsEmpty()) written.Fail("expected one language at least");
    return locales;
}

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
    ForEachText(TextsFile(content, LocaleEngineEnum::English),
                [&](std::string_view name, const Source& text) {
                    const std::optional<int> id = IdOf(name, clientIds);
                    if (!id) text.Fail("LocalizationStringIds.h has no such name");
                    // The map already holds the content's texts, so a client text can take neither
                    // their ids nor one used earlier in the file. If a name stands for 7, that
                    // name and the key "7" cannot both be there.
                    if (texts.Contains(*id)) text.Fail("another text has the same id");
                    texts.Set(*id, text.String());
                });
    return New<LocalizationDictionary>(std::move(texts));
}

// Looks for the file of the client's texts alone; MakeTexts also reads the one that ends in
// "Content".
bool HasTexts(LocaleEngineEnum language, const Content& content) {
    return std::filesystem::exists(TextsFile(content, language));
}

Map<int, Text> ContentTextsIn(LocaleEngineEnum language, const Content& content) {
    Map<int, Text> texts = content.Texts();
    // The content itself carries its English texts, so no file is opened for them.
    if (language == LocaleEngineEnum::English) return texts;
    ForEachText(TextsFile(content, language, "Content"), [&](std::string_view name, const Source& text) {
        // A name the content does not know yields no id, and Translate then skips the entry
        // instead of failing as MakeEnglishTexts does.
        Translate(texts, content.Names().FindText(name), text);
    });
    return texts;
}

Ref<LocalizationDictionary> MakeTexts(LocaleEngineEnum language, const NamedValues& clientIds,
                                      const Content& content) {
    const Ref<LocalizationDictionary> texts = MakeEnglishTexts(clientIds, content);
    if (language == LocaleEngineEnum::English) return texts;
    ForEachText(TextsFile(content, language), [&](std::string_view name, const Source& text) {
        Translate(texts->Text, IdOf(name, clientIds), text);
    });
    // Runs last, so for the ids of the content the result of ContentTextsIn wins over anything the
    // client's file has set under the same number.
    for (const auto& [id, text] : ContentTextsIn(language, content)) texts->Text.Set(id, text);
    return texts;
}

std::string TextIn(LocaleEngineEnum language, std::string_view name, const Content& content) {
    // The name must be one of the content's: value() throws for an unknown one, before any file is
    // read.
    std::string text = content.Texts()[content.Names().FindText(name).value()].Str();
    if (language != LocaleEngineEnum::English)
        ForEachText(TextsFile(content, language, "Content"),
                    [&](std::string_view one, const Source& translated) {
                        // An empty translation leaves the English text in place, the same rule as
                        // in Translate.
                        if (one == name && !translated.String().empty()) text = translated.String();
                    });
    return text;
}

std::vector<std::uint8_t> FileOf(const IObject& dictionary) {
    HolmvikByteBuffer buffer;
    Output output(buffer);
    SerializationContext context;
    SerializerManager(context).writeObject(output, &dictionary);
    // The bytes are copied out because the buffer ends with this call.
    return {buffer.Bytes().begin(), buffer.Bytes().end()};
}

}  // namespace zarn::server
