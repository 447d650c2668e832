#pragma once
#include <variant>

#include "platform/reactive/ReactiveProperty.h"
#include "platform/values/Enum.h"
#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn::queue {

/// What the player can be told of between battles.
ENUM(ReactiveQueueItemType, OpenEntity, Chest, BattlePvEResult, BattlePvPResult, InviteToLobby, Command,
     League, OffersUpdate, AuthOfferDialog, OfferReward, Purchase, Refund, EntranceRewards, OpenPreviewEntity,
     RateUsWindow, InboxMessage, ClanCallConfirmation, ClanCallRejection, ClanExcludeNotification, VprStep)

struct ReactiveQueueItem {
    /// A reward that the server keeps, its notification, or the id of a letter.
    using Payload = std::variant<std::monostate, Ref<ReactiveRewardItem>, Ref<Message>, Text>;

    const ReactiveQueueItemType Type;
    const int Priority;
    Payload Data;
    const int Number;  // in the order in which they were made

    std::string ToString() const;
};

/// The things that wait for the player's attention in the main scene. They are shown one after the other, the
/// most important ones first. To show something, stage it:
///
///     m_storage->Stage(ReactiveQueueItemType::InboxMessage, letter.Id);
///
/// and bind a handler for its type (QueueHandlers.h).
class ReactiveRewardsStorage {
 public:
    using Item = std::shared_ptr<ReactiveQueueItem>;
    struct Handled {
        std::shared_ptr<ReactiveQueueItem> Item;
        bool HasFailed = false;
        friend bool operator==(const Handled&, const Handled&) = default;
    };

    /// The item comes up once everything that waits now has been shown.
    Item Stage(ReactiveQueueItemType type, ReactiveQueueItem::Payload data = {});
    /// The item comes up in the round that runs, if one does.
    void Enqueue(ReactiveQueueItemType type, ReactiveQueueItem::Payload data = {});

    /// True from the first item of a round until nothing waits any more.
    IReadOnlyReactiveProperty<bool>& IsDequeuingNow() const { return m_isDequeuingNow; }
    /// The one that is being shown, or null.
    const Item& ItemInHand() const { return m_itemInHand; }
    /// In the order in which they will be shown, without the one that is being shown.
    const std::vector<Item>& Queue() const { return m_queue; }
    /// Whether the next round has something to show already.
    bool IsAnythingStaged() const { return !m_staged.empty(); }
    int CountOf(ReactiveQueueItemType type) const;
    /// Whether that reward is staged, waits, or is being shown.
    bool IsRewardInProcessing(const ReactiveRewardItem& reward) const { return ItemOf(reward) != nullptr; }
    /// Null where it is not.
    Item ItemOf(const ReactiveRewardItem& reward) const;

    // These tell of each item, also when it is the same as the last one. None at first.

    IReadOnlyReactiveProperty<Item>& LastReceivedReactiveItem() const { return m_lastReceived; }
    IReadOnlyReactiveProperty<Handled>& LastHandledReactiveItem() const { return m_lastHandled; }

 private:
    friend class AllQueuedItemsHandler;

    Item Make(ReactiveQueueItemType type, ReactiveQueueItem::Payload data);
    void Enqueue(Item item);
    void EnqueueStaged();
    Item Dequeue();
    void EndHandling(bool hasFailed);
    void EndRound() { m_isDequeuingNow = false; }

    int m_lastNumber = 0;
    std::vector<Item> m_staged, m_queue;
    Item m_itemInHand, m_offers, m_entranceRewards;
    ReactiveProperty<bool> m_isDequeuingNow;
    ReactiveProperty<Item> m_lastReceived;
    ReactiveProperty<Handled> m_lastHandled;
};

}  // namespace zarn::queue
