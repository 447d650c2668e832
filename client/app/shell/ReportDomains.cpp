/*
 * Maps source paths to the feature names under which error reports are sorted. The table is handed
 * out as a span for EngineDebugHelpers, which finds the name for a file.
 */
#include "client/app/shell/ReportDomains.h"

namespace zarn {
namespace {

// An entry is a folder or a source file without its extension, and several may share a name.
// Narrower paths stand before the folder that contains them; keep it so when adding one.
// FeaturePacksRepository.cpp lies under client/data/shop too, yet has to come out as
// FEATURE_PACKS, while ClientGoods.cpp beside it is SHOP. When a folder moves, its entry must
// follow.
constexpr EngineDebugHelpers::Domain kDomains[] = {
    {"client/data/HVSocialProfile", "AUTHORIZATION"},
    {"client/data/account/MissionsProgressRepository", "MISSIONS_GAMEMODE"},
    {"client/data/account/PersistentLeaguesRepository", "RATING"},
    {"client/data/army", "ARMY"},
    {"client/data/clans", "CLANS"},
    {"client/data/daily", "QUEST"},
    {"client/data/leagues", "RATING"},
    {"client/data/mail", "ADMIN"},
    {"client/data/pass", "BATTLEPASS"},
    {"client/data/quests", "QUEST"},
    {"client/data/shop/FeaturePackUpdateService", "FEATURE_PACKS"},
    {"client/data/shop/FeaturePacksRepository", "FEATURE_PACKS"},
    {"client/data/shop/OffersData", "OFFERS"},
    {"client/data/shop/PremiumFeaturePacksService", "FEATURE_PACKS"},
    {"client/data/shop", "SHOP"},
    {"client/data/talents", "TALENTS"},
    {"client/data/tutorial", "TUTORIAL"},
    {"client/phone/ads", "ADS"},
    {"client/phone/analytics", "AUTHORIZATION"},
    {"client/phone/billing", "BILLING"},
    {"client/battle/entry", "BATTLE_JOIN"},
    {"client/battle", "BATTLE_LOGIC"},
    {"client/meta/academy", "MISSIONS_GAMEMODE"},
    {"client/meta/ads", "ADS"},
    {"client/meta/arena", "ARENA"},
    {"client/meta/army", "ARMY"},
    {"client/meta/campaign", "MISSIONS_GAMEMODE"},
    {"client/meta/chat", "CHAT"},
    {"client/meta/clans", "CLANS"},
    {"client/meta/daily", "QUEST"},
    {"client/meta/frame", "MISSIONS_GAMEMODE"},
    {"client/meta/leagues", "RATING"},
    {"client/meta/lobby", "LOBBY"},
    {"client/meta/mail", "ADMIN"},
    {"client/meta/main_screen", "MISSIONS_GAMEMODE"},
    {"client/meta/offers", "OFFERS"},
    {"client/meta/pass", "BATTLEPASS"},
    {"client/meta/profile", "PROFILE"},
    {"client/meta/quests", "QUEST"},
    {"client/meta/queue", "REACTIVE_REWARDS"},
    {"client/meta/results", "POSTCOMBAT"},
    {"client/meta/rewards", "REACTIVE_REWARDS"},
    {"client/meta/shop", "SHOP"},
    {"client/meta/talents", "TALENTS"},
    {"client/meta/tutorial", "TUTORIAL"},
    {"client/logon/signin", "AUTHORIZATION"},
    {"client/tools/script", "GAI_EDITOR"},
};

}  // namespace

// The span points into a constant array that lives as long as the program, so callers may keep it.
std::span<const EngineDebugHelpers::Domain> ReportDomains() { return kDomains; }

}  // namespace zarn
