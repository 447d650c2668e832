#pragma once
#include "client/app/resources/ResourceHelper.h"
#include "platform/device/SystemLanguage.h"

namespace zarn {

struct HolmvikLocale;

/// Gives the localization its texts without asking a server.
namespace ClientConfigurationHelper {

/// The languages that come with the application; none, and logged, where their list cannot be read.
List<Ref<HolmvikLocale>> LoadLocales();

// These two take English where the application does not have the language.

/// In the configured language.
void SetDefaultLocalizationStrings();
void SetLocalizationStringsLanguage(SystemLanguage language);

/// The built-in texts; says whether there are any.
bool LoadLocalizationDictionary(const List<Ref<HolmvikLocale>>& locales, SystemLanguage language,
                                bool fileNotFoundIsAllowed);
/// A dictionary out of the cache or the built-in resources, whatever its checksum.
LoadResourceStatus LoadLocalizationDictionary(Ref<HolmvikLocale> locale,
                                              const ResourceDescription& resourceDescription,
                                              bool loadFromCache);

}  // namespace ClientConfigurationHelper
}  // namespace zarn
