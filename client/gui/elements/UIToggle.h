#pragma once
#include <vector>

#include "client/gui/elements/UIButton.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class UIToggleGroup;

/// A button that is on or off. It shows that by its part "ToggleMark", or else by the tint of its own
/// graphic.
class UIToggle : public UIButton {
 public:
    /// After the single press, whose handlers still see the old state.
    Event<UIToggle&, bool> OnToggleChanged;
    /// Setting this registers nothing.
    Live<UIToggleGroup> ToggleGroup;
    Color ToggleColor{1, 0, 0};
    Color ToggleOnColor, ToggleOffColor{0, 0, 0, 0};

    bool IsToggled() const { return m_isToggled; }
    /// At once, and nobody is told, not even the group.
    void SetIsToggled(bool value);
    void SetToggle(bool value, bool updateToggleGroup = true);

    void ResetSettings() override;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnCopied(const CopyMap& copies) override;
    void SinglePressInvoke() override;

 private:
    void ShowState(Seconds length) const;

    OptionalPart<SceneObject> m_toggle{this, "ToggleMark"};
    bool m_isToggled = false;
};

/// Keeps at most one of its toggles on. It begins with those below it.
class UIToggleGroup final : public Component {
 public:
    /// Whether all may be off.
    bool AllowSwitchOff = false;

    IReadOnlyReactiveProperty<UIToggle*>& SelectedToggle() {
        ForgetDestroyed();  // one that was never active goes without a word
        return m_selectedToggle;
    }
    const std::vector<Live<UIToggle>>& Toggles() const { return Members(); }
    bool Has(const UIToggle& toggle) const;

    void SetToggle(UIToggle& toggle, bool value);
    void SetToggleWithIndex(int index, bool value);
    void DeselectAll();

    void RegisterToggle(UIToggle& toggle);
    void UnregisterToggle(UIToggle& toggle);
    void ClearToggles();

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    friend class UIToggle;
    void ForgetDestroyed();
    std::vector<Live<UIToggle>>& Members() const;
    void SwitchOffAllBut(const UIToggle* kept);
    void LogError(const char* message) const;

    NotCopied<ReactiveProperty<UIToggle*>> m_selectedToggle;
    mutable NotCopied<std::optional<std::vector<Live<UIToggle>>>> m_toggles;
};

/// Colours the parts "Text" and "Icon" of the toggle on its object by its state.
class UIToggleEffector final : public Component {
 public:
    Color NormalColor, DisabledColor;

    void SetupToggleColors() const;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    void OnEnabled() override { SetupToggleColors(); }

 private:
    void OnToggleChanged(UIToggle&, bool) { SetupToggleColors(); }
};

using UIToggleTextColorSwitcher = UIToggleEffector;

/// Lets the phone vibrate when the plain Toggle on its object is switched on.
class UIToggleVibroHandler final : public Component {
 public:
    bool VibrationEnable = false;
    VibroEventType VibroType = VibroEventType::None;

    void Vibrate(bool value);
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
};

}  // namespace zarn
