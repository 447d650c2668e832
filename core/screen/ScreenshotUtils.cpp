#include "core/screen/ScreenshotUtils.h"

#include "core/tasks/TaskUtils.h"
#include "platform/device/Files.h"
#include "platform/ui/UiTree.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

Picture TakeScreen(int belowOrder = kAllCanvases) {
    Picture picture(Screen::Current().Width(), Screen::Current().Height());
    Painter painter(picture);
    DrawScreen(painter, belowOrder);
    return picture;
}

/// Each pixel becomes the mean of five in a row, `right` and `down` apart; those in the middle count more.
void BlurPass(const Picture& from, Picture& to, int right, int down) {
    constexpr Pixel kLanes = 0x00FF00FF;  // two of the four bytes, with room for their sums
    constexpr Pixel kWeights[] = {1, 4, 6, 4, 1};
    for (int y = 0; y < from.Height(); ++y) {
        Pixel* const row = to.Row(y);
        for (int x = 0; x < from.Width(); ++x) {
            Pixel even = 0, odd = 0;
            for (int i = -2; i <= 2; ++i) {
                const Pixel* const line = from.Row(std::clamp(y + i * down, 0, from.Height() - 1));
                const Pixel pixel = line[std::clamp(x + i * right, 0, from.Width() - 1)];
                even += (pixel & kLanes) * kWeights[i + 2];
                odd += (pixel >> 8 & kLanes) * kWeights[i + 2];
            }
            row[x] = (even >> 4 & kLanes) | (odd >> 4 & kLanes) << 8;
        }
    }
}

Task<> Capture(std::string filename, ScreenshotExt extension) {
    co_await EndOfFrame();
    const Picture picture = TakeScreen();
    const std::string bytes = extension == ScreenshotExt::Png ? picture.EncodePng() : picture.EncodeJpeg();
    HVLogger::Debug("CaptureScreenshot::filename=" + filename);
    WriteFile(filename, bytes);
}

}  // namespace

std::shared_ptr<Picture> ScreenshotUtils::CreateScreenTexture() {
    return std::make_shared<Picture>(Screen::Current().Width() / 4, Screen::Current().Height() / 4);
}

void ScreenshotUtils::MakeScreenshotNonAlloc(Picture& texture, std::optional<int> belowOrder) {
    Painter painter(texture);
    painter.DrawPicture(TakeScreen(belowOrder.value_or(kAllCanvases)),
                        {0, 0, painter.Size().x, painter.Size().y});
}

std::shared_ptr<Picture> ScreenshotUtils::MakeRenderTextureScreenshot() {
    const std::shared_ptr<Picture> texture = CreateScreenTexture();
    MakeScreenshotNonAlloc(*texture);
    return texture;
}

void ScreenshotUtils::BlurScreenshotNonAlloc(Picture& texture, const BlurLook& look) {
    if (look.Iterations < 1) return;
    Picture between(texture.Width(), texture.Height());
    const int reach = std::max(1, static_cast<int>(std::lround(look.Factor)));
    for (int i = 0; i < look.Iterations; ++i) {
        BlurPass(texture, between, reach, 0);
        BlurPass(between, texture, 0, reach);
    }
    if (look.Grayscale <= 0 && look.Overlay <= 0) return;
    for (int y = 0; y < texture.Height(); ++y) {
        for (Pixel& pixel : std::span(texture.Row(y), texture.Width())) {
            const Color color = ToColor(pixel);
            const float gray = 0.3f * color.R + 0.59f * color.G + 0.11f * color.B;
            const Color grayed = Mix(color, {gray, gray, gray, color.A}, look.Grayscale);
            pixel = ToPixel(Mix(grayed, look.Color.WithAlpha(color.A), look.Overlay));
        }
    }
}

void ScreenCapture::CaptureScreenshot(std::string filename, ScreenshotExt extension) {
    TaskUtils::HVForget(Capture(std::move(filename), extension));
}

}  // namespace zarn
