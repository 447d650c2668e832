/*
 * Shows one quest in a window of its own, with its texts, character, rewards and the button that
 * fits its state. The quest comes from the shared model: while the window is open, a new value
 * redraws it and a null closes it. Go leads to the quest's place and may ask the server to
 * complete the quest; Take asks for the reward. Both requests can outlast the window, so they hold
 * their own pointer to the quest and compare it with m_quest before they touch the view.
 */
#include "client/meta/quests/QuestWindow.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/ParamNames.h"
#include "client/gui/ParamNames.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/gui/widgets/Switches.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/graphics/ShineEffect.h"

namespace zarn::quests {
namespace {

using enum QuestStateEnum;

/// The mark of a quest that is done: it appears, shakes and shines.
class MainScreenQuestCheckmarkAnimator final : public UIElement {
 public:
    /// Hiding it ends that.
    void Play() {
        // Everything is set back first, because Play runs again whenever a done quest is shown
        // anew.
        m_group->Alpha = 0;
        m_mark->SetLocalScale(Vector3(0));
        m_shine->EffectFactor = 0;
        const TweenSettings appearing{.Ease = Ease::InCubic};
        const Ref<Sequence> sequence = NewSequence({.Clock = FrameClock::Unscaled, .Owner = &Object()});
        // The mark fades in and grows for 0.5 s, the seal shakes for 0.25 s, and the shine passes
        // for 0.5 s: 1.25 s in all.
        sequence->Append(FadeTo(*m_group, 1, kAppearTime, appearing))
            .Join(ScaleTo(*m_mark, Vector3(1), kAppearTime, appearing))
            .Append(ShakeLocalPosition(*m_background, {6, 6, 0}, kShakeTime, 100))
            .Append(
                TweenValue(*m_shine, &ShineEffect::EffectFactor, 1.f, kAppearTime, {.Ease = Ease::Linear}));
    }

 private:
    static constexpr Seconds kAppearTime{0.5}, kShakeTime{0.25};

    // The group and the transform are two components of the same "Mark" object, one for its alpha
    // and one for its scale.
    Part<CanvasGroup> m_group{this, "Mark"};
    Part<RectTransform> m_mark{this, "Mark"}, m_background{this, "Seal"};
    Part<ShineEffect> m_shine{this, "Shine"};
};

class MainScreenQuestView final : public OrderedWindowAbstract {
 public:
    Part<Image> Character{this, "Character"};
    Part<TextLabel> Title{this, "Title"}, Description{this, "Description"}, Condition{this, "Condition"};
    Part<MainScreenQuestCheckmarkAnimator> Checkmark{this, "Checkmark"};
    Part<UIButton> GoButton{this, "Go"}, TakeButton{this, "Take"};
    Part<RectTransform> Rewards{this, "Rewards"};

    void ShowFaction(FactionEnum faction) const { SetColorOfParts(*this, "Faction", m_backgrounds[faction]); }
    void DataParts(DataFields& data) { data("Backgrounds", m_backgrounds); }

