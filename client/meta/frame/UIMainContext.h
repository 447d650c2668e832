#pragma once
#include "platform/ui/RectTransform.h"

namespace zarn::frame {

/// Where the features of the main scene put their views.
struct UIMainContext {
    /// Makes the two layers in the scene's canvas.
    static UIMainContext Create();

    RectTransform& MainContextRoot;  // windows; the layers are its children
    RectTransform& BottomLayerRoot;  // sections
    RectTransform& TopLayerRoot;     // bars
};

}  // namespace zarn::frame
