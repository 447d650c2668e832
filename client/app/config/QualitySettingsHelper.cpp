/*
 * Translates between graphics levels, their names and the platform's quality indexes, and applies
 * a level to drawing, shaders, fog and screen size. QualityNames fixes the layout on which the
 * conversions rest: the menu's level at index 0, then the graphics levels in rising order. A
 * caller turns a level or name into an index and hands it to SetQualityLevel, with the level
 * itself for battle drawing or without it for the menu's. The state lives in the platform's
 * current objects, not here.
 */
#include "client/app/config/QualitySettingsHelper.h"

#include <cmath>

#include "core/app/ApplicationUtils.h"
#include "core/collections/ListUtils.h"
#include "platform/device/Application.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/Graphics.h"
#include "platform/render/ShaderValues.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

using enum ClientGraphicsQualityLevel;

// The order matters: a place in this array is the preset's number, the platform's index less one,
// and the basis of the shader detail.
constexpr std::array kLevels{Low, Medium, High};
constexpr int kShaderDetailPerLevel = 100;
/// The stages on which soldiers, houses and chests are looked at are small, and deserve smooth edges.
constexpr DrawingQuality kMenuDrawing{.Samples = 4, .IsModestInSoftware = true};

// The enum's number as text, so Low is "20". QualityNames and the index lookup both use it and so
// find each other.
std::string NameOf(ClientGraphicsQualityLevel level) { return std::to_string(static_cast<int>(level)); }

int IndexOfQuality(std::string_view name, std::string_view failure, std::string_view details) {
    const int index = IndexOf(PictureQuality::Current().Levels(), std::string(name));
    if (index < 0) HVLogger::Error(fmt::format("{} ({})", failure, details), failure);
    // A name that is not found gives index 0, where QualityNames puts the menu's level.
    return std::max(index, 0);
}

DrawingQuality DrawingFor(ClientGraphicsQualityLevel level) {
    if (level == Low) return {.ShadowMapSize = 512};
    if (level == Medium) return {.ShadowMapSize = 1024};
    return {.ShadowMapSize = 2048, .HasSoftShadows = true, .Samples = 4, .IsModestInSoftware = true};
}

void SwitchQuality(int index, std::optional<ClientGraphicsQualityLevel> level) {
    PictureQuality& quality = PictureQuality::Current();
    // With the index unchanged nothing else is applied either, neither shader detail nor drawing.
    if (index == quality.Level()) return;
    HVLogger::Info(fmt::format("Setting quality level (index={0}, qualityName={1})", index,
                               IsValidIndex(quality.Levels(), index) ? quality.Levels()[index] : "unknown"));
    if (level) {
        // Comes first because it throws for a level outside kLevels, before the drawing or the
        // index has changed.
        GlobalShaderValues::Current().MaximumDetail = QualitySettingsHelper::SetGlobalShadersLOD(*level);
        DrawingQuality::Current() = DrawingFor(*level);
    }
    quality.SetLevel(index);
}

}  // namespace

std::vector<std::string> QualitySettingsHelper::QualityNames() {
    std::vector<std::string> names{MENU_GRAPHICS_QUALITY_LEVEL_NAME};
    for (const ClientGraphicsQualityLevel level : kLevels) names.push_back(NameOf(level));
    return names;
}

ClientGraphicsQualityLevel QualitySettingsHelper::CalculateGraphicsQualityLevel(
    ClientGraphicsQualityLevel preferredLevel) {
    // Also takes numbers between the members: 27 gives Medium, which is 25.
    return preferredLevel >= High ? High : preferredLevel >= Medium ? Medium : Low;
}

ClientGraphicsQualityLevel QualitySettingsHelper::ConvertGraphicPresetToClientGraphicsQualityLevel(
    GraphicPresetEnum preset) {
    if (IsValidIndex(kLevels, static_cast<int>(preset))) return kLevels[static_cast<int>(preset)];
    HVLogger::Error(
        fmt::format("Failed to get impossible value in Graphic Preset Enum (graphicPresetEnum={})", preset));
    return High;
}

ClientGraphicsQualityLevel QualitySettingsHelper::ConvertQualityLevelToClientGraphicsQualityLevel(int index) {
    // Less one, because index 0 is the menu's: 1 gives Low and 3 gives High. Index 0 itself is
    // logged as unexpected and gives High.
    if (IsValidIndex(kLevels, index - 1)) return kLevels[index - 1];
    HVLogger::Error(fmt::format("Unexpected quality level: {}", index));
    return High;
}

ClientGraphicsQualityLevel QualitySettingsHelper::GetCurrentGraphicsQualityLevel() {
    return ConvertQualityLevelToClientGraphicsQualityLevel(PictureQuality::Current().Level());
}

int QualitySettingsHelper::CalculateGraphicsQualityLevelIndex(ClientGraphicsQualityLevel level) {
    return IndexOfQuality(NameOf(level), "Failed to get Quality Level Index by Graphics Quality Level",
                          fmt::format("graphicsLevel={}", level));
}

int QualitySettingsHelper::CalculateGraphicsQualityLevelIndex(std::string_view qualityName) {
    return IndexOfQuality(qualityName, "Failed to get Quality Level Index by Quality Name",
                          fmt::format("qualityName={}", qualityName));
}

void QualitySettingsHelper::SetQualityLevel(int index) {
    // Even where the level is no other one: the game begins at the menu's, but not with its drawing.
    DrawingQuality::Current() = kMenuDrawing;
    // Without a level the shader detail stays as the last battle level left it.
    SwitchQuality(index, std::nullopt);
}
void QualitySettingsHelper::SetQualityLevel(int index, ClientGraphicsQualityLevel level) {
    SwitchQuality(index, level);
}

int QualitySettingsHelper::SetGlobalShadersLOD(ClientGraphicsQualityLevel level) {
    const int place = IndexOf(kLevels, level);
    if (place < 0) throw ArgumentOutOfRangeException("level");
    // Medium is at place 1, so it gets (1 + 1) * 100 = 200.
    return (place + 1) * kShaderDetailPerLevel;
}

void QualitySettingsHelper::ApplyFogQualitySettingsForCurrentScene() {
    Atmosphere::Current().HasFog = GetCurrentGraphicsQualityLevel() != Low;
}

void QualitySettingsHelper::SetScreenResolution(float factor) {
    if (ApplicationUtils::IsEditor()) return;
    Screen& screen = Screen::Current();
    // Taken once, at the first call outside the editor, so that factors do not pile up: 0.5
    // applied twice to a width of 1920 gives 960 both times.
    static const int initialWidth = screen.Width(), initialHeight = screen.Height();
    // In the default rounding mode halves go to the even neighbour: 1125 * 0.5 = 562.5 becomes
    // 562.
    const auto scaled = [factor](int side) { return static_cast<int>(std::nearbyint(side * factor)); };
    const int width = scaled(initialWidth), height = scaled(initialHeight);
    HVLogger::Info(fmt::format(
        "Set screen resolution (current resolution={}x{}, new resolution={}x{}, original resolution={}x{})",
        screen.Width(), screen.Height(), width, height, initialWidth, initialHeight));
    screen.Resize(width, height);
}

}  // namespace zarn
