#include "client/meta/rewards/windows/CommonRewardWindow.h"

#include "client/app/data/locations/DataToGo.h"
#include "client/app/sound/SoundEventType.h"
#include "client/app/sound/SoundSystem.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/layout/LayoutGroups.h"
#include "client/gui/layout/UIHelper.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/gui/texts/Localization.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::rewards {
namespace {

using namespace std::chrono_literals;
using Ids = LocalizationStringIds;

/// Between the cards: more than so many stand close together.
constexpr int REWARDS_SPACING_MIN = 5, REWARDS_SPACING_MAX = 35, REWARDS_SPACING_THRESHOLD_BY_COUNT = 6;
constexpr Seconds kFade{0.25}, kBetweenRewards{0.1};
constexpr const char* UPGRADE_ICON = "<size=40><sprite name=\"icon_glow_arrow\"></size> ";

CanvasGroup& GroupOf(const SceneObject& object) { return *Live(object.GetComponent<CanvasGroup>()); }

/// The place of a card, with its amount below.
class CommonRewardWindowRewardView final : public UIElement {
 public:
    TYPE_NAME("CommonRewardWindowRewardView")
    Part<RectTransform> RewardPlace{this, "RewardPlace"};

    /// Leaves the place empty for AnimateAsync.
    void ConstructReward(const CommonRewardData& reward) const {
        const bool canUpgrade = reward.CanUpgrade();
        m_info->SetActive(reward.ProductItem->Type != ProductItemTypeEnum::AVATAR_ELEMENT);
        m_count->SetText((canUpgrade ? UPGRADE_ICON : "") + reward.GetAmountString());
        m_hint->SetText(reward.GetHint());
        m_canUpgradeCountBackground->SetActive(canUpgrade);
        GroupOf(Object()).Alpha = GroupOf(*m_effect).Alpha = 1;
        GroupOf(RewardPlace->Object()).Alpha = GroupOf(*m_info).Alpha = 0;
        m_effect->SetActive(false);
    }

    /// A flash, out of which the card comes. A cancellation ends it with everything in its place.
    Task<> AnimateAsync(Seconds delay, CancellationToken token) const {
        const Ref<Sequence> appearing = NewSequence({.Owner = &Object()});
        appearing->AppendInterval(delay)
            .Append([shown = Live(m_effect.Get())] { shown->SetActive(true); })
            .AppendInterval(350ms)
            .Append(FadeTo(GroupOf(RewardPlace->Object()), 1, 200ms))
            .Join(PunchScale(*RewardPlace, Vector3(0.02f), 200ms, 1, 0))
            .Join(FadeTo(GroupOf(*m_info), 1, 200ms))
            .AppendInterval(150ms)
            .Append(FadeTo(GroupOf(*m_effect), 0, 200ms));
        return appearing->Ended(std::move(token), TweenCancel::CompleteQuietly);
    }

 private:
    Part<SceneObject> m_effect{this, "Effect"}, m_info{this, "Info"};
    Part<TextLabel> m_count{this, "Count"}, m_hint{this, "Hint"};
    Part<SceneObject> m_canUpgradeCountBackground{this, "CountBackground"};
};
const TemplateClass<CommonRewardWindowRewardView> kRewardView;

/// A reward that has no card.
class CommonRewardWindowTextRewardView final : public UIElement {
 public:
    TYPE_NAME("CommonRewardWindowTextRewardView")
    Part<TextLabel> Name{this, "Name"};
};
const TemplateClass<CommonRewardWindowTextRewardView> kTextRewardView;

class CommonRewardWindowView final : public OrderedWindowAbstract {
 public:
    TYPE_NAME("CommonRewardWindowView")
    Part<TextLabel> Header{this, "Title"};
    Part<UIButton> ContinueButton{this, "Continue"};

    /// First the texts, then the cards, each a little after the one before.
    Task<> ConstructAllRewardsAsync(const std::vector<CommonRewardData>& rewards, CommonRewardsPool& cards,
                                    CancellationToken token) {
        SetButtonContinueActive(false);
        std::vector<const CommonRewardData*> withText, withCard;
        for (const CommonRewardData& reward : rewards) {
            const bool isText = reward.RewardItemData.VisualizeMethod == RewardVisualizeMethod::Text;
            (isText ? withText : withCard).push_back(&reward);
        }
        ConstructTexts(withText);
        ConstructCards(withCard, cards);
        co_await FadeEach(m_shownTexts, 1, token);

        std::vector<Task<>> reveals;
        for (const auto& slot : m_shownSlots) {
            const Seconds delay = kBetweenRewards * static_cast<double>(reveals.size());
            TaskUtils::HVForgetWithCancelling(PlayAfter(delay, SoundEventType::UIMetaChestCardReveal, token));
            reveals.push_back(slot->AnimateAsync(delay, token));
        }
        const bool hasPremium = std::ranges::any_of(withCard, [](const CommonRewardData* reward) {
            return reward->ProductItem->Type == ProductItemTypeEnum::CURRENCY &&
                   reward->ProductItem->TypeId == Currency::ID_PREMIUM_BATTLE_PASS_BONUS;
        });
        if (hasPremium) PlaySound(SoundEventType::UIMetaGoldBattlePassReceived);
        co_await WhenAll(std::move(reveals));
    }

