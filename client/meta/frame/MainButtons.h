#pragma once
#include "client/app/shell/LocationType.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"

namespace zarn {
class Image;
}

namespace zarn::frame {

/// A button of a bar that stands for a place. The UIButton is on its own object. Its parts "Notifier" show
/// while there is news, and the parts "Icon" and "Text" fade while it is locked.
class UIMainLayoutButton : public UIElement {
 public:
    TYPE_NAME("UIMainLayoutButton")
    LocationType Location = LocationType::Any;
    Event<LocationType> OnCenterButtonClick;

    void SetButtonInteractive(bool isInteractive,
                              LocalizationStringIds hintOnNonInteractive = kNoTextId) const;
    void SetNotify(bool value) const;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override { Button().OnSinglePressEvent.Add(this, &UIMainLayoutButton::OnPress); }

 private:
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void OnPress() { OnCenterButtonClick.Raise(Location); }

    float m_interactiveAlpha = 1, m_notInteractiveAlpha = 0.5f;
};

}  // namespace zarn::frame
