/*
 * Brings the track to life: it opens and closes the screen, feeds it with the steps and points of
 * the selected faction, and plays the climb from the points shown before to the current ones.
 * VprStepsListController does the feeding and keeps the animated values in VprPointsModel.
 * ReactiveRewardHandlerVprStepReached sends the player to the same screen and watches IsAnimating
 * in that model to learn when the climb is over. UseRatingTrack binds all of this into a scene, so
 * both classes must be given the same model.
 */
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/leagues/PersistentRatingRepository.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/leagues/Installer.h"
#include "client/meta/leagues/track/TrackData.h"
#include "client/meta/leagues/track/TrackScreen.h"
#include "client/meta/leagues/track/VprPointsModel.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/rewards/FeatureEntityVisuals.h"
#include "client/meta/rewards/RewardItemData.h"
#include "client/texts/Localization.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/ValueTween.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::leagues {
namespace {

class VprSectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    VprSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                      std::shared_ptr<ViewLoader<VprScreenView>> screen)
        : MainSubSectionUILayer(
              std::move(frame), LocationType::Leagues,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::Vpr}),
          m_screen(std::move(screen)) {}

 private:
    void OpenInternal() override { m_screen->GetOrLoadWindow().Show(); }
    void CloseInternal() override { m_screen->GetOrLoadWindow().Hide(); }

    const std::shared_ptr<ViewLoader<VprScreenView>> m_screen;
};

/// Shows the track of the selected faction, and how the player has climbed since they last saw it.
class VprStepsListController final : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<ViewLoader<VprScreenView>> Screen;
        std::shared_ptr<VprPointsModel> Points;
        std::shared_ptr<RatingRepository> Ratings;
        std::shared_ptr<VprStepsRepositoryFacade> Steps;
        std::shared_ptr<PersistentRatingRepository> Ladder;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<rewards::FeatureEntitiesVisualDataConfig> Visuals;
        std::shared_ptr<RatingFeaturePacksSpritesCollection> Sprites;
        std::shared_ptr<Localization> Texts;
    };

    explicit VprStepsListController(Needs needs)
        : PlaceController(LocationType::Leagues), m(std::move(needs)) {}

    // ShowFaction calls this as well, because freshly created items carry only the id of the
    // division name.
    void Localize() override {
        View().Adapter->UpdateModelsDivisionNames(
            [this](const Text& name) { return m.Texts->ParseLocalizationString(name.Str()); });
    }

 private:
    // At this speed a climb from 40 to 85 points takes 4.5 seconds.
    static constexpr float kPointsPerSecond = 10;

    void OnOpen() override {
        // Set before the data is ready, so that a reward handler waiting for the flag to fall does
        // not go on before the climb has even begun.
        m.Points->IsAnimating = true;
        WhileOpen += SubscribeToAllDataReady([this] { OnDataReady(); }, m.Steps, m.Ladder);
        // Also when the scene ends with it.
        WhileOpen += Subscription([points = m.Points] {
            points->SaveAndClear();
            points->IsAnimating = false;
        });
    }
    VprScreenView& View() const { return m.Screen->GetOrLoadWindow(); }

    // Comes again when the steps are rebuilt. Starting the session anew ends the previous faction
    // subscription, together with the rating subscription and climb nested in it.
    void OnDataReady() {
        m_session.BeginAnew();
        m_session +=
            m.Factions->SelectedFaction().Subscribe([this](FactionEnum faction) { ShowFaction(faction); });
    }

    // The order matters. The old faction's subscription and climb end first, so they cannot write
    // into the new track. Reinitialize then sets the ActiveValue that SetItems reads, and the
    // rating is followed last, when there are items to climb on. A missing rating counts as 0
    // points.
    void ShowFaction(FactionEnum faction) {
        m_ofFaction.BeginAnew();
        const auto& rating = m.Ratings->RatingOf(faction);
        m.Points->Reinitialize(faction, rating.Value() ? rating.Value()->VprAmount : 0);
        View().UpdateView(faction);
        View().Adapter->SetItems(Create(m.Steps->StepsOf(faction)), m.Points->ActiveValue);
        Localize();
        m_ofFaction += rating.Subscribe([this](const RatingRepository::Rating& now) {
            // BeginAnew cancels the climb still running and gives the token for the next one,
            // which goes on from the ActiveValue reached so far.
            TaskUtils::HVForgetWithCancelling(
                ClimbAsync(static_cast<float>(now ? now->VprAmount : 0), m_climb.BeginAnew()));
        });
    }

    // Marks where leagues and divisions start by comparing each step with the one before. Division
    // ids 1, 1, 2 give the flags true, false, true; the first step always starts both. An empty
    // list stays empty.
    std::vector<VprStepsListItemModel> Create(const VprStepsRepositoryFacade::Steps& steps) const {
        std::vector<VprStepsListItemModel> items;
        const VprStepItemData* before = nullptr;
        for (const VprStepItemData& step : steps) {
            const RatingData& place = step.Rating;
            items.push_back({.Faction = place.Faction,
                             .VprAmount = place.VprAmount,
                             .LeagueId = place.LeagueId,
                             .IsLeagueStep = !before || before->Rating.LeagueId != place.LeagueId,
                             .IsDivisionStep = !before || before->Rating.DivisionId != place.DivisionId,
                             .DivisionNameId = m.Ladder->DivisionsData()[place.DivisionId].Name});
            for (const FeaturePackEffectEnum feature : step.Features) {
                const rewards::FeatureEntityVisualData& look = m.Visuals->Of(feature);
                // Features that are shown by another method than Rating get no item on the track.
                if (look.ShowMethod != rewards::RewardVisualizeMethod::Rating) continue;
                items.back().FeatureItems.push_back(
                    {look.Description, m.Sprites->GetSprite(look.GetFactionSpriteName(place.Faction))});
            }
            before = &step;
        }
        if (!items.empty()) items.back().IsLast = true;
        return items;
    }

    /// A fall is shown at once. The player cannot drag the track while it moves.
    Task<> ClimbAsync(float to, CancellationToken token) {
        VprStepsListAdapter& track = *View().Adapter;
        const float from = m.Points->ActiveValue;
        m.Points->IsAnimating = true;
        track.Scroll().SetEnabled(false);
        // Gives the scrolling back on every way out, including a cancelled wait. IsAnimating has
        // no such guard: after a cancellation it stays true until the next climb finishes or the
        // screen closes.
        const Subscription canBeDraggedAgain([&track] { track.Scroll().SetEnabled(true); });
        if (to > from) {
            // The duration grows with the distance, and linear easing keeps the speed constant.
            // The unscaled clock keeps the climb going at that speed whatever the time scale of
            // the game is.
            const Ref<Tween> climb = TweenValue(
                track, [from](VprStepsListAdapter&) { return from; },
                [this](VprStepsListAdapter&, float points) { ShowPoints(points); }, to,
                Seconds((to - from) / kPointsPerSecond),
                {.Ease = Ease::Linear, .Clock = FrameClock::Unscaled});
            co_await climb->Ended(token);
            // The last step may still be celebrating when the points have arrived, and clearing
            // the flag now would let the reward handler move on too early.
            co_await WaitUntil([&track] { return !track.IsCelebrating(); }, token);
        } else {
            // The last seen points may not lie above the active ones. With 120 last seen, a fall
            // to 90 lowers them to 90; if only 70 were seen, they stay at 70. An unchanged amount
            // takes this branch too and is simply drawn.
            m.Points->LastSeenValue = std::min(m.Points->LastSeenValue, to);
            ShowPoints(to);
        }
        m.Points->IsAnimating = false;
    }

    // Runs for each change of the tween. The bars get the fractional value, but the scroll gets
    // whole points: 99.9 counts as 99, so a step at 100 is not treated as opened too early.
    void ShowPoints(float active) const {
        m.Points->ActiveValue = active;
        View().Adapter->SetVprPoints(m.Points->LastSeenValue, active);
        View().Adapter->ScrollToVprStep(static_cast<int>(active), /*isImmediate=*/false);
    }

    const Needs m;
    // Each period lives inside the one before it, so ending an outer one ends the inner ones.
    // Members are initialised in the order of their declaration, so this order has to stay.
    Period m_session{WhileOpen}, m_ofFaction{m_session}, m_climb{m_ofFaction};
};

