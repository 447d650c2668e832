/*
 * Tests deleting an account and binding a social profile, through the same requests that clients
 * send. The fixture enters two players, so that a test can check what one of them sees after the
 * other has gone or has taken a profile. One test builds its own server on a database file
 * instead, to look at what is really stored.
 */
#include <gmock/gmock.h>

#include "platform/testing/TestFolder.h"
#include "server/game/Clans.h"
#include "server/game/Relations.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/clans/ClanEditMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn::server {
namespace {

class AccountAnswersTest : public testing::Test {
 protected:
    int Delete() {
        m_player->Inbox.clear();
        return m_player->Ask(New<DeleteAccountRequest>())->Status;
    }
    // Static and with the player as a parameter, so that it also serves players of a server other
    // than the fixture's.
    static int Bind(DirectPlayer& player, const char* userId) {
        const auto request = New<BindSocialProfileRequest>();
        request->SocialProfile = New<SocialProfile>();
        request->SocialProfile->UserId = userId;
        player.Inbox.clear();
        return player.Ask(request)->Status;
    }
    int FoundClan(DirectPlayer& leader) {
        // The purse is filled before the clan is asked for, and has to be changed within a step.
        m_server.Game.Step([&] { leader.Purse().Grant(Currency::ID_HARD, 1000, "test"); });
        const auto request = New<ClanCreateRequest>();
        request->Name = "Ours";
        request->Description = "Ours";
        request->MinJoinDivision = 1;
        request->LocaleEngineEnum = LocaleEngineEnum::English;
        request->ClanIcon = New<ClanIcon>();
        request->ClanIcon->BackgroundId = request->ClanIcon->IconId = 2;
        leader.Inbox.clear();
        EXPECT_EQ(leader.Ask(request)->Status, 0);
        return Clan::Of(m_server.Game, leader.AccountId)->Id();
    }
    // Asks by m_id, because the player's own AccountId is 0 after a deletion.
    bool Exists() { return m_server.Game.Accounts.Exists(m_id); }

    TestServer m_server;
    // Members are initialised in the order of declaration: the server must come before the
    // players, and m_player before m_id.
    const std::shared_ptr<DirectPlayer> m_player = m_server.Enter(), m_friend = m_server.Enter();
    const int m_id = m_player->AccountId;
};

// The two become friends by a request and its acceptance, and the player joins the friend's clan.
// After the deletion neither the relation nor the membership may be left, while the friend stays
// in the clan.
TEST_F(AccountAnswersTest, ADeletedAccountIsNothingToAnybody) {
    GameServer& game = m_server.Game;
    game.Step([&] {
        ChangeRelation(game, m_friend->AccountId, m_id, FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST);
        ChangeRelation(game, m_id, m_friend->AccountId, FriendsRequestTypeEnum::ACCEPT_FRIENDS_REQUEST);
    });
    const int clan = FoundClan(*m_friend);
    game.Step([&] { Clan(game, clan).Add(m_id); });
    EXPECT_EQ(Delete(), 0);
    EXPECT_FALSE(Exists());
    EXPECT_EQ(m_player->AccountId, 0) << "nothing more is answered";
    EXPECT_EQ(RelationOf(game, m_friend->AccountId, m_id), FriendRelationEnum::NONE);
    EXPECT_THAT(Clan(game, clan).Kept().Members, testing::ElementsAre(m_friend->AccountId));
}

// Fills the shelves of one account, deletes it, and reads the database directly to see that no
// shelf still has a body under its number.
TEST_F(AccountAnswersTest, NothingStaysUnderTheNumberOfADeletedAccount) {
    const TestFolder folder;
    const auto file = folder.Path / "kept";
    int id = 0;
    // Takes id by reference, so it looks under the number that withPlayer has registered by then.
    // Rows with an empty body count as gone.
    const auto shelves = [&] {
        std::vector<std::string> names;
        Database(file).Run("SELECT shelf FROM things WHERE id = ? AND body <> ''", {id},
                           [&names](const Database::Row& row) { names.push_back(row.Text(0)); });
        return names;
    };
    // Opens store and game on the same file for one action and closes both on return, before the
    // file is read. The first call registers accounts until the number reaches 10; the second
    // finds id already there and goes on with the same account.
    const auto withPlayer = [&](const std::function<void(DirectPlayer&)>& action) {
        Store kept(file);
        GameServer game(Content::Standard(), kept, nullptr, nullptr);
        while (id < 10)
            game.Step([&] { id = game.Accounts.Register().Id; });  // lower numbers fit other things
        const auto player = std::make_shared<DirectPlayer>(game, net::Bytes());
        player->AccountId = id;
        game.Enter(player);
        action(*player);
    };
    withPlayer([](DirectPlayer& player) {
        EXPECT_EQ(Bind(player, "me"), 0);
        player.Server.TakeOutcome(MakeOutcome<PvpBattleResult>(player, "duel", /*hasWon=*/true));
        player.Server.TakeOutcome(MakeOutcomeOfMission(player, "reckoning", /*stars=*/2));
    });
    // Makes sure that there was something to delete; without it the last check could pass on an
    // account that never stored anything.
    EXPECT_GT(shelves().size(), 7);
    withPlayer([](DirectPlayer& player) { EXPECT_TRUE(player.Ask(New<DeleteAccountRequest>())->Confirm()); });
    EXPECT_THAT(shelves(), testing::IsEmpty());
}

// The refusal must leave the account in existence.
TEST_F(AccountAnswersTest, ALeaderDisbandsTheClanFirst) {
    FoundClan(*m_player);
    EXPECT_EQ(Delete(), DeleteAccountAnswer::STATUS_CLAN_LEADER);
    EXPECT_TRUE(Exists());
}

// Without testers, binding one's own profile again succeeds and another's is refused with an
// exception status. With testers the same two requests get the statuses that tell the client whose
// profile it is.
TEST_F(AccountAnswersTest, AProfileBelongsToOneAccount) {
    EXPECT_EQ(Bind(*m_player, "me"), 0);
    EXPECT_EQ(Bind(*m_player, "me"), 0);
    EXPECT_EQ(Bind(*m_friend, "me"), BindSocialProfileAnswer::STATUS_EXCEPTION)
        << "the friend keeps the account";
    m_server.Game.HasTesters = true;
    EXPECT_EQ(Bind(*m_player, "me"), BindSocialProfileAnswer::STATUS_SOCIAL_PROFILE_ALREADY_BINDED);
    EXPECT_EQ(Bind(*m_friend, "me"), BindSocialProfileAnswer::STATUS_SOCIAL_PROFILE_ALREADY_USE);
    EXPECT_EQ(Bind(*m_friend, "friend"), 0);
    Delete();
    // The deletion has freed the profile, and it now replaces the one named "friend" on this
    // account.
    EXPECT_EQ(Bind(*m_friend, "me"), 0);
}

}  // namespace
}  // namespace zarn::server
