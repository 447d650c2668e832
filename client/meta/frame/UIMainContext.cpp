/*
 * Builds the main scene's two layers from one template, under the root of the UI.
 */
#include "client/meta/frame/UIMainContext.h"

#include "client/gui/elements/UI.h"
#include "client/gui/layers/ViewLoader.h"
#include "platform/ui/UiTree.h"

namespace zarn::frame {
namespace {

RectTransform& MakeLayer(std::string name) {
    SceneObject& layer = SceneObject::Copy(ViewTemplate("Main/Layer"), {.Parent = &UI::Root()});
    layer.Name = std::move(name);
    return RectOf(layer);
}

}  // namespace

UIMainContext UIMainContext::Create() {
    // Braces evaluate from left to right, so the bottom layer is made before the top one.
    return {UI::Root(), MakeLayer("BottomLayer"), MakeLayer("TopLayer")};
}

}  // namespace zarn::frame
