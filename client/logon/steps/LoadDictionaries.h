#pragma once
#include "client/connector/ResourceLoader.h"
#include "client/logon/steps/Login.h"
#include "shared/protocol/dictionaries/Localization.h"

namespace zarn {
struct HolmvikLocale;
}

namespace zarn::net {

/// Loads the dictionaries of the rules, all at once, into their data sources. When all are there, the
/// connection counts their entities as known, as the server does. It reports the first failure.
class CSLoadAllDictionariesState : public AbstractConnectorState {
 public:
    CSLoadAllDictionariesState(DictionariesByType dictionariesByType, Container& container,
                               Completed onRequestCompleted, RequestFailedDelegate onRequestFailed)
        : m_resourceInfoByType(std::move(dictionariesByType)),
          m_container(container),
          m_onRequestCompleted(std::move(onRequestCompleted)),
          m_onRequestFailed(std::move(onRequestFailed)) {}

    std::string StateToString() const override { return "Load all dictionaries"; }

 private:
    void OnStart() override;
    void OnEnd() override;
    void Update() override {}
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent) override {}

    template <class Loader>
    void Prepare(DictionaryEnum dictionary, ResourceCategory category);
    void OnLoaded(DictionaryEnum dictionary);
    void RequestFailedHandler(ConnectorStateErrors error);

    const DictionariesByType m_resourceInfoByType;
    Container& m_container;
    const Completed m_onRequestCompleted;
    const RequestFailedDelegate m_onRequestFailed;
    std::vector<std::shared_ptr<AbstractConnectorState>> m_loaders;
    std::vector<std::shared_ptr<ResourceManager::Deserializer>> m_contexts;
    std::size_t m_loadedCount = 0;
};

/// Loads the texts of a language and makes it the current one.
class CSLocalization : public CSAbstractSerializableResourceLoader<LocalizationDictionary> {
 public:
    /// Throws unless the repository is ready.
    CSLocalization(std::shared_ptr<PersistentLocalizationRepository> persistentLocalizationRepository,
                   const Ref<ResourceDescription>& resourceDescription, Completed onRequestCompleted,
                   RequestFailedDelegate onRequestFailed, Ref<HolmvikLocale> loadableLocale);

 private:
    ConnectorStateErrors DoResourceLoaded(
        const LoadResourceResult<Ref<LocalizationDictionary>>& result) override;
    void OnApplicationPauseEvent() override;

    const std::shared_ptr<PersistentLocalizationRepository> m_persistentLocalizationRepository;
    const Ref<HolmvikLocale> m_loadableLocale;
    Ref<ResourceDescription> m_resourceDescriptionForCurrentLocale;
};

}  // namespace zarn::net
