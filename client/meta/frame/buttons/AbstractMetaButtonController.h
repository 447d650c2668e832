#pragma once
#include "client/gui/layers/UILayer.h"
#include "core/tasks/Disposable.h"

namespace zarn::frame {

/// The base of a feature's controller for its button on the main screen, with which it is opened.
class AbstractMetaButtonController : public IController, public DisposableWithCts {
 public:
    LocationType Location() const override { return LocationType::MainScreen; }
    void Close() override {}
};

}  // namespace zarn::frame
