#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/controls/InputField.h"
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

class LeaguesOfTestersTest : public TestMainScene {
 protected:
    LeaguesOfTestersTest() : TestMainScene({}, /*hasTesters=*/true) {}

    /// A press does nothing while the client waits for an answer.
    void PressUntil(std::string_view button, const char* what, const std::function<bool()>& condition) {
        Expect(what, [&] {
            if (Find(button)) Tap(button);
            RunFor(Seconds(0.5));
            return condition();
        });
    }
};

TEST_F(LeaguesOfTestersTest, APressClimbsHalfADivisionAndOnTheTrackTheyNameTheirPoints) {
    StartAtMainScreen();
    Tap("Leagues");
    const auto& rating = Get<PersistentLeaguesRepository>().LightRating();
    PressUntil("Climb", "higher rating", [&] { return rating.Value() > 0; });

    Servers->Within([](server::GameServer& game) { game.HasNewLeagues = true; });
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    Tap("Leagues");
    PressUntil("Set points", "question", [] { return Find("Value") != nullptr; });
    Find("Value")->GetComponent<InputField>()->SetText("190");
    const auto& points = Get<PersistentCurrencyRepository>().VprLightPointsCurrency();
    PressUntil("Accept", "points", [&] { return points.Value() == 190; });
}

}  // namespace
}  // namespace zarn::leagues
