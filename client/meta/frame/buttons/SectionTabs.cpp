#include "client/meta/frame/buttons/SectionTabs.h"

#include "client/gui/layers/ScreenDispatcher.h"
#include "client/layout/ManualLayout.h"

namespace zarn::frame {

SectionTabs::SectionTabs(SectionTabsView& view, std::shared_ptr<ScreenDispatcher> screens,
                         Condition isOffered)
    : m_view(view), m_screens(std::move(screens)), m_isOffered(std::move(isOffered)) {
    for (BottomToggleView* const tab : m_view.Tabs()) {
        Subscriptions +=
            tab->Button().OnSinglePressEvent.Subscribe([this, place = tab->Location] { GoTo(place); });
    }
    Subscriptions += m_screens->ActiveLocation().Subscribe([this](const auto&) { FollowSection(); });
}

void SectionTabs::FollowSection() {
    const auto tabs = m_view.Tabs();
    const auto open = std::ranges::find_if(
        tabs, [this](const auto* tab) { return m_screens->IsLocationActive(tab->Location); });
    if (open == tabs.end()) {
        m_highlight.reset();
        return m_view.Hide();
    }
    const bool isNew = !m_highlight;
    if (isNew) Appear();
    if (std::exchange(m_place, (*open)->Location) != m_place || isNew)
        m_highlight->ActiveEffectForce(static_cast<int>(open - tabs.begin()));
}

void SectionTabs::Appear() {
    constexpr Seconds kArrowMoveTime{1}, kQuickArrowMoveTime{0.5};
    const auto tabs = m_view.Tabs();
    int offered = 0;
    for (BottomToggleView* const tab : tabs) {
        tab->SetActive(m_isOffered(tab->Location));
        offered += tab->Object().IsActiveSelf();
    }
    if (offered > 1) m_view.Show();  // a single section needs none
    RecalculateLayoutsAround(tabs.front()->Object());
    m_highlight = std::make_unique<UIButtonDynamicEffector>(tabs, *m_view.Arrow, nullptr, kArrowMoveTime,
                                                            kQuickArrowMoveTime);
}

/// The highlight is on its way there already.
void SectionTabs::GoTo(LocationType place) {
    if (m_screens->IsLocationActive(place)) return;
    m_place = place;
    m_screens->GoTo({place});
}

}  // namespace zarn::frame
