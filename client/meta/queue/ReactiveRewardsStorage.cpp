/*
 * Keeps the items that wait to be shown to the player in two lists: the staged ones, and the
 * queue, sorted by falling priority, from which they are taken. Make gives an item its priority
 * and number, Stage or Enqueue puts it into one of the lists, and EnqueueStaged empties the first
 * list into the second. Dequeue takes the front item into m_itemInHand, where it stays until
 * EndHandling clears it and tells the listeners how it went. ItemOf looks in all three places.
 */
#include "client/meta/queue/ReactiveRewardsStorage.h"

#include <map>

#include "shared/wire/records/Message.h"

namespace zarn::queue {
namespace {

using enum ReactiveQueueItemType;

/// The higher ones come first.
const std::map<ReactiveQueueItemType, int> kPriorities = {{Refund, 15},
                                                          {BattlePvEResult, 10},
                                                          {BattlePvPResult, 10},
                                                          {Chest, 6},
                                                          {League, 5},
                                                          {VprStep, 5},
                                                          {EntranceRewards, 4},
                                                          {AuthOfferDialog, 4},
                                                          {OpenEntity, 3},
                                                          {RateUsWindow, 2},
                                                          {OfferReward, 2},
                                                          {Purchase, 2},
                                                          {ClanCallConfirmation, 2},
                                                          {ClanCallRejection, 2},
                                                          {ClanExcludeNotification, 2},
                                                          {InviteToLobby, 1},
                                                          {Command, 0},
                                                          {OffersUpdate, 0},
                                                          {InboxMessage, 0}};

/// The last of these says whether the player is in a clan, and in which.
bool IsNewsOfClan(const ReactiveQueueItem& item) {
    return item.Type == ClanCallConfirmation || item.Type == ClanExcludeNotification;
}

// The last overload takes the references to records, and a null one reads "null" just like an
// empty payload.
struct TextOfPayload {
    std::string operator()(std::monostate) const { return "null"; }
    std::string operator()(const Text& id) const { return id.Str(); }
    std::string operator()(const auto& record) const { return record ? record->ToString() : "null"; }
};

// Compares values and not addresses, so a separately received copy of a reward counts as the same
// one. A missing type counts as 0.
bool IsSame(const ReactiveRewardItem& one, const ReactiveRewardItem& other) {
    const auto typeOf = [](const ReactiveRewardItem& item) { return item.Type ? item.Type->Type : 0; };
    return one.Id == other.Id && typeOf(one) == typeOf(other) && one.CreateTime == other.CreateTime;
}

}  // namespace

std::string ReactiveQueueItem::ToString() const {
    return fmt::format("ReactiveQueueItem(Type: {}, Priority: {}, Data: {})", Type, Priority,
                       std::visit(TextOfPayload(), Data));
}

ReactiveRewardsStorage::Item ReactiveRewardsStorage::Stage(ReactiveQueueItemType type,
                                                           ReactiveQueueItem::Payload data) {
    return m_staged.emplace_back(Make(type, std::move(data)));
}

void ReactiveRewardsStorage::Enqueue(ReactiveQueueItemType type, ReactiveQueueItem::Payload data) {
    Enqueue(Make(type, std::move(data)));
}

ReactiveRewardsStorage::Item ReactiveRewardsStorage::Make(ReactiveQueueItemType type,
                                                          ReactiveQueueItem::Payload data) {
    const auto priority = kPriorities.find(type);
    // A type without an entry, such as OpenPreviewEntity, ends here, before a number is used up or
    // a list is touched.
    if (priority == kPriorities.end())
        throw ArgumentOutOfRangeException(fmt::format("reactiveQueueItemType: {}", type));
    // Moves the data away, so it may run only once in a call. The first number given is 1.
    const auto make = [&] {
        return std::make_shared<ReactiveQueueItem>(type, priority->second, std::move(data), ++m_lastNumber);
    };
    // Of these only the latest news counts, however often they wait: an older one could be handled last.
    if (type != OffersUpdate && type != EntranceRewards) return make();
    // One object per type is kept and may stand in the lists several times. New data therefore
    // shows in each of its entries, and it keeps the number it first got.
    Item& only = type == OffersUpdate ? m_offers : m_entranceRewards;
    if (!only) return only = make();
    only->Data = std::move(data);
    return only;
}

void ReactiveRewardsStorage::Enqueue(Item item) {
    // The place is before the first item of equal or lower priority: where 15, 10, 6 and 2 wait, a
    // new 6 goes to index 2, ahead of the older 6. If all that wait rank higher, it is the end.
    auto place = std::ranges::find_if(
        m_queue, [&](const Item& waiting) { return waiting->Priority <= item->Priority; });
    // News of the clan must stay in the order of its numbers, so it steps behind any older news.
    // With confirmation 4 and purchase 3 waiting, both of priority 2, exclusion 5 starts at index
    // 0 and moves to index 1, between them.
    for (auto other = place; IsNewsOfClan(*item) && other != m_queue.end(); ++other) {
        if (IsNewsOfClan(**other) && (*other)->Number < item->Number) place = other + 1;
    }
    m_queue.insert(place, item);
    // Comes after the insertion, so that listeners find the item in the queue. The notification is
    // forced because a shared item can be the same pointer as the last time.
    m_lastReceived.SetValueAndForceNotify(std::move(item));
}

void ReactiveRewardsStorage::EnqueueStaged() {
    // An item goes before those of its own priority, so backwards they keep their order.
    while (!m_staged.empty()) {
        // With W waiting and A, then B staged, all of one priority, B gives B, W and then A gives
        // A, B, W. Listeners hear of B before A.
        Enqueue(std::move(m_staged.back()));
        m_staged.pop_back();
    }
}

// The queue must not be empty, since front() does not check. From here on CountOf leaves the item
// out, while ItemOf still finds it in hand.
ReactiveRewardsStorage::Item ReactiveRewardsStorage::Dequeue() {
    m_isDequeuingNow = true;
    m_itemInHand = m_queue.front();
    m_queue.erase(m_queue.begin());
    return m_itemInHand;
}

void ReactiveRewardsStorage::EndHandling(bool hasFailed) {
    // The hand is emptied before the listeners are told, so they already see ItemInHand() as null
    // and get the item from the value itself.
    m_lastHandled.SetValueAndForceNotify({std::exchange(m_itemInHand, nullptr), hasFailed});
}

int ReactiveRewardsStorage::CountOf(ReactiveQueueItemType type) const {
    return static_cast<int>(std::ranges::count(m_queue, type, &ReactiveQueueItem::Type));
}

ReactiveRewardsStorage::Item ReactiveRewardsStorage::ItemOf(const ReactiveRewardItem& reward) const {
    const auto isIt = [&reward](const Item& item) {
        // Null when the payload holds another kind of data. A payload of the right kind may still
        // hold a null reference, hence the second check below.
        const auto* data = item ? std::get_if<Ref<ReactiveRewardItem>>(&item->Data) : nullptr;
        return data && *data && IsSame(**data, reward);
    };
    if (isIt(m_itemInHand)) return m_itemInHand;
    for (const auto* waiting : {&m_staged, &m_queue}) {
        const auto found = std::ranges::find_if(*waiting, isIt);
        if (found != waiting->end()) return *found;
    }
    return nullptr;
}

}  // namespace zarn::queue
