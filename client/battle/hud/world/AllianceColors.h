#pragma once

#include "client/battle/entities/BattleEntityUtils.h"

namespace zarn::view {

/// How a spectator tells the teams apart. None for a side whose colour belongs to no team.
inline std::optional<BattleSideAllianceColor> AllianceColorOf(const ClientBattleSide& side) {
    for (const auto& [alliance, colors] : ClientBattleAppearanceSettings::Current().PreferSideColors) {
        if (std::ranges::count(colors, side.Appearance.ColorId) > 0) return alliance;
    }
    return std::nullopt;
}

inline Color HealthBarColorOf(const ClientBattleSide& side) {
    const auto& settings = ClientBattleAppearanceSettings::Current();
    if (ClientBattleContext::IsSpectator) return side.Appearance.OtherColor;
    if (BattleEntityUtils::IsHostileForUs(side)) return settings.HostileBarColor;
    return BattleEntityUtils::IsOwnSide(side) ? settings.FriendlyBarColor : settings.AllianceBarColor;
}

}  // namespace zarn::view
