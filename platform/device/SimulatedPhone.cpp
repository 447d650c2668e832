/*
 * Plays the exchanges that take more than one step: the permission dialog, notifications that fall
 * due, purchases, advertisements, attribution and the games sign-in. A call stores what it was
 * told, queues the outcome with Later or Answer and returns, so the caller has control again
 * before a listener or subscriber hears of it. State changes before the news goes out, and a
 * handler that asks back already sees the new state. Where two queued steps must keep their order,
 * the second is due a millisecond later.
 */
#include "platform/device/SimulatedPhone.h"

#include <algorithm>
#include <ctime>
#include <nlohmann/json.hpp>
#include <random>

#include "platform/device/Application.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

const std::string PostNotifications = "android.permission.POST_NOTIFICATIONS";

// Adds the zone's present offset from UTC, daylight saving included: at two hours east tm_gmtoff
// is 7200, so 10:00 UTC becomes 12:00.
DateTime LocalNow() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return DateTime::UtcNow() + std::chrono::seconds(local.tm_gmtoff);
}

/// No two purchases have the same, whichever store they are from.
std::string NewTransaction() {
    // Two draws of 32 bits give 16 hexadecimal digits, padded with zeros so that the length stays
    // the same.
    std::random_device chance;
    return fmt::format("simulated-{:08x}{:08x}", chance(), chance());
}

/// A receipt in the form of the phone's store. No real server takes it for one of its own.
std::string ReceiptOf(const StoreProduct& product) {
    using nlohmann::json;
    // The texts are nested: the purchase is dumped into a string inside the payload, and the
    // payload into a string inside the receipt. A reader has to parse three times to reach
    // orderId. TransactionId must be set before this runs.
    const json purchase = {{"orderId", product.TransactionId}, {"productId", product.Id}};
    const json payload = {{"json", purchase.dump()}, {"signature", "simulated"}};
    return json{
        {"Store", "GooglePlay"}, {"TransactionID", product.TransactionId}, {"Payload", payload.dump()}}
        .dump();
}

}  // namespace

// A permission already granted is answered true without a dialog, so the focus stays. Otherwise
// the answer comes from Decision, and the outcome is kept for later calls.
Task<bool> SimulatedPermissions::Request(std::string permission) {
    if (Granted.contains(permission)) co_return co_await Answer(Reply<bool>{true});

    // The dialog covers the application; the answer comes a moment before the focus returns.
    Later([] {
        if (Application::Exists()) Application::Current().SetFocus(false);
    });
    // The focus loss is queued with no delay, so the extra millisecond makes the answer due after
    // it, even when Decision.After is 0.
    const bool granted = co_await Answer(
        Reply<bool>{Decision.Value, Decision.After + Seconds(1e-3), Decision.Failure, Decision.Comes});
    Later([] {
        if (Application::Exists()) Application::Current().SetFocus(true);
    });
    (granted ? Granted : Refused).insert(permission);
    // A grant after an earlier refusal clears it; otherwise ShouldExplain would stay true for a
    // granted permission.
    if (granted) Refused.erase(permission);
    co_return granted;
}

// Clock starts as the local time and can be replaced by a test; FireTime is compared with it, so
// both must be on the same clock. A FrameLoop must exist already. Delivery runs last in Update,
// after the frame's other work there has scheduled or cancelled.
SimulatedNotifications::SimulatedNotifications(SimulatedPermissions& permissions)
    : Clock(&LocalNow), m_permissions(permissions) {
    m_frames = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { DeliverDue(); });
}

void SimulatedNotifications::RegisterChannel(NotificationChannel channel) {
    Channels[channel.Id] = std::move(channel);
}

// A notification with an Id that is already scheduled replaces the earlier one.
void SimulatedNotifications::Schedule(LocalNotification notification) {
    Scheduled[notification.Id] = std::move(notification);
}