    Task<> PrepareToCloseAsync(CancellationToken token) {
        ContinueButton->SetInteractive(false);
        FadeTo(GroupOf(ContinueButton->Object()), 0, kFade, {.Owner = &Object()});
        co_await FadeEach(m_shownTexts, 0, token);
        co_await FadeEach(m_shownSlots, 0, token);
    }

    void DeSpawnRewards(CommonRewardsPool& cards) {
        cards.DeSpawnRewards(m_cards);
        m_shownSlots.clear();
        m_shownTexts.clear();
    }

    void SetButtonContinueActive(bool active) {
        ContinueButton->Object().SetActive(active);
        ContinueButton->SetInteractive(active);
        GroupOf(ContinueButton->Object()).Alpha = 0;
        if (active) FadeTo(GroupOf(ContinueButton->Object()), 1, kFade, {.Owner = &Object()});
    }

 private:
    template <class T>
    using Elements = std::vector<Live<T>>;
    using Rewards = std::vector<const CommonRewardData*>;

    void ConstructTexts(const Rewards& rewards) {
        const auto show = [&](int index, CommonRewardWindowTextRewardView& line) {
            line.Name->SetText(rewards[index]->RewardItemData.TextDescription);
            GroupOf(line.Object()).Alpha = 0;
            m_shownTexts.push_back(&line);
        };
        UIHelper::UpdateList<CommonRewardWindowTextRewardView>(std::ssize(rewards), *m_textTemplate, m_texts,
                                                               *m_textsPlace, show);
        m_textTemplate->SetActive(false);
        LayoutOf(m_textsPlace->Object())->MarkToRecalculateAtTheEndOfFrame();
    }

    void ConstructCards(const Rewards& rewards, CommonRewardsPool& cards) {
        using enum CommonRewardFlags;
        constexpr CardLook kLook{.Flags = StateComponents | NewSystemComponents | ShowHintOnSingleTap |
                                          ShowCurrencyPrefix};
        const auto show = [&](int index, CommonRewardWindowRewardView& slot) {
            const CommonRewardData& reward = *rewards[index];
            slot.ConstructReward(reward);
            auto& card =
                cards.SpawnRewardScaledByParent(*slot.RewardPlace, reward.ProductItem,
                                                CommonRewardSource::Other, kLook, &reward.RewardItemData);
            card.SetGlow(reward.RewardItemData.IsNew);
            m_cards.push_back(&card);
            m_shownSlots.push_back(&slot);
        };
        UIHelper::UpdateList<CommonRewardWindowRewardView>(std::ssize(rewards), *m_slotTemplate, m_slots,
                                                           *m_slotsPlace, show);
        m_slotTemplate->SetActive(false);
        m_slotsPlace->Object().GetComponent<ManualHorizontalLayoutGroup>()->Spacing =
            std::ssize(rewards) > REWARDS_SPACING_THRESHOLD_BY_COUNT ? REWARDS_SPACING_MIN
                                                                     : REWARDS_SPACING_MAX;
        m_row->PrepareIfHasHiddenRewards();
    }

    template <class T>
    static Task<> FadeEach(const Elements<T>& elements, float alpha, CancellationToken token) {
        std::vector<Task<>> fades;
        for (const Live<T>& element : elements) {
            const Seconds delay = kBetweenRewards * static_cast<double>(fades.size() + 1);
            fades.push_back(FadeTo(GroupOf(element->Object()), alpha, kFade, {.Delay = delay})->Ended(token));
        }
        return WhenAll(std::move(fades));
    }

    static Task<> PlayAfter(Seconds delay, SoundEventType sound, CancellationToken token) {
        co_await Delay(delay, std::move(token), FrameClock::Real);
        PlaySound(sound);
    }

