#pragma once
#include "platform/reactive/Event.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/PointerEvents.h"

namespace zarn {

/// What sliders, toggles, dropdowns and input fields have in common.
class Control : public Component {
 public:
    bool Interactable = true;
    /// Neither the widget nor a group around it is locked.
    bool CanBeUsed() const { return Interactable && CanvasGroup::IsInteractable(GetTransform()); }
};

}  // namespace zarn
