#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "core/tasks/Period.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class Canvas;
class CanvasGroup;
class Tween;

ENUM(OrderedWindowAbstractAnimationType, Fade, Move, Both, None)

/// The base of the views of window layers. Its object has a canvas, as the styles "Window" and "Overlay" give
/// it.
class OrderedWindowAbstract : public UIElement {
 public:
    OrderedWindowAbstractAnimationType OpenAnimationType = OrderedWindowAbstractAnimationType::Both;
    OptionalPart<UIButton> CloseButton{this, "Close"};

    void Show() override;
    void Hide() override;
    zarn::Canvas& Canvas() const;
    void SetSortingOrder(int order) const;

    // These two cancel the animation that runs.
    void PrepareOpenAnimation();
    void PrepareCloseAnimation();
    Task<> OpenAnimationAsync(CancellationToken token);
    Task<> CloseAnimationAsync(CancellationToken token);

    void DataParts(DataFields& data);

 protected:
    virtual void ShowInternal() {}
    virtual void HideInternal() {}

 private:
    using AnimationType = OrderedWindowAbstractAnimationType;

    bool Fades() const;
    bool Moves() const;
    CanvasGroup& Group() const;
    Task<> Play(Tween& animation, CancellationToken token);

    NotCopied<Period> m_animation;
};

}  // namespace zarn