// Moves what is due from Scheduled to Delivered and then tells the subscribers. One reading of the
// clock serves the whole batch, and a FireTime equal to it counts as due. The batch goes out in
// the order of the ids, not of the times.
void SimulatedNotifications::DeliverDue() {
    if (Scheduled.empty()) return;
    const DateTime now = Clock();
    // Collected first, because a subscriber may schedule or cancel while it is told, and that
    // would change the map under the loop.
    std::vector<LocalNotification> due;
    std::erase_if(Scheduled, [&](const auto& entry) {
        if (entry.second.FireTime > now) return false;
        due.push_back(entry.second);
        return true;
    });
    for (const LocalNotification& notification : due) {
        Delivered[notification.Id] = notification;
        m_received.OnNext(notification);
    }
}

void SimulatedNotifications::Open(int id) {
    const auto found = Delivered.find(id);
    if (found == Delivered.end()) throw ArgumentException("No such notification was delivered");
    // Set at once, so LastOpened knows the notification before Received reports it. It leaves
    // Delivered, so opening the same id again throws unless it was delivered anew.
    Opened = found->second;
    Delivered.erase(found);
    Later([this] { m_received.OnNext(*Opened); });
}

// Granted is asked first and wins; a permission in neither set was not requested yet.
NotificationPermission SimulatedNotifications::Permission() const {
    if (m_permissions.IsGranted(PostNotifications)) return NotificationPermission::Allowed;
    return m_permissions.Refused.contains(PostNotifications) ? NotificationPermission::Denied
                                                             : NotificationPermission::NotRequested;
}

Task<bool> SimulatedNotifications::RequestPermission() { return m_permissions.Request(PostNotifications); }

bool SimulatedNotifications::ShouldExplainPermission() const {
    return m_permissions.ShouldExplain(PostNotifications);
}

void SimulatedStore::Start(std::vector<std::string> productIds, IStoreListener& listener) {
    // Set before the answer comes, so Buy is accepted as soon as Start has been called.
    // StartFailure is read when the answer falls due; with a failure nothing is offered or
    // delivered.
    m_listener = &listener;
    Later([this, ids = std::move(productIds)] {
        if (StartFailure) return m_listener->OnStoreFailed(*StartFailure, "The store does not start");
        Offer(ids);
        m_listener->OnStoreStarted();
        // Goes over a copy, because Deliver can confirm a purchase and so erase it from Pending
        // during the loop.
        for (const StoreProduct& purchase : std::vector(Pending)) Deliver(purchase);
    });
}

// Copies products from the Catalog to the list that Products shows. Ids that the Catalog lacks are
// passed over, and a product offered before keeps its first copy, so a later change in the Catalog
// does not reach it.
void SimulatedStore::Offer(const std::vector<std::string>& productIds) {
    for (const std::string& id : productIds) {
        const auto sold = std::ranges::find(Catalog, id, &StoreProduct::Id);
        const auto known = std::ranges::find(m_products, id, &StoreProduct::Id);
        if (sold != Catalog.end() && known == m_products.end()) m_products.push_back(*sold);
    }
}

Task<> SimulatedStore::Fetch(std::vector<std::string> productIds) {
    co_await Answer(Reply<int>{0, AnswerTime});
    Offer(productIds);
}

void SimulatedStore::Buy(const std::string& productId, const std::string&) {
    if (!m_listener) throw InvalidOperationException("The store has not started");
    if (!AnswersPurchases) return;
    // The outcome is decided when the answer falls due, not when Buy is called, so PurchaseFailure
    // and Pending count as they are then.
    Later(
        [this, productId] {
            const auto found = std::ranges::find(m_products, productId, &StoreProduct::Id);
            // A product that was not offered still gets an entry with its id, so the listener can
            // tell which purchase failed.
            StoreProduct purchase = found == m_products.end() ? StoreProduct{.Id = productId} : *found;
            const bool isSold = found != m_products.end() && found->IsAvailable;
            const bool isPending = std::ranges::count(Pending, productId, &StoreProduct::Id) > 0;
            if (PurchaseFailure || !isSold || isPending) {
                // PurchaseFailure comes before the other reasons. Without it, a product not for
                // sale gives ProductUnavailable, and one for sale but already in Pending gives
                // ExistingPurchasePending.
                const auto reason =
                    PurchaseFailure.value_or(isSold ? StorePurchaseFailure::ExistingPurchasePending
                                                    : StorePurchaseFailure::ProductUnavailable);
                return m_listener->OnPurchaseFailed(purchase, reason, "The purchase failed");
            }
            purchase.TransactionId = NewTransaction();
            purchase.Receipt = ReceiptOf(purchase);
            // Must come before Deliver: a listener that returns true has the purchase confirmed at
            // once, and Confirm has to find it here.
            Pending.push_back(purchase);
            Deliver(purchase);
        },
        AnswerTime);
}

