/*
 * Loads the dictionary files named by the server and the texts of a language.
 * CSLoadAllDictionariesState first builds a loader for each dictionary, then adds them all, and
 * counts the successes in OnLoaded until the last one completes the step. Each loader fills its
 * own data source as soon as its file is there, but the entity contexts are handed to the
 * connection together at the end. CSLocalization stands apart from this: it loads one file,
 * switches the current locale, and swaps which file is kept as the persistent one.
 */
#include "client/logon/steps/LoadDictionaries.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/collections/DictionaryUtils.h"
#include "platform/tasks/Timers.h"

namespace zarn::net {
namespace {

// Adds a target data source and a time limit to the plain resource loader. Both services are
// resolved in the constructor, so a problem with resolving them shows up in Prepare, before a
// loader has started.
template <class TDictionary, class TDataSource>
class CSAbstractSerializableDictionaryLoader : public CSAbstractSerializableResourceLoader<TDictionary> {
 public:
    CSAbstractSerializableDictionaryLoader(std::shared_ptr<ResourceManager::Deserializer> context,
                                           const ResourceDescription& resourceInfo, ResourceCategory category,
                                           Completed onRequestCompleted,
                                           RequestFailedDelegate onRequestFailed, Container& services)
        : CSAbstractSerializableResourceLoader<TDictionary>(std::move(context), resourceInfo, category,
                                                            std::move(onRequestCompleted),
                                                            std::move(onRequestFailed)),
          m_dictionaryDataSource(services.Resolve<TDataSource>()),
          m_featureToggleRepository(services.Resolve<PersistentFeatureToggleRepository>()) {}

    /// "CSShopDictionaryLoader"
    std::string_view TypeName() const override {
        // Each instantiation has its own static string, built on the first call. It outlives the
        // loader, so the returned view stays valid.
        static const std::string name = fmt::format("CS{}Loader", TDictionary::Record.Name);
        return name;
    }

 protected:
    ConnectorStateErrors DoResourceLoaded(const LoadResourceResult<Ref<TDictionary>>& result) override {
        m_dictionaryDataSource->SetData(result.Loaded, *m_featureToggleRepository);
        return ConnectorStateErrors::Success;
    }

 private:
    void OnStart() override {
        // Started ahead of the base class, so the limit covers the whole load. WhileRunning and
        // EndToken tie the timer to this loader's run, so that it does not fail a loader that has
        // already ended.
        RunAfter(std::chrono::milliseconds(ClientConfigurationStatic::LOAD_DICTIONARY_MILLISECONDS_TIMEOUT),
                 this->WhileRunning([this] { this->ToFailed(ConnectorStateErrors::TimeoutExpired); }),
                 this->EndToken());
        CSAbstractSerializableResourceLoader<TDictionary>::OnStart();
    }
    void OnApplicationPauseEvent() override {
        this->NetworkConnector().SendMessageLogoutRequest(LogoutReason::Pause);
    }

