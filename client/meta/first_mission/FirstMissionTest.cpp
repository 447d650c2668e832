#include <gtest/gtest.h>

#include "client/app/config/ClientContext.h"
#include "client/data/testing/TestAppWithData.h"
#include "client/meta/first_mission/FirstMissionRepository.h"

namespace zarn::first_mission {
namespace {

class FirstMissionTest : public testing::Test {
 protected:
    FirstMissionTest() {
        m_app.Services.Bind<PersistentMainReadyToActModel>();
        m_app.Services.BindInterfacesAndSelfTo<campaign::CampaignMapRepository>();
        m_app.Services.BindInterfacesAndSelfTo<FirstMissionRepository>();
        m_app.LogOn();
    }
    void LetAct() { m_app.Get<PersistentMainReadyToActModel>().SetDataReady(); }

    TestAppWithData m_app;
};

TEST_F(FirstMissionTest, ItIsDueOnceForAnAccountAndOnlyWhenTheServerLetsThePlayerAct) {
    const auto& repository = m_app.Get<FirstMissionRepository>();
    const Ref<MissionDescription> mission = repository.FindFirstMissionDescription();
    EXPECT_EQ(mission->Gai, "Millbrook-tutorial_pve");
    EXPECT_THROW(repository.CanStartFirstMission(mission), DataSourceNotReadyException);

    LetAct();
    EXPECT_TRUE(repository.CanStartFirstMission(mission));
    repository.SetFirstMissionStarted();
    EXPECT_FALSE(repository.CanStartFirstMission(mission));
    ClientContext::SetLoginToken("");
    EXPECT_TRUE(repository.CanStartFirstMission(mission)) << "who has reset his account begins anew";
}

TEST_F(FirstMissionTest, ItIsNotDueForAPlayerWhoHasWonIt) {
    LetAct();
    const auto& repository = m_app.Get<FirstMissionRepository>();
    auto& progress = m_app.Get<PersistentMissionsProgressRepository>();
    const Ref<MissionDescription> mission = repository.FindFirstMissionDescription();
    progress.SetMissionProgress(mission, 1);
    progress.SetMissionsAvailable({mission});
    EXPECT_FALSE(repository.CanStartFirstMission(mission));
}

}  // namespace
}  // namespace zarn::first_mission
