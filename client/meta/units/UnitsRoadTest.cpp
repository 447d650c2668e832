/*
 * Lets an account rise to a higher division at the server and checks that the client then
 * introduces at least two newcomers, one after the other. The rise happens inside a hook on the
 * client's next message, so a client has to be running when RiseToDivision is called; the main
 * scene is started after it.
 */
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/League.h"

namespace zarn::units {
namespace {

class UnitsRoadTest : public TestMainScene {
 protected:
    UnitsRoadTest() { LooksAtResults = true; }

    /// With the client's next message.
    void RiseToDivision(const char* name) {
        // Shared with the hook, which may still be called after this method has returned. The
        // exchange lets only the first message cause the rise.
        const auto hasRisen = std::make_shared<std::atomic<bool>>(false);
        Interfere({.OnMessage = [=](server::Connection& connection, Message&) {
            if (hasRisen->exchange(true)) return false;
            auto& player = static_cast<server::Player&>(*connection.Named);
            const auto division =
                player.Server.Rules.Find<Division>(player.Server.Rules.IdOf<Division>(name));
            player.Server.Step([&] { player.Account().AccountDarkFactionInfo->Division = division; });
            return false;
        }});
        Expect("the division", [&] { return hasRisen->load(); });
    }
    // Empty while no window is open, so it can be polled from the start.
    static std::string Newcomer() {
        const SceneObject* const window = Find("HeaderText");
        return window ? Find("Name")->GetComponent<TextLabel>()->ParsedText() : "";
    }
};

TEST_F(UnitsRoadTest, WhoHasRisenMeetsTheNewPartOfTheArmy) {
    StartAtMainScreen();
    RiseToDivision("DarkDivision2");
    StartClient(&InstallMainScene);
    Expect("a newcomer", [] { return !Newcomer().empty(); });
    const std::string first = Newcomer();
    Expect("another one", [&] {
        // Tried again at each poll until the name differs from the first one.
        if (Find("Continue")) Tap("Continue");
        return !Newcomer().empty() && Newcomer() != first;
    });
}

}  // namespace
}  // namespace zarn::units