    const std::shared_ptr<TDataSource> m_dictionaryDataSource;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_featureToggleRepository;
};

using CSEquipDictionaryLoader =
    CSAbstractSerializableDictionaryLoader<EquipDictionary, EquipDictionaryDataSource>;
using CSMetaDictionaryLoader =
    CSAbstractSerializableDictionaryLoader<MetaDictionary, MetaDictionaryDataSource>;
using CSShopDictionaryLoader =
    CSAbstractSerializableDictionaryLoader<ShopDictionary, ShopDictionaryDataSource>;
using CSBattleDictionaryLoader =
    CSAbstractSerializableDictionaryLoader<BattleDictionary, BattleDictionaryDataSource>;
using CSTalentsDictionaryLoader =
    CSAbstractSerializableDictionaryLoader<TalentsDictionary, TalentsDataSource>;
using CSMapDictionaryLoader = CSAbstractSerializableDictionaryLoader<MapDictionary, MapDictionaryDataSource>;

// Also publishes the missions in ClientContext. That comes before the data source is filled, so
// code that reacts to SetData already finds them there.
class CSMissionDictionaryLoader
    : public CSAbstractSerializableDictionaryLoader<MissionDictionary, MissionDictionaryDataSource> {
 public:
    using CSAbstractSerializableDictionaryLoader::CSAbstractSerializableDictionaryLoader;

 private:
    ConnectorStateErrors DoResourceLoaded(const LoadResourceResult<Ref<MissionDictionary>>& result) override {
        ClientContext::SetMissions(result.Loaded->Missions);
        return CSAbstractSerializableDictionaryLoader::DoResourceLoaded(result);
    }
};

}  // namespace

// Builds a loader without starting it. The loader shares its Deserializer with m_contexts, because
// the context is still needed after loading, when OnLoaded passes its entities on.
template <class Loader>
void CSLoadAllDictionariesState::Prepare(DictionaryEnum dictionary, ResourceCategory category) {
    const Ref<ResourceDescription> file =
        GetValueExSafe(m_resourceInfoByType, dictionary, Ref<ResourceDescription>());
    // OnStart catches this and turns it into BadServerAnswer.
    if (!file) throw HVKeyNotFoundException("The server names no file for a dictionary", dictionary);
    m_loaders.push_back(std::make_shared<Loader>(
        m_contexts.emplace_back(std::make_shared<ResourceManager::Deserializer>()), *file, category,
        WhileRunning([this, dictionary] { OnLoaded(dictionary); }),
        WhileRunning(&CSLoadAllDictionariesState::RequestFailedHandler), m_container));
}

// Every loader is prepared before the first is added. OnLoaded compares its count with
// m_loaders.size(), so a loader that finished early would otherwise complete the step while others
// were still to come. It also means that a missing file is noticed before any load begins.
void CSLoadAllDictionariesState::OnStart() {
    using enum DictionaryEnum;
    try {
        Prepare<CSEquipDictionaryLoader>(EQUIP_DICTIONARY, ResourceCategory::EquipDictionary);
        Prepare<CSMissionDictionaryLoader>(MISSION_DICTIONARY, ResourceCategory::MissionDictionary);
        Prepare<CSMetaDictionaryLoader>(META_DICTIONARY, ResourceCategory::MetaDictionary);
        Prepare<CSShopDictionaryLoader>(SHOP_DICTIONARY, ResourceCategory::ShopDictionary);
        Prepare<CSBattleDictionaryLoader>(BATTLE_DICTIONARY, ResourceCategory::BattleDictionary);
        Prepare<CSTalentsDictionaryLoader>(TALENTS_DICTIONARY, ResourceCategory::TalentsDictionary);
        // The map dictionary is required only with this feature on: then seven files must load,
        // otherwise six.
        if (m_container.Resolve<FeatureToggleDataSource>()->CommonFeatures().Contains(
                CommonFeature::CHEATS)) {
            Prepare<CSMapDictionaryLoader>(MAP_DICTIONARY, ResourceCategory::MapDictionary);
        }
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        return RequestFailedHandler(ConnectorStateErrors::BadServerAnswer);
    }
    // Walks a copy, because a loader that fails while being added can end this state, and OnEnd
    // empties m_loaders. The IsRunning check then keeps the remaining loaders from being started.
    for (const auto& loader : std::vector(m_loaders)) {
        if (IsRunning()) Add(loader);
    }
}

void CSLoadAllDictionariesState::OnLoaded(DictionaryEnum dictionary) {
    HVLogger::InfoFmt("{} :: {} loaded", ShortTypeName(), dictionary);
    // With six loaders, the first five calls return here and the sixth goes on.
    if (++m_loadedCount < m_loaders.size()) return;
    // Goes in the order of the Prepare calls, whichever file arrived first. It has to come before
    // Close, since OnEnd clears m_contexts.
    for (const auto& context : m_contexts) Network().SerializationManager().AddEntitiesOf(context->Context());
    Close();
    m_onRequestCompleted();
}

void CSLoadAllDictionariesState::RequestFailedHandler(ConnectorStateErrors error) {
    Close();
    m_onRequestFailed(error);
}

void CSLoadAllDictionariesState::OnEnd() {
    // After a failure the others would only hold the next try up.
    for (const auto& loader : std::exchange(m_loaders, {})) NetworkConnector().ConnectorStateClose(*loader);
    m_contexts.clear();
}

// The resource description must not be null, as it is dereferenced for the base class before the
// body runs. The body uses the member, because the repository parameter has been moved from by
// then.
CSLocalization::CSLocalization(
    std::shared_ptr<PersistentLocalizationRepository> persistentLocalizationRepository,
    const Ref<ResourceDescription>& resourceDescription, Completed onRequestCompleted,
    RequestFailedDelegate onRequestFailed, Ref<HolmvikLocale> loadableLocale)
    : CSAbstractSerializableResourceLoader(nullptr, *resourceDescription,
                                           ResourceCategory::LocalizationDictionary,
                                           std::move(onRequestCompleted), std::move(onRequestFailed)),
      m_persistentLocalizationRepository(std::move(persistentLocalizationRepository)),
      m_loadableLocale(std::move(loadableLocale)) {
    m_persistentLocalizationRepository->ThrowIfDataNotReady();
    // Remembered now, because DoResourceLoaded changes the current locale before it compares the
    // two files.
    m_resourceDescriptionForCurrentLocale =
        m_persistentLocalizationRepository->GetResourceDescriptionForCurrentLocale();
}

ConnectorStateErrors CSLocalization::DoResourceLoaded(
    const LoadResourceResult<Ref<LocalizationDictionary>>& result) {
    // Checked before anything is changed, so a bad file leaves the current locale and the stored
    // files as they were.
    if (!result.Loaded->Text) {
        HVLogger::Error("Bad localization resource: dictionary is null");
        return ConnectorStateErrors::BadResource;
    }
    m_persistentLocalizationRepository->SetCurrentLocale(m_loadableLocale, result.Loaded->Text);
    // When the language really changes file, the old one becomes temporary and the new one
    // persistent. Reloading the same file must skip this, or its own mark would be touched twice.
    if (!ResourceInfo().Equals(*m_resourceDescriptionForCurrentLocale)) {
        ClientContext::ResourceManager->SetResourceAsTemporary(*m_resourceDescriptionForCurrentLocale);
        ClientContext::ResourceManager->SetResourceAsPersistant(ResourceInfo());
    }
    return ConnectorStateErrors::Success;
}

void CSLocalization::OnApplicationPauseEvent() {
    NetworkConnector().SendMessageLogoutRequest(LogoutReason::Pause);
}

}  // namespace zarn::net
