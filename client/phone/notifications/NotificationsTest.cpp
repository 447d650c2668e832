/*
 * Checks the planning of notifications, their life while the game is paused and resumed, and the
 * outcomes of a permission request. The fixture runs on a simulated phone and platform, and time
 * moves on when a test calls Pass. Plan and Await turn results into plain values: a line of text
 * with ids and fire times, or the status a request has reached. Within a test the steps build on
 * each other, since stored knowledge, focus and earlier answers carry over.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/phone/notifications/PushNotificationsScheduler.h"
#include "client/phone/testing/AppOnPhone.h"
#include "client/texts/BuiltInTexts.h"
#include "client/texts/Localization.h"
#include "core/testing/TestLog.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "platform/device/SystemLanguage.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

using LocalNotificationsHelper::kPostNotifications;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;
using Status = HVNotificationsPermissionStatus;
using enum TimeDelayVariant;

class NotificationsTest : public testing::Test, protected AppOnPhone {
 protected:
    // Expects day and time such as "10 21:00" and places them in May 2026. The parsed value is
    // used unchecked, so the text has to be well formed.
    static DateTime At(const std::string& dayAndTime) {
        return *ParseDate("2026.05." + dayAndTime, "yyyy.MM.dd HH:mm");
    }
    // The amount fills the days, the hours and the hour of day alike; the variant decides which of
    // them matters.
    static PushNotificationSettings Push(const char* id, TimeDelayVariant variant, int amount,
                                         int priority = 0) {
        return {.PushId = id,
                .PushTextIds = {1},
                .PushPriority = priority,
                .TimeDelayVariant = variant,
                .DynamicPushTrigger = DynamicPushTriggerType::BattlePassExpireIn3Days,
                .TimeDelayInDays = amount,
                .TimeDelayInHours = amount,
                .HourOfDay = amount};
    }
    std::string Plan(const std::string& now, const PushSettingsList& list) {
        std::string text;
        for (const auto& push :
             Get<PushNotificationsSchedulerService>().FilterAutomaticPushesAndSetFireTime(list, At(now)))
            text += fmt::format("[{} at {}]", push.PushNumericId, FormatDate(push.PushFireTime, "dd HH:mm"));
        return text;
    }
    // RequestPending here means either that the request is still running after the given time or
    // that it was turned away with that status.
    Status Await(const Task<Status>& request, Seconds time) {
        Pass(time);
        Status status = Status::RequestPending;
        // The task and the result are passed as arguments, not captured, because the lambda object
        // is gone after this statement. Awaiting just a finished task keeps the coroutine from
        // outliving the local status.
        Forget([](Task<Status> task, Status& result) -> Task<> {
            if (task.IsDone()) result = co_await task;
        }(request, status));
        return status;
    }

    TestLog m_log;
};

TEST_F(NotificationsTest, FireTimesFollowTheirRules) {
    // Two places are given out for the next day, by priority: 30 gets noon, 10 gets the evening
    // and 0 goes empty-handed. Push 1, with a delay of 0, gets no time at 21:00. The id "4-0"
    // counts as 40.
    EXPECT_EQ(Plan("10 21:00", {Push("1", MorningOrEvening, 0), Push("2", MorningOrEvening, 1, 0),
                                Push("3", MorningOrEvening, 1, 10), Push("4-0", MorningOrEvening, 1, 30)}),
              "[40 at 11 12:00][3 at 11 20:00]");
    // Two hours after 23:00 would be 01:00 at night, and that push is dropped.
    EXPECT_EQ(Plan("10 23:00", {Push("1", InHours, 2), Push("2", InDays, 2)}), "[2 at 12 23:00]");
    // At 18:30 the hour 18 has passed and moves to the next day, while 19 is still to come. The
    // result is in order of time, not of the list.
    EXPECT_EQ(Plan("10 18:30", {Push("1", HardTime, 18), Push("2", HardTime, 19)}),
              "[2 at 10 19:00][1 at 11 18:00]");
    // Without a known end of the battle pass the trigger has no day to count from. With the 15th
    // as the end, three days earlier is the 12th, at the push's own hour 18.
    EXPECT_EQ(Plan("10 10:00", {Push("1", Dynamic, 18)}), "");
    auto& known = Get<PersistentPushNotificationsRepository>();
    known.BattlePassScaleEndTime = At("15 03:00");
    EXPECT_EQ(Plan("10 10:00", {Push("1", Dynamic, 18)}), "[1 at 12 18:00]");

    PushNotificationSettings reward = Push("1", InHours, 2);
    reward.HaveRestriction = true;
    // One kind of reward known to be missing is not enough to hold the push back; it goes when the
    // daily quests have none either.
    known.HasAvailableFreeRewards = false;
    EXPECT_EQ(Plan("10 10:00", {reward}), "[1 at 10 12:00]");
    known.HasAvailableDailyQuestsRewards = false;
    EXPECT_EQ(Plan("10 10:00", {reward}), "");
}

TEST_F(NotificationsTest, TheyExistOnlyWhileTheGameIsAway) {
    auto& known = Get<PersistentPushNotificationsRepository>();
    const DateTime now = TimeUtils::GetDateTime();
    // Gives 23:59 on the day before yesterday, whatever the time of the run.
    known.StoreActivity(DayOf(now) - std::chrono::days(1) - std::chrono::minutes(1));
    LogOn();
    // The expected text below is English, so the language is fixed here.
    Get<Localization>().SetCurrentLocale(nullptr, New<HolmvikLocale>(),
                                         ReadBuiltInTexts(SystemLanguage::English));
    // Both battles start in an hour and share the one notification 42, which is due four minutes
    // before, hence the 56 minutes.
    known.Matching2x2DateTime = known.Matching3x3DateTime = now + std::chrono::hours(1);
    SimulatedNotifications& phone = Phone.Notifications();
    Platform.Application.SetPaused(true);
    // An assertion that ends the test, because the lines below rely on 42 being there.
    ASSERT_THAT(phone.Scheduled, ElementsAre(Key(31), Key(42)));
    EXPECT_EQ(phone.Scheduled[42].FireTime, now + std::chrono::minutes(56));
    EXPECT_EQ(phone.Scheduled[42].Text, "Team battles are about to begin.");

    // Plays the firing of the notifications and the player's tap on one of them. The permission is
    // granted beforehand, so the return to the game does not depend on an answer.
    phone.Delivered = phone.Scheduled;
    phone.Open(42);
    Phone.Permissions().Granted.insert(kPostNotifications);
    Platform.Application.SetPaused(false);
    // Leaves time for work that is put off to a later frame, such as the delivery of the opened
    // notification.
    Pass(Seconds(0.2));
    EXPECT_THAT(phone.Scheduled, IsEmpty());
    EXPECT_THAT(phone.Delivered, IsEmpty());
    EXPECT_THAT(Events->Lines,
                Contains(testing::EndsWith("NotificationType=TeamBattle2Х2Notification StringId=150005")));
    EXPECT_THAT(Events->Lines, Contains(testing::StartsWith("PushChange")));
}

TEST_F(NotificationsTest, APermissionIsRefusedGrantedOrNeverAnswered) {
    // The service measures waiting with the clock given here, so the delays set below decide
    // whether a refusal counts as the system's.
    AndroidPermissionService service(Services.Resolve<HVNotificationCenter>(),
                                     Services.Resolve<HVPackagesLoggerAdapter>(),
                                     &TimeUtils::GetScaledMilliTicks);
    std::vector<Status> changes;
    const Subscription listening = service.PermissionStatusUpdated.Subscribe(
        [&](const PermissionUpdateInfo& update) { changes.push_back(update.NewStatus); });
    const auto ask = [&] { return service.RequestPermission(kPostNotifications, "Test", {}); };

    // The refusal takes 2000 ms, well over the limit of 500, so it counts as the player's. The
    // second request comes while the first is open and is turned away without waiting.
    Phone.Permissions().Decision = {false, Seconds(2)};
    const Task<Status> first = ask();
    EXPECT_EQ(Await(ask(), {}), Status::RequestPending);
    EXPECT_EQ(Await(first, Seconds(3)), Status::Denied);
    EXPECT_FALSE(service.IsLastPermissionRequestDeniedByTheSystem(kPostNotifications));
    // Without a delay the refusal comes in under 500 ms and is put down to the system.
    Phone.Permissions().Decision = {false};
    EXPECT_EQ(Await(ask(), Seconds(1)), Status::Denied);
    EXPECT_TRUE(service.IsLastPermissionRequestDeniedByTheSystem(kPostNotifications));
    // 2 is the number of Denied, and the two dots belong to the key. Both are what players' phones
    // have stored, so a change here would lose their answers.
    EXPECT_EQ(Platform.Preferences.GetInt("PermissionRequestService.Permission..POST_NOTIFICATIONS.Status"),
              2);

    Phone.Permissions().Decision.Comes = false;
    const Task<Status> unanswered = ask();
    // Ten seconds are not enough to give up, because the three seconds start with the return of
    // the focus. Once it is back, 3.5 seconds suffice.
    EXPECT_EQ(Await(unanswered, Seconds(10)), Status::RequestPending);
    Platform.Application.SetFocus(true);
    EXPECT_EQ(Await(unanswered, Seconds(3.5)), Status::CancelledByTimeout);

    // The focus flag is still set from the step before. The request would end too early if it did
    // not clear the flag first.
    const Task<Status> inSettings = service.RequestPermissionInSettings(
        kPostNotifications, "Test", [this] { Platform.Application.SetFocus(false); }, [] { return true; },
        {});
    Platform.Application.SetFocus(true);
    EXPECT_EQ(Await(inSettings, Seconds(0.2)), Status::Allowed);
    // Three changes out of four finished requests: the second refusal left the status at Denied
    // and was not announced.
    EXPECT_THAT(changes, ElementsAre(Status::Denied, Status::CancelledByTimeout, Status::Allowed));
}

}  // namespace
}  // namespace zarn
