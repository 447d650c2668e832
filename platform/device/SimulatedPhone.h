/*
 * Keeps the state of a simulated phone in public members: settings that shape the answers, and
 * records of the calls made. SimulatedPhone owns the services and hands them out under their
 * concrete types, so a test reaches those members through the accessors that the application uses.
 * Questions with a single answer return Answer with a Reply, which is copied at the call, so a
 * change made afterwards counts for the next question. Other exchanges are queued with Later. Both
 * need frames to pass: set the members, ask, then run frames before looking at the outcome.
 */
#pragma once
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "platform/device/Phone.h"
#include "platform/device/SimulatedService.h"

// Stands in for a phone on a desktop machine and in tests. Its services answer as a phone's would, later and
// in the same order; public members say what they answer and show what they were told.

namespace zarn {

// The service base is private, here and in the classes below, so Answer and Later are for the
// class itself and not for its users.
class SimulatedPhoneSystem final : public IPhoneSystem, SimulatedService {
 public:
    std::optional<DateTime> InstallTime() const override { return Installed; }
    std::optional<std::int64_t> RuntimeMaxMemory() const override { return MaxMemory; }
    // Counts the request and lets the process go on, so a test can check it afterwards.
    void EndProcess() override { ++ProcessesEnded; }
    Task<AdvertisingInfo> RequestAdvertisingInfo() override { return Answer(Advertising); }

    std::optional<DateTime> Installed;
    std::optional<std::int64_t> MaxMemory;
    int ProcessesEnded = 0;
    // Has an Error in its Value and no Failure, so the task succeeds and the caller finds the
    // error in the result.
    Reply<AdvertisingInfo> Advertising{{.Error = "There is no advertising identifier"}};
};

// Request moves a permission between the two sets according to Decision. Notifications read the
// same sets, so a grant made here shows there at once.
class SimulatedPermissions final : public IPermissionSystem, SimulatedService {
 public:
    bool IsGranted(const std::string& permission) const override { return Granted.contains(permission); }
    Task<bool> Request(std::string permission) override;
    bool ShouldExplain(const std::string& permission) const override { return Refused.contains(permission); }

    /// The player's answer to the dialog.
    Reply<bool> Decision{true};
    // Can be filled beforehand. A name in Granted is answered without a dialog; a name in Refused
    // does not prevent another dialog.
    std::set<std::string> Granted, Refused;
};

// A notification goes from Scheduled to Delivered when Clock reaches its FireTime, and from there
// to Opened when Open is called. Delivery looks at the time alone: the permission and Exactly do
// not hold it back.
class SimulatedNotifications final : public INotificationSystem, SimulatedService {
 public:
    explicit SimulatedNotifications(SimulatedPermissions& permissions);

    void RegisterChannel(NotificationChannel channel) override;
    void Schedule(LocalNotification notification) override;
    void CancelScheduled(int id) override { Scheduled.erase(id); }
    void CancelDelivered(int id) override { Delivered.erase(id); }
    void CancelAllScheduled() override { Scheduled.clear(); }
    void CancelAllDelivered() override { Delivered.clear(); }
    // Reports a notification when it is delivered and once more when it is opened; LastOpened
    // tells which one was opened last.
    Observable<LocalNotification> Received() override { return m_received.AsObservable(); }
    std::optional<LocalNotification> LastOpened() const override { return Opened; }
    NotificationPermission Permission() const override;
    Task<bool> RequestPermission() override;
    bool ShouldExplainPermission() const override;
    void OpenSettings() override { ++SettingsOpened; }
    bool SchedulesExactly() const override { return Exactly; }
    // Granted at once and without a dialog, like the battery request below.
    void RequestExactScheduling() override { Exactly = true; }
    bool IgnoresBatteryOptimizations() const override { return IgnoresBattery; }
    void RequestIgnoringBatteryOptimizations() override { IgnoresBattery = true; }

    /// The player opens a delivered notification.
    void Open(int id);

    std::map<std::string, NotificationChannel> Channels;
    // Keyed by the notification's id, so there is one entry for each id in either map. Cancelling
    // an id that is not there does nothing.
    std::map<int, LocalNotification> Scheduled, Delivered;
    std::optional<LocalNotification> Opened;
    bool Exactly = true, IgnoresBattery = false;
    int SettingsOpened = 0;
    /// The local time, by which notifications come.
    std::function<DateTime()> Clock;

 private:
    void DeliverDue();

    // Not owned; must live as long as this object.
    SimulatedPermissions& m_permissions;
    Subject<LocalNotification> m_received;
    // Holds the subscription whose callback uses this object, so it belongs to the object's own
    // lifetime.
    Subscription m_frames;
};

// Start and Fetch copy products from Catalog to m_products, and Buy sells only from the latter. A
// purchase waits in Pending until the listener accepts it or Confirm is called.
class SimulatedStore final : public IStore, SimulatedService {
 public:
    void Start(std::vector<std::string> productIds, IStoreListener& listener) override;
    const std::vector<StoreProduct>& Products() const override { return m_products; }
    Task<> Fetch(std::vector<std::string> productIds) override;
    void Buy(const std::string& productId, const std::string& payload) override;
    void Confirm(const std::string& productId) override;
    // Agrees with RestorePurchases, which fails each time.
    bool CanRestorePurchases() const override { return false; }
    Task<> RestorePurchases() override;

