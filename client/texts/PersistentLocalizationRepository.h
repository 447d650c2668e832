#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/device/SystemLanguage.h"
#include "shared/protocol/dictionaries/Resources.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {

class DataFields;
class IAvailableLocalesDataSource;

struct LocalizationRuleRecord {
    std::vector<SystemLanguage> SourceSystemLanguages;
    SystemLanguage TargetLanguage{};

    void DataParts(DataFields& data);
};

/// The settings asset that leads from any language to one in which the game has texts, or voices.
struct LocalizationRulesConfig {
    static constexpr const char* NAME = "LocalizationRulesConfig";
    using Rules = std::vector<LocalizationRuleRecord>;

    SystemLanguage DefaultLanguage = SystemLanguage::English;
    Rules LocalizationRuleRecords, SoundSystemLocalizationRuleRecords;

    SystemLanguage GetAvailableLanguageForSystemLanguage(SystemLanguage language) const {
        return GetAvailableLanguage(language, LocalizationRuleRecords);
    }
    SystemLanguage GetAvailableLanguageForSoundSystem(SystemLanguage language) const {
        return GetAvailableLanguage(language, SoundSystemLocalizationRuleRecords);
    }
    void DataParts(DataFields& data);

 private:
    SystemLanguage GetAvailableLanguage(SystemLanguage language, const Rules& rules) const;
};

/// Where the dictionary of each language is.
struct LocaleInfo {
    Map<LocaleEngineEnum, Ref<ResourceDescription>> Locales;
};

/// Which language is shown and spoken, and which can be chosen. It has one before the login, and is ready
/// once the server has told the rest.
class PersistentLocalizationRepository : public IAsyncDataSource,
                                         public IInitializable,
                                         public DisposableWithCts {
 public:
    PersistentLocalizationRepository(std::shared_ptr<LocalizationRulesConfig> rules,
                                     std::shared_ptr<IAvailableLocalesDataSource> availableLocales);
    void Initialize() override;

    /// The one stored last; English where there is none.
    static SystemLanguage GetLastCachedLanguage();
    /// The player's stored choice, or the one that suits the device.
    void LoadInitialLanguage();
    IReadOnlyReactiveProperty<SystemLanguage>& CurrentLanguage() const { return m_currentLanguage; }
    SystemLanguage CurrentSoundLanguage() const { return m_currentSoundLanguage; }

    const List<Ref<HolmvikLocale>>& EnabledLocales() const { return m_enabledLocales; }
    void SetEnabledLocales(List<Ref<HolmvikLocale>> enabledLocales) {
        m_enabledLocales = std::move(enabledLocales);
    }

    // Reading these two throws until the repository is ready.
    const Ref<HolmvikLocale>& CurrentLocale() const;
    const zarn::LocaleInfo& LocaleInfo() const;
    /// The account's locale, before its texts are there.
    void SetCurrentLocale(Ref<HolmvikLocale> locale);
    void SetLocaleInfo(zarn::LocaleInfo info);

    /// Changes the language of the game.
    void SetCurrentLocale(Ref<HolmvikLocale> locale, const Map<int, Text>& rawLocalizationStrings);
    Event<const Ref<HolmvikLocale>&> OnCurrentLocaleUpdated;

    /// Throws HVKeyNotFoundException for a language without a dictionary.
    Ref<ResourceDescription> GetResourceDescriptionForLocale(const HolmvikLocale& locale) const;
    Ref<ResourceDescription> GetResourceDescriptionForCurrentLocale() const {
        return GetResourceDescriptionForLocale(*m_currentLocale);
    }

 private:
    void UpdateData();
    void ForgetSession();
    void ChooseSoundLanguage();

    const std::shared_ptr<LocalizationRulesConfig> m_localizationRulesConfig;
    const std::shared_ptr<IAvailableLocalesDataSource> m_availableLocalesDataSource;
    ReactiveProperty<SystemLanguage> m_currentLanguage;
    SystemLanguage m_currentSoundLanguage{};
    List<Ref<HolmvikLocale>> m_enabledLocales{Present};
    Ref<HolmvikLocale> m_currentLocale;
    std::optional<zarn::LocaleInfo> m_localeInfo;
};

}  // namespace zarn
