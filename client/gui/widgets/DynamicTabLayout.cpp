/*
 * Places a row of tabs, gives them their sprites and keeps one of them selected. BuildTabs must
 * run first, and again when a tab is added or removed through IsTabActive; after that OnUpdate
 * places the tabs anew when the size changes. Selections by index end in SelectTabInternalAsync,
 * which switches the contents, sets the active tab and then raises TabChanged. An index counts all
 * the tabs, while widths and end sprites go by the active ones.
 */
#include "client/gui/elements/UIToggle.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/layout/UIHelper.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

constexpr int MINIMAL_MID_TAB_COUNT = 2;

const TemplateClass<DynamicTabLayout> kDynamicTabLayout;

}  // namespace

void DynamicTabLayout::DataParts(DataFields& data) {
    data("DefaultTab", m_defaultTab);
    data("IsLastTabSaved", m_isLastTabSaved);
    data("SlashDelta", m_slashDelta);
    data("EmptyTabWidth", m_emptyTabWidth);
    data("TabSettings", m_dynamicTabSettings);
    data("AdditionalTabSettings", m_additionalTabSettings);
    data("IsOneTabWindowPossible", m_isOneTabWindowPossible);
    data("OneTabDefaultBackgroundColor", m_oneTabDefaultBackgroundColor);
    data("OneTabBackgroundColor", m_oneTabBackGroundColor);
    data("IsContentFadeEnabled", m_isContentFadeEnabled);
    data("HideDuration", m_hideDuration);
    data("ShowDuration", m_showDuration);
}

std::vector<DynamicTab*> DynamicTabLayout::AllTabs() const {
    // Inactive tabs are included, so hiding one does not shift the indices of the others.
    return Object().GetComponentsInChildren<DynamicTab>(Inactive::Include);
}

std::vector<DynamicTab*> DynamicTabLayout::ActiveTabs() const {
    std::vector<DynamicTab*> tabs = AllTabs();
    std::erase_if(tabs, [](const DynamicTab* tab) { return !tab->IsTabActive; });
    return tabs;
}

UIToggleGroup& DynamicTabLayout::ToggleGroup() const { return *Live(Object().GetComponent<UIToggleGroup>()); }

void DynamicTabLayout::OnCreated() {
    for (int index = 0; const DynamicTab* tab : AllTabs()) {
        if (auto* button = tab->Object().GetComponent<UIButton>()) {
            // The index is captured by value and counts tabs without a button too, so that it fits
            // the list that SelectTabInternalAsync takes.
            button->OnSinglePressEvent.Add(this, [this, index] {
                // Compared with the wanted tab rather than the active one, so a second press
                // during a fade does not start it over.
                if (index != m_wantedTab) SelectTabOnlyByIndex(index);
            });
        }
        ++index;
    }
}

void DynamicTabLayout::OnUpdate() {
    // The size is empty until PlaceTabs has run once, so nothing is placed before the first
    // BuildTabs.
    if (m_builtSize && *m_builtSize != RectOf(*this).Size()) PlaceTabs();
}

void DynamicTabLayout::BuildTabs(bool selectDefaultTab,
                                 std::span<DynamicTab* const> tabsForAdditionalLayoutSettings) {
    const std::vector<DynamicTab*> tabs = ActiveTabs();
    for (const DynamicTab* tab : AllTabs()) tab->Object().SetActive(tab->IsTabActive);
    // This must come before PlaceTabs, which takes the delta off the tabs at both ends.
    if (std::ssize(tabs) <= MINIMAL_MID_TAB_COUNT) m_slashDelta = 0;
    PlaceTabs();

    for (DynamicTab* tab : tabs) {
        // The other set of sprites needs both the setting in the data and the tab in the caller's
        // list.
        const bool isAdditional =
            m_additionalTabSettings && std::ranges::count(tabsForAdditionalLayoutSettings, tab) > 0;
        const DynamicTabSettings& sprites = isAdditional ? *m_additionalTabSettings : m_dynamicTabSettings;
        // A single tab is both first and last, and the test for the first gives it SelectedLeft.
        if (tab == tabs.front() || tab == tabs.back()) {
            tab->TabView().SetTabSprite(tab == tabs.front() ? sprites.SelectedLeft : sprites.SelectedRight,
                                        sprites.UnselectedMiddleLeft, sprites.UnselectedMiddleRight);
        } else {
            tab->TabView().SetTabSprite(sprites.SelectedMid, sprites.UnselectedMiddleLeft,
                                        sprites.UnselectedRight);
        }
    }
    if (m_emptyTab) m_emptyTab->Sprite = m_dynamicTabSettings.LastRight;
    if (selectDefaultTab) SelectTab(m_defaultTab, false);
    // Comes last because it may hide tabs that were made active above. No tab at all counts like
    // one.
    if (m_isOneTabWindowPossible) OneTabWindowSetUp(tabs.size() < 2);
}

