/*
 * Fills the strip with the level and the experience, slides it in and out, and fades its upgrade
 * button. SetCanUpgrade decides whether the arrow runs. The arrow consists of two tweens, one that
 * brings up the hint once and an endless one that lifts the arrow and lets it sink, and both are
 * stopped together. Showing and hiding the strip share Move, which changes place and transparency
 * at the same time.
 */
#include "client/meta/entity/upgrade/LevelBar.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::entity {
namespace {

constexpr float kEnabledY = 0, kHiddenY = -630;
constexpr Seconds kMove{0.375}, kButtonFade{0.5};
constexpr float kArrowRest = -5, kArrowTop = 18, kArrowFaint = 0.2f;
constexpr Seconds kBeforeArrow{0.35}, kArrowAppears{0.2}, kArrowRises{0.25}, kArrowSinks{0.65};

const TemplateClass<ArmyEntityInfoScreenProgressView> kArmyEntityInfoScreenProgressView;
const TemplateClass<EntityInfoUpgradeButtonView> kEntityInfoUpgradeButtonView;

}  // namespace

void ArmyEntityInfoScreenProgressView::SetUpFlag(int level, FactionEnum faction) const {
    m_flag.SetColorByFaction(faction);
    m_level->SetText(std::to_string(level));
}

void ArmyEntityInfoScreenProgressView::SetExperience(int gained, std::optional<int> end) const {
    // 30 of 50 fills 0.6 of the bar. A missing end or an end of 0 leaves it empty, which also
    // avoids a division by zero.
    m_slider->SetValue(end && *end > 0 ? static_cast<float>(gained) / static_cast<float>(*end) : 0);
    m_shine->SetActive(end && gained >= *end);
    m_experience->SetText(end ? fmt::format("{}/{}", gained, *end) : "");
}

void ArmyEntityInfoScreenProgressView::SetCanUpgrade(bool canUpgrade, bool restart) {
    // The new value is stored in either case. If it is the same and no restart is wanted, the
    // running arrow is left where it is.
    if (std::exchange(m_canUpgrade, canUpgrade) == canUpgrade && !restart) return;
    StopArrow();
    m_hint->Alpha = 0;
    if (canUpgrade) StartArrow();
}

void ArmyEntityInfoScreenProgressView::StartArrow() {
    const TweenSettings settings{.Owner = &Object()};
    RectTransform& arrow = RectOf(*m_arrow);
    // A run that was stopped midway may have left the arrow higher up or brighter.
    arrow.SetAnchoredPosition({arrow.AnchoredPosition().x, kArrowRest});
    m_arrow->Color.A = kArrowFaint;

    TweenSettings endless = settings, rising;
    endless.Loops = kEndless;
    // The loop sets off when the hint has just appeared.
    endless.Delay = kBeforeArrow + kArrowAppears;
    rising.Ease = Ease::InCubic;
    const Ref<Sequence> moves = NewSequence(endless);
    moves->Append(FadeTo(*m_arrow, 1, kArrowRises, rising));
    moves->Join(MoveAnchoredTo(arrow, Axis::Y, kArrowTop, kArrowRises, rising));
    moves->Append(FadeTo(*m_arrow, kArrowFaint, kArrowSinks));
    moves->Join(MoveAnchoredTo(arrow, Axis::Y, kArrowRest, kArrowSinks));
    m_arrowMoves = moves;
    TweenSettings appearing = settings;
    appearing.Delay = kBeforeArrow;
    m_hintAppears = FadeTo(*m_hint, 1, kArrowAppears, appearing);
}

void ArmyEntityInfoScreenProgressView::StopArrow() {
    // Both are null until the arrow has started for the first time.
    for (Ref<Tween>* moves :
         {static_cast<Ref<Tween>*>(&m_arrowMoves), static_cast<Ref<Tween>*>(&m_hintAppears)})
        if (*moves) (*moves)->Kill();
}

void ArmyEntityInfoScreenProgressView::RestoreTargetBottomPanelVisualState() const {
    RectOf(*this).SetAnchoredPosition({RectOf(*this).AnchoredPosition().x, kHiddenY});
    CanvasGroupOf(*this).Alpha = 0;
}

Task<> ArmyEntityInfoScreenProgressView::ShowWithFadeInternalAsync(CancellationToken token) {
    Show();
    CanvasGroupOf(*this).BlocksHits = true;
    // Nothing is touched after the movement, so the view needs no check here as it does when
    // hiding.
    return Move(kEnabledY, 1, std::move(token));
}

Task<> ArmyEntityInfoScreenProgressView::HideWithFadeInternalAsync(CancellationToken token) {
    const Live self(this);
    CanvasGroupOf(*this).BlocksHits = false;  // its price is that of the entity before
    co_await Move(kHiddenY, 0, std::move(token));
    if (self) Hide();
}

Task<> ArmyEntityInfoScreenProgressView::Move(float y, float alpha, CancellationToken token) const {
    const Ref<Sequence> slide = NewSequence({.Owner = &Object()});
    slide->Append(MoveAnchoredTo(RectOf(*this), Axis::Y, y, kMove));
    slide->Join(FadeTo(CanvasGroupOf(*this), alpha, kMove));
    return slide->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

Task<> EntityInfoUpgradeButtonView::ShowWithFadeAsync(CancellationToken token) {
    Show();
    return FadeTo(CanvasGroupOf(*this), 1, kButtonFade)->Ended(std::move(token), TweenCancel::Complete);
}

Task<> EntityInfoUpgradeButtonView::HideWithFadeAsync(CancellationToken token) {
    const Live self(this);
    co_await FadeTo(CanvasGroupOf(*this), 0, kButtonFade)->Ended(std::move(token), TweenCancel::Complete);
    if (self) Hide();
}

}  // namespace zarn::entity
