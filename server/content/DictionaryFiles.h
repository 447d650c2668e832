#pragma once
#include "server/content/Content.h"
#include "shared/wire/types/CommonEnums.h"

// What clients download.
namespace zarn {
struct HolmvikLocale;
struct LocalizationDictionary;
}  // namespace zarn

namespace zarn::server {

/// The dictionaries that a client loads when it logs on.
inline constexpr DictionaryEnum kPublishedDictionaries[] = {
    DictionaryEnum::EQUIP_DICTIONARY, DictionaryEnum::MISSION_DICTIONARY, DictionaryEnum::META_DICTIONARY,
    DictionaryEnum::SHOP_DICTIONARY,  DictionaryEnum::BATTLE_DICTIONARY,  DictionaryEnum::TALENTS_DICTIONARY};

/// One of those; any other throws ArgumentException. Its entities are the content's own, and must not be
/// changed.
Ref<IObject> MakeDictionary(DictionaryEnum which, const Content& content = Content::Standard());

/// The client's texts and the content's. `clientIds` are the ids that the former are written under:
/// `EnumNames(LocalizationStringIds{})`.
Ref<LocalizationDictionary> MakeEnglishTexts(const NamedValues& clientIds,
                                             const Content& content = Content::Standard());

/// The languages in which players can chat. The interface speaks those that have texts.
List<Ref<HolmvikLocale>> LocalesOf(const Content& content);
bool HasTexts(LocaleEngineEnum language, const Content& content = Content::Standard());
/// What is not translated stays English.
Map<int, Text> ContentTextsIn(LocaleEngineEnum language, const Content& content = Content::Standard());
/// Those, and the client's.
Ref<LocalizationDictionary> MakeTexts(LocaleEngineEnum language, const NamedValues& clientIds,
                                      const Content& content = Content::Standard());

/// A text of the content by its name, for whatever the servers say themselves.
std::string TextIn(LocaleEngineEnum language, std::string_view name, const Content& content);

/// A dictionary as its file has it.
std::vector<std::uint8_t> FileOf(const IObject& dictionary);

}  // namespace zarn::server
