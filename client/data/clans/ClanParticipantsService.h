#pragma once
#include "platform/tasks/Task.h"
#include "platform/values/Containers.h"

namespace zarn {

/// Knows who is in the player's clan, for other features.
class IClanParticipantsService {
 public:
    virtual ~IClanParticipantsService() = default;

    // Both throw without a clan.

    /// Asks the server. The ids of their accounts.
    virtual Task<Set<int>> GetPlayerClanClanParticipants(CancellationToken token) = 0;
    /// Whoever has joined since the members were loaded is not found.
    virtual Task<bool> IsChatUserInClan(int accountId, CancellationToken token) = 0;
};

}  // namespace zarn
