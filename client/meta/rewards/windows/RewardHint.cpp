#include "client/meta/rewards/windows/RewardHint.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/widgets/SingleRewardWithDescriptionView.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "core/scene/InjectionBindExtensions.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"
#include "platform/ui/UiTweens.h"

namespace zarn::rewards {

class RewardHintView final : public UIElement {
 public:
    using Reward = SingleRewardWithDescriptionView::Reward;

    RectTransform& RewardPlace() const { return m_rewardView->RewardPlace(); }

    Task<> AnimateRewardHintAsync(Reward reward, CancellationToken token) {
        SetVfxEnable(reward);
        m_rewardView->ConstructReward(reward, token, /*isFirstReward=*/false);
        CanvasGroupOf(*this).Alpha = 0;
        Show();
        co_await FadeTo(CanvasGroupOf(*this), 1, m_fadeTime)->Ended(token);
        m_isSentOn = false;
        co_await m_rewardView->AnimateAsync();
        const Seconds end = GameTime() + m_showTime;
        co_await WaitUntil([=, this] { return m_isSentOn || GameTime() >= end; }, token);
        if (!m_isSentOn) co_await FadeTo(CanvasGroupOf(*this), 0, m_fadeTime)->Ended(token);
    }

    void DataParts(DataFields& data) {
        data("ShowTime", m_showTime);
        data("FadeTime", m_fadeTime);
    }

 private:
    void OnCreated() override {
        m_card->OnSinglePressEvent.Add(this, [this] {
            m_isSentOn = true;
            m_rest->SetActive(true);
        });
    }
    void OnDisabled() override {
        UIElement::OnDisabled();
        m_rest->SetActive(false);
    }

    void SetVfxEnable(const Reward& reward) const {
        const bool isNormal = reward.Rarity == RarityEnum::NORMAL, isRare = reward.Rarity == RarityEnum::RARE;
        m_currencyVfx->SetActive(reward.IsCurrency);
        m_normalVfx->SetActive(!reward.IsCurrency && isNormal);
        m_rareVfx->SetActive(!reward.IsCurrency && isRare);
        m_epicVfx->SetActive(!reward.IsCurrency && !isNormal && !isRare);
    }

    Part<SingleRewardWithDescriptionView> m_rewardView{this, "Reward"};
    Part<UIButton> m_card{this, "Info"};
    Part<SceneObject> m_rest{this, "Rest"};  // takes the taps between two cards
    Part<SceneObject> m_currencyVfx{this, "CurrencyEffect"}, m_normalVfx{this, "NormalEffect"},
        m_rareVfx{this, "RareEffect"}, m_epicVfx{this, "EpicEffect"};
    Seconds m_showTime{1.5}, m_fadeTime{0.25};
    bool m_isSentOn = false;  // by a tap on the card
};

namespace {

const TemplateClass<RewardHintView> kRewardHintView;

/// The chest of a reward is announced right after it.
constexpr Seconds kTimeForChests{0.1};

bool IsOpenedElsewhere(const CommonRewardData& reward) {
    const ProductItemTypeEnum type = reward.ProductItem->Type;
    return type == ProductItemTypeEnum::CHEST || type == ProductItemTypeEnum::UNIVERSAL_REWARD;
}

}  // namespace

void RewardHintUIService::ShowRewardHint(const List<Ref<ProductItem>>& productItems) {
    std::vector<CommonRewardData> rewards;
    for (const auto& item : productItems) rewards.push_back(m.Rewards->GetCommonRewardByProductItem(item));
    ShowRewardHint(std::move(rewards));
}

void RewardHintUIService::ShowRewardHint(const List<Ref<UniversalReward>>& universalRewards,
                                         LeagueIds leagues) {
    std::vector<CommonRewardData> rewards;
    for (const auto& reward : universalRewards)
        rewards.push_back(m.Rewards->GetCommonRewardByUniversalReward(*reward, leagues));
    ShowRewardHint(std::move(rewards));
}

void RewardHintUIService::ShowRewardHint(std::vector<CommonRewardData> rewards) {
    StopHint();
    std::ranges::remove_copy_if(rewards, std::back_inserter(m_waiting), IsOpenedElsewhere);
    if (m_waiting.empty()) return;
    TaskUtils::HVForgetWithCancelling(PresentWhatWaitsAsync(m_hint.BeginAnew({Cts.Token()})));
}

void RewardHintUIService::StopHint() {
    m_leaving.Dispose();
    m_hint.End();
}

/// A waiting window comes and goes without the player going anywhere.
void RewardHintUIService::StopWhenThePlayerLeaves() {
    const auto& active = m.Screens->ActiveLocation();
    m_leaving = active.Changes().Subscribe([this, place = active.Value().first](const auto& now) {
        if (now.first == place || now.first == LocationType::WaitingWindow) return;
        m_waiting.clear();
        StopHint();
    });
}

/// Until no window is moving, or still to come from the queue, as that would end the hint. A window of the
/// queue in which the player takes something stays.
Task<> RewardHintUIService::WaitForQuiet(CancellationToken token) const {
    const auto window = m.Queue->ItemInHand();
    co_await Delay(kTimeForChests, token);
    const auto isQuiet = [&] {
        const bool isSameWindow = window && m.Queue->ItemInHand() == window;
        return !BlockUIService::Blocked() && (isSameWindow || !m.Queue->IsDequeuingNow().Value());
    };
    co_await WaitUntil(isQuiet, token);
}

Task<> RewardHintUIService::PresentWhatWaitsAsync(CancellationToken token) {
    co_await WaitForQuiet(token);
    StopWhenThePlayerLeaves();
    const Subscription hiding([view = Live(m.View.get())] {
        if (view) view->Hide();
    });
    while (!m_waiting.empty()) {
        const CommonRewardData reward = m_waiting.front();
        m_waiting.erase(m_waiting.begin());
        co_await PresentAsync(reward, token);
    }
}

Task<> RewardHintUIService::PresentAsync(const CommonRewardData& reward, CancellationToken token) {
    using enum CommonRewardFlags;
    constexpr CardLook kLook{.Flags = StateComponents | NewSystemComponents | ShowHintOnSingleTap |
                                      ShowCurrencyPrefix};
    const RewardItemData& data = reward.RewardItemData;
    const ProductItemTypeEnum type = reward.ProductItem->Type;
    if (m_card) m.Cards->DeSpawnReward(*m_card);
    m_card = &m.Cards->SpawnRewardScaledByParent(m.View->RewardPlace(), reward.ProductItem,
                                                 CommonRewardSource::Other, kLook, &data);
    m_card->SetGlow(data.IsNew);
    PlaySound(SoundEventType::UIMetaChestCardSpawn);
    return m.View->AnimateRewardHintAsync(
        {.IsCurrency = type == ProductItemTypeEnum::CURRENCY,
         .CanUpgrade = reward.CanUpgrade(),
         .Title = data.TextTitle,
         .Rarity = data.Rarity.value_or(RarityEnum::NORMAL),
         .Description = CommonRewardsUtils::GetRewardDescription(type, data),
         .Amount = reward.GetAmountString(),
         .Hint = reward.GetHint()},
        std::move(token));
}

void UseRewardHint(Container& scene) {
    BindFromNewTemplateAsSingle<RewardHintView, RewardHintView>(
        scene, ViewTemplate("Rewards/Hint"), UI::Root(), [](RewardHintView& view) { view.Hide(); });
    scene.BindInterfacesAndSelfTo<RewardHintUIService>();
}

}  // namespace zarn::rewards
