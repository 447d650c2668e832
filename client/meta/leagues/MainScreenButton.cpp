/*
 * Keeps the leagues button of the main screen in line with the ratings, the selected faction and
 * the player's access to the leagues. While the screen is open, either rating's change redraws the
 * rank and a press leads to the leagues. The faction is followed only once the feature packs and
 * toggles are ready, and its changes go through Localize, which refreshes rank and availability
 * together.
 */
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
class MetaLeaguesController final : public PlaceController, public ILocalizable {
 public:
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

    explicit MetaLeaguesController(Needs needs)
        : PlaceController(LocationType::MainScreen), m(std::move(needs)) {}

    // Serves as the full refresh too, not only for a new language. Availability reads packs and
    // toggles and is skipped until both are ready; the rating depends on neither.
    void Localize() override {
        ShowRating();
        if (m.Packs->IsReady() && m.Toggles->IsReady()) ShowAvailability();
    }

 private:
    void OnOpen() override {
        Button().Show();
        const auto showRating = [this](const auto&) { ShowRating(); };
        // Both ratings are watched whichever faction is selected, as ShowRating picks the right
        // one itself.
        WhileOpen += m.Leagues->LightRating().Subscribe(showRating);
        WhileOpen += m.Leagues->DarkRating().Subscribe(showRating);
        WhileOpen += Button().Button().OnSinglePressEvent.Subscribe(
            [this] { m.Screens->GoTo({LocationType::Leagues}); });
        WhileOpen += SubscribeToAllDataReady(
            [this] {
                // Begun anew so that a repeated ready signal replaces the faction's subscription
                // instead of adding a second one.
                m_session.BeginAnew();
                m_session += m.Factions->SelectedFaction().Subscribe([this](FactionEnum) { Localize(); });
            },
            m.Packs, m.Toggles);
    }

    // The search includes inactive objects because OnOpen has to find the button before it can
    // show it.
    frame::UIMainLeaguesButton& Button() const {
        return *Live(
            m.Screen->Object().GetComponentInChildren<frame::UIMainLeaguesButton>(Inactive::Include));
    }

    void ShowRating() const {
        // Any faction other than DARK reads the light rating.
        const FactionEnum faction = m.Factions->SelectedFaction().Value();
        const bool isDark = faction == FactionEnum::DARK;
        m.Ratings->Build((isDark ? m.Leagues->DarkRating() : m.Leagues->LightRating()).Value(), faction,
                         *Button().RatingView);
        Button().UpdateTitle();
    }

    void ShowAvailability() const {
        // Either one is enough: with the toggle off, an enabled League pack still unlocks the
        // button. A locked button gets the faction NONE, whatever the player has selected, and a
        // hint with the reason.
        const bool isUnlocked = m.Toggles->IsFeatureEnabled(CommonFeature::NEW_LEAGUES_PROGRESS) ||
                                m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::League);
        Button().ChangeFaction(isUnlocked ? m.Factions->SelectedFaction().Value() : FactionEnum::NONE);
        GUIUtils::SetButtonInteractive(Button().Button(), isUnlocked,
                                       LocalizationStringIds::LEAGUE_NOT_AVAILABLE_HINT);
    }

    const Needs m;
    // Built on WhileOpen, so the faction is not followed beyond the open screen.
    Period m_session{WhileOpen};
};

}  // namespace

void UseMainScreenButton(Container& scene) { scene.BindInterfacesTo<MetaLeaguesController>(); }

}  // namespace zarn::leagues
