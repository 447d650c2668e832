#pragma once
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/Component.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {

struct PublicAccount;

/// Stands on the row of a player, so that all its widgets follow the same account.
class PublicAccountSource final : public Component {
 public:
    TYPE_NAME("PublicAccountSource")
    PublicAccountSource() = default;
    /// A copy of the row shows nobody yet.
    PublicAccountSource(const PublicAccountSource& other) : Component(other) {}

    ReactiveProperty<Ref<zarn::PublicAccount>> PublicAccount;
    ReactiveProperty<OnlineFriendsEnum> OnlineStatus{OnlineFriendsEnum::ONLINE};
};

}  // namespace zarn
