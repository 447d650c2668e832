#pragma once

#include "client/gui/elements/UIElement.h"
#include "platform/ui/PointerEvents.h"

namespace zarn::view {

/// Where the finger that aims is lifted to call it off. It stands beside a UIToggle, which is on meanwhile.
class UIBattleCancelToggle final : public UIElement, public PointerEnterHandler, public PointerExitHandler {
 public:
    bool IsOn() const;
    void Show() override;

    void OnPointerEnter(const PointerEvent&) override { SetOn(true); }
    void OnPointerExit(const PointerEvent&) override { SetOn(false); }

 private:
    void OnCreated() override;
    void SetOn(bool isOn) const;
};

}  // namespace zarn::view
