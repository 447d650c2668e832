/*
 * Chooses the chat language and the translation language once both the chat configuration and the
 * available locales are ready. Stored preferences win; otherwise the chat language comes from the
 * account and the translation language follows the chat language. Later updates change the
 * observable value and the preference together, so the choice survives to the next login.
 */
#include "client/data/account/ChatLanguageRepository.h"

#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/app/sources/SessionDataSources.h"
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

constexpr const char* kEnglishCode = "en";

}  // namespace

ChatLanguageRepository::ChatLanguageRepository(std::shared_ptr<ClientPrefs> prefs,
                                               std::shared_ptr<ChatConfigurationDataSource> chatConfiguration,
                                               std::shared_ptr<IAvailableLocalesDataSource> availableLocales)
    : m_prefs(std::move(prefs)),
      m_chatConfiguration(std::move(chatConfiguration)),
      m_availableLocales(std::move(availableLocales)) {}

void ChatLanguageRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_chatConfiguration,
                            &m_availableLocales->LocalesSource());
}

void ChatLanguageRepository::OnDataReady() {
    // This has to come first, because its result is the default for the translation language
    // below.
    m_chatLanguage = m_prefs->GetKey(PrefKeysI::ChatLanguage, LanguageOfAccount());
    m_translationLanguage = m_prefs->GetKey(PrefKeysI::ChatTextTranslationLanguage, m_chatLanguage.Value());
    m_translationLanguageCode = CodeOf(m_translationLanguage.Value());
    // Only the code falls back; the selected language stays as stored. If the stored translation
    // language is no longer offered and the chat language has the code "de", the code becomes
    // "de"; if neither is offered, it becomes "en".
    if (m_translationLanguageCode.empty()) m_translationLanguageCode = CodeOf(m_chatLanguage.Value());
    if (m_translationLanguageCode.empty()) m_translationLanguageCode = kEnglishCode;
    SetDataReady();
}

LocaleEngineEnum ChatLanguageRepository::LanguageOfAccount() const {
    const LocaleEngineEnum language{m_chatConfiguration->ChatConfiguration()->ChatLanguage};
    // A language without an entry among the available locales counts as unknown and is replaced by
    // English.
    return CodeOf(language).empty() ? LocaleEngineEnum::English : language;
}

std::string ChatLanguageRepository::CodeOf(LocaleEngineEnum language) const {
    for (const Ref<HolmvikLocale>& locale : m_availableLocales->Locales()) {
        if (locale->Language == language) return locale->NameIso639.Str();
    }
    return "";
}

void ChatLanguageRepository::UpdateSelectedTranslationLanguage(LocaleEngineEnum language,
                                                               std::string languageCode) {
    // The code is set before the observable language, so that whoever reacts to the change already
    // reads the matching code.
    m_translationLanguageCode = std::move(languageCode);
    m_translationLanguage = language;
    m_prefs->SetKey(PrefKeysI::ChatTextTranslationLanguage, language);
}

void ChatLanguageRepository::UpdateSelectedChatLanguage(LocaleEngineEnum language) {
    m_chatLanguage = language;
    m_prefs->SetKey(PrefKeysI::ChatLanguage, language);
}

}  // namespace zarn
