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

/// Adds up five rows, of which those in the middle count more.
void MixRows(const std::array<const Pixel*, 5>& rows, std::span<Pixel> result) {
    constexpr Pixel kLanes = 0x00FF00FF;  // two of the four bytes, with room for their sums
    constexpr Pixel kWeights[] = {1, 4, 6, 4, 1};
    for (std::size_t x = 0; x < result.size(); ++x) {
        Pixel even = 0, odd = 0;
        for (std::size_t i = 0; i < rows.size(); ++i) {
            even += (rows[i][x] & kLanes) * kWeights[i];
            odd += (rows[i][x] >> 8 & kLanes) * kWeights[i];
        }
        result[x] = (even >> 4 & kLanes) | (odd >> 4 & kLanes) << 8;
    }
}

/// Each pixel becomes the mean of five in a row, `reach` apart. Beyond the edges the last ones go on.
void BlurSideways(Picture& picture, int reach) {
    const int width = picture.Width();
    std::vector<Pixel> longer(width + 4 * reach);
    for (int y = 0; y < picture.Height(); ++y) {
        Pixel* const row = picture.Row(y);
        std::fill_n(longer.begin(), 2 * reach, row[0]);
        std::copy_n(row, width, longer.begin() + 2 * reach);
        std::fill_n(longer.end() - 2 * reach, 2 * reach, row[width - 1]);
        const Pixel* const first = longer.data();
        MixRows({first, first + reach, first + 2 * reach, first + 3 * reach, first + 4 * reach},
                std::span(row, width));
    }
}

/// The same from the top down.
void BlurDownwards(Picture& picture, int reach) {
    const Picture before = picture;
    const auto rowAt = [&before](int y) { return before.Row(std::clamp(y, 0, before.Height() - 1)); };
    for (int y = 0; y < picture.Height(); ++y) {
        MixRows({rowAt(y - 2 * reach), rowAt(y - reach), rowAt(y), rowAt(y + reach), rowAt(y + 2 * reach)},
                std::span(picture.Row(y), picture.Width()));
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
    if (look.Iterations < 1 || texture.Width() == 0) return;
    const int reach = std::max(1, static_cast<int>(std::lround(look.Factor)));
    for (int i = 0; i < look.Iterations; ++i) {
        BlurSideways(texture, reach);
        BlurDownwards(texture, reach);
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
