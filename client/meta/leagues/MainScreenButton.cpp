#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/meta/leagues/Installer.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"

namespace zarn::leagues {
namespace {

/// The main screen's button that leads to the leagues and shows the rank of the selected faction.
class MetaLeaguesController final : public IController, public ILocalizable, public DisposableWithCts {
 public:
    TYPE_NAME("MetaLeaguesController")
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<main_screen::UIMainScreenView> Screen;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Toggles;
        std::shared_ptr<RatingViewProvider> Ratings;
    };

    explicit MetaLeaguesController(Needs needs) : m(std::move(needs)) {}

    LocationType Location() const override { return LocationType::MainScreen; }
    void Open() override {
        Button().Show();
        const auto showRating = [this](const auto&) { ShowRating(); };
        m_whileOpen += m.Leagues->LightRating().Subscribe(showRating);
        m_whileOpen += m.Leagues->DarkRating().Subscribe(showRating);
        m_whileOpen += Button().Button().OnSinglePressEvent.Subscribe(
            [this] { m.Screens->GoTo({LocationType::Leagues}); });
        m_whileOpen += SubscribeToAllDataReady(
            [this] {
                m_following = m.Factions->SelectedFaction().Subscribe([this](FactionEnum) { Localize(); });
            },
            m.Packs, m.Toggles);
    }
    void Close() override {
        m_whileOpen.Clear();
        m_following.Dispose();
    }
    void Localize() override {
        ShowRating();
        if (m.Packs->IsReady() && m.Toggles->IsReady()) ShowAvailability();
    }

 private:
    void DisposeInternal() override { Close(); }

    frame::UIMainLeaguesButton& Button() const {
        return *Live(
            m.Screen->Object().GetComponentInChildren<frame::UIMainLeaguesButton>(Inactive::Include));
    }

    void ShowRating() const {
        const FactionEnum faction = m.Factions->SelectedFaction().Value();
        const bool isDark = faction == FactionEnum::DARK;
        m.Ratings->Build((isDark ? m.Leagues->DarkRating() : m.Leagues->LightRating()).Value(), faction,
                         *Button().RatingView);
        Button().UpdateTitle();
    }

    void ShowAvailability() const {
        const bool isUnlocked = m.Toggles->IsFeatureEnabled(CommonFeature::NEW_LEAGUES_PROGRESS) ||
                                m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::League);
        Button().ChangeFaction(isUnlocked ? m.Factions->SelectedFaction().Value() : FactionEnum::NONE);
        GUIUtils::SetButtonInteractive(Button().Button(), isUnlocked,
                                       LocalizationStringIds::LEAGUE_NOT_AVAILABLE_HINT);
    }

    const Needs m;
    CompositeDisposable m_whileOpen;
    Subscription m_following;
};

}  // namespace

void UseMainScreenButton(Container& scene) { scene.BindInterfacesTo<MetaLeaguesController>(); }

}  // namespace zarn::leagues
