/*
 * Fills a reward card and plays its reveal. ConstructReward must come first: it sets texts and
 * colours, hides the picture and the info, and stores the token that AnimateAsync ties to its own
 * period. AnimateAsync then fades the picture in while the effect travels to its target, and fades
 * the info in at the end. SetTargetRewardAnimationState writes the final look directly and is the
 * one place here that switches the animation state off.
 */
#include "client/gui/widgets/SingleRewardWithDescriptionView.h"

#include "client/layout/ManualLayout.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr const char* UPGRADE_ICON = "<size=50><sprite name=\"icon_glow_arrow\"></size> ";

const TemplateClass<SingleRewardWithDescriptionVFXView> kEffect;
const TemplateClass<SingleRewardWithDescriptionView> kCard;

}  // namespace

void SingleRewardWithDescriptionVFXView::DataParts(DataFields& data) {
    data("StartPos", StartPos);
    data("TargetPos", TargetPos);
    data("FirstStartYPos", FirstStartYPos);
}

// The first card differs only in its starting height; x comes from StartPos either way.
void SingleRewardWithDescriptionVFXView::PrepareToAnimate(bool isFirstReward) const {
    RectOf(*this).SetAnchoredPosition({StartPos.x, isFirstReward ? FirstStartYPos : StartPos.y});
    ParticlesCanvasGroup->Alpha = 1;
    RewardCanvasGroup->Alpha = 0;
}

// These are the values on which the two sequences of AnimateAsync finish, so a skipped reveal and
// a played one look alike. Change them together.
void SingleRewardWithDescriptionVFXView::ShowTarget() const {
    RectOf(*this).SetAnchoredPosition(TargetPos);
    ParticlesCanvasGroup->Alpha = 0;
    RewardCanvasGroup->Alpha = 1;
}

void SingleRewardWithDescriptionView::FlagColors::DataParts(DataFields& data) {
    data("Background", Background);
    data("Frame", Frame);
    data("Text", Text);
}

void SingleRewardWithDescriptionView::DataParts(DataFields& data) {
    data("ColorsByRarity", m_colorsByRarity);
    data("CurrencyColors", m_currencyColors);
    data("UpgradeCountColor", m_upgradeCountColor);
    data("ReachingYTime", m_reachingYTime);
    data("ReachingXTime", m_reachingXTime);
    data("StartDelay", m_startDelay);
}

/// What is still to appear takes no presses.
void SingleRewardWithDescriptionView::OnUpdate() {
    // Checked on every update, so a group takes presses as soon as its alpha leaves 0, while it is
    // still fading in.
    for (CanvasGroup* const group :
         {m_infoCanvasGroup.Get(), m_withDescriptionVFXView->RewardCanvasGroup.Get()})
        group->BlocksHits = group->Alpha > 0;
}

void SingleRewardWithDescriptionView::OnDisabled() {
    UIElement::OnDisabled();
    m_animation.End();
}

void SingleRewardWithDescriptionView::ConstructReward(const Reward& reward,
                                                      const CancellationToken& interfaceToken,
                                                      bool isFirstReward) {
    m_count->SetText((reward.CanUpgrade ? UPGRADE_ICON : "") + reward.Amount);
    m_hint->SetText(reward.Hint);
    m_name->SetText(reward.Title);
    m_rarity->SetText(reward.Description);
    // Comes after the texts are set, since their lengths decide the sizes.
    RecalculateLayoutsAround(m_hint->Object());

    const FlagColors& colors = reward.IsCurrency ? m_currencyColors : m_colorsByRarity[reward.Rarity];
    m_rarity->Color = colors.Text;
    m_flagBackground->Color = colors.Background;
    m_flagFrame->Color = colors.Frame;
    // Without an upgrade the gradient is cleared, as the card may still carry one from an earlier
    // reward.
    m_count->Gradient = reward.CanUpgrade ? std::optional(Shading{{}, m_upgradeCountColor}) : std::nullopt;
    m_canUpgradeCountBackground->SetEnabled(reward.CanUpgrade);

    // Ends a reveal still running for an earlier reward before the alphas are reset, or its tweens
    // would go on changing the same groups.
    m_animation.End();
    m_interface = interfaceToken;
    MainCanvasGroup().Alpha = 1;
    m_infoCanvasGroup->Alpha = 0;
    m_withDescriptionVFXView->CachedVfx->SetActive(false);
    m_withDescriptionVFXView->PrepareToAnimate(isFirstReward);
}

Task<> SingleRewardWithDescriptionView::AnimateAsync() {
    const CancellationToken token = m_animation.BeginAnew({m_interface});
    const Live effect(m_withDescriptionVFXView.Get());
    const Live info(m_infoCanvasGroup.Get());
    AnimationState().SetUIAnimationState(true);
    effect->CachedVfx->SetActive(true);
    co_await Delay(50ms, token);

    const Ref<Sequence> appearing = NewSequence();
    appearing->AppendInterval(m_startDelay)
        .Append(FadeTo(*effect->RewardCanvasGroup, 1, 200ms))
        .Join(PunchScale(*effect->RewardPlace, Vector3(0.02f), 200ms, 1, 0));
    // Not awaited, so it runs beside the movement below. With the default times it takes 0.3 + 0.2
    // = 0.5 s.
    TaskUtils::HVForget(appearing->Ended(token, TweenCancel::KillQuietly));

    // Height first, then sideways, then both fades together: by default 0.5 + 0.3 + 0.3 = 1.1 s,
    // which outlasts the sequence above. Only this one is awaited, so a start delay above 0.9 s
    // would let the task finish before the picture has fully appeared.
    const Ref<Sequence> moving = NewSequence();
    moving->Append(MoveAnchoredTo(RectOf(*effect), Axis::Y, effect->TargetPos.y, m_reachingYTime))
        .Append(MoveAnchoredTo(RectOf(*effect), Axis::X, effect->TargetPos.x, m_reachingXTime))
        .Append(FadeTo(*effect->ParticlesCanvasGroup, 0, 200ms))
        .Join(FadeTo(*info, 1, 300ms));
    co_await moving->Ended(token, TweenCancel::KillQuietly);
}

void SingleRewardWithDescriptionView::SetTargetRewardAnimationState() {
    m_infoCanvasGroup->Alpha = 1;
    m_withDescriptionVFXView->ShowTarget();
    AnimationState().SetUIAnimationState(false);
}

}  // namespace zarn
