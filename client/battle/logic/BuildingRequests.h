#pragma once
#include "client/battle/logic/ClientBattleContext.h"

namespace zarn::view {

/// Each side numbers its orders for buildings in a range of its own, by its place among the sides. What a
/// script buys has the number 0.
inline constexpr int kRequestIdsOfSide = 1'000'000;

inline int FirstRequestIdOfOwnSide() {
    return (ClientBattleContext::Run.OwnSide.SideIndex + 1) * kRequestIdsOfSide;
}

/// A spectator has ordered nothing.
inline bool IsOwnRequest(int requestId) {
    const int number = requestId - FirstRequestIdOfOwnSide();
    return !ClientBattleContext::Session.IsSpectator && number >= 0 && number < kRequestIdsOfSide;
}

}  // namespace zarn::view
