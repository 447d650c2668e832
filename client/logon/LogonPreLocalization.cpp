/*
 * Finds texts for the screens that come up before a server has been asked. The downloaded file
 * that the prefs name is tried first; where it is absent, older than this build or unreadable, the
 * search goes on to the built-in dictionaries. The repository must get its locales and its initial
 * language beforehand, because the language that it then holds decides which built-in dictionary
 * is tried first.
 */
#include "client/logon/LogonPreLocalization.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefs.h"
#include "client/texts/ClientConfigurationHelper.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/app/CurrentBundleVersion.h"

namespace zarn::net {
namespace {

using ClientConfigurationHelper::LoadLocalizationDictionary;

// With the file name gone, the first test of TryLoadDownloadedTexts fails at the next call, so an
// obsolete file is not examined twice. LocaleId stays.
void ForgetDownloadedTexts(ClientPrefs& prefs) {
    HVLogger::Info("Locale resource is obsolete. Try to load built-in localization resource...");
    prefs.DeleteKey(PrefKeysS::LocaleFilename);
    prefs.DeleteKey(PrefKeysI::LocaleZipped);
    prefs.DeleteKey(PrefKeysS::LocaleFontName);
    prefs.DeleteKey(PrefKeysI::LocaleVersion);
}

bool TryLoadDownloadedTexts(ClientPrefs& prefs) {
    if (!prefs.HasKey(PrefKeysS::LocaleFilename) || !prefs.HasKey(PrefKeysI::LocaleZipped) ||
        !prefs.HasKey(PrefKeysI::LocaleId))
        return false;
    // A missing version reads as -1, so texts of unknown age are dropped like old ones. With build
    // 42, a stored 41 is dropped and a stored 42 is kept.
    if (prefs.GetKey(PrefKeysI::LocaleVersion, -1) < CurrentBundleVersion::BUILD_NUMBER) {
        ForgetDownloadedTexts(prefs);
        return false;
    }
    const ResourceDescription file(prefs.GetKey(PrefKeysS::LocaleFilename),
                                   prefs.GetKey(PrefKeysI::LocaleZipped, 0) == 1, "");
    const auto locale = New<HolmvikLocale>();
    locale->Language = prefs.GetKey<LocaleEngineEnum>(PrefKeysI::LocaleId);
    const LoadResourceStatus status = LoadLocalizationDictionary(locale, file, /*loadFromCache=*/true);
    if (status == LoadResourceStatus::Success) return true;
    HVLogger::WarningFmt(
        "Could not load localization resource from the cache (status={}, language={}, filename={})", status,
        locale->Language, file.Filename);
    // The keys are kept here, unlike those of an obsolete file, so a later call may try the same
    // file again.
    return false;
}

}  // namespace

void LogonPreLocalization::LoadTexts(PersistentLocalizationRepository& repository) {
    const List<Ref<HolmvikLocale>> locales = ClientConfigurationHelper::LoadLocales();
    repository.SetEnabledLocales(locales);
    repository.LoadInitialLanguage();
    if (TryLoadDownloadedTexts(ClientPrefs::Instance())) return;

    const auto tryBuiltIn = [&locales](SystemLanguage language) {
        // A value that the enum has no name for is passed over before anything is loaded.
        return !EnumNames(language).NameOf(static_cast<int>(language)).empty() &&
               LoadLocalizationDictionary(locales, language, /*fileNotFoundIsAllowed=*/true);
    };
    const SystemLanguage chosen = repository.CurrentLanguage().Value(),
                         ofDevice = ClientConfiguration::Instance().SystemLanguage;
    // The comparison spares a second attempt at a dictionary that has just failed.
    if (tryBuiltIn(chosen) || (ofDevice != chosen && tryBuiltIn(ofDevice))) return;
    // Nothing is left to fall back on after English, so here a missing file is not tolerated.
    LoadLocalizationDictionary(locales, SystemLanguage::English, /*fileNotFoundIsAllowed=*/false);
}

}  // namespace zarn::net
