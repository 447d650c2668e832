#include "client/data/account/ChatLanguageRepository.h"

#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/texts/Localization.h"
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
                            &m_availableLocales->LocalesSource(), &Localization::Instance());
}

void ChatLanguageRepository::OnDataReady() {
    // Another account may have chatted on this device.
    const int ofAccount = m_chatConfiguration->ChatConfiguration()->ChatLanguage;
    m_chatLanguage = ofAccount ? static_cast<LocaleEngineEnum>(ofAccount)
                               : m_prefs->GetKey(PrefKeysI::ChatLanguage, LocaleEngineEnum::English);
    // Who reads along in the room of another language still wants it in the one that he plays in.
    m_translationLanguage =
        m_prefs->GetKey(PrefKeysI::ChatTextTranslationLanguage, Localization::Instance().CurrentLanguage());
    m_translationLanguageCode = CodeOf(m_translationLanguage.Value());
    if (m_translationLanguageCode.empty()) m_translationLanguageCode = CodeOf(m_chatLanguage.Value());
    if (m_translationLanguageCode.empty()) m_translationLanguageCode = kEnglishCode;
    SetDataReady();
}

std::string ChatLanguageRepository::CodeOf(LocaleEngineEnum language) const {
    for (const Ref<HolmvikLocale>& locale : m_availableLocales->Locales()) {
        if (locale->Language == language) return locale->NameIso639.Str();
    }
    return "";
}

void ChatLanguageRepository::UpdateSelectedTranslationLanguage(LocaleEngineEnum language,
                                                               std::string languageCode) {
    m_translationLanguageCode = std::move(languageCode);
    m_translationLanguage = language;
    m_prefs->SetKey(PrefKeysI::ChatTextTranslationLanguage, language);
}

void ChatLanguageRepository::UpdateSelectedChatLanguage(LocaleEngineEnum language) {
    // The next main scene begins with what the configuration says.
    if (const auto& configuration = m_chatConfiguration->ChatConfiguration())
        configuration->ChatLanguage = static_cast<int>(language);
    m_chatLanguage = language;
    m_prefs->SetKey(PrefKeysI::ChatLanguage, language);
}

}  // namespace zarn
