#include "client/app/DemoButton.h"

#include "platform/ui/Look.h"

namespace zarn {

void DemoButton::Build(std::string_view caption, float fontSize, bool isQuiet) {
    Image& background = Object().AddComponent<Image>();
    background.Color = isQuiet ? Color{0.25f, 0.30f, 0.39f} : look::kAccent;
    background.CornerRadius = 8;

    SceneObject& object = SceneObject::Create("Caption", &GetTransform());
    RectOf(object).Fill();
    TextLabel& label = object.AddComponent<TextLabel>();
    label.SetText(caption);
    label.FontSize = fontSize;
    label.IsBold = true;
    label.Color = look::kText;
    label.Align = TextAlign::Center;
}

}  // namespace zarn
