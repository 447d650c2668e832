#include "client/battle/hud/GUIBattleTutorialWidget.h"

#include "client/app/utils/EntityUtils.h"
#include "client/battle/hud/Notices.h"
#include "client/battle/hud/UIBattle.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/UICollectionScroller.h"
#include "core/text/CompositeFormat.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {
const TemplateClass<GUIBattleTutorialWidget> kTutorialWidget;
}

GUIBattleTutorialWidget* GUIBattleTutorialWidget::Find(std::string_view name) {
    for (auto* const widget : UI::Root().Object().GetComponentsInChildren<GUIBattleTutorialWidget>()) {
        if (std::ranges::count(widget->Names, name) > 0) return widget;
    }
    return nullptr;
}

GUIBattleTutorialWidget& GUIBattleTutorialWidget::Of(const Component& control) {
    return *Live(control.Object().GetComponent<GUIBattleTutorialWidget>());
}

void GUIBattleTutorialWidget::DataParts(DataFields& data) {
    data("Names", Names);
    data("FollowsSwitcher", m_enableUISwitcherControl);
    if (!Names.empty()) m_pattern = Names.front();
}

void GUIBattleTutorialWidget::OnCreated() {
    if (m_enableUISwitcherControl)
        UISwitcher().ValuesChanged.Add(this, [this](const GUIBattleSwitcher&) { UpdateVisibility(); });
}

void GUIBattleTutorialWidget::OnEnabled() {
    if (m_enableUISwitcherControl) UpdateVisibility();
    if (m_notVisible) Object().SetActive(false);
}

void GUIBattleTutorialWidget::NameAfter(int prototypeId) {
    Names.at(0) = FormatWith(m_pattern, EntityUtils::NormalizePrototypeId(prototypeId));
    UpdateVisibility();
    Object().SetActive(!m_notVisible);
}

void GUIBattleTutorialWidget::UpdateVisibility() {
    m_notVisible =
        std::ranges::any_of(Names, [](const std::string& name) { return !UISwitcher().GetVisible(name); });
    UpdateInteractable();
    auto* const button = Object().GetComponent<UIButton>();
    if (!button) return;
    button->SetInteractive(!m_nonInteractable);
    // A button that tells of every press explains the lock itself.
    button->HintEnable = m_nonInteractable && m_hintStringId > 0 && !button->InvokeNotInteractive;
    if (button->HintEnable) button->HintStringId = static_cast<LocalizationStringIds>(m_hintStringId);
}

void GUIBattleTutorialWidget::UpdateInteractable() {
    std::optional<int> hint;
    for (const std::string& name : Names) {
        if (!hint) hint = UISwitcher().GetNotInteractable(name);
    }
    m_nonInteractable = hint.has_value();
    if (hint) m_hintStringId = *hint;
}

bool GUIBattleTutorialWidget::ExplainLock() const {
    if (m_nonInteractable && m_hintStringId > 0) ShowHint(m_hintStringId);
    return m_nonInteractable;
}

void GUIBattleTutorialWidget::TryScrollToCenter() const {
    auto* const list = FindAbove<ScrollView>(GetTransform());
    if (list)
        UICollectionScroller::ScrollTo(*list, RectOf(*this),
                                       {list->IsHorizontal ? UICollectionScroller::Axis::Horizontal
                                                           : UICollectionScroller::Axis::Vertical});
}

}  // namespace zarn::view
