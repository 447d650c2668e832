/*
 * Shows at the edges of a scroll view that more lies beyond them, in two ways. The handlers fade a
 * picture in or out at each end, driven by scroll events, while ScrollPanelView sets the soft
 * edges of the viewport's mask on every late update. A handler answers scroll events only once a
 * reset has run to its end.
 */
#include "client/gui/lists/ScrollFading.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn {
namespace {

const TemplateClass<UIScrollFadingHandlerHorizontal> kFadesHorizontally;
const TemplateClass<UIScrollFadingHandlerVertical> kFadesVertically;
const TemplateClass<ScrollPanelView> kScrollPanelView;

ScrollView& ScrollOf(const Component& component) {
    return *Live(component.Object().GetComponent<ScrollView>());
}

}  // namespace

void UIAbstractScrollFadingHandler::DataParts(DataFields& data) {
    data("UseCanvasGroupsInsteadImages", UseCanvasGroupsInsteadImages);
    data("ScrollDelta", ScrollDelta);
    data("FadeDuration", FadeDuration);
}

void UIAbstractScrollFadingHandler::OnCreated() {
    ScrollOf(*this).ValueChanged.Add(this, &UIAbstractScrollFadingHandler::OnValueChanged);
}

void UIAbstractScrollFadingHandler::OnValueChanged(Vector2) {
    if (IsCanFade) AnimateFading(false);
}

void UIAbstractScrollFadingHandler::ResetFadeAlpha() {
    // Holds back scroll events until the end of the frame, so that a change of layout does not
    // start visible transitions.
    IsCanFade = false;
    TaskUtils::HVForgetWithCancelling(ResetPostFrameAsync());
}

Task<> UIAbstractScrollFadingHandler::ResetPostFrameAsync() {
    // The object may be destroyed during the wait, so self is asked before any member is touched.
    const Live self(this);
    co_await EndOfFrame();
    if (!self || !m_first || !m_second || !ScrollOf(*this).HasContent()) co_return;
    AnimateFading(true);
    IsCanFade = true;
}

void UIAbstractScrollFadingHandler::AnimateFading(bool isInstant) {
    const ScrollView& scroll = ScrollOf(*this);
    const auto overhang = Overhang(scroll.Content().WorldCorners(), scroll.Viewport().WorldCorners());
    for (const int end : {0, 1}) {
        Fade& fade = m_fades[end];
        const float target = overhang[end] > ScrollDelta ? 1 : 0;
        // An unchanged target leaves its running motion alone. An instant call goes on regardless,
        // to finish a motion halfway or to set the picture's first alpha.
        if (std::exchange(fade.Target, target) == target && !isInstant) continue;
        if (fade.Motion) fade.Motion->Kill();
        const SceneObject& object = end == 0 ? *m_first : *m_second;
        fade.Motion = UseCanvasGroupsInsteadImages
                          ? FadeTo(CanvasGroupOf(object), target, FadeDuration)
                          : FadeTo(*Live(object.GetComponent<Graphic>()), target, FadeDuration);
        if (isInstant) fade.Motion->Complete();
    }
}

void ScrollPanelView::DataParts(DataFields& data) {
    data("Softness", Softness);
    data("FloatAccuracy", FloatAccuracy);
}

void ScrollPanelView::UpdateSoftMasks() const {
    const ScrollView& scroll = ScrollOf(*this);
    // With a range of 600 and 600 scrolled, above is 600 and below is 0: only the top edge is
    // soft.
    const float above = scroll.Scrolled().y, below = scroll.Range().y - above;
    m_mask->SoftTop = above > FloatAccuracy ? Softness : 0;
    m_mask->SoftBottom = below > FloatAccuracy ? Softness : 0;
}

}  // namespace zarn
