#include <gtest/gtest.h>

#include "client/app/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/app/testing/TestAppWithData.h"
#include "client/meta/queue/testing/TestRewardServer.h"
#include "client/meta/talents/MilestoneElementResearchService.h"
#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn::talents {
namespace {

TEST(TalentsTest, ACellIsResearchedOnlyWithTheServersConsent) {
    TestAppWithData app;
    app.LogOn();
    const auto researched = app.Services.Resolve<ResearchedMilestoneElementsRepository>();
    const auto server = std::make_shared<queue::TestRewardServer>();
    server->Answer<TalentUpgradeRequest>([](TalentUpgradeRequest& request) {
        const auto answer = New<TalentUpgradeAnswer>();
        if (request.MilestoneElementId != 1) answer->Status = ConfirmationMessage::STATUS_EXCEPTION;
        return answer;
    });
    MilestoneElementResearchService service({server, researched});
    EXPECT_FALSE(service.ResearchMilestoneElementAsync(1, {}).Failure());
    EXPECT_THROW(service.ResearchMilestoneElementAsync(2, {}).Result(), ServerNotConfirmedException);
    EXPECT_TRUE(researched->IsMilestoneElementResearched(1));
    EXPECT_FALSE(researched->IsMilestoneElementResearched(2));
}

}  // namespace
}  // namespace zarn::talents
