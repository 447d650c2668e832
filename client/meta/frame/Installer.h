#pragma once
#include "client/meta/frame/UIMainContext.h"

namespace zarn {
class Container;
}

namespace zarn::frame {

/// Takes the session over from the last scene. False where there is none, because the scene was loaded before
/// any logon: then that comes now.
bool TakeSession(Container& scene);

/// What all features stand on: the screen, and the connection to the main server.
UIMainContext UseFrame(Container& scene);

/// What has to come behind the features.
void FinishFrame(Container& scene, const UIMainContext& context);

}  // namespace zarn::frame
