#pragma once
#include "client/gui/layers/UILayer.h"

namespace zarn::frame {

/// The base of a feature's controller for its button on the main screen, with which it is opened.
class AbstractMetaButtonController : public PlaceController {
 protected:
    AbstractMetaButtonController() : PlaceController(LocationType::MainScreen) {}
};

}  // namespace zarn::frame
