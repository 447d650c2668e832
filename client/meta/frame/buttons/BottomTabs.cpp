/*
 * Draws the tabs of a bottom row and keeps their marks, the arrow and an optional scrolled list in
 * step. Presses, list changes and forced calls all go through Activate, which marks the tab at
 * once and starts Slide to bring the arrow after it. The current animation type decides which
 * request may replace a running slide, and EndSlide clears it.
 */
#include "client/meta/frame/buttons/BottomTabs.h"

#include "client/layout/ManualLayout.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::frame {
namespace {
const TemplateClass<BottomToggleView> kBottomToggleView;
}

void BottomToggleView::SetNameText(std::string_view text) const {
    m_nameText->SetText(text);
    // A new text can change the label's size, so the layouts around it are worked out again.
    RecalculateLayoutsAround(m_nameText->Object());
}

void BottomToggleView::SetNewState(bool isNew) const {
    if (m_newNotifier) m_newNotifier->SetActive(isNew);
}

void BottomToggleView::SetSelected(bool isSelected) const {
    m_selectedEffect->SetActive(isSelected);
    m_nameText->Color = m_iconImage->Color = isSelected ? m_activeColor : m_inactiveColor;
}

void BottomToggleView::DataParts(DataFields& data) {
    data("Location", Location);
    data("ActiveColor", m_activeColor);
    data("InactiveColor", m_inactiveColor);
}

UIButtonDynamicEffector::UIButtonDynamicEffector(const std::vector<BottomToggleView*>& tabs,
                                                 RectTransform& arrow, UIMainScrollTabsChecker* tabsChecker,
                                                 Seconds arrowMoveDuration, Seconds quickArrowMoveDuration)
    : m_tabs(tabs.begin(), tabs.end()),
      m_arrow(&arrow.Object()),
      m_tabsChecker(tabsChecker),
      m_arrowMoveDuration(arrowMoveDuration),
      m_quickArrowMoveDuration(quickArrowMoveDuration) {
    Activate(tabsChecker ? tabsChecker->TriggeredSceneObjectIndex().Value() : 0, AnimationType::Instant);
    if (tabsChecker) {
        // The first value is skipped because the current index has just been applied above.
        m_subscriptions += tabsChecker->TriggeredSceneObjectIndex().AsObservable().Skip(1).Subscribe(
            [this](int index) { Activate(index, AnimationType::Normal); });
    }
    for (int index = 0; index < std::ssize(tabs); ++index)
        m_subscriptions += tabs[index]->Button().OnSinglePressEvent.Subscribe(
            [=, this] { Activate(index, AnimationType::Quick); });
}

void UIButtonDynamicEffector::ActiveEffectForce(int index) {
    ThrowIfDisposed();
    Activate(index, AnimationType::Instant);
}

void UIButtonDynamicEffector::Activate(int index, AnimationType type) {
    const bool isThere = index >= 0 && index < std::ssize(m_tabs) && m_tabs[index]->Object().IsActiveSelf();
    // Kinds rank None, Normal, Quick, Instant. During a Quick slide a scroll's Normal request is
    // dropped, while another press, being equal, takes over. Hidden tabs and indices out of range
    // are ignored.
    if (type < m_currentAnimationType || !isThere) return;
    for (const Live<BottomToggleView>& tab : m_tabs) tab->SetSelected(tab == m_tabs[index]);

    const CancellationToken token = m_slide.BeginAnew();
    m_currentAnimationType = type;
    // A press or a forced move holds the list still until EndSlide.
    if (m_tabsChecker && type > AnimationType::Normal) m_tabsChecker->BlockScroll();
    TaskUtils::HVForgetWithCancelling(Slide(index, type, token));
}

Task<> UIButtonDynamicEffector::Slide(int index, AnimationType type, CancellationToken token) {
    const Seconds time = type == AnimationType::Normal ? m_arrowMoveDuration : m_quickArrowMoveDuration;
    const Ref<Tween> slide =
        MoveTo(m_arrow->GetTransform(), Axis::X, m_tabs[index]->GetTransform().Position().x, time);
    if (type == AnimationType::Instant) slide->Complete();
    co_await slide->Ended(std::move(token));
    // This must come before EndSlide: the list reports its new index as a Normal request, which
    // Activate drops only while the type is still Quick.
    if (m_tabsChecker && type == AnimationType::Quick) m_tabsChecker->SetTriggeredSceneObjectIndex(index);
    EndSlide();
}

void UIButtonDynamicEffector::EndSlide() {
    m_currentAnimationType = AnimationType::None;
    if (m_tabsChecker) m_tabsChecker->UnblockScroll();
}

void UIButtonDynamicEffector::Stop() {
    // Subscriptions go first, so that no press or scroll can start another slide. EndSlide then
    // frees the list even if a slide was cut short.
    m_subscriptions.Dispose();
    m_slide.End();
    EndSlide();
}

}  // namespace zarn::frame
