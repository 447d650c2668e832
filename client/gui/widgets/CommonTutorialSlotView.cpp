/*
 * Keeps the list of tutorial slots that are enabled now, and ties the fields of a slot and its
 * frame corners to their names in the data. A slot enters the list in OnEnabled and leaves it in
 * OnDisabled, so the two must come in pairs.
 */
#include "client/gui/widgets/CommonTutorialSlotView.h"

#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn {
namespace {

const TemplateClass<CommonTutorialSlotView> kCommonTutorialSlotView;

// Bare pointers, which own nothing: an entry is good only until its slot is disabled.
std::vector<CommonTutorialSlotView*> s_onScreen;

}  // namespace

void CornerFrameData::DataParts(DataFields& data) {
    data("Corner", CornerEdge);
    data("Moves", CornerMoveDirection);
}

// This is the live list, so it changes under a caller who enables or disables slots while walking
// through it.
const std::vector<CommonTutorialSlotView*>& CommonTutorialSlotView::OnScreen() { return s_onScreen; }

void CommonTutorialSlotView::OnEnabled() {
    UIElement::OnEnabled();
    s_onScreen.push_back(this);
}

void CommonTutorialSlotView::OnDisabled() {
    std::erase(s_onScreen, this);
    UIElement::OnDisabled();
}

int CommonTutorialSlotView::SortingOrder() const {
    const auto* canvas = FindAbove<Canvas>(GetTransform());
    // A slot with no canvas above it counts as order 0.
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
