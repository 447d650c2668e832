/*
 * Gives the button its looks, either from the fields of a template or built in code by MakePlain.
 */
#include "client/demo/DemoButton.h"

#include "platform/scene/TemplateFile.h"
#include "platform/ui/Look.h"

namespace zarn {
namespace {

const TemplateClass<DemoButton> kDemoButton;

}  // namespace

// The label is looked for among inactive children too, so a hidden caption can be set.
void DemoButton::SetCaption(std::string_view caption) {
    Object().GetComponentInChildren<TextLabel>(Inactive::Include)->SetText(caption);
}

void DemoButton::SetIsQuiet(bool isQuiet) {
    Object().GetComponent<Image>()->Color = isQuiet ? Color{0.25f, 0.30f, 0.39f} : look::kAccent;
}

// The image has to be added before SetIsQuiet, which colours it. The caption starts as the
// object's name.
void DemoButton::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, look::kRowHeight});
    Object().AddComponent<Image>().CornerRadius = 8;
    SetIsQuiet(false);
    TextLabel& caption = look::AddText(GetTransform(), "Caption", Object().Name);
    caption.FontSize = 20;
    caption.IsBold = true;
    caption.Align = TextAlign::Center;
}

void DemoButton::DataParts(DataFields& data) {
    if (const auto caption = data.Get<std::string>("Caption")) SetCaption(*caption);
    if (const auto isQuiet = data.Get<bool>("IsQuiet")) SetIsQuiet(*isQuiet);
}

}  // namespace zarn
