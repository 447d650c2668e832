/*
 * Keeps the scene's texts in step with the player's language and with the dictionaries that the
 * server announces. Three services share one base, which waits for the repository and then lets
 * the service subscribe under its own cancellation token. A language change aligns the texts and
 * writes them again; a server notice swaps the repository's locale info and asks the updater for
 * the matching dictionary. If that download reports a failure, the earlier locale info is put
 * back.
 */
#include "client/texts/LocalizationSystem.h"

#include "client/net/messages/IServerMessagesService.h"
#include "client/texts/Localizators.h"
#include "core/logging/PackagesLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/scene/EngineUtils.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/dictionaries/Localization.h"

namespace zarn {
namespace {

using Repository = std::shared_ptr<PersistentLocalizationRepository>;

/// Begins its work when the repository is ready for the first time.
class LocalizationService : public IInitializable, public DisposableWithCts {
 public:
    LocalizationService(Repository repository, std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_repository(std::move(repository)), m_logger(std::move(logger)) {}

    void Initialize() override {
        // std::exchange returns the old flag: false on the first call, which runs Begin, and true
        // on later ones, which do nothing. Without it a second ready signal would subscribe
        // everything twice.
        const auto beginOnce = [this] {
            if (!std::exchange(m_hasBegun, true)) Begin();
        };
        SubscribeToAllDataReady(beginOnce, Cts.Token(), m_repository);
    }

 protected:
    virtual void Begin() = 0;
    void FollowLanguage(std::function<void(SystemLanguage)> onChange) {
        TaskUtils::HVSubscribe(m_repository->CurrentLanguage().Changes(), std::move(onChange), Cts.Token());
    }

    const Repository m_repository;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;

 private:
    bool m_hasBegun = false;
};

class LocalizableComponentsCustomizer final : public LocalizationService {
 public:
    LocalizableComponentsCustomizer(Live<SceneObject> root, Repository repository,
                                    std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : LocalizationService(std::move(repository), std::move(logger)), m_root(std::move(root)) {}

 private:
    void Begin() override {
        FollowLanguage([this](SystemLanguage language) { Customize(language); });
    }
    void Customize(SystemLanguage language) const {
        // The try surrounds the whole walk, so a text that throws a std::exception ends it for
        // this change; the error is logged and does not reach the code that raised the change.
        try {
            EngineUtils::ForEachComponents<CustomizerRichLocalizableText>(
                m_root->GetTransform(),
                [language](CustomizerRichLocalizableText& text) { text.SetAlignmentByLanguage(language); });
        } catch (const std::exception& failure) {
            m_logger->Error("LocalizableComponentsCustomizer::Failed to customize the localizable texts",
                            {{CEParamNameS::Error, failure.what()}});
        }
    }

    const Live<SceneObject> m_root;
};

class GlobalLocalizator final : public LocalizationService {
 public:
    GlobalLocalizator(Live<SceneObject> root, Repository repository,
                      std::shared_ptr<HVPackagesLoggerAdapter> logger,
                      std::vector<std::shared_ptr<ILocalizable>> presenters)
        : LocalizationService(std::move(repository), std::move(logger)),
          m_root(std::move(root)),
          m_localizablePresenters(std::move(presenters)) {}

 private:
    void Begin() override {
        FollowLanguage([this](SystemLanguage) {
            LocalizeComponents();
            for (const auto& presenter : m_localizablePresenters) {
                Localize(*presenter, "GlobalLocalizator::LocalizeControllers controller localize error: ");
            }
        });
    }
    void LocalizeComponents() const {
        // A view that writes its texts may make its children anew.
        std::vector<std::pair<Live<Component>, ILocalizable*>> found;
        // Inactive objects are included, so hidden views are written too. The walk finishes before
        // the first Localize, because children rebuilt on the way would change the hierarchy being
        // searched.
        for (ILocalizable* localizable : m_root->GetComponentsInChildren<ILocalizable>(Inactive::Include)) {
            // ILocalizable is not itself a Component, so dynamic_cast crosses to the component
            // side of the same object. The Live handle can tell whether that object still exists,
            // which the raw interface pointer cannot.
            found.emplace_back(dynamic_cast<Component*>(localizable), localizable);
        }
        // An earlier Localize may have destroyed a component collected above; its handle then
        // tests false and the dangling pointer beside it is left untouched.
        for (const auto& [component, localizable] : found) {
            if (component)
                Localize(*localizable, "GlobalLocalizator::LocalizeComponents component localize error: ");
        }
    }
    // Failures are caught per item, so one that throws is logged and the rest still get their
    // texts.
    void Localize(ILocalizable& localizable, const char* failure) const {
        try {
            localizable.Localize();
        } catch (...) {
            m_logger->Exception(failure, std::current_exception());
        }
    }

    const Live<SceneObject> m_root;
    const std::vector<std::shared_ptr<ILocalizable>> m_localizablePresenters;
};

class LocalizationDictionaryUpdateNotificationHandler final : public LocalizationService {
 public:
    LocalizationDictionaryUpdateNotificationHandler(std::shared_ptr<net::IServerMessagesService> messages,
                                                    std::shared_ptr<ILocalizationUpdater> updater,
                                                    Repository repository,
                                                    std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : LocalizationService(std::move(repository), std::move(logger)),
          m_sms(std::move(messages)),
          m_updater(std::move(updater)) {}

 private:
    using Notification = LocalizationDictionaryUpdateNotification;

    void Begin() override {
        // Subscribed only once the repository is ready, since Update reads the locale info from it
        // at once.
        m_sms->Subscribe<Notification>([this](Notification& news) { Update(news); }, Cts.Token());
    }
    void Update(const Notification& news) {
        // The token is copied into the callback so that a failure arriving after cancellation is
        // dropped before anything reaches through this.
        const auto onFailed = [this, token = Cts.Token()](ConnectorStateErrors error) {
            if (!token.IsCancellationRequested()) OnRequestFailed(error);
        };
        try {
            m_currentLocaleInfo = m_repository->LocaleInfo();
            // The order matters: the old info is saved first for OnRequestFailed, and the resource
            // description and locale for the updater are read from the repository afterwards, with
            // the announced locales already in place.
            m_repository->SetLocaleInfo({news.Locales});
            m_updater->UpdateLocalization(
                m_repository->GetResourceDescriptionForCurrentLocale(), [] {}, onFailed,
                m_repository->CurrentLocale());
        } catch (const OperationCanceledException&) {
        } catch (...) {
            m_logger->Exception(std::current_exception());
        }
    }
    void OnRequestFailed(ConnectorStateErrors error) {
        m_logger->Error(
            "LocalizationDictionaryUpdateNotificationHandler.OnRequestFailed::Failed load localization "
            "dictionary "
            "with error: " +
            EnumText(error));
        m_repository->SetLocaleInfo(m_currentLocaleInfo);
    }

    const std::shared_ptr<net::IServerMessagesService> m_sms;
    const std::shared_ptr<ILocalizationUpdater> m_updater;
    LocaleInfo m_currentLocaleInfo;  // the one before the last update
};

}  // namespace

void LocalizationSystemInstaller::UseLocalizationSystem(Container& container, Transform& root) {
    const Live<SceneObject> object = &root.Object();
    // The scene object is handed over explicitly; the repository, logger and presenters are left
    // for the container to supply.
    container.BindInterfacesTo<LocalizableComponentsCustomizer>().WithArguments(object);
    container.BindInterfacesTo<GlobalLocalizator>().WithArguments(object);
    container.BindInterfacesTo<LocalizationDictionaryUpdateNotificationHandler>();
}

}  // namespace zarn
