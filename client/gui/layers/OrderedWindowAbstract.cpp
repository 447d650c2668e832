/*
 * Shows, hides and animates the view of a window. A caller first prepares an animation, which ends
 * the running one and sets the starting values, then shows the view and awaits the animation. One
 * field chooses between fading, moving, both or neither, and one period ties each animation to the
 * caller's token and to the life of the object.
 */
#include "client/gui/layers/OrderedWindowAbstract.h"

#include "client/gui/elements/AnimationHelpers.h"
#include "core/parameters/ParamNames.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn {
namespace {

constexpr Seconds kDuration = UIAnimationsConstants::OPEN_AND_CLOSE_WINDOW_ANIMATION_DURATION;
constexpr Seconds kFadeDelay{0.15};
constexpr Vector2 kComesFrom{0, -150};

const TemplateClass<OrderedWindowAbstract> kOrderedWindow;

}  // namespace

void OrderedWindowAbstract::DataParts(DataFields& data) { data("OpenAnimationType", OpenAnimationType); }

// ShowInternal comes before the element is shown, so a subclass can fill in its content first.
void OrderedWindowAbstract::Show() {
    ShowInternal();
    UIElement::Show();
    HVLogger::Info("ShowWindow", {{CEParamNameS::SceneObjectName, Object().Name}});
}

void OrderedWindowAbstract::Hide() {
    HideInternal();
    UIElement::Hide();
    HVLogger::Info("CloseWindow", {{CEParamNameS::SceneObjectName, Object().Name}});
}

Canvas& OrderedWindowAbstract::Canvas() const { return *Live(Object().GetComponent<zarn::Canvas>()); }

void OrderedWindowAbstract::SetSortingOrder(int order) const { Canvas().SortOrder = order; }

// The group is added on first use, so a template need not have one.
CanvasGroup& OrderedWindowAbstract::Group() const {
    CanvasGroup* group = Object().GetComponent<CanvasGroup>();
    return group ? *group : Object().AddComponent<CanvasGroup>();
}

bool OrderedWindowAbstract::Fades() const {
    return OpenAnimationType == AnimationType::Fade || OpenAnimationType == AnimationType::Both;
}

bool OrderedWindowAbstract::Moves() const {
    return OpenAnimationType == AnimationType::Move || OpenAnimationType == AnimationType::Both;
}

// The running animation ends first, since it would otherwise write over the starting values set
// here.
void OrderedWindowAbstract::PrepareOpenAnimation() {
    m_animation.End();
    if (Fades()) Group().Alpha = 0;
    if (Moves()) RectOf(*this).SetAnchoredPosition(kComesFrom);
}

// Resets both values whatever the type is, because an opening that was cut short may have left the
// view half faded or off its place.
void OrderedWindowAbstract::PrepareCloseAnimation() {
    m_animation.End();
    Group().Alpha = 1;
    RectOf(*this).SetAnchoredPosition({0, 0});
}

Task<> OrderedWindowAbstract::OpenAnimationAsync(CancellationToken token) {
    if (!Fades() && !Moves()) co_return;
    // The delay holds back the whole sequence, so with Both the move also waits 0.15 seconds and
    // then runs alongside the fade.
    const Ref<Sequence> opening = NewSequence({.Delay = Fades() ? kFadeDelay : Seconds(0)});
    if (Fades())
        opening->Insert(Seconds(0),
                        FadeTo(Group(), 1, kDuration, {.Ease = Moves() ? Ease::Default : Ease::InExpo}));
    if (Moves()) {
        opening->Insert(Seconds(0), MoveAnchoredTo(RectOf(*this), Axis::Y, 0, kDuration,
                                                   {.Ease = Fades() ? Ease::Default : Ease::Linear}));
    }
    co_await Play(*opening, std::move(token));
}

// Closing never moves the view. With Move or None it ends at once.
Task<> OrderedWindowAbstract::CloseAnimationAsync(CancellationToken token) {
    if (Fades()) co_await Play(*FadeTo(Group(), 0, kDuration), std::move(token));
}

Task<> OrderedWindowAbstract::Play(Tween& animation, CancellationToken token) {
    animation.Settings.Clock = FrameClock::Unscaled;  // windows also open over a paused battle
    return animation.Ended(m_animation.BeginAnew({std::move(token), DestroyToken()}));
}

}  // namespace zarn
