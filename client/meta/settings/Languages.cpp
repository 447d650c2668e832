#include "client/app/config/FeatureToggles.h"
#include "client/gui/BindSettings.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/settings/MainSettingsView.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/LocalizationSystem.h"
#include "platform/scene/DataFields.h"
#include "shared/wire/records/Domain.h"

namespace zarn::settings {
namespace {

using Ids = LocalizationStringIds;

/// The settings asset that names the languages in which the game can be read.
struct AvailableLocalesConfig {
    static constexpr const char* NAME = "Settings/AvailableLocalesConfig";
    std::vector<LocaleEngineEnum> AvailableLocales;

    void DataParts(DataFields& data) { data("AvailableLocales", AvailableLocales); }
};

class AvailableLocalesRepository {
 public:
    AvailableLocalesRepository(std::shared_ptr<AvailableLocalesConfig> config,
                               std::shared_ptr<PersistentLocalizationRepository> localization,
                               std::shared_ptr<PersistentFeatureToggleRepository> features)
        : m_availableLocales(config->AvailableLocales),
          m_localizationRepository(std::move(localization)),
          m_featureToggleRepository(std::move(features)) {}

    /// Testers see those, too, that are not finished.
    List<Ref<HolmvikLocale>> GetAvailableToShowLocales() const {
        const List<Ref<HolmvikLocale>>& enabled = m_localizationRepository->EnabledLocales();
        if (m_featureToggleRepository->IsFeatureEnabled(CommonFeature::CHEATS)) return enabled;
        List<Ref<HolmvikLocale>> shown{Present};
        for (const Ref<HolmvikLocale>& locale : enabled) {
            if (std::ranges::count(m_availableLocales, locale->Language) > 0) shown.Add(locale);
        }
        return shown;
    }

 private:
    const std::vector<LocaleEngineEnum> m_availableLocales;
    const std::shared_ptr<PersistentLocalizationRepository> m_localizationRepository;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_featureToggleRepository;
};

class MainSettingsLocalizationButtonController final : public SettingsPanel {
 public:
    MainSettingsLocalizationButtonController(Loader loader,
                                             std::shared_ptr<PersistentLocalizationRepository> localization,
                                             std::shared_ptr<ScreenDispatcher> screens)
        : SettingsPanel(std::move(loader)),
          m_localization(std::move(localization)),
          m_screens(std::move(screens)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        const auto show = [&view](const Ref<HolmvikLocale>& locale) {
            view.Language->Caption()->SetText(locale->Name.Str());
        };
        show(m_localization->CurrentLocale());
        WhileOpen += m_localization->OnCurrentLocaleUpdated.Subscribe(show);
        WhileOpen += view.Language->OnSinglePressEvent.Subscribe(
            [this] { m_screens->GoTo({LocationType::ChangeLanguage}); });
    }

    const std::shared_ptr<PersistentLocalizationRepository> m_localization;
    const std::shared_ptr<ScreenDispatcher> m_screens;
};

struct LanguageFailure {
    std::uint16_t Id;
    bool IsOfConnection;
};

LanguageFailure FailureOf(ConnectorStateErrors error) {
    using enum ConnectorStateErrors;
    switch (error) {
        case ConnectionBroken:
        case ApplicationEventResume:
            return {3, true};
        case SerializationError:
        case LoadingResourceTroubles:
        case LoadingResourceFailed:
        case CacheResourceSerializationError:
        case CacheResourceBadContent:
        case BadResource:
        case InternetProviderReplaceResource:
            return {4, true};
        default:
            return {5, false};
    }
}

/// In which the language of the game is chosen. It stays open until the texts are there, and when they do not
/// come.
class MainSettingsLocalizationWindowUILayer final : public ViewWindowLayer<ChangeLanguageView> {
 public:
    struct Services {
        std::shared_ptr<PersistentLocalizationRepository> Localization;
        std::shared_ptr<AvailableLocalesRepository> AvailableLocales;
        std::shared_ptr<ILocalizationUpdater> Connector;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    MainSettingsLocalizationWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, TraitsOfChoice(LocationType::ChangeLanguage)), m(std::move(services)) {}

 private:
    void OnOpening(ChangeLanguageView& view) override {
        SetLocalizedText(*view.Title, Ids::INTERFACE_LANGUAGE);
        view.SetLocales(m.AvailableLocales->GetAvailableToShowLocales(), m.Localization->CurrentLocale());
        WhileOpen += view.OnAcceptButtonPressed.Subscribe(
            [this](const Ref<HolmvikLocale>& locale) { Change(locale); });
    }

    void Change(const Ref<HolmvikLocale>& locale) {
        m_loading = m.BlockUI->BlockUI();
        const std::weak_ptr<UILayer> life = weak_from_this();
        m.Connector->UpdateLocalization(
            m.Localization->GetResourceDescriptionForLocale(*locale),
            [this, life] {
                if (life.expired()) return;
                m_loading = {};
                if (IsShown()) CloseWindow();
            },
            [this, life](ConnectorStateErrors error) {
                if (life.expired()) return;
                m_loading = {};
                const LanguageFailure failure = FailureOf(error);
                m.Dialogs->ShowError(Ids::FAILED_TO_CHANGE_LANGUAGE, DomainEnum::PROFILE, failure.Id, nullptr,
                                     failure.IsOfConnection
                                         ? TextOrId(Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN)
                                         : TextOrId());
            },
            locale);
    }

    const Services m;
    Subscription m_loading;
};

}  // namespace

void UseLanguages(Container& scene) {
    BindSettings<AvailableLocalesConfig>(scene);
    scene.Bind<AvailableLocalesRepository>();
    BindWindow<MainSettingsLocalizationWindowUILayer>(scene, "Widgets/LanguageWindow");
    scene.BindInterfacesTo<MainSettingsLocalizationButtonController>();
}

}  // namespace zarn::settings
