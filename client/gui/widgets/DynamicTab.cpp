/*
 * Draws the header of a tab and switches the content that belongs to it, at once or with a fade.
 * DynamicTabView keeps the selection and the sprites, and picks the background anew when either is
 * set, so the two may come in any order. DynamicTab finds its content by name and changes it
 * together with the header. For an unselected tab, isLeft tells on which side of the selected one
 * it stands.
 */
#include "client/gui/widgets/DynamicTabs.h"
#include "client/layout/UIHelper.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

const TemplateClass<DynamicTabView> kDynamicTabView;
const TemplateClass<DynamicTab> kDynamicTab;

}  // namespace

void DynamicTabSettings::DataParts(DataFields& data) {
    // The two short names fill whole groups of sprites, so they are read first and the single
    // names after them can still replace one. LastRight belongs to neither group.
    if (const auto all = data.Get<SpritePtr>("Selected")) SelectedLeft = SelectedMid = SelectedRight = *all;
    if (const auto all = data.Get<SpritePtr>("Unselected"))
        UnselectedMiddleLeft = UnselectedMiddleRight = UnselectedRight = *all;
    data("SelectedLeft", SelectedLeft);
    data("SelectedMid", SelectedMid);
    data("SelectedRight", SelectedRight);
    data("UnselectedMiddleLeft", UnselectedMiddleLeft);
    data("UnselectedMiddleRight", UnselectedMiddleRight);
    data("UnselectedRight", UnselectedRight);
    data("LastRight", LastRight);
}

void DynamicTabView::DataParts(DataFields& data) {
    data("SelectedColor", m_buttonIconSelectedColor);
    data("UnselectedColor", m_buttonIconUnselectedColor);
    data("IconSelectedSize", m_buttonIconSelectedSize);
    data("IconUnselectedSize", m_buttonIconUnselectedSize);
    data("IsSelectedTabHeaderBold", m_isSelectedTabHeaderBold);
}

void DynamicTabView::SetTabSelected(bool isSelected, bool isLeft) {
    m_isSelected = isSelected;
    m_isLeft = isLeft;
    ShowBackground();
    // A tab may have only a label, only an icon or neither.
    for (Graphic* graphic : {m_label.Get(), m_icon.Get()}) {
        if (graphic) graphic->Color = isSelected ? m_buttonIconSelectedColor : m_buttonIconUnselectedColor;
    }
    // Without the setting the label keeps the weight that it has, whether selected or not.
    if (auto* label = dynamic_cast<TextLabel*>(m_label.Get()); label && m_isSelectedTabHeaderBold)
        label->IsBold = isSelected;
    if (m_icon) RectOf(*m_icon).SetSize(isSelected ? m_buttonIconSelectedSize : m_buttonIconUnselectedSize);
    if (m_imageBackTabLight) m_imageBackTabLight->SetEnabled(isSelected);
}

void DynamicTabView::SetTabRect(Vector2 position, Vector2 size) const {
    UIHelper::Hang(RectOf(*this), {0, 1}, position);
    RectOf(*this).SetSizeDelta(size);
}

void DynamicTabView::SetTabSprite(SpritePtr selected, SpritePtr unselectedLeft, SpritePtr unselectedRight) {
    m_selectedSprite = std::move(selected);
    m_unselectedLeftSprite = std::move(unselectedLeft);
    m_unselectedRightSprite = std::move(unselectedRight);
    ShowBackground();
}

void DynamicTabView::ShowBackground() const {
    // With tab 2 selected, tabs 0 and 1 take the left sprite and tab 3 the right one.
    Live(Object().GetComponent<Image>())->Sprite = m_isSelected ? m_selectedSprite
                                                   : m_isLeft   ? m_unselectedLeftSprite
                                                                : m_unselectedRightSprite;
}

void DynamicTab::DataParts(DataFields& data) {
    data("Id", m_id);
    data("TabName", TabName);
    data("IsActive", IsTabActive);
    data("IsLastTab", IsLastTab);
    data("Content", m_contentName);
}

int DynamicTab::Id() const {
    // An id from the data wins. Otherwise it is the place among all the tabs, inactive ones
    // included, so the third tab has the id 2 even while the first is hidden.
    if (m_id) return *m_id;
    const std::vector<DynamicTab*> tabs = Live(FindAbove<DynamicTabLayout>(GetTransform()))->AllTabs();
    return static_cast<int>(std::ranges::find(tabs, this) - tabs.begin());
}

SceneObject* DynamicTab::TabContent() const {
    // A tab without a content name is allowed and has just a header. A name that leads to nothing
    // throws.
    if (m_contentName.empty()) return nullptr;
    if (SceneObject* content = FindAround(GetTransform(), m_contentName)) return content;
    throw InvalidOperationException("There is no content '" + m_contentName + "' for a tab");
}

void DynamicTab::SetTabSelected(bool isSelected, bool isLeft) const {
    TabView().SetTabSelected(isSelected, isLeft);
    SetTabSelected(isSelected);
}

void DynamicTab::SetTabSelected(bool isSelected) const {
    SceneObject* content = TabContent();
    if (!content) return;
    if (auto* group = content->GetComponent<CanvasGroup>(); group && isSelected)
        group->Alpha = 1;  // it may have faded before
    content->SetActive(isSelected);
}

Task<> DynamicTab::SetAnimatedTabSelectedAsync(bool isSelected, bool isLeft, Seconds fadeDuration,
                                               CancellationToken token) const {
    const SceneObject* content = TabContent();
    const Live group(content ? content->GetComponent<CanvasGroup>() : nullptr);
    if (content && !group) {
        HVLogger::Error(
            "DynamicTab.SetAnimatedTabSelectedAsync::The content has no CanvasGroup for the fade animation",
            {{CEParamNameS::SceneObjectName, content->Name}});
    }
    // With no content or no CanvasGroup there is nothing to fade, so the tab switches at once.
    if (!group) co_return SetTabSelected(isSelected, isLeft);

    // The tab may be destroyed during the fade, so this is checked before any member is used
    // again.
    const Live self(this);
    // Content that is already on keeps its present alpha as the start, and content that is off
    // starts from 0. At 0.4, for example, SetTabSelected raises it to 1, the line after the switch
    // puts it back to 0.4, and the fade goes on from there without a flash.
    const float alpha = content->IsActiveSelf() ? group->Alpha : 0;
    // Content that goes away must fade while it is still active, so it is switched off only after
    // this wait.
    if (!isSelected) co_await FadeTo(*group, 0, fadeDuration)->Ended(token, TweenCancel::KillQuietly);
    if (!self) co_return;
    SetTabSelected(isSelected, isLeft);
    if (!isSelected) co_return;
    group->Alpha = alpha;
    // Not waited for: the caller goes on as soon as the content is active, while it is still
    // fading in.
    TaskUtils::HVForget(FadeTo(*group, 1, fadeDuration)->Ended(token, TweenCancel::KillQuietly));
}

}  // namespace zarn
