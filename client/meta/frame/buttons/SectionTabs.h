#pragma once
#include "client/meta/frame/buttons/BottomTabs.h"

namespace zarn {
class ScreenDispatcher;
}

namespace zarn::frame {

/// A row of tabs, each with the place of a section. Its part "TabArrow" points at that of the open one.
class SectionTabsView : public UIElement {
 public:
    Part<RectTransform> Arrow{this, "TabArrow"};

    std::vector<BottomToggleView*> Tabs() const {
        return Object().GetComponentsInChildren<BottomToggleView>(Inactive::Include);
    }
};

/// Leads from one section to the others by their tabs, which are there as long as one of them is open.
class SectionTabs final : public DisposableWithCts {
 public:
    /// Whether there is that section for the player; asked whenever the tabs appear.
    using Condition = std::function<bool(LocationType)>;

    SectionTabs(SectionTabsView& view, std::shared_ptr<ScreenDispatcher> screens, Condition isOffered);

 private:
    void FollowSection();
    void Appear();
    void GoTo(LocationType place);

    SectionTabsView& m_view;
    const std::shared_ptr<ScreenDispatcher> m_screens;
    const Condition m_isOffered;
    std::unique_ptr<UIButtonDynamicEffector> m_highlight;  // while the tabs are there
    LocationType m_place{};                                // whose tab is highlighted
};

}  // namespace zarn::frame
