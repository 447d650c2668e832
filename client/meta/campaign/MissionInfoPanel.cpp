/*
 * Shows the selected mission with its goals, stars and rewards, and takes the player from there
 * into matching. The controller listens to the model's selected mission and fills the view anew
 * for each one that is not null, with the star count deciding what looks won or reached. Reward
 * cards come from a shared pool, so the controller remembers them and gives them back before it
 * shows others. The start button runs a coroutine that hides the screen, asks for a battle and
 * brings the screen back if none follows.
 */
#include "client/meta/campaign/MissionInfoPanel.h"

#include "client/app/analytics/TutorialMissionsAnalyticsUtils.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/campaign/CampaignController.h"
#include "client/meta/frame/connector/MainConnector.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::campaign {
namespace {

using rewards::CommonRewardFlags;

const TemplateClass<CampaignMissionInfoPanelView> kCampaignMissionInfoPanelView;

class CampaignMissionInfoPanelController final : public CampaignControllerBase {
 public:
    struct Needs {
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<MissionDictionaryDataSource> Missions;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<view::MatchingActionsBlocker> MatchingBlocker;
        std::shared_ptr<frame::ClientMainNetworkConnector> Connector;
        std::shared_ptr<IBlockUIService> BlockUI;
    };

    CampaignMissionInfoPanelController(CampaignScreen screen, Needs needs)
        : CampaignControllerBase(std::move(screen)), m(std::move(needs)) {}

 private:
    CampaignMissionInfoPanelView& View() const { return *Screen.View->MissionInfoPanelView; }
    // Gives the model's current value, which may be null, so callers that can run without a
    // selection have to check it.
    const Ref<MissionDescription>& Mission() const { return Screen.Model->SelectedMission().Value(); }

    void OnOpenWhenDataReady() override {
        WhileReady +=
            Screen.Model->SelectedMission().Subscribe([this](const Ref<MissionDescription>& mission) {
                // Without a selected mission the panel is left as it was.
                if (mission) ShowMission(*mission);
            });
        WhileReady += View().StarsGroup->StarButtonPressed.Subscribe([this](int) {
            Screen.Hints->ShowHint(
                {.DescriptionText = Localized(LocalizationStringIds::MISSION_FIRST_COMPLETION)});
        });
        WhileReady += View().StartMissionButton->OnSinglePressEvent.Subscribe([this] {
            // The selection is checked first, so the blocker gives its feedback only when there is
            // a mission to start.
            if (Mission() && !m.MatchingBlocker->CheckIfActionIsBlockedWithFeedback())
                TaskUtils::HVForgetWithCancelling(StartMission(Mission(), Cts.Token()));
        });
    }

    void ShowMission(const MissionDescription& mission) {
        // A mission without recorded progress counts as one with no stars, and so as not won.
        const int stars = Screen.Progress->GetMissionProgress(Mission()).value_or(0);
        View().SetFaction(mission.FactionEnum);
        View().SetWon(stars > 0);
        View().StarsGroup->SetNumberOfGoldenStars(stars);
        ShowScores(mission.PointsParamsId);
        Localize();

        // The cards of the mission shown before go back first, since ShowRewards adds to the same
        // list.
        m.Rewards->DeSpawnRewards(m_rewardViews);
        // Stars stand for goals in their order: with 2 stars and 3 goals, goals 0 and 1 are
        // reached and goal 2 is not.
        for (int i = 0; i < mission.Goal.Count(); ++i) ShowRewards(*mission.Goal[i], /*isReached=*/i < stars);
        RecalculateLayoutsAround(View().Rewards->Object());
    }

    void WriteTexts() override {
        if (!Mission()) return;
        View().Header->SetText(Localized(Mission()->Name));
        View().Description->SetText(Localized(Mission()->Desc));
        View().SetGoals(Mission()->Goal);
    }

    void ShowRewards(const Goal& goal, bool isReached) {
        if (!goal.Products) return;
        for (const Ref<ProductItem>& item : goal.Products->ProductItems) {
            // Both fields are compared, because TypeId names a currency only where the type is
            // CURRENCY. Battle pass points get no card.
            if (item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == Currency::ID_BATTLE_PASS_POINT)
                continue;
            rewards::UIMainCommonRewardView& card = m.Rewards->SpawnReward(
                *View().Rewards, item, rewards::CommonRewardSource::Other,
                {rewards::RewardSize::Normal,
                 CommonRewardFlags::StateComponents | CommonRewardFlags::ShowHintOnSingleTap});
            card.SetShadeActive(isReached, /*withIcon=*/true);
            m_rewardViews.emplace_back(&card);
        }
    }

