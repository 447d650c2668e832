#include "platform/render/Graphics.h"

#include "platform/render/Camera.h"
#include "platform/render/gl/GlContext.h"
#include "platform/render/gl/SceneDrawer.h"
#include "platform/render/gl/WindowComposer.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

/// All that lives in one context.
struct Device {
    gl::Programs Programs;
    gl::SceneDrawer Drawer{Programs};
    gl::WindowComposer Composer{Programs};
};

// The last one is never taken down: the driver may be gone by the time that static objects end.
Device* g_device = nullptr;
bool g_hasWindowContext = false;

Device& CurrentDevice() {
    if (!g_device) {
        if (!g_hasWindowContext) gl::UseContextWithoutDisplay();
        g_device = new Device;
    }
    return *g_device;
}

}  // namespace

DrawingQuality& DrawingQuality::Current() {
    static DrawingQuality quality;
    return quality;
}

Picture Graphics::Render(const Camera& camera) { return CurrentDevice().Drawer.Draw(camera).ReadBack(); }

const DrawCounters& Graphics::Counters() { return CurrentDevice().Drawer.Counters(); }

Subscription Graphics::UseCurrentContext() {
    // A device of the context without a display waits: its objects mean nothing in this one.
    Device* const before = std::exchange(g_device, nullptr);
    g_hasWindowContext = true;
    return Subscription([before] {
        delete std::exchange(g_device, nullptr);
        g_hasWindowContext = false;
        if (!before) return;
        gl::UseContextWithoutDisplay();
        g_device = before;
    });
}

void Graphics::ClearWindow() {
    gl::WindowComposer& composer = CurrentDevice().Composer;
    if (!g_hasWindowContext) composer.UseStandIn(Screen::Current().Width(), Screen::Current().Height());
    composer.Clear();
}

void Graphics::RenderIntoWindow(const Camera& camera) {
    Device& device = CurrentDevice();
    const bool fillsWindow = camera.ClearsBackground && camera.Viewport == Rect{0, 0, 1, 1};
    if (fillsWindow && gl::SceneDrawer::Quality().Samples <= 1)
        return device.Drawer.DrawInto(device.Composer.TakeWhole(), camera);
    device.Composer.Show(device.Drawer.Draw(camera), camera.PixelRect(), camera.ClearsBackground);
}

void Graphics::BlendIntoWindow(const KeptLayer& layer) { CurrentDevice().Composer.Blend(layer); }

Picture Graphics::ReadWindow() { return CurrentDevice().Composer.ReadStandIn(); }

}  // namespace zarn
