/*
 * A button that darkens while it is pressed and raises Pressed on a click. The tint follows
 * pointer down, up and exit, while the event depends on the click alone.
 */
#pragma once
#include "platform/reactive/Event.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/Control.h"
#include "platform/ui/Image.h"
#include "platform/ui/TextLabel.h"

namespace zarn {

/// A plain button for the demo screen.
class DemoButton final : public Control,
                         public PointerDownHandler,
                         public PointerUpHandler,
                         public PointerExitHandler,
                         public PointerClickHandler {
 public:
    TYPE_NAME("DemoButton")
    Event<> Pressed;

    void SetCaption(std::string_view caption);
    /// A quiet button stands back behind others.
    void SetIsQuiet(bool isQuiet);
    void MakePlain();
    // Fields that the template leaves out change nothing.
    void DataParts(DataFields& data);

    void OnPointerDown(const PointerEvent&) override { Fade({0.7f, 0.7f, 0.7f}); }
    void OnPointerUp(const PointerEvent&) override { Fade({}); }
    // A finger that slides off gets no click here, but the tint has to go.
    void OnPointerExit(const PointerEvent&) override { Fade({}); }
    void OnPointerClick(const PointerEvent&) override {
        // The check guards only the event; the tint also shows on a button that cannot be used.
        if (CanBeUsed()) Pressed.RaiseGuarded("A handler of a button failed");
    }

 private:
    void Fade(const Color& tint) { Object().GetComponent<Image>()->CrossFade(tint, Seconds(0.08)); }
};

}  // namespace zarn
