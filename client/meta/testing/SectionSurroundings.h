#pragma once
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "core/scene/InjectionBindExtensions.h"

namespace zarn::frame {

/// For tests: what the main scene has around each of its sections, without the player's profile.
inline UIMainContext BindSectionSurroundings(Container& scene) {
    const UIMainContext context = UIMainContext::Create();
    BindInstantiateTemplateAsSingle<CommonBackgroundView>(scene, ViewTemplate("Main/Background"),
                                                          context.MainContextRoot)
        .GetTransform()
        .SetAsFirstSibling();
    BindInstantiateTemplateAsSingle<UIMainDefaultTopBar>(scene, ViewTemplate("Main/TopBar"),
                                                         context.TopLayerRoot)
        .Profile->Hide();
    scene.Bind<SectionFrame>();
    return context;
}

}  // namespace zarn::frame
