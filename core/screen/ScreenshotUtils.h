#pragma once
#include <memory>
#include <string>

#include "platform/draw/Picture.h"

namespace zarn {

/// Small pictures of the screen, for blurred backgrounds behind windows.
namespace ScreenshotUtils {

/// An empty picture with a quarter of the screen's width and height.
std::shared_ptr<Picture> CreateScreenTexture();
/// Fills the picture with what is on the screen now, or with what lies below the canvases of that order.
void MakeScreenshotNonAlloc(Picture& texture, std::optional<int> belowOrder = std::nullopt);
std::shared_ptr<Picture> MakeRenderTextureScreenshot();

struct BlurLook {
    int Iterations = 2;
    float Factor = 1;  // how far each of them reaches, in pixels of the picture
    float Grayscale = 0;
    /// How much of the colour lies over the picture.
    float Overlay = 0;
    zarn::Color Color;
};
void BlurScreenshotNonAlloc(Picture& texture, const BlurLook& look);
std::shared_ptr<Picture> MakeRenderTextureScreenshotBlur(const BlurLook& look);

/// As a PNG. Throws IOException.
void SaveRenderTextureToFile(const Picture& texture, const std::string& file);

}  // namespace ScreenshotUtils

enum class ScreenshotExt { Jpg = 0, Png = 1, Exr = 2, Tga = 3 };

namespace ScreenCapture {

/// Saves the screen as it is at the end of this frame. A failure is logged.
void CaptureScreenshot(std::string filename, ScreenshotExt extension);

}  // namespace ScreenCapture
}  // namespace zarn
