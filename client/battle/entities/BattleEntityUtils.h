#pragma once

#include "client/battle/entities/BattleEntities.h"

/// How a side stands to the player. Who is allied is one thing; who is friendly and who shares the fog is
/// another, and up to the mission. A spectator is everybody's friend and sees what they see.
namespace zarn::view::BattleEntityUtils {

inline bool IsOwnSide(const ClientBattleSide& side) { return &side == &Entities().OwnSide(); }
inline bool IsAllySides(const ClientBattleSide& one, const ClientBattleSide& other) {
    return &one.Alliance == &other.Alliance;
}
inline bool IsAllySide(const ClientBattleSide& side) { return IsAllySides(side, Entities().OwnSide()); }

inline BattleSideRelation GetSideRelation(const ClientBattleSide& from, const ClientBattleSide& to) {
    return from.Stances.at(to.SideIndex).Relation;
}
inline BattleSideShareFog GetSideShareFog(const ClientBattleSide& from, const ClientBattleSide& to) {
    return from.Stances.at(to.SideIndex).ShareFog;
}

inline BattleSideRelation GetOurRelation(const ClientBattleSide& side) {
    return ClientBattleContext::Session.IsSpectator ? BattleSideRelation::Friendly
                                                    : GetSideRelation(Entities().OwnSide(), side);
}
inline bool IsFriendlyForUs(const ClientBattleSide& side) {
    return GetOurRelation(side) == BattleSideRelation::Friendly;
}
inline bool IsNeutralForUs(const ClientBattleSide& side) {
    return GetOurRelation(side) == BattleSideRelation::Neutral;
}
inline bool IsHostileForUs(const ClientBattleSide& side) {
    return GetOurRelation(side) == BattleSideRelation::Hostile;
}
inline bool IsShareFogForUs(const ClientBattleSide& side) {
    return ClientBattleContext::Session.IsSpectator ||
           GetSideShareFog(side, Entities().OwnSide()) == BattleSideShareFog::All;
}

inline bool IsHaveAlliedPlayers() {
    return std::ranges::any_of(Entities().OwnSide().Alliance.Sides, [](const ClientBattleSide* side) {
        return side->IsPlayer && !IsOwnSide(*side);
    });
}

}  // namespace zarn::view::BattleEntityUtils
