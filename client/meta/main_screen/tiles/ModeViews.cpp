/*
 * Draws the state of a mode tile: its faction's colours, its lock, its search and its fade. Which
 * parts change with the lock is not fixed in code but read from the template as a list of
 * dependent objects, each applied by name. The title of a search animates its closing dots with a
 * repeating timer that runs only while the title is active. The views decide nothing about the
 * mode themselves and do what their callers set.
 */
#include "client/meta/main_screen/tiles/ModeViews.h"

#include "client/gui/elements/AnimationHelpers.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/widgets/Effects.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Timers.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"

namespace zarn::main_screen {
namespace {

const TemplateClass<UIMainModeMatchingTitleView> kUIMainModeMatchingTitleView;
const TemplateClass<UIMainModeViewBase> kUIMainModeViewBase;

}  // namespace

void UIMainAvailableDependentObject::SetAvailable(const zarn::Component& tile, bool isAvailable) const {
    // Each state has a flag of its own, so a part can appear only when the mode is locked (false
    // and true), only when it is open (true and false), or in both.
    const bool isActive = isAvailable ? ActiveOnAvailable : ActiveOnUnAvailable;
    // Every part of that name is changed. If there is none, the error is logged and the tile's
    // other dependent objects are still applied.
    const auto change = [this]<class T>(const std::vector<T*>& parts, const auto& action) {
        if (parts.empty()) HVLogger::ErrorFmt("UIMainAvailableDependentObject::{} is null!", Type);
        for (T* part : parts) action(*part);
    };
    switch (Type) {
        case ObjectType::SceneObject:
            return change(PartsNamed<SceneObject>(tile, PartName),
                          [&](SceneObject& object) { object.SetActive(isActive); });
        // The flag switches the grey effect, not the part: to grey a locked tile,
        // ActiveOnUnAvailable must be true.
        case ObjectType::Component:
            return change(PartsNamed<UIGrayScaleSmart>(tile, PartName),
                          [&](UIGrayScaleSmart& grey) { grey.SetEnabled(isActive); });
        // Only the two colours count for this type; the flags are ignored.
        case ObjectType::Graphic:
            return change(PartsNamed<Graphic>(tile, PartName), [&](Graphic& graphic) {
                graphic.Color = isAvailable ? ColorOnAvailable : ColorOnUnAvailable;
            });
    }
}

// The keys are those in the template's data. A renamed key would no longer match it, and the one
// for PartName is "Part".
void UIMainAvailableDependentObject::DataParts(DataFields& data) {
    data("Type", Type);
    data("Part", PartName);
    data("ActiveOnAvailable", ActiveOnAvailable);
    data("ActiveOnUnAvailable", ActiveOnUnAvailable);
    data("ColorOnAvailable", ColorOnAvailable);
    data("ColorOnUnAvailable", ColorOnUnAvailable);
}

void UIMainModeMatchingTitleView::SetText(std::string text) {
    m_referenceText = std::move(text);
    Restart();
}

// A text set while the title was inactive is stored but not animated, so the animation starts
// here.
void UIMainModeMatchingTitleView::OnEnabled() {
    UIElement::OnEnabled();
    Restart();
}

void UIMainModeMatchingTitleView::OnDisabled() {
    UIElement::OnDisabled();
    m_animation.Dispose();
}

// The old timer goes first, or two would write to the same label. The full text stands until the
// first delay has passed.
void UIMainModeMatchingTitleView::Restart() {
    m_animation.Dispose();
    Label().SetText(m_referenceText);
    if (!IsActive()) return;
    // The step belongs to this run and begins at 0. With three dots the counts go 1, 2, 3 and then
    // 1 again.
    m_animation = RunEvery(m_animationSecondsDelay,
                           [this, step = 0]() mutable { ShowDots(Rem(step++, m_maxTextDotsAmount) + 1); });
}

// With three dots and a count of 1, "Search..." shows one visible dot and two fully transparent
// ones. The count lies between 1 and the maximum, so both substr calls stay in range.
void UIMainModeMatchingTitleView::ShowDots(int count) const {
    const std::string allDots(m_maxTextDotsAmount, '.');
    // The dots that are not due keep their room, so that the text stands still.
    const std::string dots =
        fmt::format("{}<color=#00000000>{}</color>", allDots.substr(0, count), allDots.substr(count));
    std::string text = m_referenceText;
    // The search goes on behind the inserted text. At the full count that text itself begins with
    // all the dots, and looking again from the same place would never end. A text without such a
    // run of dots is left as it is.
    for (std::size_t place = text.find(allDots); place != text.npos;
         place = text.find(allDots, place + dots.size()))
        text.replace(place, allDots.size(), dots);
    Label().SetText(text);
}

void UIMainModeMatchingTitleView::DataParts(DataFields& data) {
    data("AnimationSecondsDelay", m_animationSecondsDelay);
    data("MaxTextDotsAmount", m_maxTextDotsAmount);
    // Zero would leave Rem without a valid divisor and ShowDots searching for an empty string.
    if (m_maxTextDotsAmount < 1) throw ArgumentOutOfRangeException("MaxTextDotsAmount");
}

void UIMainModeViewBase::SetFaction(FactionEnum faction) const {
    m_art.SetSpriteByFaction(faction);
    m_ground.SetColorByFaction(faction);
    m_matchingFrame.SetColorByFaction(faction);
    m_matchingTitle.SetColorByFaction(faction);
}

void UIMainModeViewBase::SetAvailable(bool isAvailable) const {
    for (const UIMainAvailableDependentObject& dependent : m_availableDependentObjects)
        dependent.SetAvailable(*this, isAvailable);
}

void UIMainModeViewBase::SetMatchingPanelVisible(bool visible) const {
    m_nameTextObject->SetActive(!visible);
    m_matchingFrame->Object().SetActive(visible);
    m_matchingTitleView->SetActive(visible);
}

// Completes when the fade has ended, which lets the caller change the tile's look between fading
// out and fading in.
Task<> UIMainModeViewBase::DoModePanelFadeAsync(float endValue, CancellationToken token) const {
    const Ref<Tween> fade =
        FadeTo(CanvasGroupOf(*this), endValue, UIAnimationsConstants::MAIN_SCREEN_FADE_DURATION);
    co_await fade->Ended(std::move(token));
}

void UIMainModeViewBase::DataParts(DataFields& data) {
    data("Art", m_art);
    data("Ground", m_ground);
    data("MatchingFrame", m_matchingFrame);
    data("MatchingTitle", m_matchingTitle);
    data("AvailableDependentObjects", m_availableDependentObjects);
}

}  // namespace zarn::main_screen
