#include "client/gui/sides/ClientBattleAppearanceSettings.h"

#include "client/gui/BindSettings.h"

namespace zarn {

void BiomeDependentColors::DataParts(DataFields& data) {
    data("Default", DefaultColor);
    data("Biomes", BiomeColors);
}

void ClientBattleAppearance::DataParts(DataFields& data) {
    data("UnitFoggyFlashingDuration", UnitFoggyFlashingDuration);
    data("UnitDetectedFlashingDuration", UnitDetectedFlashingDuration);
    data("UnitFlickeringDuration", UnitFlickeringDuration);
    data("UnitFoggyFlickeringColorS", UnitFoggyFlickeringColorS);
    data("UnitFoggyFlickeringColorV", UnitFoggyFlickeringColorV);
}

void ClientBattleSideAppearance::DataParts(DataFields& data) {
    const Color main = data.Get<Color>("Color").value_or(Color{}),
                light = data.Get<Color>("LightColor").value_or(main);
    const auto read = [&data](const char* name, const Color& otherwise) {
        return data.Get<Color>(name).value_or(otherwise);
    };
    data("ColorId", ColorId);
    UnitColor = read("UnitColor", main);
    BuildingColor = read("BuildingColor", main);
    UnitAddColor = read("UnitAddColor", {0, 0, 0});
    BuildingAddColor = read("BuildingAddColor", {0, 0, 0});
    OutlineColor = read("OutlineColor", Mix(main, Color{0, 0, 0}, 0.4f));
    OtherColor = read("OtherColor", main);
    UnitMinimapColor = read("UnitMinimapColor", light);
    BuildingMinimapColor = read("BuildingMinimapColor", main);
    OtherMinimapColors.DefaultColor = light;
    data("OtherMinimapColors", OtherMinimapColors);
    MarkerNicknameColor = read("MarkerNicknameColor", light);
    ProgressBarGradient.Colors = {{main, 0}, {light, 1}};
    data("ProgressBarGradient", ProgressBarGradient);
    ProgressBarArrowColor = read("ProgressBarArrowColor", light);
    ProgressBarThumbColor = read("ProgressBarThumbColor", main);
}

const ClientBattleAppearanceSettings& ClientBattleAppearanceSettings::Current() {
    // Held here, so that the resources do not give it up as unused while somebody refers to a side.
    static std::shared_ptr<const ClientBattleAppearanceSettings> held;
    held = LoadSettings<ClientBattleAppearanceSettings>();
    return *held;
}

void ClientBattleAppearanceSettings::DataParts(DataFields& data) {
    data("FriendlyBarColor", FriendlyBarColor);
    data("AllianceBarColor", AllianceBarColor);
    data("HostileBarColor", HostileBarColor);
    data("SecondHealthBarColor", SecondHealthBarColor);
    data("EntitiesBaseColors", EntitiesBaseColors);
    data("EntitiesSoftColors", EntitiesSoftColors);
    data("MoveCommandActionColors", MoveCommandActionColors);
    data("MinimapColors", MinimapColors);
    data("PatrolLinesColors", PatrolLinesColors);
    data("RallyPointColors", RallyPointColors);
    data("Appearance", Appearance);
    data("SideAppearances", SideAppearances);
    data("NeutralSideAppearance", NeutralSideAppearance);
    data("PreferSideColors", PreferSideColors);
}

}  // namespace zarn
