#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

struct UpgradeLevel;

/// Buys the next level of a unit, a building or a scroll.
struct UpgradeRequest : Message {
    RECORD_CLASS(UpgradeRequest)
    using Answer = struct UpgradeAnswer;
    Ref<UpgradeLevel> Level;
};

struct UpgradeAnswer : ConfirmationMessage {
    RECORD_CLASS(UpgradeAnswer)
    STATUSES(STATUS_FAILURE = 1, UPGRADE_LOCKED_BY_LEAGUE = 2)
};

/// The levels that units, buildings and scrolls have now; an absent one for none.
struct UpgradesChangedNotification : ConfirmationMessage {
    RECORD_CLASS(UpgradesChangedNotification)
    Map<Ref<Prototype>, Ref<UpgradeLevel>> ChangedUpgrades;

    UpgradesChangedNotification() = default;
    explicit UpgradesChangedNotification(Map<Ref<Prototype>, Ref<UpgradeLevel>> changedUpgrades)
        : ChangedUpgrades(std::move(changedUpgrades)) {}
};

/// The player can use a new unit, hero, building or scroll.
struct OpenEntityNotification : OutgoingMessage {
    RECORD_CLASS(OpenEntityNotification)
    int EntityId{};
    int EntityType{};
    Ref<zarn::UpgradeLevel> UpgradeLevel;  // that it starts with
    bool SilentOpen{};                     // no window shows it
};

/// The player can have a look at what is still locked.
struct OpenPreviewEntityNotification : OutgoingMessage {
    RECORD_CLASS(OpenPreviewEntityNotification)
    int EntityId{};
    int EntityType{};
};

}  // namespace zarn
