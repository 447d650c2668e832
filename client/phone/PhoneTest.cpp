/*
 * Tests the phone services against a simulated phone: vibration, analytics and purchases, the
 * check of the games service and the search for the campaign. A test prepares the phone's answers
 * or the settings, logs on where the services need it, lets time pass and then compares what the
 * phone, the log or the events have recorded.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/config/DeviceSound.h"
#include "client/phone/Feedback.h"
#include "client/phone/PlayGameServicesChecker.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/phone/analytics/AttributionData.h"
#include "client/phone/billing/StoreRecords.h"
#include "client/phone/testing/AppOnPhone.h"
#include "core/testing/TestLog.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class PhoneTest : public testing::Test, protected AppOnPhone {
 protected:
    TestLog m_log;
};

TEST_F(PhoneTest, VibrationFollowsTheSetting) {
    LogOn();
    Vibro::Event(VibroEventType::ImpactMedium);
    // No enumerator has the value 5, so neither table in VibroManager.cpp contains it and nothing
    // is played.
    Vibro::Event(VibroEventType{5});
    FeedbackNotificatorHelper::VibroSuccess.Notify();
    Get<PersistentDeviceSoundRepository>().Vibro = false;
    Vibro::Event(VibroEventType::BoomHeavy);
    // The 30 is the length for ImpactMedium, and the second list is the only pattern of
    // NotifySuccess. BoomHeavy leaves no trace because the setting was off by then.
    EXPECT_THAT(Phone.Vibrator().Played,
                ElementsAre(ElementsAre(0, 30), ElementsAre(35, 5, 10, 5, 5, 10, 5, 40)));
}

TEST_F(PhoneTest, EachAnalyticsServiceGetsItsShareAndNoneTheSessionsId) {
    LogOn();
    Pass(Seconds(0.3));
    const auto& mediator = Get<AnalyticsAdaptersMediator>();
    mediator.UpdateAccountId(7);
    mediator.UpdateSessionId("open-sesame");
    AnalyticsParams gold;
    gold.Add(AnalyticsParamNameI::GoldCount, 500);
    mediator.SendCustomEvent(AnalyticsEventType::Event_17_Gold_In_App_Purchase_Success, gold);
    // This receipt is an empty array without a json field. The test expects an exception in the
    // log and only the receipt of the second purchase among the transactions, so one bad purchase
    // must not stop the next.
    mediator.SendPurchaseEvent({{"1", "", "gems", HVBillingGameStore::GooglePlay, "[]", "signed"}, {}});
    mediator.SendPurchaseEvent(
        {{"2", "", "gems", HVBillingGameStore::GooglePlay, R"({"json": "paid"})", "signed"}, {}});
    Platform.Application.SetFocus(false);

    EXPECT_EQ(HVSystemInfo::Current().Facts().AnalyticsDuid, "simulated-device");
    EXPECT_EQ(Phone.Analytics().Keys["AccountId"], "7");
    // The id that was given has 11 characters and the recorded one 8, so the id itself is not
    // passed on. The last check makes sure that the log does not show it either.
    EXPECT_EQ(Phone.Analytics().Keys["SessionId"].size(), 8u);
    EXPECT_THAT(Phone.Analytics().Lines, ElementsAre("Application focus changed: False"));
    EXPECT_THAT(Phone.Attribution().Sent,
                ElementsAre(testing::Pair("Event_17_Gold_In_App_Purchase_Success", "500")));
    EXPECT_THAT(Phone.Attribution().Transactions,
                ElementsAre(testing::Field(&StoreTransaction::Receipt, "paid")));
    EXPECT_THAT(m_log.Entries, Contains(HasSubstr("SendPurchaseEvent::mediator sent with an exception")));
    EXPECT_THAT(m_log.Entries, Not(Contains(HasSubstr("open-sesame"))));
}

TEST_F(PhoneTest, TheGamesServiceCanBeUsedUnlessItsAnswerIsHopelessOrUnknown) {
    // Answer is the phone's code and Status what the checker makes of it. 12 lies in a gap of the
    // enum, between NOT_LICENSED at 11 and CANCELED at 13, so it becomes -1. 2 and 24 are no
    // success, yet they still count as usable.
    struct {
        int Answer, Status;
        bool IsAvailable;
    } const cases[] = {{0, 0, true},    {1, 1, false},   {2, 2, true},
                       {11, 11, false}, {12, -1, false}, {24, 24, true}};
    for (const auto& [answer, status, isAvailable] : cases) {
        Phone.Games().AvailabilityCode = answer;
        const auto found = PlayGameServicesChecker::GetGooglePlayServicesStatus();
        EXPECT_EQ(found.Status, status);
        EXPECT_EQ(found.IsPlayGamesServicesAvailable, isAvailable) << answer;
    }
    // From here on the platform counts as neither Android nor iOS, and the checker answers without
    // asking the phone.
    ApplicationUtils::ClassInitiate();
    EXPECT_EQ(PlayGameServicesChecker::TryGetGooglePlayServicesStatus().Status,
              PlayGameServicesChecker::NOT_ANDROID_OR_MOBILE_APPLICATION);
}

TEST_F(PhoneTest, TheSixthBadAnswerEndsTheSearchForTheCampaignAndItIsReportedOnce) {
    Phone.Attribution().Answers.assign(6, {{"error", "busy"}});
    LogOn();
    Pass(Seconds(0.2));
    LogOn();
    Pass(Seconds(4.5));
    EXPECT_FALSE(Get<AttributionDataSource>().IsReady());
    // The search goes on across the second logon and ends within this second, on its sixth bad
    // answer.
    Pass(Seconds(1));
    Phone.Attribution().Answers = {{{"campaign_id", "7"}, {"campaign_name", "Spring"}}};
    LogOn();
    Pass(Seconds(0.2));
    EXPECT_EQ(Get<AttributionDataSource>().AttributionData()->CampaignName, "Spring");
    std::erase_if(Events->Lines,
                  [](const std::string& line) { return !line.starts_with("AttributionInfo"); });
    // The only report carries the unknown id of the search that was given up, although the later
    // logon did find the campaign.
    EXPECT_THAT(Events->Lines, ElementsAre(HasSubstr("AttributionCampaignId=unknown_campaign_id")));
}

}  // namespace
}  // namespace zarn