 private:
    ColorByFaction m_backgrounds;
};

const TemplateClass<MainScreenQuestCheckmarkAnimator> kMainScreenQuestCheckmarkAnimator;
const TemplateClass<MainScreenQuestView> kMainScreenQuestView;

class MainScreenQuestWindowUILayer final : public ViewWindowLayer<MainScreenQuestView>,
                                           public DisposableWithCts {
 public:
    struct Services {
        std::shared_ptr<MainScreenQuestModel> Model;
        std::shared_ptr<MainScreenQuestService> Quests;
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<rewards::CommonRewardsPrepareUtility> RewardsData;
        std::shared_ptr<rewards::RewardHintUIService> Hint;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        Optional<IProfileShowDataService> Profiles;
    };

    MainScreenQuestWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::MainScreenQuest,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

 private:
    void OnOpening(MainScreenQuestView& view) override {
        // The model must be filled before the window opens. Without this check a null would reach
        // the subscription below, which takes it as a wish to close.
        if (!m.Model->Quest.Value())
            throw HVException("MainScreenQuestWindowUILayer.OpenInternal:: Quest data can't be null");
        WhileOpen += view.GoButton->OnSinglePressEvent.Subscribe([this] { Go(); });
        // The button is switched off at the first press, so that a second one cannot send another
        // request. The token belongs to the layer and not to this opening, so closing the window
        // leaves the request running.
        WhileOpen += view.TakeButton->OnSinglePressEvent.Subscribe([this, &view] {
            view.TakeButton->SetInteractive(false);
            TaskUtils::HVForgetWithCancelling(TakeAsync(m_quest, Cts.Token()));
        });
        // Nothing else here sets m_quest or calls Show, so the first picture, too, depends on this
        // subscription handing over the current value.
        WhileOpen += m.Model->Quest.Subscribe([this, &view](const QuestPtr& quest) {
            if (!quest) return CloseWindow();
            m_quest = quest;
            Show(view);
        });
    }
    // Once m_quest is null, the comparisons in ExecuteAsync and TakeAsync fail, and a late answer
    // leaves the closed window alone.
    void OnClosing(MainScreenQuestView&) override {
        m.Rewards->DeSpawnRewards(m_cards);
        m_quest.reset();
    }

    void WriteTexts(MainScreenQuestView& view) override {
        const MainScreenQuestType& rule = *m_quest->Type;
        const auto text = [](const Text& raw) {
            return Localization::Instance().ParseLocalizationString(raw);
        };
        view.Title->SetText(text(rule.Name));
        view.Description->SetText(text(rule.Description));
        std::string condition = text(rule.ConditionDesc);
        // The count is added only where there is something to count: 2 of 3 adds " 2/3", while an
        // amount of 1 leaves the text as it is.
        if (rule.ConditionAmount > 1)
            condition += fmt::format(" {}/{}", m_quest->Amount, rule.ConditionAmount);
        view.Condition->SetText(condition);
    }

    void Show(MainScreenQuestView& view) {
        WriteTexts(view);
        view.ShowFaction(m_quest->Type->Faction);
        ShowCharacter(view);
        ShowRewards(view);
        // The state is narrowed to running or not: whatever is not in progress gets the Take
        // button and the mark.
        ShowState(view, m_quest->State == STATE_IN_PROGRESS);
    }

    void ShowCharacter(const MainScreenQuestView& view) const {
        // Cleared first, so that a sprite that fails to load leaves an empty place and not the
        // character of the quest shown before. The failure is logged, and the rest of the window
        // still appears.
        view.Character->Sprite = nullptr;
        try {
            view.Character->Sprite = m.Sprites->GetEntityIconSprite(m_quest->Type->AvatarIcon);
        } catch (const std::exception&) {
            HVLogger::Exception(
                "MainScreenQuestWindowUILayer.SetCharacterSpriteToModelAsync:: Can't load character sprite",
                {{CEParamNameS::SpriteName, m_quest->Type->AvatarIcon}}, std::current_exception());
        }
    }

    void ShowRewards(const MainScreenQuestView& view) {
        // Show can run several times during one opening. The old cards go before the check for a
        // reward, or a quest without one would keep those of its predecessor.
        m.Rewards->DeSpawnRewards(m_cards);
        if (!m_quest->Type->ProductsReward) return;
        try {
            m_cards = m.Rewards->SpawnRewards(
                *view.Rewards, m_quest->Type->ProductsReward->ProductItems,
                rewards::CommonRewardSource::Other,
                {rewards::RewardSize::Big, rewards::CommonRewardFlags::StateComponents |
                                               rewards::CommonRewardFlags::ShowHintOnSingleTap});
            for (const auto& card : m_cards) card->SetGlow(m_quest->State == STATE_COMPLETE);
        } catch (const std::exception&) {
            HVLogger::Exception("MainScreenQuestWindowController.TryShowReward",
                                {{CEParamNameI::QuestId, m_quest->Type->Id}}, std::current_exception());
        }
        // Reached after a failure as well, since the catch only logs it.
        RecalculateLayoutsAround(view.Rewards->Object());
    }

    // The flag is passed in and not read from the quest, because ExecuteAsync shows the done state
    // as soon as the server agrees, whatever State says by then. Go also needs a place to lead to.
    void ShowState(const MainScreenQuestView& view, bool isRunning) const {
        view.GoButton->Object().SetActive(isRunning && m_quest->LocationData);
        view.TakeButton->Object().SetActive(!isRunning);
        view.TakeButton->SetInteractive(!isRunning);
        view.Checkmark->SetActive(!isRunning);
        if (isRunning) return;
        view.Checkmark->Play();
        PlaySound(SoundEventType::UIMetaQuestDone);
    }

    // Leaving can close the window, and OnClosing drops m_quest. For that reason the place and the
    // condition are copied, and the request to complete the quest is started, before the player is
    // sent off.
    void Go() {
        if (m.Blocker->CheckIfActionIsBlockedWithFeedback() || !m_quest->LocationData) return;
        const ScreenLocationData place = *m_quest->LocationData;
        const bool isDoneByGoing = m_quest->Type->ConditionType == QuestConditionEnum::EXECUTE_ON_REQUEST;
        if (isDoneByGoing) TaskUtils::HVForgetWithCancelling(ExecuteAsync(m_quest, Cts.Token()));
        if (place.LocationType != LocationType::Profile) {
            Dispatcher()->GoTo(place);
        } else if (m.Profiles) {
            m.Profiles->ShowOurProfile();
        }
        // A quest done by going keeps the window open where the place itself does not close it, as
        // with a web address, so that ExecuteAsync can turn Go into Take. For other quests IsShown
        // guards against closing a window that the move has already closed.
        if (!isDoneByGoing && IsShown()) CloseWindow();
    }

    /// A section closes the window, but the quest is done all the same.
    Task<> ExecuteAsync(QuestPtr quest, CancellationToken token) {
        const bool isDone = co_await m.Quests->ExecuteAsync(quest->Type->Id, token);
        // The quest is compared because the player may have closed the window or opened another
        // quest during the request.
        if (isDone && m_quest == quest) ShowState(WindowView(), /*isRunning=*/false);
    }

    // Lists the rewards, asks the server, closes the window and shows the hint once the window is
    // gone. A refusal closes the window too, but brings no hint.
    Task<> TakeAsync(QuestPtr quest, CancellationToken token) {
        // What the player will hold then is counted before the reward comes.
        std::vector<rewards::CommonRewardData> rewards;
        if (quest->Type->ProductsReward) {
            for (const Ref<ProductItem>& item : quest->Type->ProductsReward->ProductItems)
                rewards.push_back(m.RewardsData->GetCommonRewardByProductItem(item));
        }
        const bool isTaken = co_await m.Quests->TakeRewardAsync(quest, token);
        if (m_quest == quest) CloseWindow();
        // The hint waits until the window's location is no longer active, so that the two do not
        // overlap.
        co_await WaitWhile([this] { return Dispatcher()->IsLocationActive(LocationType::MainScreenQuest); },
                           token);
        if (isTaken) m.Hint->ShowRewardHint(std::move(rewards));
    }

    const Services m;
    QuestPtr m_quest;  // null while the window is closed
    std::vector<Live<rewards::UIMainCommonRewardView>> m_cards;
};

}  // namespace

// The model is bound in the scene so that whoever opens the window can fill the one that the layer
// reads.
void UseQuestWindow(Container& scene) {
    scene.Bind<MainScreenQuestModel>();
    BindWindow<MainScreenQuestWindowUILayer>(scene, "Quests/Window");
}

}  // namespace zarn::quests
