/*
 * Runs the updater inside a test application with a scripted server and a clock set by hand. A
 * test first gives the server its answer, then starts the application, announces a calendar end
 * that is already past, and lets time pass before it looks at the requests. One test reads what a
 * request holds, the other counts how many are sent.
 */
#include "client/meta/daily/NextDay.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/config/FeatureToggles.h"
#include "client/data/SmallModels.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/queue/testing/TestRewardServer.h"
#include "client/phone/testing/AppOnPhone.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

namespace zarn::daily {
namespace {

class NextDayTest : public testing::Test, protected AppOnPhone {
 protected:
    // The clock is moved and everything is bound before LogOn, so that the application starts on
    // the later day and with the test's server.
    void StartAsDayEnds() {
        Time->Now = Time->Now + std::chrono::hours(24);
        Services.Bind<net::IServerMessagesService>().FromInstance(m_server);
        Services.Bind<PersistentMainReadyToActModel>();
        UseQuests(Services);
        UseBattlePassData(Services);
        Services.BindInterfacesTo<CentralizedMechanicUpdater>();
        LogOn();
    }
    /// As the server does with each of its descriptions of the calendars.
    void AnnounceEnd() {
        // The end is the present moment; the two seconds added below leave it in the past, so that
        // the day counts as over.
        Get<PersistentEntranceRewardsScalesRepository>().OnEntranceRewardsChanged(
            {nullptr, nullptr, Time->Now});
        Pass(Seconds(0.2));
        Time->Now = Time->Now + std::chrono::seconds(2);
    }

    TestLog m_log;
    const std::shared_ptr<queue::TestRewardServer> m_server = std::make_shared<queue::TestRewardServer>();
};

TEST_F(NextDayTest, ItIsAskedForWithTheSeasonAndTheQuestsThatItRenews) {
    Ref<NextDayRequest> asked;
    m_server->Answer<NextDayRequest>([&](NextDayRequest& request) {
        // The reference keeps the request alive, so its fields can be read after the handler has
        // returned.
        asked = &request;
        return New<NextDayAnswer>();
    });
    StartAsDayEnds();
    AnnounceEnd();
    Pass(Seconds(1));
    ASSERT_TRUE(asked);
    const int season = Get<BattlePassRepository>().BattlePassScale().Value()->ScaleType->Id;
    EXPECT_THAT(asked->PrizeScaleId, testing::ElementsAre(season));
    EXPECT_EQ(asked->QuestGroupId.Count(), 3);
}

TEST_F(NextDayTest, AServerThatWaitsForTodaysRewardIsAskedAgainOnlyAfterItsNextWord) {
    int asked = 0;
    m_server->Answer<EntranceUpdateRequest>([&](EntranceUpdateRequest&) {
        ++asked;
        const auto answer = New<EntranceUpdateAnswer>();
        answer->Status = EntranceUpdateAnswer::STATUS_CURRENT_REWARD_WAS_NOT_TAKEN;
        return answer;
    });
    StartAsDayEnds();
    auto& features = Get<FeatureToggleDataSource>();
    Set<CommonFeature> decentralized = features.CommonFeatures();
    // Without this feature the day is asked for by EntranceUpdateRequest, which is the one counted
    // here.
    decentralized.Remove(CommonFeature::CENTRALIZED_MECHANIC_UPDATE);
    features.SetCommonFeatures(decentralized);
    AnnounceEnd();
    // A full minute brings no second request; the count grows again after the next announcement.
    Pass(Seconds(60));
    EXPECT_EQ(asked, 1);
    AnnounceEnd();
    Pass(Seconds(20));
    EXPECT_EQ(asked, 2);
}

}  // namespace
}  // namespace zarn::daily
