#pragma once
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class ChatConfigurationDataSource;
class IAvailableLocalesDataSource;

/// The language of the player's national chat room, which the server knows too, and the one into which
/// messages are translated.
class ChatLanguageRepository final : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    ChatLanguageRepository(std::shared_ptr<ClientPrefs> prefs,
                           std::shared_ptr<ChatConfigurationDataSource> chatConfiguration,
                           std::shared_ptr<IAvailableLocalesDataSource> availableLocales);
    void Initialize() override;

    IReadOnlyReactiveProperty<LocaleEngineEnum>& SelectedChatLanguage() const { return m_chatLanguage; }
    IReadOnlyReactiveProperty<LocaleEngineEnum>& SelectedTranslationLanguage() const {
        return m_translationLanguage;
    }
    /// "en"
    const std::string& SelectedTranslationLanguageCode() const { return m_translationLanguageCode; }

    void UpdateSelectedTranslationLanguage(LocaleEngineEnum language, std::string languageCode);
    /// The server has agreed; see ChangeChatLanguageService.
    void UpdateSelectedChatLanguage(LocaleEngineEnum language);

 private:
    void OnDataReady();
    /// That of the room in which the server has the player; English where it names none.
    LocaleEngineEnum LanguageOfAccount() const;
    /// Empty where the server does not offer it.
    std::string CodeOf(LocaleEngineEnum language) const;

    const std::shared_ptr<ClientPrefs> m_prefs;
    const std::shared_ptr<ChatConfigurationDataSource> m_chatConfiguration;
    const std::shared_ptr<IAvailableLocalesDataSource> m_availableLocales;
    ReactiveProperty<LocaleEngineEnum> m_chatLanguage{LocaleEngineEnum::English},
        m_translationLanguage{LocaleEngineEnum::English};
    std::string m_translationLanguageCode;
};

}  // namespace zarn
