/*
 * Starts tweens of the alpha, position and size of user interface elements. Each function pairs a
 * way to read the value with one to write it and passes both on with the end value, duration and
 * settings.
 */
#include "platform/ui/UiTweens.h"

namespace zarn {
namespace {

Vector2 PositionOf(SceneObject& object) { return RectOf(object).AnchoredPosition(); }
void SetPosition(SceneObject& object, Vector2 position) { RectOf(object).SetAnchoredPosition(position); }

}  // namespace

Ref<Tween> FadeTo(CanvasGroup& group, float alpha, Seconds duration, TweenSettings settings) {
    return TweenValue(group, &CanvasGroup::Alpha, alpha, duration, std::move(settings));
}

Ref<Tween> FadeTo(Graphic& graphic, float alpha, Seconds duration, TweenSettings settings) {
    // Reads and writes only the alpha, so the rest of the colour can change while the fade runs.
    return TweenValue(
        graphic, [](Graphic& object) { return object.Color.A; },
        [](Graphic& object, float value) { object.Color.A = value; }, alpha, duration, std::move(settings));
}

Ref<Tween> MoveAnchoredTo(RectTransform& rect, Vector2 end, Seconds duration, TweenSettings settings) {
    // The tween belongs to the object, and the two helpers look up its rectangle at each access.
    return TweenValue(rect.Object(), PositionOf, SetPosition, end, duration, std::move(settings));
}

Ref<Tween> MoveAnchoredTo(RectTransform& rect, Axis axis, float end, Seconds duration,
                          TweenSettings settings) {
    // Takes the end of one coordinate only, the one that `axis` selects.
    return TweenCoordinate(rect.Object(), PositionOf, SetPosition, axis, end, duration, std::move(settings));
}

Ref<Tween> MoveAnchoredBy(RectTransform& rect, Vector2 offset, Seconds duration, TweenSettings settings) {
    // Takes a distance, where the functions above take a destination.
    return TweenBy(rect.Object(), PositionOf, SetPosition, offset, duration, std::move(settings));
}

Ref<Tween> ResizeTo(RectTransform& rect, Vector2 end, Seconds duration, TweenSettings settings) {
    // `end` is a size delta, as SetSizeDelta takes it, and not the size that Size returns.
    return TweenValue(
        rect.Object(), [](SceneObject& object) { return RectOf(object).SizeDelta(); },
        [](SceneObject& object, Vector2 size) { RectOf(object).SetSizeDelta(size); }, end, duration,
        std::move(settings));
}

}  // namespace zarn
