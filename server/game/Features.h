#pragma once
#include <functional>
#include <source_location>
#include <vector>

#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/wire/types/Features.h"

namespace zarn {
struct Account;
struct Products;
struct UserConfiguration;
}  // namespace zarn

namespace zarn::server {

class GameServer;
class Player;
struct Deed;
struct Outcome;
struct PendingReward;

/// What a feature brings to the main server besides its answers, in the same file:
///
///     const Feature kTalents{{
///         .Packs = {FeaturePackEffectEnum::Talents},
///         .Switches = {CommonFeature::TALENT_SYSTEM},
///         .OnLogon = [](GameServer& server, Account& account) { ... },
///     }};
///
/// Each function runs in a step: what it throws is logged, and leaves nothing behind.
struct FeatureParts {
    std::vector<FeaturePackEffectEnum> Packs = {};   // that every account has
    std::vector<CommonFeature> Switches = {};        // that a client may turn on
    std::vector<CommonFeature> TesterSwitches = {};  // only for testers
    /// Before an account is described to its client: what a new one gets, and what it was away from.
    std::function<void(GameServer&, Account&)> OnLogon = nullptr;
    /// Begins and ends what is due: after OnLogon, and when midnight passes while the player is there.
    std::function<void(GameServer&, Account&)> OnNewDay = nullptr;
    /// Fills the feature's part of the configuration. The account in it is a copy.
    std::function<void(GameServer&, UserConfiguration&)> Configure = nullptr;
    /// Whenever the player's client has a new main scene, which knows no news yet.
    std::function<void(Player&)> OnMainScene = nullptr;
    /// When a player's part in a battle that counts has ended, also for who has lost or left.
    std::function<void(GameServer&, const Outcome&)> OnOutcome = nullptr;
    /// When a player has seen a reward, and has got what it brings.
    std::function<void(Player&, const PendingReward&)> OnRewardTaken = nullptr;
    /// When an account has got something, whatever for; chests come later, when they are opened.
    std::function<void(GameServer&, int accountId, const Products&)> OnGrant = nullptr;
    /// When a player has done something that quests may ask for (Quests.h).
    std::function<void(GameServer&, int accountId, const Deed&)> OnDeed = nullptr;
    /// When an account is no longer connected, or has gone into a battle.
    std::function<void(GameServer&, int accountId)> OnLeave = nullptr;
    /// When an account is deleted, before it is gone: whatever is kept of it only for itself goes with it.
    std::function<void(GameServer&, int accountId)> OnDelete = nullptr;
    /// A few times a second.
    std::function<void(GameServer&)> OnBeat = nullptr;
    /// Where the feature stands. Its failures are logged as of there.
    std::source_location Place = {};
};

class Feature {
 public:
    explicit Feature(FeatureParts parts, std::source_location place = std::source_location::current());
    /// In the order of the files in which they stand (Registry.h). None may rely on it: whoever needs
    /// something of another one calls it.
    static const std::vector<FeatureParts>& All();
};

}  // namespace zarn::server
