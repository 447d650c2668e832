/*
 * Lets the player mark one name in a list and accept it. SetChoices fills the items and fits the
 * panel to them, a press on an item goes through Select, and the accept button reports the number
 * marked at that moment. The language window builds on this by turning the number back into a
 * locale.
 */
#include "client/gui/lists/ChoiceWindow.h"

#include "client/gui/lists/FillRow.h"
#include "client/layout/ManualLayout.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<ChoiceItemView> kChoiceItemView;
const TemplateClass<ChoiceWindowView> kChoiceWindowView;
const TemplateClass<ChangeLanguageView> kChangeLanguageView;

}  // namespace

void ChoiceItemView::OnCreated() {
    // Subscribed once, and looks up m_onPress at each press, so filling an item again replaces its
    // action instead of adding another.
    Object().GetComponent<UIButton>()->OnSinglePressEvent.Add(this, [this] { HVSafeInvoke(m_onPress); });
}

void ChoiceItemView::Fill(std::string_view name, bool isSelected, std::function<void()> onPress) {
    SetName(name);
    SetSelected(isSelected);
    m_onPress = std::move(onPress);
}

void ChoiceWindowView::OnCreated() {
    // Has to be read before Recalculate first shrinks the panel.
    m_maxPanelHeight = RectOf(*m_panel).Size().y;
    m_accept->OnSinglePressEvent.Add(this, [this] { OnAccepted.Raise(m_selected); });
}

void ChoiceWindowView::DataParts(DataFields& data) {
    OrderedWindowAbstract::DataParts(data);
    data("Item", m_itemTemplate);
}

void ChoiceWindowView::SetChoices(const std::vector<std::string>& names, int selected) {
    m_selected = selected;
    int index = 0;
    FillRow(m_itemTemplate, names, m_items, m_list->Content(),
            [&](const std::string& name, ChoiceItemView& item) {
                // The press action takes its own copy of the index, as the counter moves on and is
                // gone when SetChoices returns.
                item.Fill(name, index == selected, [this, index] { Select(index); });
                ++index;
            });
    Recalculate();
}

void ChoiceWindowView::Select(int index) {
    // Unmarking comes first, so that an item pressed twice stays marked.
    if (m_selected >= 0) m_items[m_selected]->SetSelected(false);
    m_selected = index;
    m_items[index]->SetSelected(true);
    OnSelected.Raise(index);
}

void ChoiceWindowView::Recalculate() const {
    LayoutOf(m_list->Content().Object())->Recalculate();
    m_list->SetScrolled(Vector2(0));
    RectTransform& panel = RectOf(*m_panel);
    // What the panel needs besides the list. With a panel of 800, a viewport of 500 and a content
    // of 320, it is 300, and the panel shrinks to 620. Longer lists stop at the template's height
    // and scroll.
    const float around = panel.Size().y - m_list->Viewport().Size().y;
    panel.SetSize({panel.Size().x, std::min(around + m_list->Content().Size().y, m_maxPanelHeight)});
}

void ChangeLanguageView::OnCreated() {
    ChoiceWindowView::OnCreated();
    OnAccepted.Add(
        this, [this](int index) { OnAcceptButtonPressed.Raise(index < 0 ? m_current : m_locales[index]); });
}

void ChangeLanguageView::SetLocales(List<Ref<HolmvikLocale>> locales, Ref<HolmvikLocale> current) {
    m_locales = std::move(locales);
    m_current = std::move(current);
    std::vector<std::string> names;
    int selected = -1;
    for (const Ref<HolmvikLocale>& locale : m_locales) {
        // The size before the name is added is this locale's index. Without a match it stays -1,
        // and accepting then gives m_current.
        if (m_current && locale->Language == m_current->Language) selected = static_cast<int>(names.size());
        names.push_back(locale->Name.Str());
    }
    SetChoices(names, selected);
}

Ref<HolmvikLocale> LocaleOf(const List<Ref<HolmvikLocale>>& locales, LocaleEngineEnum language) {
    for (const Ref<HolmvikLocale>& locale : locales) {
        if (locale->Language == language) return locale;
    }
    return nullptr;
}

WindowTraits TraitsOfChoice(LocationType location) {
    return {.Location = location,
            .Depth = GUIManagedWindowDepth::ImportantWindow,
            .CanBeDiscarded = true,
            .DeactivateOtherWindows = true,
            .BlurBackground = true};
}

}  // namespace zarn