// When the listener returns false, the purchase stays in Pending until Confirm is called. The
// argument must not be an element of Pending, since the listener may call Confirm itself and erase
// it.
void SimulatedStore::Deliver(const StoreProduct& purchase) {
    if (m_listener->OnPurchased(purchase)) Confirm(purchase.Id);
}

void SimulatedStore::Confirm(const std::string& productId) {
    const auto found = std::ranges::find(Pending, productId, &StoreProduct::Id);
    if (found != Pending.end()) Pending.erase(found);
}

Task<> SimulatedStore::RestorePurchases() {
    co_await Answer(Reply<int>{.Failure = "This store does not restore purchases"});
}

void SimulatedAds::SetManualLoading(AdFormat format, bool manual) {
    if (manual) {
        m_manual.insert(format);
    } else {
        m_manual.erase(format);
    }
}

void SimulatedAds::Start(std::string, std::string userId, std::vector<AdFormat> formats) {
    UserId = std::move(userId);
    Later([this, formats = std::move(formats)] {
        m_started.OnNext(StartResult);
        if (!StartResult.Success) return;
        m_segments.OnNext("simulated");
        for (const AdFormat format : formats) {
            // Rewarded videos load by themselves unless they are wanted by hand; the other kind never does.
            if (format == AdFormat::Rewarded && !m_manual.contains(format)) Load(format);
        }
    });
}

// The format is ready before the event goes out, so a subscriber can call Show from the Ready
// event.
void SimulatedAds::Load(AdFormat format) {
    Later(
        [this, format] {
            if (!LoadFails) m_ready.insert(format);
            Raise(format, LoadFails ? AdEventKind::LoadFailed : AdEventKind::Ready);
        },
        LoadTime);
}

void SimulatedAds::Show(AdFormat format) {
    // The loaded advertisement is used up even if ShowFails is set, because the erase is evaluated
    // first. Another Show needs another Load.
    const bool shows = m_ready.erase(format) > 0 && !ShowFails;
    Later([this, format, shows] { Raise(format, shows ? AdEventKind::Opened : AdEventKind::ShowFailed); });
    if (!shows) return;
    // The extra millisecond keeps the end behind Opened when ShowTime is 0. A reward comes before
    // Closed.
    Later(
        [this, format] {
            if (IsWatched) Raise(format, AdEventKind::Rewarded);
            Raise(format, AdEventKind::Closed);
        },
        ShowTime + Seconds(1e-3));
}

void SimulatedAds::Raise(AdFormat format, AdEventKind kind) {
    AdEvent event{.Format = format, .Kind = kind, .Info = "simulated"};
    if (kind == AdEventKind::LoadFailed || kind == AdEventKind::ShowFailed) event.ErrorCode = -1;
    if (kind == AdEventKind::Rewarded && format == AdFormat::Rewarded) {
        event.Placement = "placement";
        event.RewardName = "reward";
        event.RewardAmount = 1;
    }
    m_events.OnNext(event);
}

// Answers are due a second apart: three of them come after 0, 1 and 2 seconds. With none, the
// function is not called.
void SimulatedAttribution::RequestInfo(std::function<void(const Info&)> answer) {
    Seconds after(0);
    for (const Info& info : Answers) {
        Later([answer, info] { answer(info); }, after);
        after += Seconds(1);
    }
}

// Success sticks: a later Cancelled leaves the player signed in. SignedIn is set before the caller
// resumes; if the answer fails, the exception passes through and SignedIn stays as it was.
Task<GamesSignInStatus> SimulatedGames::Finish(Task<GamesSignInStatus> answer) {
    const GamesSignInStatus status = co_await std::move(answer);
    SignedIn = SignedIn || status == GamesSignInStatus::Success;
    co_return status;
}

}  // namespace zarn
