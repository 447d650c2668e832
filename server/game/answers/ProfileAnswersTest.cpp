/*
 * Checks names, avatars and the public view of a player on a test server with two players. One
 * acts, while the other holds a name already in use or looks at the first from outside. Most
 * checks compare the status of an answer and then the account itself, to see that a refusal has
 * changed nothing.
 */
#include <gtest/gtest.h>

#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/account/PlayerNameMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/friends/AccountLookupMessages.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {
namespace {

class ProfileAnswersTest : public testing::Test {
 protected:
    // Returns the status and not just success, since the tests tell the reasons for a refusal
    // apart.
    int Rename(const std::string& name) {
        const auto request = New<PlayerNameChangeRequest>();
        request->Name = name;
        Player->Inbox.clear();
        return Player->Ask(request)->Status;
    }
    int Wear(std::string_view element) {
        const auto request = New<ChangeAvatarElementRequest>();
        request->AvatarElement = Server.Game.Rules.Find<AvatarElement>(Id<AvatarElement>(element));
        return Player->Ask(request)->Status;
    }
    const Account& Kept() { return Server.Game.Accounts.Get(Player->AccountId); }
    template <class T>
    int Id(std::string_view name) const {
        return Server.Game.Rules.IdOf<T>(name);
    }

    TestServer Server;
    // Both players come from the server, which therefore has to be declared before them.
    const std::shared_ptr<DirectPlayer> Player = Server.Enter(), Other = Server.Enter();
};

TEST_F(ProfileAnswersTest, OnlyAGoodNameThatNobodyHasIsGivenForItsPrice) {
    using Answer = PlayerNameChangeAnswer;
    Server.Game.Step([this] { Other->Account().Name = "Wanderer"; });
    // The first two are too short, the third is too long with its 19 letters, and the others
    // contain a character that is not allowed.
    for (const char* name : {"", "Abc", "Abcdefghijklmnopqrs", "Two words", "Zoë1", "a<b>c", "wand'--"})
        EXPECT_EQ(Rename(name), Answer::STATUS_INVALID_NAME) << name;
    EXPECT_EQ(Rename("WANDERER"), Answer::STATUS_NAME_TAKEN);

    EXPECT_EQ(Rename("Rosalind"), Answer::STATUS_CONFIRMED) << "the first one is free";
    // The name itself is valid; the price set by the first change is what stops it, and the old
    // name stays.
    EXPECT_EQ(Rename("Celia"), Answer::STATUS_NOT_ENOUGH_MONEY);
    EXPECT_EQ(Kept().Name, "Rosalind");
    // The change costs 100, which leaves 30 of the 130. A player's own name in other letters is
    // not taken, but it is paid for like any other.
    Server.Game.Step([this] { Player->Purse().Grant(Currency::ID_HARD, 130, "test"); });
    EXPECT_EQ(Rename("ROSALIND"), Answer::STATUS_CONFIRMED) << "in other letters";
    EXPECT_EQ(Player->Purse().Amount(Currency::ID_HARD), 30);
}

TEST_F(ProfileAnswersTest, NobodyWearsWhatTheyDoNotOwn) {
    EXPECT_EQ(Wear("Archer"), ChangeAvatarElementAnswer::STATUS_CONFIRMED);
    EXPECT_EQ(Wear("SilverFrame"), ChangeAvatarElementAnswer::STATUS_CONFIRMED);
    // The refusal must leave the archer in place. Image and frame have separate slots, so the
    // frame put on later has not replaced it either.
    EXPECT_NE(Wear("Paladin"), ChangeAvatarElementAnswer::STATUS_CONFIRMED);
    EXPECT_EQ(Kept().AccountAvatar->AvatarImage->Id, Id<AvatarElement>("Archer"));
    EXPECT_EQ(Kept().AccountAvatar->AvatarFrame->Id, Id<AvatarElement>("SilverFrame"));
}

TEST_F(ProfileAnswersTest, OthersSeeHowFarAPlayerIsInTheCampaign) {
    const Ref<Chapter> chapter = Server.Game.Rules.Find<Chapter>(Id<Chapter>("Borderlands"));
    // The result is written directly into the account, so no battle is needed.
    Server.Game.Step([&] { Player->Account().Missions->PveMissionsResult.Set(chapter->Missions[0], 2); });
    const auto request = New<GetPublicAccountsRequest>();
    request->PublicAccountIds = {Player->AccountId};
    const auto answer = Other->Ask(request);
    const PublicAccount& seen = *answer->Accounts[0];
    // The public view gives one mission for each chapter, here the first, the only one with a
    // result. The chapter shows up on the light side alone.
    EXPECT_EQ(seen.AccountLightFactionInfo->CompletedCampaignMissionsIdsByChapterIds[chapter->Id],
              chapter->Missions[0]->Id);
    EXPECT_TRUE(seen.AccountDarkFactionInfo->CompletedCampaignMissionsIdsByChapterIds.IsEmpty());
}

}  // namespace
}  // namespace zarn::server