    /// What the store has to sell.
    std::vector<StoreProduct> Catalog;
    // Empty lets the store start. It is read when the start is answered, so it can still be set
    // right after Start.
    std::optional<StoreStartFailure> StartFailure;
    // When set, purchases fail with this reason, even for products that are for sale.
    std::optional<StorePurchaseFailure> PurchaseFailure;
    // False: Buy returns and the listener hears nothing, neither success nor failure.
    bool AnswersPurchases = true;
    // The delay of Fetch and Buy; Start does not use it.
    Seconds AnswerTime{0};
    /// Bought and not confirmed; they stay when the application starts again.
    std::vector<StoreProduct> Pending;

 private:
    void Offer(const std::vector<std::string>& productIds);
    void Deliver(const StoreProduct& purchase);

    std::vector<StoreProduct> m_products;
    // Null until Start, and Buy throws while it is. Not owned.
    IStoreListener* m_listener = nullptr;
};

// Each format goes through load, ready and show. Show uses up what Load made ready, and nothing
// loads again by itself after Closed.
class SimulatedAds final : public IAdService, SimulatedService {
 public:
    void ValidateIntegration() override {}
    void SetManualLoading(AdFormat format, bool manual) override;
    void Start(std::string applicationKey, std::string userId, std::vector<AdFormat> formats) override;
    Observable<AdStartResult> Started() override { return m_started.AsObservable(); }
    Observable<std::string> SegmentReceived() override { return m_segments.AsObservable(); }
    bool IsReady(AdFormat format) const override { return m_ready.contains(format); }
    void Load(AdFormat format) override;
    void Show(AdFormat format) override;
    Observable<AdEvent> Events() override { return m_events.AsObservable(); }

    // With Success false, Started still reports the result, but no segment follows and no video is
    // loaded.
    AdStartResult StartResult{.Success = true};
    // LoadFails is read when the load ends, ShowFails at the moment Show is called.
    bool LoadFails = false, ShowFails = false;
    /// False: the player closes the advertisement too early.
    bool IsWatched = true;
    // Both count from the call to Load or Show, on the unscaled clock, so a paused or slowed game
    // does not stretch them.
    Seconds LoadTime{0}, ShowTime{0};
    std::string UserId;

 private:
    void Raise(AdFormat format, AdEventKind kind);

    // Sets, so loading a format twice before it is shown still allows one Show.
    std::set<AdFormat> m_ready, m_manual;
    Subject<AdStartResult> m_started;
    Subject<std::string> m_segments;
    Subject<AdEvent> m_events;
};

// One object serves both analytics and crash reports, so what is told to either ends up in the
// same records.
class SimulatedAnalytics final : public IAppAnalytics, public ICrashReports, SimulatedService {
 public:
    Task<std::string> RequestDeviceId() override { return Answer(DeviceId); }
    // Shares Keys with SetCustomKey; the same key set through both keeps the later value.
    void SetErrorEnvironment(const std::string& key, const std::string& value) override { Keys[key] = value; }
    Task<int> CheckDependencies() override { return Answer(Dependencies); }
    void SetUserId(const std::string& id) override { UserId = id; }
    void SetCustomKey(const std::string& key, const std::string& value) override { Keys[key] = value; }
    void Log(const std::string& line) override { Lines.push_back(line); }

    Reply<std::string> DeviceId{"simulated-device"};
    Reply<int> Dependencies{0};
    std::string UserId;
    std::map<std::string, std::string> Keys;
    std::vector<std::string> Lines;
};

// Calls are recorded in the order they come, in one list for events and another for transactions.
class SimulatedAttribution final : public IAttribution, SimulatedService {
 public:
    void Connect(const std::string&) override { ++Connections; }
    std::string InstallationId() const override { return Installation; }
    void SetUserId(const std::string& id) override { UserId = id; }
    // An event without a value is kept with an empty optional, which a test can tell from an empty
    // text.
    void SendEvent(const std::string& name, std::optional<std::string> value) override {
        Sent.emplace_back(name, std::move(value));
    }
    void Report(const StoreTransaction& transaction) override { Transactions.push_back(transaction); }
    void RequestInfo(std::function<void(const Info&)> answer) override;

