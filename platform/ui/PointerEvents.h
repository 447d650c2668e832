#pragma once
#include "platform/input/UserInput.h"
#include "platform/math/Math.h"

namespace zarn {

struct PointerEvent {
    int PointerId = -1;
    Vector2 Position{0}, Delta{0}, PressPosition{0};  // in pixels of the screen
    Vector2 Scroll{0};
    /// The pointer is dragging something: what it pressed before must not take its release for a press.
    bool IsDragging = false;
    /// It has gone without a release: what it pressed must not take that for one.
    bool IsLost = false;
};

// A component derives from the interfaces of the events that it takes. An event goes to the topmost element
// under the pointer, or to the nearest one above it in the tree that takes events of its kind. A release goes
// to the element that was pressed, drags to the one that was there when they began.

#define POINTER_HANDLER(Name, Method)                 \
    class Name {                                      \
     public:                                          \
        virtual void Method(const PointerEvent&) = 0; \
                                                      \
     protected:                                       \
        ~Name() = default;                            \
    }

POINTER_HANDLER(PointerDownHandler, OnPointerDown);
POINTER_HANDLER(PointerUpHandler, OnPointerUp);
POINTER_HANDLER(PointerEnterHandler, OnPointerEnter);
POINTER_HANDLER(PointerExitHandler, OnPointerExit);
/// Pressed and released on the same element without dragging.
POINTER_HANDLER(PointerClickHandler, OnPointerClick);
POINTER_HANDLER(BeginDragHandler, OnBeginDrag);
POINTER_HANDLER(DragHandler, OnDrag);
POINTER_HANDLER(EndDragHandler, OnEndDrag);
POINTER_HANDLER(ScrollHandler, OnScroll);

#undef POINTER_HANDLER

/// Takes what is typed while its object has the focus.
class KeyboardHandler {
 public:
    virtual void OnFocusChanged(bool hasFocus) = 0;
    virtual void OnTyped(std::string_view text) = 0;
    virtual void OnKey(Key key) = 0;

 protected:
    ~KeyboardHandler() = default;
};

}  // namespace zarn