    Part<RectTransform> m_textsPlace{this, "Texts"}, m_slotsPlace{this, "Content"};
    Part<SceneObject> m_textTemplate{this, "TextTemplate"}, m_slotTemplate{this, "SlotTemplate"};
    Part<UnseenRewardsCountView> m_row{this, "Rewards"};
    NotCopied<Elements<CommonRewardWindowTextRewardView>> m_texts, m_shownTexts;
    NotCopied<Elements<CommonRewardWindowRewardView>> m_slots, m_shownSlots;
    NotCopied<Elements<UIMainCommonRewardView>> m_cards;
};
const TemplateClass<CommonRewardWindowView> kWindowView;

struct RewardsToShow : IDataToGo {
    std::vector<CommonRewardData> Rewards;
    bool IsPurchase = false;
};

class CommonRewardWindowUILayer final : public ViewWindowLayer<CommonRewardWindowView> {
 public:
    TYPE_NAME("CommonRewardWindowUILayer")
    CommonRewardWindowUILayer(const Needs& needs, std::shared_ptr<CommonRewardsPool> cards)
        : ViewWindowLayer(needs, {.Location = LocationType::CommonReward,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .OnClickOnBlur = [] {}}),
          m_cards(std::move(cards)) {}

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        m_data = std::dynamic_pointer_cast<const RewardsToShow>(data);
    }

 private:
    void OnOpening(CommonRewardWindowView& view) override {
        m_isClosing = false;
        view.Header->SetText(Localized(m_data->IsPurchase ? Ids::CONGRATS_WITH_BUY : Ids::YOUR_REWARD));
        WhileOpen += view.ContinueButton->OnSinglePressEvent.Subscribe([this] { Continue(); });
        m_cts.emplace();
        TaskUtils::HVForgetWithCancelling(ShowAllRewardsAsync(m_cts->Token()));
    }
    void OnClosing(CommonRewardWindowView& view) override {
        CtsUtils::CancelDisposeAndSetAsNull(m_cts);
        view.DeSpawnRewards(*m_cards);
    }
    /// As the button, once that is there.
    void OnEscOrBackPressed() override {
        if (WindowView().ContinueButton->Object().IsActive()) Continue();
    }

    Task<> ShowAllRewardsAsync(CancellationToken token) {
        try {
            co_await WindowView().ConstructAllRewardsAsync(m_data->Rewards, *m_cards, token);
        } catch (const OperationCanceledException&) {
            throw;
        } catch (...) {  // the player can close the window all the same
            HVLogger::Exception("CommonRewardWindowUILayer::ShowAllRewardsAsync::error=",
                                std::current_exception());
        }
        token.ThrowIfCancellationRequested();
        WindowView().SetButtonContinueActive(true);
    }

    void Continue() {
        if (std::exchange(m_isClosing, true)) return;
        PlaySound(SoundEventType::UIMetaBumpyButton);
        PlaySound(SoundEventType::UIMetaItemTaken);
        TaskUtils::HVForgetWithCancelling(CloseWindowWithAnimationAsync(m_cts->Token()));
    }
    Task<> CloseWindowWithAnimationAsync(CancellationToken token) {
        co_await WindowView().PrepareToCloseAsync(std::move(token));
        CloseWindow();
    }

    const std::shared_ptr<CommonRewardsPool> m_cards;
    std::shared_ptr<const RewardsToShow> m_data;
    OptionalCts m_cts;
    bool m_isClosing = false;
};

}  // namespace

Task<> CommonRewardWindowUIService::ShowCommonRewardWindow(List<Ref<ProductItem>> products, bool isPurchase,
                                                           CancellationToken token) {
    const auto isInUse = [this] {
        return m_isOpening || m_screens->IsLocationActive(LocationType::CommonReward);
    };
    co_await WaitWhile(isInUse, token);
    const auto data = std::make_shared<RewardsToShow>();
    data->IsPurchase = isPurchase;
    data->Rewards = m_rewards->FillCommonRewardsData(products, NoneVisualizationFilter());
    std::erase_if(data->Rewards, [](const CommonRewardData& reward) {
        return reward.RewardItemData.VisualizeMethod == RewardVisualizeMethod::Rating;
    });
    if (data->Rewards.empty())
        co_return HVLogger::Warning("There are rewards with RewardVisualizeMethod None or Rating only");
    m_isOpening = true;
    const Subscription opening([this] { m_isOpening = false; });
    co_await m_screens->GoToAndWaitForCloseAsync({LocationType::CommonReward, data}, token);
}

void UseCommonRewardWindow(Container& scene) {
    BindWindow<CommonRewardWindowUILayer>(scene, "Rewards/Window");
    scene.Bind<CommonRewardWindowUIService>();
}

}  // namespace zarn::rewards
