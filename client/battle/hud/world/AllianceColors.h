#pragma once

#include "client/battle/entities/BattleEntityUtils.h"

namespace zarn::view {

/// How a spectator tells the teams apart: by the colour of their first sides.
inline BattleSideColor AllianceColorOf(const ClientBattleSide& side) {
    return side.Alliance.Sides.front()->Appearance.ColorId;
}

inline Color HealthBarColorOf(const ClientBattleSide& side) {
    const auto& settings = ClientBattleAppearanceSettings::Current();
    if (ClientBattleContext::Session.IsSpectator) {
        if (AllianceColorOf(side) == BattleSideColor::TeamRed1) return settings.HostileBarColor;
        return AllianceColorOf(side) == BattleSideColor::TeamGreen1 ? settings.FriendlyBarColor
                                                                    : settings.AllianceBarColor;
    }
    if (BattleEntityUtils::IsHostileForUs(side)) return settings.HostileBarColor;
    return BattleEntityUtils::IsOwnSide(side) ? settings.FriendlyBarColor : settings.AllianceBarColor;
}

}  // namespace zarn::view
