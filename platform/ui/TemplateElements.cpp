#include "platform/math/Curve.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/graphics/ShineEffect.h"
#include "platform/ui/graphics/UiParticles.h"

// The elements that template files can use, and what they can set.

namespace zarn {
namespace {

void ReadGraphic(Graphic& graphic, DataFields& data) {
    data("Color", graphic.Color);
    data("TakesHits", graphic.TakesHits);
    data("Grey", graphic.Grey);
    if (const auto colors = data.Get<Gradient>("Gradient"))
        graphic.Gradient = {colors->Evaluate(0), colors->Evaluate(1)};
}

struct FontFiles {
    std::string Regular, Bold;

    void DataParts(DataFields& data) {
        data("Regular", Regular);
        data("Bold", Bold);
    }
};

void ReadControl(Control& control, DataFields& data) {
    data("Interactable", control.Interactable);
    const auto size = data.Get<float>("FontSize");
    if (!size) return;
    for (TextLabel* label : control.Object().GetComponentsInChildren<TextLabel>(Inactive::Include)) {
        label->FontSize = *size;
    }
}

const TemplateClass<RectTransform> kRectTransform(
    [](RectTransform& rect, DataFields& data) {
        const auto get = [&data](const char* name, Vector2 otherwise) {
            return data.Get<Vector2>(name).value_or(otherwise);
        };
        if (const auto margin = data.Get<float>("Margin")) rect.Fill(*margin);
        // How far from the left and the upper side of the parent, and how wide and high.
        if (const auto place = data.Get<Vector4>("Place")) {
            rect.SetAnchors({0, 1});
            rect.SetPivot({0, 1});
            rect.SetAnchoredPosition({place->x, -place->y});
            rect.SetSizeDelta({place->z, place->w});
        }
        if (const auto anchor = data.Get<Vector2>("Anchor")) rect.SetAnchors(*anchor);
        rect.SetAnchors(get("AnchorMin", rect.AnchorMin()), get("AnchorMax", rect.AnchorMax()));
        rect.SetPivot(get("Pivot", rect.Pivot()));
        rect.SetSizeDelta(get("Size", rect.SizeDelta()));
        rect.SetAnchoredPosition(get("Position", rect.AnchoredPosition()));
        rect.SetOffsets(get("OffsetMin", rect.OffsetMin()), get("OffsetMax", rect.OffsetMax()));
        if (const auto angles = data.Get<Vector3>("Rotation")) rect.SetLocalEulerAngles(*angles);
        if (const auto scale = data.Get<Vector3>("Scale")) rect.SetLocalScale(*scale);
    },
    "RectTransform");

const TemplateClass<Canvas> kCanvas([](Canvas& canvas, DataFields& data) {
    data("SortOrder", canvas.SortOrder);
    data("OverridesSorting", canvas.OverridesSorting);
    data("ReferenceSize", canvas.ReferenceSize);
    if (const auto match = data.Get<float>("MatchWidthOrHeight")) canvas.SetMatchWidthOrHeight(*match);
});
const TemplateClass<CanvasGroup> kCanvasGroup([](CanvasGroup& group, DataFields& data) {
    data("Alpha", group.Alpha);
    data("Interactable", group.Interactable);
    data("BlocksHits", group.BlocksHits);
    data("IgnoresParentGroups", group.IgnoresParentGroups);
});
const TemplateClass<RectMask> kRectMask([](RectMask& mask, DataFields& data) {
    data("SoftTop", mask.SoftTop);
    data("SoftBottom", mask.SoftBottom);
});

const TemplateClass<Image> kImage([](Image& image, DataFields& data) {
    ReadGraphic(image, data);
    data("Sprite", image.Sprite);
    data("Type", image.Type);
    data("PreservesAspect", image.PreservesAspect);
    data("Fill", image.Fill);
    data("FillAmount", image.FillAmount);
    data("FillsFromOtherEnd", image.FillsFromOtherEnd);
    data("CornerRadius", image.CornerRadius);
    data("NeedsSprite", image.NeedsSprite);
});
const TemplateClass<TextLabel> kTextLabel([](TextLabel& label, DataFields& data) {
    ReadGraphic(label, data);
    if (const auto text = data.Get<std::string>("Text")) label.SetText(*text);
    if (const auto files = data.Get<FontFiles>("Font"))
        label.Face = {&Font::Open(files->Regular), &Font::Open(files->Bold)};
    data("FontSize", label.FontSize);
    data("MinFontSize", label.MinFontSize);
    data("Shadow", label.Shadow);
    data("Outline", label.Outline);
    data("IsBold", label.IsBold);
    data("HasTags", label.HasTags);
    data("Wraps", label.Wraps);
    data("Align", label.Align);
    data("AlignVertical", label.AlignVertical);
});
const TemplateClass<ShineEffect> kShineEffect([](ShineEffect& shine, DataFields& data) {
    ReadGraphic(shine, data);
    data("Duration", shine.Duration);
    if (data.Get<bool>("Play").value_or(false)) shine.Play();
});

const TemplateClass<UiParticles> kUiParticles([](UiParticles& particles, DataFields& data) {
    ReadGraphic(particles, data);
});

const TemplateClass<Slider> kSlider([](Slider& slider, DataFields& data) {
    ReadControl(slider, data);
    data("MinValue", slider.MinValue);
    data("MaxValue", slider.MaxValue);
    data("HasWholeNumbers", slider.HasWholeNumbers);
    if (const auto value = data.Get<float>("Value")) slider.SetValue(*value);
});
const TemplateClass<Toggle> kToggle([](Toggle& toggle, DataFields& data) {
    ReadControl(toggle, data);
    if (const auto isOn = data.Get<bool>("IsOn")) toggle.SetIsOn(*isOn);
});
const TemplateClass<Dropdown> kDropdown([](Dropdown& dropdown, DataFields& data) {
    ReadControl(dropdown, data);
    data("ListSprite", dropdown.ListSprite);
    data("ChosenColor", dropdown.ChosenColor);
    if (auto options = data.Get<std::vector<std::string>>("Options"))
        dropdown.SetOptions(std::move(*options));
    if (const auto value = data.Get<int>("Value")) dropdown.SetValue(*value);
});
const TemplateClass<InputField> kInputField([](InputField& field, DataFields& data) {
    ReadControl(field, data);
    data("CharacterLimit", field.CharacterLimit);
    if (data.Get<bool>("HasManyLines").value_or(false)) field.AllowManyLines();
    data("EnterBreaksLine", field.EnterBreaksLine);
    if (const auto text = data.Get<std::string>("Text")) field.SetText(*text);
    const auto placeholder = data.Get<std::string>("Placeholder");
    if (placeholder && field.Placeholder()) field.Placeholder()->SetText(*placeholder);
});
const TemplateClass<ScrollView> kScrollView([](ScrollView& scroll, DataFields& data) {
    data("IsHorizontal", scroll.IsHorizontal);
    data("IsVertical", scroll.IsVertical);
    data("IsElastic", scroll.IsElastic);
});

}  // namespace
}  // namespace zarn
