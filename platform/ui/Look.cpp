#include "platform/ui/Look.h"

#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

Image& look::AddBox(Transform& parent, std::string name, const Color& color, float radius) {
    Image& image = SceneObject::Create(std::move(name), &parent).AddComponent<Image>();
    image.Color = color;
    image.CornerRadius = radius;
    return image;
}

TextLabel& look::AddText(Transform& parent, std::string name, std::string_view text, float margin) {
    TextLabel& label = SceneObject::Create(std::move(name), &parent).AddComponent<TextLabel>();
    RectOf(label).SetAnchors({0, 0}, {1, 1});
    RectOf(label).SetOffsets({margin, 0}, {-margin, 0});
    label.SetText(text);
    label.FontSize = kTextSize;
    label.Color = kText;
    return label;
}

}  // namespace zarn