/// Takes the player to the track when they have reached a step, and waits until they have seen it.
class ReactiveRewardHandlerVprStepReached final
    : public queue::ReactiveRewardBehavior<VPRStepReachedNotification> {
 public:
    ReactiveRewardHandlerVprStepReached(std::shared_ptr<net::IServerMessagesService> messages,
                                        std::shared_ptr<ScreenDispatcher> screens,
                                        std::shared_ptr<VprPointsModel> points,
                                        std::shared_ptr<PersistentSelectedFactionRepository> factions)
        : ReactiveRewardBehavior(queue::ReactiveQueueItemType::VprStep, std::move(messages)),
          m_screens(std::move(screens)),
          m_points(std::move(points)),
          m_factions(std::move(factions)) {}

 private:
    Task<> HandleRewardAsync(Ref<VPRStepReachedNotification> reward, CancellationToken token) override {
        // Must come before the screen change, so that the track opens with the faction of the
        // reward.
        m_factions->ForceSetFactionWithoutNotify(reward->Faction);
        co_await m_screens->GoToAsync({LocationType::Leagues});
        // Relies on the controller having raised IsAnimating while the screen opened; with the
        // flag still down the wait would end at once.
        co_await WaitUntil([this] { return !m_points->IsAnimating.Value(); }, token);
    }

    const std::shared_ptr<ScreenDispatcher> m_screens;
    const std::shared_ptr<VprPointsModel> m_points;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
};

}  // namespace

// The two repositories are bound both as themselves and by their interfaces: the controller asks
// for the classes, while Initialize is reached through IInitializable.
void UseRatingTrack(Container& scene, const frame::UIMainContext& context) {
    scene.BindInterfacesAndSelfTo<RatingRepository>();
    scene.BindInterfacesAndSelfTo<VprStepsRepositoryFacade>();
    scene.Bind<VprPointsModel>();
    BindViewLoader<VprScreenView>(scene, "Leagues/Track", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<VprSectionUILayer>().NonLazy();
    scene.BindInterfacesTo<VprStepsListController>();
    scene.BindInterfacesTo<ReactiveRewardHandlerVprStepReached>();
}

}  // namespace zarn::leagues
