#pragma once
#include "client/app/testing/SentEvents.h"
#include "client/meta/testing/TestSessionScreen.h"

namespace zarn {

/// A screen over the data of a new player, and the main server that has their account, all in one thread: a
/// window and its answers are tested together, without sockets and in milliseconds.
///
///     class RenameTest : public MetaTest {
///      protected:
///         RenameTest() {
///             Give(Currency::ID_HARD, 100);
///             rename::UseRename(Scene);
///             Start();
///         }
///     };
///
/// What the client asks is answered in the next frame, and the news come behind the answer.
class MetaTest : public SessionGuiTest {
 protected:
    MetaTest();

    /// Logs the player on, with what the account has by then, and starts the scene.
    void Start();
    /// Has the server do something, as one step.
    void AtServer(const std::function<void()>& action) { Player.Server.Step(action); }
    void Give(int currencyId, int amount) {
        AtServer([&] { Player.Purse().Grant(currencyId, amount, fmt::format("test/{}", ++m_gifts)); });
    }
    /// Moves the calendar on, for both sides. The frames do that, too.
    void MoveOn(TimeSpan time);
    /// The account as the server has it.
    const Account& Kept() { return Player.Server.Accounts.Get(Player.AccountId); }

    DateTime Now() const { return Player.Server.Calendar.Now(); }

    /// The player at the server, for what a test wants to happen there.
    server::DirectPlayer& Player = *Session.Player;
    const std::shared_ptr<SentEvents> Events = std::make_shared<SentEvents>();

 private:
    Subscription m_clock;
    int m_gifts = 0;
};

}  // namespace zarn
