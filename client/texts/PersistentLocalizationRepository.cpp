#include "client/texts/PersistentLocalizationRepository.h"

#include "client/app/config/ClientConfigAndPrefsLoader.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/texts/Localization.h"
#include "core/collections/DictionaryUtils.h"
#include "platform/scene/DataFields.h"

namespace zarn {

void LocalizationRuleRecord::DataParts(DataFields& data) {
    data("SourceSystemLanguages", SourceSystemLanguages);
    data("TargetLanguage", TargetLanguage);
}

void LocalizationRulesConfig::DataParts(DataFields& data) {
    data("DefaultLanguage", DefaultLanguage);
    data("LocalizationRuleRecords", LocalizationRuleRecords);
    data("SoundSystemLocalizationRuleRecords", SoundSystemLocalizationRuleRecords);
}

SystemLanguage LocalizationRulesConfig::GetAvailableLanguage(SystemLanguage language,
                                                             const Rules& rules) const {
    for (const LocalizationRuleRecord& rule : rules) {
        if (std::ranges::count(rule.SourceSystemLanguages, language) > 0) return rule.TargetLanguage;
    }
    return DefaultLanguage;
}

PersistentLocalizationRepository::PersistentLocalizationRepository(
    std::shared_ptr<LocalizationRulesConfig> rules,
    std::shared_ptr<IAvailableLocalesDataSource> availableLocales)
    : IAsyncDataSource({.OnPostReset = [this] { ForgetSession(); }}),
      m_localizationRulesConfig(std::move(rules)),
      m_availableLocalesDataSource(std::move(availableLocales)) {}

void PersistentLocalizationRepository::Initialize() {
    SubscribeToAllDataReady([this] { UpdateData(); }, Cts.Token(),
                            &m_availableLocalesDataSource->LocalesSource());
}

SystemLanguage PersistentLocalizationRepository::GetLastCachedLanguage() {
    return ClientPrefs::Instance().GetKey(PrefKeysI::LocaleId, SystemLanguage::English);
}

void PersistentLocalizationRepository::LoadInitialLanguage() {
    if (ClientConfigAndPrefsLoader::IsDefaultLoaded && ClientPrefs::Instance().HasKey(PrefKeysI::LocaleId)) {
        m_currentLanguage = GetLastCachedLanguage();
    } else {
        m_currentLanguage = m_localizationRulesConfig->GetAvailableLanguageForSystemLanguage(
            ClientConfiguration::Instance().SystemLanguage);
    }
    ChooseSoundLanguage();
}

void PersistentLocalizationRepository::ChooseSoundLanguage() {
    m_currentSoundLanguage =
        m_localizationRulesConfig->GetAvailableLanguageForSoundSystem(m_currentLanguage.Value());
}

const Ref<HolmvikLocale>& PersistentLocalizationRepository::CurrentLocale() const {
    ThrowIfDataNotReady();
    return m_currentLocale;
}

const LocaleInfo& PersistentLocalizationRepository::LocaleInfo() const {
    ThrowIfDataNotReady();
    return m_localeInfo.value();
}

void PersistentLocalizationRepository::SetCurrentLocale(Ref<HolmvikLocale> locale) {
    m_currentLocale = locale;
    UpdateData();
    OnCurrentLocaleUpdated.Raise(locale);
}

void PersistentLocalizationRepository::SetLocaleInfo(zarn::LocaleInfo info) {
    m_localeInfo = std::move(info);
    UpdateData();
}

void PersistentLocalizationRepository::SetCurrentLocale(Ref<HolmvikLocale> locale,
                                                        const Map<int, Text>& rawLocalizationStrings) {
    const Ref<ResourceDescription> resource = GetResourceDescriptionForLocale(*locale);
    Localization::Instance().SetCurrentLocale(resource.get(), locale, rawLocalizationStrings);
    m_currentLanguage = static_cast<SystemLanguage>(locale->Language);
    m_currentLocale = locale;
    OnCurrentLocaleUpdated.Raise(locale);
    ChooseSoundLanguage();
}

Ref<ResourceDescription> PersistentLocalizationRepository::GetResourceDescriptionForLocale(
    const HolmvikLocale& locale) const {
    if (!m_localeInfo) throw NullReferenceException("The dictionaries are not known yet");
    return GetValueEx(m_localeInfo->Locales, locale.Language);
}

void PersistentLocalizationRepository::UpdateData() {
    if (!m_currentLocale || !m_localeInfo || !m_availableLocalesDataSource->LocalesSource().IsReady()) return;
    m_enabledLocales.Clear();
    for (const Ref<HolmvikLocale>& locale : m_availableLocalesDataSource->Locales()) {
        if (m_localeInfo->Locales.Contains(locale->Language)) m_enabledLocales.Add(locale);
    }
    SetDataReady();
}

void PersistentLocalizationRepository::ForgetSession() {
    m_currentLocale = nullptr;
    m_localeInfo.reset();
    m_enabledLocales.Clear();
}

}  // namespace zarn
