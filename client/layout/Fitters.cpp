/*
 * Layouts that size an element on request: one scales it to its parent, the other two fit its size
 * to a text. Each reads its settings in DataParts and applies them in Recalculate, which measures,
 * limits the result and writes it to the element's own rectangle.
 */
#include "client/layout/Fitters.h"

#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

const TemplateClass<ManualScaleFitter> kManualScaleFitter;
const TemplateClass<ManualTextFitter> kManualTextFitter;
const TemplateClass<ManualTextHorizontalFitter> kManualTextHorizontalFitter;

/// Nothing for a text of blanks.
Vector2 SizeOfText(const SceneObject& object) {
    // A label on the object itself goes before one in its children, where inactive ones count too.
    const TextLabel* label = object.GetComponent<TextLabel>();
    if (!label) label = object.GetComponentInChildren<TextLabel>(Inactive::Include);
    if (!label || Trim(label->GetText()).empty()) return Vector2(0);
    return {label->PreferredWidth(), label->PreferredHeight()};
}

}  // namespace

void ManualScaleFitter::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    data("SaveAspect", SaveAspect);
}

void ManualScaleFitter::Recalculate() {
    RecalculateSubLayouts();
    // A size of zero would be divided by below.
    if (!Own().Parent() || Own().Size().x == 0 || Own().Size().y == 0) return;
    Vector2 scale = RectOf(Own().Parent()->Object()).Size() / Own().Size();
    // With a parent of 200 by 100 and an own size of 100 by 100 the scale is 2 and 1. Keeping the
    // aspect takes 1 for both, so nothing sticks out.
    if (SaveAspect) scale = Vector2(std::min(scale.x, scale.y));
    Own().SetLocalScale({scale, 0});
}

void ManualTextFitter::ExtraWrappingContent::DataParts(DataFields& data) {
    data("Name", Name);
    data("ExtraPadding", ExtraPadding);
}

void ManualTextFitter::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    data("WrapMode", Wrap);
    data("MinWidth", MinWidth);
    data("MinHeight", MinHeight);
    data("ExtraWrappingContent", Extras);
    data("Paddings", Paddings);
    data("RecalculateSubLayouts", RecalculatesSubLayouts);
}

Vector2 ManualTextFitter::SizeOfExtras() const {
    Vector2 size{0};
    for (const ExtraWrappingContent& extra : Extras) {
        const SceneObject* object = FindAround(Own(), extra.Name);
        // Missing or inactive extras take no room, nor does their padding.
        if (object && object->IsActiveSelf()) size += RectOf(*object).SizeDelta() + extra.ExtraPadding;
    }
    return size;
}

void ManualTextFitter::Recalculate() {
    const Vector2 text = SizeOfText(Object());
    if (RecalculatesSubLayouts) RecalculateSubLayouts();
    // The minimum applies to the text alone, the maximum to the whole. A text 80 wide with
    // MinWidth 100, extras of 24 and padding of 10 needs 134, which MaxWidth 120 cuts to 120. A
    // maximum of 0 means no limit.
    Vector2 needed = glm::max(text, Vector2(MinWidth, MinHeight)) + SizeOfExtras() + Paddings;
    if (MaxWidth != 0) needed.x = std::min(needed.x, MaxWidth);
    if (MaxHeight != 0) needed.y = std::min(needed.y, MaxHeight);
    // Vertical keeps the present width and Horizontal the present height.
    Own().SetSizeDelta({Wrap == WrapMode::Vertical ? Own().SizeDelta().x : needed.x,
                        Wrap == WrapMode::Horizontal ? Own().SizeDelta().y : needed.y});
}

void ManualTextHorizontalFitter::DataParts(DataFields& data) {
    AbstractManualLayout::DataParts(data);
    data("MinWidth", MinWidth);
    data("UseMaxWidth", UseMaxWidth);
    data("MaxTextWidth", MaxTextWidth);
    // With a minimum of 50 and a maximum of 40, a text of 45 would get 50 but a longer one of 60
    // just 40.
    if (UseMaxWidth && MaxTextWidth < MinWidth) throw FormatException("MaxTextWidth is less than MinWidth");
}

void ManualTextHorizontalFitter::Recalculate() {
    RecalculateSubLayouts();
    const float text = SizeOfText(Object()).x;
    // With a minimum of 50 and a maximum of 200, texts of 30, 120 and 300 get 50, 120 and 200.
    // Without UseMaxWidth the last keeps its 300.
    const float width = text < MinWidth ? MinWidth : UseMaxWidth ? std::min(text, MaxTextWidth) : text;
    Own().SetSizeDelta({width, Own().SizeDelta().y});
}

}  // namespace zarn
