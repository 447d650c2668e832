/*
 * Makes one OpenGL ES 3 context that needs no display, and tells whether software does the
 * drawing. The context is made at the first call and made current at that call and at later ones.
 * A step that fails throws, with EGL's error number in the message.
 */
#include "platform/render/gl/GlContext.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "platform/render/Graphics.h"

namespace zarn::gl {
namespace {

void Require(bool succeeded, std::string_view step) {
    if (succeeded) return;
    throw NoGraphicsException(
        fmt::format("OpenGL ES 3 cannot be had: {} failed with error {:#x}. On Debian it comes with the "
                    "packages libegl-mesa0 and libgl1-mesa-dri. LIBGL_ALWAYS_SOFTWARE=1 does without a "
                    "graphics card that is too old for it.",
                    step, eglGetError()));
}

/// It is never ended: unloading the driver would leave its allocations behind.
struct ContextWithoutDisplay {
    ContextWithoutDisplay() {
        // Display is initialised with the members, before this body runs, so it can be tested
        // here.
        Require(Display != EGL_NO_DISPLAY && eglInitialize(Display, nullptr, nullptr), "starting EGL");
        const EGLint attributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        // eglCreateContext makes a context for the API that is bound at the time, so this comes
        // first.
        eglBindAPI(EGL_OPENGL_ES_API);
        Context = eglCreateContext(Display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, attributes);
        Require(Context != EGL_NO_CONTEXT, "making a context");
    }

    EGLDisplay Display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    EGLContext Context = EGL_NO_CONTEXT;
};

}  // namespace

void UseContextWithoutDisplay() {
    // If the constructor throws, the static counts as not made, and the next call tries again.
    static const ContextWithoutDisplay made;
    Require(eglMakeCurrent(made.Display, EGL_NO_SURFACE, EGL_NO_SURFACE, made.Context), "using the context");
}

bool IsSoftwareContext() {
    // The answer comes from the current context, so there has to be one.
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name.contains("llvmpipe") || name.contains("softpipe");
}

}  // namespace zarn::gl
