#pragma once
#include <memory>

#include "platform/draw/Picture.h"
#include "platform/reactive/Subscription.h"
#include "platform/values/Exception.h"

namespace zarn {

class Camera;

/// The machine cannot draw in 3D; the message says what is missing.
EXCEPTION(NoGraphicsException, InvalidOperationException);

/// The switches for what costs most.
struct DrawingQuality {
    static DrawingQuality& Current();

    int ShadowMapSize = 1024;  // 0: the sun casts no shadows
    bool HasSoftShadows = false;
    int Samples = 1;  // for each pixel; more make edges smooth
    /// Goes no higher than the defaults where the processor stands in for a graphics card.
    bool IsModestInSoftware = false;
};

/// What the cameras have handed to OpenGL in one frame.
struct DrawCounters {
    int DrawCalls = 0, Batches = 0, ShaderChanges = 0;
    int Triangles = 0, Vertices = 0;
};

/// Draws what cameras see, with OpenGL ES 3: in the window's context where there is one, else in one without
/// a display, which is made when it is first needed. For the main thread only. All of these throw
/// NoGraphicsException where no context can be had.
namespace Graphics {

/// As large as the camera's pixels; clear where nothing is seen, unless the camera clears its background.
Picture Render(const Camera& camera);

/// Those of the latest frame in which something was drawn.
const DrawCounters& Counters();

// For the window.

/// The context that the caller has made current is used until the subscription ends.
Subscription UseCurrentContext();
void ClearWindow();
void RenderIntoWindow(const Camera& camera);
/// Lays a picture over the whole window.
void BlendIntoWindow(const Picture& layer);

}  // namespace Graphics
}  // namespace zarn