    std::string Installation = "simulated-installation", UserId;
    /// Given one after the other to each request.
    std::vector<Info> Answers{{{"campaign_id", "0"}, {"campaign_name", "none"}}};
    int Connections = 0;
    std::vector<std::pair<std::string, std::optional<std::string>>> Sent;
    std::vector<StoreTransaction> Transactions;
};

// The player's id, name and picture are empty until SignedIn is true. Finish sets it after a
// successful answer; a test may also set it directly.
class SimulatedGames final : public IGamesService, SimulatedService {
 public:
    int Availability() const override { return AvailabilityCode; }
    bool IsSignedIn() const override { return SignedIn; }
    std::string UserId() const override { return SignedIn ? Id : ""; }
    std::string UserName() const override { return SignedIn ? Name : ""; }
    std::string UserImageUrl() const override { return SignedIn ? ImageUrl : ""; }
    Task<GamesSignInStatus> SignInSilently() override { return Finish(Answer(Silent)); }
    Task<GamesSignInStatus> SignIn() override { return Finish(Answer(Interactive)); }
    Task<std::string> RequestServerCode() override { return Answer(ServerCode); }

    int AvailabilityCode = 0;
    bool SignedIn = false;
    std::string Id = "player-1", Name = "Player", ImageUrl;
    // By default the silent attempt is cancelled and the interactive one succeeds, so a run starts
    // signed out and signs in on request.
    Reply<GamesSignInStatus> Silent{GamesSignInStatus::Cancelled}, Interactive{GamesSignInStatus::Success};
    Reply<std::string> ServerCode{"server-code"};

 private:
    Task<GamesSignInStatus> Finish(Task<GamesSignInStatus> answer);
};

// Answers at once and so needs no service base. Patterns are recorded only while Present is true.
class SimulatedVibrator final : public IVibrator {
 public:
    bool IsPresent() const override { return Present; }
    // Written as a pattern that waits 0 ms and then vibrates: 40 becomes {0, 40}. Played thus has
    // one form for both overloads.
    void Vibrate(std::int64_t milliseconds) override { Vibrate(std::vector<std::int64_t>{0, milliseconds}); }
    void Vibrate(const std::vector<std::int64_t>& pattern) override {
        if (Present) Played.push_back(pattern);
    }
    void Cancel() override {}

    bool Present = true;
    std::vector<std::vector<std::int64_t>> Played;
};

// Gives Rate and Acceleration only while present and enabled, and zero vectors otherwise.
class SimulatedGyroscope final : public IGyroscope {
 public:
    bool IsPresent() const override { return Present; }
    bool IsEnabled() const override { return Present && m_enabled; }
    // Remembered even without a sensor: if Present becomes true later, the gyroscope is enabled at
    // once.
    void SetEnabled(bool enabled) override { m_enabled = enabled; }
    Vector3 RotationRate() const override { return IsEnabled() ? Rate : Vector3(0); }
    Vector3 UserAcceleration() const override { return IsEnabled() ? Acceleration : Vector3(0); }
    float UpdateInterval() const override { return 1.0f / 60; }

    bool Present = false;
    Vector3 Rate{0}, Acceleration{0};

 private:
    bool m_enabled = false;
};

// Untouched replies give the code 0 after at least a frame.
class SimulatedReviews final : public IReviewService, SimulatedService {
 public:
    Task<int> RequestFlow() override { return Answer(Request); }
    Task<int> LaunchFlow() override { return Answer(Launch); }

    Reply<int> Request, Launch;
};

// Info and Update are separate replies, so a test can offer an update and still let its start
// fail.
class SimulatedUpdates final : public IUpdateService, SimulatedService {
 public:
    Task<AppUpdateInfo> RequestInfo() override { return Answer(Info); }
    Task<int> StartImmediateUpdate() override { return Answer(Update); }

    Reply<AppUpdateInfo> Info;
    Reply<int> Update;
};

// The accessors narrow the return types of Phone, so a test that holds this class needs no cast to
// reach the settings.
class SimulatedPhone final : public Phone {
 public:
    SimulatedPhoneSystem& System() override { return m_system; }
    SimulatedNotifications& Notifications() override { return m_notifications; }
    SimulatedPermissions& Permissions() override { return m_permissions; }
    SimulatedVibrator& Vibrator() override { return m_vibrator; }
    SimulatedGyroscope& Gyroscope() override { return m_gyroscope; }
    SimulatedStore& Store() override { return m_store; }
    SimulatedAds& Ads() override { return m_ads; }
    SimulatedAnalytics& Analytics() override { return m_analytics; }
    // The same object as Analytics.
    SimulatedAnalytics& CrashReports() override { return m_analytics; }
    SimulatedAttribution& Attribution() override { return m_attribution; }
    SimulatedGames& Games() override { return m_games; }
    SimulatedReviews& Reviews() override { return m_reviews; }
    SimulatedUpdates& Updates() override { return m_updates; }

 private:
    SimulatedPhoneSystem m_system;
    // Must stay above m_notifications, which keeps a reference to it: members are built in this
    // order and destroyed in reverse.
    SimulatedPermissions m_permissions;
    SimulatedNotifications m_notifications{m_permissions};
    SimulatedVibrator m_vibrator;
    SimulatedGyroscope m_gyroscope;
    SimulatedStore m_store;
    SimulatedAds m_ads;
    SimulatedAnalytics m_analytics;
    SimulatedAttribution m_attribution;
    SimulatedGames m_games;
    SimulatedReviews m_reviews;
    SimulatedUpdates m_updates;
};

}  // namespace zarn
