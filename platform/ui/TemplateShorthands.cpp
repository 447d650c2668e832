#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Image.h"

// What template files say directly of an element: where it is, and what it shows.
namespace zarn {
namespace {

/// What a file says of one direction: the distances to the parent's two sides, and the length between them.
struct Extent {
    std::optional<float> Before, After, Length, FromMiddle;
};

void Place(RectTransform& rect, int axis, Extent extent) {
    Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), pivot = rect.Pivot();
    Vector2 position = rect.AnchoredPosition(), size = rect.SizeDelta();
    const auto hang = [&](float anchor, float distance) {
        min[axis] = max[axis] = pivot[axis] = anchor;
        position[axis] = distance;
        size[axis] = rect.Size()[axis];
    };
    // What stretches with its parent goes on doing so when only one of its sides is moved.
    if (min[axis] == 0 && max[axis] == 1 && !extent.Length &&
        extent.Before.has_value() != extent.After.has_value()) {
        extent.Before = extent.Before.value_or(rect.OffsetMin()[axis]);
        extent.After = extent.After.value_or(-rect.OffsetMax()[axis]);
    }
    if (extent.Before && extent.After) {
        min[axis] = 0;
        max[axis] = 1;
        size[axis] = -(*extent.Before + *extent.After);
        position[axis] = *extent.Before + size[axis] * pivot[axis];
    } else if (extent.Before) {
        hang(0, *extent.Before);
    } else if (extent.After) {
        hang(1, -*extent.After);
    } else if (extent.FromMiddle || (extent.Length && min[axis] != max[axis])) {
        hang(0.5f, extent.FromMiddle.value_or(0));
    }
    if (extent.Length) size[axis] = *extent.Length;
    rect.SetAnchors(min, max);
    rect.SetPivot(pivot);
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition(position);
}

const TemplateShorthand kPlace([](SceneObject& object, DataFields& data) {
    auto* rect = dynamic_cast<RectTransform*>(&object.GetTransform());
    if (!rect) return;
    const auto margin = data.Get<float>("Margin");
    const auto size = data.Get<float>("Size");
    Extent across{margin, margin, size}, up = across;
    data("Left", across.Before);
    data("Right", across.After);
    data("Width", across.Length);
    data("X", across.FromMiddle);
    data("Bottom", up.Before);
    data("Top", up.After);
    data("Height", up.Length);
    data("Y", up.FromMiddle);
    Place(*rect, 0, across);
    Place(*rect, 1, up);
});

const TemplateShorthand kLook([](SceneObject& object, DataFields& data) {
    if (const auto sprite = data.Get<std::shared_ptr<const Sprite>>("Sprite")) {
        Image* image = object.GetComponent<Image>();
        (image ? *image : object.AddComponent<Image>()).Sprite = *sprite;
    }
    if (const auto color = data.Get<Color>("Color")) {
        Graphic* graphic = object.GetComponent<Graphic>();
        (graphic ? *graphic : object.AddComponent<Image>()).Color = *color;
    }
});

}  // namespace
}  // namespace zarn
