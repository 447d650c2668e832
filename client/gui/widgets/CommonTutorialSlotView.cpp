#include "client/gui/widgets/CommonTutorialSlotView.h"

#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn {
namespace {

const TemplateClass<CommonTutorialSlotView> kCommonTutorialSlotView;

}  // namespace

void CornerFrameData::DataParts(DataFields& data) {
    data("Corner", CornerEdge);
    data("Moves", CornerMoveDirection);
}

int CommonTutorialSlotView::SortingOrder() const {
    const auto* canvas = FindAbove<Canvas>(GetTransform());
    return canvas ? canvas->SortOrder : 0;
}

void CommonTutorialSlotView::DataParts(DataFields& data) {
    data("SlotName", SlotName);
    data("Rotation", Rotation);
    data("ArrowScale", ArrowPointerScale);
    data("Corners", CornerFrameData);
    data("FrameStartScale", FramePointerStartScale);
    data("FrameCornerOffset", FramePointerCornerOffset);
    data("FrameStartSize", FramePointerStartSize);
    data("FrameLoopSize", FramePointerLoopSize);
    data("UseRaycast", UseRaycast);
    data("HintMoveDirection", HintMoveDirection);
    data("HintMoveOffset", HintMoveOffset);
}

}  // namespace zarn
