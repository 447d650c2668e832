/*
 * Models a clan as values that can be followed for changes, and declares the interface that hands
 * out the player's own.
 */
#pragma once
#include <memory>

#include "client/app/data/AsyncDataSource.h"
#include "platform/values/Text.h"
#include "shared/protocol/clans/Clan.h"

namespace zarn {

struct ClientClanEmblem {
    // Takes over the numbers once; later changes to the icon do not reach the emblem.
    explicit ClientClanEmblem(const ClanIcon& icon)
        : FlagId(icon.BackgroundId),
          FlagColorId(icon.BackgroundColorId),
          IconId(icon.IconId),
          IconColorId(icon.IconColorId) {}

    ReactiveProperty<int> FlagId, FlagColorId, IconId, IconColorId;
};

struct ClientPublicClan {
    int Id = 0;
    ReactiveProperty<Text> Name;
    // Either the whole emblem or a single part of it can change, so a follower has to watch both
    // levels.
    ReactiveProperty<std::shared_ptr<ClientClanEmblem>> Emblem;
};

/// Knows the player's own clan.
class IPersistentPlayerClanRepository : public IAsyncDataSource {
 public:
    Event<> ClanLeft;

    /// Null for none, and before the data is there.
    virtual std::shared_ptr<ClientPublicClan> GetClientPlayerClanSafe() const = 0;
};

}  // namespace zarn
