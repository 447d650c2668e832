#pragma once
#include "platform/motion/Tweens.h"
#include "platform/motion/ValueTween.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/graphics/Graphic.h"

// The ready-made tweens of elements. Other values of theirs move with TweenValue.

namespace zarn {

Ref<Tween> FadeTo(CanvasGroup& group, float alpha, Seconds duration, TweenSettings settings = {});
/// Leaves the rest of the colour alone.
Ref<Tween> FadeTo(Graphic& graphic, float alpha, Seconds duration, TweenSettings settings = {});

Ref<Tween> MoveAnchoredTo(RectTransform& rect, Vector2 end, Seconds duration, TweenSettings settings = {});
Ref<Tween> MoveAnchoredTo(RectTransform& rect, Axis axis, float end, Seconds duration,
                          TweenSettings settings = {});
Ref<Tween> MoveAnchoredBy(RectTransform& rect, Vector2 offset, Seconds duration, TweenSettings settings = {});
/// Changes the SizeDelta.
Ref<Tween> ResizeTo(RectTransform& rect, Vector2 end, Seconds duration, TweenSettings settings = {});

}  // namespace zarn
