#pragma once
#include <string>
#include <vector>

#include "client/app/config/ClientConfiguration.h"

namespace zarn {

ENUM(ClientGraphicsQualityLevel, Low = 20, Medium = 25, High = 30)

/// Between the graphics levels of battles and the platform's levels of picture quality, which go by index.
namespace QualitySettingsHelper {

inline constexpr const char* MENU_GRAPHICS_QUALITY_LEVEL_NAME = "Menu";

/// The levels that the platform is given: the menu's, then each graphics level, named by its number.
std::vector<std::string> QualityNames();

/// The best one that is not above the wish; the lowest where all are.
ClientGraphicsQualityLevel CalculateGraphicsQualityLevel(ClientGraphicsQualityLevel preferredLevel);

// What these do not know is logged, and gives the highest level or the first index.

ClientGraphicsQualityLevel ConvertGraphicPresetToClientGraphicsQualityLevel(GraphicPresetEnum preset);
ClientGraphicsQualityLevel ConvertQualityLevelToClientGraphicsQualityLevel(int index);
ClientGraphicsQualityLevel GetCurrentGraphicsQualityLevel();
int CalculateGraphicsQualityLevelIndex(ClientGraphicsQualityLevel level);
int CalculateGraphicsQualityLevelIndex(std::string_view qualityName);

void SetQualityLevel(int index);
/// Also limits the detail of shaders.
void SetQualityLevel(int index, ClientGraphicsQualityLevel level);
/// The detail that shaders may have at that level.
int SetGlobalShadersLOD(ClientGraphicsQualityLevel level);
void ApplyFogQualitySettingsForCurrentScene();
/// Relative to the size that the screen had at the first call.
void SetScreenResolution(float factor);

}  // namespace QualitySettingsHelper
}  // namespace zarn