void DynamicTabLayout::PlaceTabs() {
    // Remembers the size that the tabs are placed for, which OnUpdate compares with the present
    // one.
    const Vector2 size = m_builtSize.emplace(RectOf(*this).Size());
    const std::vector<DynamicTab*> tabs = ActiveTabs();
    float x = 0;
    for (const DynamicTab* tab : tabs) {
        const bool isAtAnEnd = tab == tabs.front() || tab == tabs.back();
        // With a width of 1000, an empty tab of 100, three tabs and a delta of 20, each share is
        // 300. The tabs are 280, 300 and 280 wide and start at 0, 280 and 580. With no tabs the
        // loop does not run, so nothing is divided by zero.
        const float width =
            (size.x - m_emptyTabWidth) / static_cast<float>(tabs.size()) - (isAtAnEnd ? m_slashDelta : 0);
        tab->TabView().SetTabRect({std::exchange(x, x + width), 0}, {width, size.y});
    }
    if (!m_emptyTab) return;
    UIHelper::Hang(RectOf(*m_emptyTab), {0, 1}, {size.x - m_emptyTabWidth, 0});
    RectOf(*m_emptyTab).SetSizeDelta({m_emptyTabWidth, size.y});
}

void DynamicTabLayout::OneTabWindowSetUp(bool isShownOneTab) const {
    for (Image* image : {m_emptyTab.Get(), m_oneTabBackgroundImage.Get()}) {
        if (image) image->SetEnabled(!isShownOneTab);
    }
    if (m_oneTabPanelBackgroundImage)
        m_oneTabPanelBackgroundImage->Color =
            isShownOneTab ? m_oneTabBackGroundColor : m_oneTabDefaultBackgroundColor;
    if (m_oneTabWindowHeader) m_oneTabWindowHeader->SetActive(isShownOneTab);
    if (!isShownOneTab) return;
    for (const DynamicTab* tab : ActiveTabs()) tab->Object().SetActive(false);
}

void DynamicTabLayout::SetTabActive(int tabId, bool isActive, bool selectDefaultTab) {
    const std::vector<DynamicTab*> tabs = AllTabs();
    // Searched by id, which the data may set, so it need not be the index that SelectTab takes.
    const auto tab = std::ranges::find(tabs, tabId, &DynamicTab::Id);
    if (tab == tabs.end()) throw InvalidOperationException(fmt::format("No tab has the id {}", tabId));
    (*tab)->IsTabActive = isActive;
    BuildTabs(selectDefaultTab);
}

void DynamicTabLayout::SelectTab(int index, bool withAnimation) {
    // An empty optional says that no toggle is meant. A null toggle is something else, and is
    // logged at the end.
    TaskUtils::HVForget(SelectTabInternalAsync(index, withAnimation, std::nullopt));
}

void DynamicTabLayout::SelectTab(int index, UIToggle* uiToggle, bool withAnimation) {
    // Live lets the coroutine notice after the fades that the toggle is gone.
    TaskUtils::HVForget(SelectTabInternalAsync(index, withAnimation, Live(uiToggle)));
}

void DynamicTabLayout::ResetSelectedTab() {
    // No tab has the index -1, so the next press on any of them selects it, even the one that was
    // selected last. The contents are left as they are.
    m_wantedTab = -1;
    m_activeTab.SetValue(nullptr);
}

Task<> DynamicTabLayout::SelectTabInternalAsync(int index, bool withAnimation,
                                                std::optional<Live<UIToggle>> toggle) {
    const std::vector<DynamicTab*> tabs = AllTabs();
    // Checked before anything is changed, so a wrong index leaves the present selection and its
    // fade alone.
    if (index < 0 || index >= std::ssize(tabs)) {
        co_return HVLogger::Error(
            "DynamicTabLayout.SelectTabInternalAsync::Index of selected tab is out of range",
            {{CEParamNameS::SceneObjectName, Object().Name}});
    }
    const CancellationToken token = m_fade.BeginAnew();
    // Set before the first wait, so that the button handlers know the new choice while the fade
    // still runs.
    m_wantedTab = index;

    if (m_isContentFadeEnabled && withAnimation) {
        // The others fade out together, and the chosen tab waits for all of them. With index 2 of
        // four tabs, 0 and 1 are told that they are on the left, and 3 that it is not.
        std::vector<Task<>> fades;
        for (int i = 0; i < std::ssize(tabs); ++i) {
            if (i != index)
                fades.push_back(
                    tabs[i]->SetAnimatedTabSelectedAsync(false, i < index, m_hideDuration, token));
        }
        co_await WhenAll(std::move(fades));
        // A newer selection may have begun during the wait. Going on would show this tab's content
        // as well.
        if (token.IsCancellationRequested()) co_return;
        co_await tabs[index]->SetAnimatedTabSelectedAsync(true, false, m_showDuration, token);
    } else {
        // The chosen tab comes after the others, so content that two tabs share ends up switched
        // on.
        for (int i = 0; i < std::ssize(tabs); ++i) {
            if (i != index) tabs[i]->SetTabSelected(false, i < index);
        }
        tabs[index]->SetTabSelected(true, false);
    }

    // Set only once the contents have been switched, so whoever follows the active tab finds the
    // new one in place.
    m_activeTab.SetValue(tabs[index]);
    // The event is held back while no toggle of the group is on, though the active tab has
    // changed.
    if (std::ranges::any_of(ToggleGroup().Toggles(),
                            [](const Live<UIToggle>& one) { return one && one->IsToggled(); }))
        TabChanged.Raise(*tabs[index]);
    // The saved tab takes the place of the default, so the next BuildTabs that selects the default
    // comes back to it.
    if (m_isLastTabSaved) m_defaultTab = index;
    if (!toggle) co_return;
    *toggle ? ToggleGroup().SetToggle(**toggle, true)
            : HVLogger::Error("DynamicTabLayout.SelectTabInternalAsync::UIToggle == null");
}

}  // namespace zarn
