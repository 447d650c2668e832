#include "client/texts/ClientConfigurationHelper.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientContext.h"
#include "client/app/resources/ResourceManager.h"
#include "client/texts/BuiltInTexts.h"
#include "client/texts/Localization.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/xml/XmlUtils.h"
#include "platform/scene/BuiltInResources.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

List<Ref<HolmvikLocale>> ReadLocales(const std::string& xml) {
    List<Ref<HolmvikLocale>> locales{Present};
    const auto configuration = XmlUtils::DeserializeFromString<XmlLocalizationConfiguration>(xml);
    for (const XmlLocalizationEntry& entry : configuration.Entries) {
        HolmvikLocale& locale = *locales.Add(New<HolmvikLocale>());
        locale.Name = entry.Name;
        locale.NameIso639 = entry.NameIso639;
        locale.Language = static_cast<LocaleEngineEnum>(entry.LanguageId);
        locale.Countries = Present;
    }
    return locales;
}

LoadResourceStatus LoadBuiltInTexts(const HolmvikLocale& locale, SystemLanguage language) {
    try {
        const Map<int, Text> texts = ReadBuiltInTexts(language);
        if (!texts) return LoadResourceStatus::CacheResourceNotFound;
        Localization::Instance().SetCurrentLocale(nullptr, New<HolmvikLocale>(locale), texts);
        return LoadResourceStatus::Success;
    } catch (const FormatException&) {
        HVLogger::Exception(std::current_exception());
        return LoadResourceStatus::DeserializationException;
    }
}

}  // namespace

List<Ref<HolmvikLocale>> ClientConfigurationHelper::LoadLocales() {
    const std::string name = XmlLocalizationConfiguration::RESOURCE_NAME;
    List<Ref<HolmvikLocale>> locales{Present};
    HVSafeInvoke([&] {
        const auto xml = BuiltInResources::Current().Load<const std::string>(name);
        if (!xml) return HVLogger::Error("Resource '" + name + "' is not found");
        locales = ReadLocales(*xml);
    });
    return locales;
}

void ClientConfigurationHelper::SetDefaultLocalizationStrings() {
    SetLocalizationStringsLanguage(ClientConfiguration::Instance().SystemLanguage);
}

void ClientConfigurationHelper::SetLocalizationStringsLanguage(SystemLanguage language) {
    const List<Ref<HolmvikLocale>> locales = LoadLocales();
    if (!LoadLocalizationDictionary(locales, language, true))
        LoadLocalizationDictionary(locales, SystemLanguage::English, false);
}

bool ClientConfigurationHelper::LoadLocalizationDictionary(const List<Ref<HolmvikLocale>>& locales,
                                                           SystemLanguage language,
                                                           bool fileNotFoundIsAllowed) {
    const auto locale = std::ranges::find(locales, static_cast<LocaleEngineEnum>(language),
                                          [](const auto& one) { return one->Language; });
    if (locale == locales.end()) return false;
    const LoadResourceStatus status = LoadBuiltInTexts(**locale, language);
    if (status == LoadResourceStatus::Success) return true;

    static constexpr const char* kMessage = "Could not load built-in localization resource";
    const ParamsPairList parameters{{CEParamNameS::Status, status}, {CEParamNameS::GameLanguage, language}};
    if (fileNotFoundIsAllowed && status == LoadResourceStatus::CacheResourceNotFound) {
        HVLogger::Warning(kMessage, parameters);
    } else {
        HVLogger::Error(kMessage, parameters);
    }
    return false;
}

LoadResourceStatus ClientConfigurationHelper::LoadLocalizationDictionary(
    Ref<HolmvikLocale> locale, const ResourceDescription& resourceDescription, bool loadFromCache) {
    using Dictionary = LocalizationDictionary;
    ResourceManager::Deserializer deserializer;
    const auto result = loadFromCache ? ClientContext::ResourceManager->LoadSerializableResource<Dictionary>(
                                            resourceDescription, false, deserializer)
                                      : ResourceManager::LoadSerializableEngineResource<Dictionary>(
                                            resourceDescription, false, deserializer);
    if (result.IsSuccess())
        Localization::Instance().SetCurrentLocale(&resourceDescription, std::move(locale),
                                                  result.Loaded->Text);
    return result.Status;
}

}  // namespace zarn