    void ShowScores(int pointsParamsId) const {
        const PointsParams rules = RulesOfPoints(pointsParamsId);
        const CampaignStarsGroupView& stars = *View().StarsGroup;
        stars.SetActiveScores(true);
        stars.SetScore(0, rules.Star1RequiredPoints);
        stars.SetScore(1, rules.Star2RequiredPoints);
        stars.SetScore(2, rules.Star3RequiredPoints);
    }

    // Searches by Id and returns a copy. An unknown id is logged and answered with default rules,
    // so the stars still get scores and the panel stays usable.
    PointsParams RulesOfPoints(int id) const {
        for (const Ref<PointsParams>& rules : m.Missions->PointsParams()) {
            if (rules->Id == id) return *rules;
        }
        HVLogger::Error(
            fmt::format("PointsParams with ID = {} not found. Default PointsParams was created", id),
            {{"PointsParamsId", id}});
        return {};
    }

    // Takes the mission by value, so the coroutine goes on with the one that was pressed even if
    // the selection changes while it waits.
    Task<> StartMission(Ref<MissionDescription> mission, CancellationToken token) const {
        Subscription block = m.BlockUI->BlockUI({.Options = GUIWaitingWindowOptions::Hidden});
        // Done before the first wait, while the selected chapter is still the one in which the
        // mission was pressed.
        TutorialMissionsAnalyticsUtils::SaveLastLaunchedMission(
            mission->Id, CampaignMapUtils::GetMissionOrderInChapterFromDescription(
                             *Screen.Model->SelectedChapter().Value(), mission));
        PlaySound(SoundEventType::UIMetaCampaignMissionStarted);
        co_await Screen.View->PlayHideAnimationAsync(Screen.SelectedMissionView());
        // Leaves by an exception if the controller was cancelled during the animation, so that no
        // battle is asked for after that.
        token.ThrowIfCancellationRequested();

        // Matching is called while the input is still blocked, and the block is lifted before the
        // wait for its result. The other way round, a press could slip in between the animation
        // and the request.
        const Task<> matching = m.Matching->MatchForBattleAsync(
            view::MatchingParams::CreatePve(/*canBeCancelled=*/false, mission));
        block.Dispose();
        co_await matching;
        // Where no battle has come of it, the player goes on here.
        if (!token.IsCancellationRequested() && !m.Connector->IsGoingToBattle())
            co_await Screen.View->PlayShowAnimationAsync(Screen.SelectedMissionView());
    }

    const Needs m;
    // What ShowRewards has taken from the pool. DeSpawnRewards is given this list, so a card left
    // out of it would not be handed back.
    std::vector<Live<rewards::UIMainCommonRewardView>> m_rewardViews;
};

}  // namespace

void CampaignMissionInfoPanelView::DataParts(DataFields& data) { data("HeaderColors", m_headerColors); }

void CampaignMissionInfoPanelView::SetFaction(FactionEnum faction) const {
    Header->SetColors(m_headerColors.Of(faction));
    FactionPanel->UpdateFactionEnum(faction);
}

void CampaignMissionInfoPanelView::SetGoals(const List<Ref<Goal>>& goals) const {
    m_goalsTitle->SetActive(!goals.IsEmpty());
    // Views and goals are paired by position. With 2 goals and 3 views, the third view gets null
    // and is hidden; goals beyond the last view are not shown.
    for (int i = 0; GoalView * view : PartsNamed<GoalView>(*this, "Goal")) {
        const Ref<Goal> goal = i < goals.Count() ? goals[i] : nullptr;
        // Counts before the continue below, so that a null goal hides its own view without
        // shifting those after it.
        ++i;
        view->Object().SetActive(goal != nullptr);
        if (!goal) continue;
        view->UpdateType(goal->GoalType);
        view->UpdateText(Localization::Instance().ParseLocalizationString(goal->Desc.Str()));
    }
    // Comes after the loop, when it is settled which goals are seen and what their texts are.
    RecalculateLayoutsAround(Description->Object());
}

void CampaignMissionInfoPanelView::SetWon(bool isWon) const {
    for (SceneObject* mark : PartsNamed<SceneObject>(*this, "Won")) mark->SetActive(isWon);
}

void UseMissionInfoPanel(Container& scene) { scene.BindInterfacesTo<CampaignMissionInfoPanelController>(); }

}  // namespace zarn::campaign
