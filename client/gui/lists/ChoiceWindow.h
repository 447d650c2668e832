#pragma once
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/windows/ManagedWindow.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {

/// One of the things in a window of choices.
class ChoiceItemView final : public UIElement {
 public:
    void Fill(std::string_view name, bool isSelected, std::function<void()> onPress);
    void SetName(std::string_view name) {
        Object().Name = name;
        m_name->SetText(name);
    }
    void SetSelected(bool isSelected) const { m_selected->SetActive(isSelected); }

 protected:
    void OnCreated() override;

 private:
    Part<TextLabel> m_name{this, "Name"};
    Part<SceneObject> m_selected{this, "Selected"};
    std::function<void()> m_onPress;
};

/// A window in which the player marks one of several names, and then accepts it. It is as high as it needs to
/// be. Its template uses "Widgets/ChoiceWindow", and may name another for the choices than "Widgets/Choice".
class ChoiceWindowView : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Title{this, "Title"};

    /// The number of the marked one; -1 where none is.
    Event<int> OnAccepted;
    /// The player has marked another one.
    Event<int> OnSelected;

    void SetChoices(const std::vector<std::string>& names, int selected);
    /// In the order of their names.
    const std::vector<Live<ChoiceItemView>>& Items() const { return m_items; }
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    void Select(int index);
    void Recalculate() const;

    Part<SceneObject> m_panel{this, "Panel"};
    Part<ScrollView> m_list{this, "List"};
    Part<UIButton> m_accept{this, "Accept"};
    std::string m_itemTemplate = "Widgets/Choice";
    float m_maxPanelHeight = 0;  // that of the template
    std::vector<Live<ChoiceItemView>> m_items;
    int m_selected = -1;
};

/// The same for languages. The layers of all such windows share the view that the settings bind; a test
/// without them calls `BindViewLoader<ChangeLanguageView>(Scene, "Widgets/LanguageWindow", UI::Root())`.
class ChangeLanguageView final : public ChoiceWindowView {
 public:
    /// An untouched window accepts the current one, also where that is not on the list.
    Event<const Ref<HolmvikLocale>&> OnAcceptButtonPressed;

    void SetLocales(List<Ref<HolmvikLocale>> locales, Ref<HolmvikLocale> current);

 protected:
    void OnCreated() override;

 private:
    List<Ref<HolmvikLocale>> m_locales;
    Ref<HolmvikLocale> m_current;
};

/// Null where there is none of that language.
Ref<HolmvikLocale> LocaleOf(const List<Ref<HolmvikLocale>>& locales, LocaleEngineEnum language);

/// How such windows behave.
WindowTraits TraitsOfChoice(LocationType location);

}  // namespace zarn
