#pragma once
#include <memory>

#include "platform/draw/Picture.h"
#include "platform/reactive/Subscription.h"
#include "platform/values/Exception.h"

namespace zarn {

class Camera;
class KeptLayer;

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
    /// For measuring the caller's own work where the driver shades vertices on the caller's thread:
    /// everything is handed over, and every call is made, but only for its first triangle, and no pixel is
    /// drawn.
    bool OnlyHandsOver = false;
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

/// Reported to the console where a driver fails to link a shader and does not say why.
inline constexpr std::string_view kUnexplainedLinkFailure =
    "-------- GLSL link failed, no info log provided.";

/// As large as the camera's pixels; clear where nothing is seen, unless the camera clears its background.
Picture Render(const Camera& camera);

/// Those of the latest frame in which something was drawn.
const DrawCounters& Counters();

// For the window. Where there is none, a picture of the screen's size stands in for it.

/// The context that the caller has made current is used until the subscription ends.
Subscription UseCurrentContext();
void ClearWindow();
void RenderIntoWindow(const Camera& camera);
/// Lays the layer over the window. Only its changes are handed over, so it must come here after each
/// painting.
void BlendIntoWindow(const KeptLayer& layer);
/// What the picture that stands in for the window shows.
Picture ReadWindow();

}  // namespace Graphics
}  // namespace zarn
