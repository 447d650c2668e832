#include "core/screen/ScreenshotUtils.h"

#include "core/tasks/TaskUtils.h"
#include "platform/device/Files.h"
#include "platform/ui/UiTree.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

Picture TakeScreen() {
    Picture picture(Screen::Current().Width(), Screen::Current().Height());
    Painter painter(picture);
    DrawScreen(painter);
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

/// The bytes of the values as they stand in memory; both formats below are little-endian, like our devices.
template <class... Values>
std::string Packed(Values... values) {
    std::string bytes;
    (bytes.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
    return bytes;
}

/// Uncompressed, 32 bits a pixel, from the top down.
std::string EncodeTga(const Picture& picture) {
    constexpr std::uint8_t kTrueColor = 2, kBits = 32, kTopDownWithAlpha = 0x28;
    std::string bytes = Packed<std::uint16_t>(0) + Packed(kTrueColor) + std::string(9, '\0') +
                        Packed<std::uint16_t, std::uint16_t>(picture.Width(), picture.Height()) +
                        Packed(kBits, kTopDownWithAlpha);
    for (int y = 0; y < picture.Height(); ++y) {
        bytes.append(reinterpret_cast<const char*>(picture.Row(y)), picture.Width() * sizeof(Pixel));
    }
    return bytes;
}

/// Uncompressed lines of three channels of floats.
std::string EncodeExr(const Picture& picture) {
    constexpr int kMagic = 20000630, kVersion = 2, kFloat = 2;
    std::string bytes = Packed(kMagic, kVersion);
    const auto attribute = [&bytes](std::string name, const char* type, const std::string& value) {
        bytes += name + '\0' + type + '\0' + Packed<int>(value.size()) + value;
    };
    std::string channels;
    for (const char name : {'B', 'G', 'R'}) channels += Packed(name, '\0', kFloat, 0, 1, 1);
    const std::string window = Packed(0, 0, picture.Width() - 1, picture.Height() - 1);
    attribute("channels", "chlist", channels + '\0');
    attribute("compression", "compression", Packed('\0'));
    attribute("dataWindow", "box2i", window);
    attribute("displayWindow", "box2i", window);
    attribute("lineOrder", "lineOrder", Packed('\0'));
    attribute("pixelAspectRatio", "float", Packed(1.0f));
    attribute("screenWindowCenter", "v2f", Packed(0.0f, 0.0f));
    attribute("screenWindowWidth", "float", Packed(1.0f));
    bytes += '\0';

    const int lineSize = 3 * picture.Width() * sizeof(float);
    const std::uint64_t firstLine = bytes.size() + picture.Height() * sizeof(std::uint64_t);
    for (int y = 0; y < picture.Height(); ++y) {
        bytes += Packed<std::uint64_t>(firstLine + y * (2 * sizeof(int) + lineSize));
    }
    for (int y = 0; y < picture.Height(); ++y) {
        bytes += Packed(y, lineSize);
        for (const int shift : {0, 8, 16}) {
            for (const Pixel pixel : std::span(picture.Row(y), picture.Width())) {
                bytes += Packed(static_cast<float>(pixel >> shift & 0xFF) / 255);
            }
        }
    }
    return bytes;
}

std::string Encode(const Picture& picture, ScreenshotExt extension) {
    switch (extension) {
        case ScreenshotExt::Jpg:
            return picture.EncodeJpeg();
        case ScreenshotExt::Png:
            return picture.EncodePng();
        case ScreenshotExt::Exr:
            return EncodeExr(picture);
        case ScreenshotExt::Tga:
            return EncodeTga(picture);
    }
    throw ArgumentOutOfRangeException("extension");
}

Task<> Capture(std::string filename, ScreenshotExt extension) {
    co_await EndOfFrame();
    const std::string bytes = Encode(TakeScreen(), extension);
    HVLogger::Debug("CaptureScreenshot::filename=" + filename);
    WriteFile(filename, bytes);
}

}  // namespace

std::shared_ptr<Picture> ScreenshotUtils::CreateScreenTexture() {
    return std::make_shared<Picture>(Screen::Current().Width() / 4, Screen::Current().Height() / 4);
}

void ScreenshotUtils::MakeScreenshotNonAlloc(Picture& texture, std::optional<int> belowOrder) {
    Painter painter(texture);
    DrawScreen(painter, belowOrder.value_or(kAllCanvases));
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

std::shared_ptr<Picture> ScreenshotUtils::MakeRenderTextureScreenshotBlur(const BlurLook& look) {
    const std::shared_ptr<Picture> texture = MakeRenderTextureScreenshot();
    BlurScreenshotNonAlloc(*texture, look);
    return texture;
}

void ScreenshotUtils::SaveRenderTextureToFile(const Picture& texture, const std::string& file) {
    WriteFile(file, texture.EncodePng());
}

void ScreenCapture::CaptureScreenshot(std::string filename, ScreenshotExt extension) {
    TaskUtils::HVForget(Capture(std::move(filename), extension));
}

}  // namespace zarn
