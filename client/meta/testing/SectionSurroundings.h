#pragma once
#include "client/gui/layers/HiddenView.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"

namespace zarn::frame {

/// For tests: what the main scene has around each of its sections, without the player's profile.
inline UIMainContext BindSectionSurroundings(Container& scene) {
    const UIMainContext context = UIMainContext::Create();
    BindHiddenView<CommonBackgroundView>(scene, "Main/Background", context.MainContextRoot)
        .GetTransform()
        .SetAsFirstSibling();
    BindHiddenView<UIMainDefaultTopBar>(scene, "Main/TopBar", context.TopLayerRoot).Profile->Hide();
    scene.Bind<SectionFrame>();
    return context;
}

}  // namespace zarn::frame
