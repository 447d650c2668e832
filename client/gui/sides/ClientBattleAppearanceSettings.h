#pragma once
#include <vector>

#include "client/gui/sides/BattleSideColor.h"
#include "platform/math/Curve.h"
#include "platform/values/Containers.h"

namespace zarn {

class DataFields;

struct BiomeDependentColors {
    Color DefaultColor;
    Map<MapBiomeEnum, Color> BiomeColors;

    Color GetColorOrDefault(MapBiomeEnum biomeType) const {
        return BiomeColors.GetOr(biomeType, DefaultColor);
    }
    void DataParts(DataFields& data);
};

/// How units show that they are in the fog or have been found; the durations are in seconds.
struct ClientBattleAppearance {
    float UnitFoggyFlashingDuration = 0.8f, UnitDetectedFlashingDuration = 0.6f,
          UnitFlickeringDuration = 0.3f;
    float UnitFoggyFlickeringColorS = 0.1f, UnitFoggyFlickeringColorV = 0.25f;

    void DataParts(DataFields& data);
};

/// All that has the colour of one side.
struct ClientBattleSideAppearance {
    BattleSideColor ColorId{};
    Color UnitColor, BuildingColor, UnitAddColor, BuildingAddColor, OutlineColor;
    /// In the user interface.
    Color OtherColor;
    Color UnitMinimapColor, BuildingMinimapColor;
    BiomeDependentColors OtherMinimapColors;
    Color MarkerNicknameColor;
    Gradient ProgressBarGradient;
    Color ProgressBarArrowColor, ProgressBarThumbColor;

    Color GetOtherMinimapColorByBiome(MapBiomeEnum biomeType) const {
        return OtherMinimapColors.GetColorOrDefault(biomeType);
    }
    /// A "Color" and a "LightColor" stand for all that the file does not name.
    void DataParts(DataFields& data);
};

/// The colours of a battle: `ClientBattleAppearanceSettings::Current().HostileBarColor`.
struct ClientBattleAppearanceSettings {
    static constexpr const char* NAME = "Settings/ClientBattleAppearanceSettings";

    /// Throws HVException where the application has none.
    static const ClientBattleAppearanceSettings& Current();

    Color FriendlyBarColor{0, 1, 0}, AllianceBarColor{0, 1, 1}, HostileBarColor{1, 0, 0},
        SecondHealthBarColor{0, 0, 0, 0};
    BiomeDependentColors EntitiesBaseColors, EntitiesSoftColors;
    BiomeDependentColors MoveCommandActionColors, MinimapColors, PatrolLinesColors, RallyPointColors;
    ClientBattleAppearance Appearance;
    std::vector<ClientBattleSideAppearance> SideAppearances;
    ClientBattleSideAppearance NeutralSideAppearance;
    /// The colours that the sides of an alliance get, one after the other.
    Map<BattleSideAllianceColor, std::vector<BattleSideColor>> PreferSideColors;

    /// The base colour and the soft one.
    std::pair<Color, Color> GetBiomeDependentEntitiesColors(MapBiomeEnum biomeType) const {
        return {EntitiesBaseColors.GetColorOrDefault(biomeType),
                EntitiesSoftColors.GetColorOrDefault(biomeType)};
    }
    Color GetMoveCommandActionColor(MapBiomeEnum biomeType) const {
        return MoveCommandActionColors.GetColorOrDefault(biomeType);
    }
    Color GetMinimapColor(MapBiomeEnum biomeType) const { return MinimapColors.GetColorOrDefault(biomeType); }
    Color GetPatrolLinesColor(MapBiomeEnum biomeType) const {
        return PatrolLinesColors.GetColorOrDefault(biomeType);
    }
    Color GetRallyPointColor(MapBiomeEnum biomeType) const {
        return RallyPointColors.GetColorOrDefault(biomeType);
    }

    void DataParts(DataFields& data);
};

}  // namespace zarn
