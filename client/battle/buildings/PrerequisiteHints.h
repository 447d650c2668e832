#pragma once

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/texts/Localization.h"

/// What a level of a building or a unit still needs, as a hint's text and for the voice.
namespace zarn::view::ClientBuildingHelper {

/// A line for each building that the level needs: green where it stands, else red. Where there are as many
/// as there can ever be, the text of `limitStringId` alone.
std::string GetBuildingContributionFmt(const BuildingLevelType& level, LocalizationStringIds stringId,
                                       LocalizationStringIds limitStringId);
/// The level itself is what is missing.
std::string GetBuildingContributionFmt(const BuildingLevelType& level, LocalizationStringIds stringId);
/// A new line that names it in red.
void AppendBuildingContributionFmt(std::string& text, const BuildingLevelType& level);

/// See GetBuildingsNeededForHint.
std::string GetBuildingNeededFormattedStringForHint(const ClientBuilding* from, const UnitType& unitType,
                                                    int first = 0);
inline std::string GetNeededFormattedStringForHint(const UnitType& unitType) {
    return GetBuildingNeededFormattedStringForHint(nullptr, unitType);
}

/// The models of the buildings that are missing, each with how many of its type there are.
using HintSoundParams = std::vector<std::pair<std::string, int>>;
HintSoundParams GetSoundParamsForUnitContributionHint(const UnitType& unitType);
/// A limit that nothing lifts is among them, by the name of its text.
HintSoundParams GetSoundParamsForBuildingContributionHint(const BuildingLevelType& level,
                                                          LocalizationStringIds limitStringId);

}  // namespace zarn::view::ClientBuildingHelper
