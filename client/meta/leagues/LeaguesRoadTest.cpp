#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"

namespace zarn::leagues {
namespace {

class LeaguesRoadTest : public TestMainScene {};

TEST_F(LeaguesRoadTest, TheMainScreenLeadsToTheLeaguesThatTheServersHave) {
    const auto look = [this](const char* screen, const char* picture) {
        Tap("Leagues");
        Expect(screen, [=] { return Find(screen) != nullptr; });
        RunFor(Seconds(1));
        LookAt(picture);
        Tap("Back");
        ExpectMainScreen();
    };
    StartAtMainScreen();
    LookAt("main-with-leagues");
    look("Divisions", "road-divisions");
    Servers->Within([](server::GameServer& game) { game.HasNewLeagues = true; });
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    LookAt("main-with-track");
    look("Steps", "road-track");
}

}  // namespace
}  // namespace zarn::leagues
