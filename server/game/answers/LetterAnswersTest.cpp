#include <gmock/gmock.h>

#include "platform/testing/TestFolder.h"
#include "server/game/Letters.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class LetterAnswersTest : public testing::Test {
 protected:
    Ref<Letter> Send(int crowns, TimeSpan lifetime = 24h) {
        const auto letter = New<Letter>();
        letter->ExpirationTime = m_server.Game.Calendar.Now() + lifetime;
        if (crowns > 0) {
            letter->Products = New<Products>();
            letter->Products->ProductItems.Add(
                New<ProductItem>(ProductItemTypeEnum::CURRENCY, Currency::ID_SOFT, crowns));
        }
        m_server.Game.Step([&] { SendLetter(m_server.Game, m_player->AccountId, letter); });
        return letter;
    }
    std::vector<Ref<LetterInfo>> Letters() {
        const auto answer = m_player->Ask(New<GetInboxRequest>());
        return {answer->LettersInfo.begin(), answer->LettersInfo.end()};
    }
    int Unread() { return m_player->Ask(New<InboxUpdateRequest>())->UnreadLetters; }
    int Crowns() { return m_player->Purse().Amount(Currency::ID_SOFT); }
    int Take(const Text& id) {
        m_player->Inbox.clear();
        return m_player->Ask(New<GetLetterRewardRequest>(id))->Status;
    }

    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(LetterAnswersTest, ARewardIsGivenOnceHoweverItIsAskedFor) {
    const Text id = Send(50)->Id, other = Send(7)->Id;
    EXPECT_TRUE(m_player->Heard<InboxUpdateNotification>());
    m_player->Ask(New<GetAllLettersRewardRequest>());  // also those of the first day
    const int crowns = Crowns();
    EXPECT_EQ(Take(id), GetLetterRewardAnswer::REWARD_CONSUMED_ALREADY);
    EXPECT_EQ(Take(Send(0)->Id), GetLetterRewardAnswer::LETTER_NOT_FOUND);

    const Text next = Send(20)->Id;
    EXPECT_EQ(Take(next), 0);
    EXPECT_EQ(Take(next), GetLetterRewardAnswer::REWARD_CONSUMED_ALREADY);
    EXPECT_EQ(m_player->Ask(New<GetAllLettersRewardRequest>())->Products->ProductItems.Count(), 0);
    EXPECT_EQ(Crowns(), crowns + 20);
}

TEST_F(LetterAnswersTest, AllRewardsTogetherAreToldAsOneSumOfEachKind) {
    m_player->Ask(New<GetAllLettersRewardRequest>());  // those of the first day
    Send(50);
    Send(7);
    m_player->Inbox.clear();
    const auto answer = m_player->Ask(New<GetAllLettersRewardRequest>());
    ASSERT_EQ(answer->Products->ProductItems.Count(), 1);
    EXPECT_EQ(answer->Products->ProductItems[0]->Amount, 57);
}

TEST_F(LetterAnswersTest, ALetterCountsUntilItIsReadAndItsRewardTakenAndGoesWhenItExpires) {
    m_player->Ask(New<ReadAllLettersRequest>());
    const int before = Unread();  // rewards that wait
    const Text plain = Send(0)->Id, gift = Send(5, 1h)->Id;
    m_player->Inbox.clear();
    EXPECT_EQ(Letters().front()->Id, gift);
    EXPECT_EQ(Unread(), before + 2);
    for (const Text& id : {plain, gift}) m_player->Ask(New<GetLetterRequest>(id));
    EXPECT_EQ(Unread(), before + 1);
    m_server.Game.Calendar.MoveOn(1h);
    EXPECT_EQ(Unread(), before);
    EXPECT_FALSE(m_player->Ask(New<GetLetterRequest>(gift))->Confirm());
    for (const bool isNews : {true, false}) {
        m_player->Inbox.clear();
        m_server.Game.Step([&] { RenewLetters(m_server.Game, m_player->AccountId); });
        EXPECT_EQ(m_player->Heard<InboxUpdateNotification>() != nullptr, isNews);
    }
    const auto& waiting = m_server.Game.Kept.Find<KeptRewards>(m_player->AccountId)->Items;
    ASSERT_EQ(waiting.size(), 1) << "what was not taken in time is given";
    EXPECT_EQ(waiting[0].Brings->ProductItems[0]->Amount, 5);
}

TEST_F(LetterAnswersTest, LettersOfTheFirstDayAreSilentAndTheOthersComeWithALaterLogon) {
    const auto first = Letters();
    ASSERT_FALSE(first.empty());
    for (const auto& letter : first) EXPECT_TRUE(letter->IsSilent);
    const auto& plans = m_server.Game.Rules.Letters();
    const Text& caption = std::ranges::find(plans, 7, &PlannedLetter::Day)->Letter->Caption;
    const auto silences = [&] {
        std::vector<bool> found;
        for (const auto& letter : Letters()) {
            if (letter->Caption == caption) found.push_back(letter->IsSilent);
        }
        return found;
    };
    m_server.Game.Calendar.MoveOn(7 * 24h);
    EXPECT_THAT(silences(), ElementsAre());
    for (int i = 0; i < 2; ++i) {
        m_player = m_server.Enter(m_player->AccountId);
        EXPECT_THAT(silences(), ElementsAre(false));
    }
}

TEST_F(LetterAnswersTest, ADefeatSaysOnceWhichLessonAnswersIt) {
    GameServer& server = m_server.Game;
    /// Gives the lesson of a new letter; 0 where none has come.
    const auto lose = [&](int goldOfOpponent, int ticks = 6000, AliveEnum end = AliveEnum::LOST) {
        m_player->Inbox.clear();
        const std::size_t before = Letters().size();
        Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/false);
        outcome.Ticks = ticks;
        outcome.Result->BaseResult->SideStatistics[0]->AliveState = end;
        outcome.Result->ExtendedStatistics[1]->HistorySideStatistics->Gold = goldOfOpponent;
        server.TakeOutcome(outcome);
        m_player->Inbox.clear();
        const auto letters = Letters();
        if (letters.size() == before) return 0;
        for (const PlannedLetter& plan : server.Rules.Letters()) {
            if (plan.Letter->Caption == letters.front()->Caption) return plan.Lesson;
        }
        return -1;
    };
    const auto lesson = [&](const char* name) { return server.Rules.IdOf<MissionDescription>(name); };
    EXPECT_EQ(lose(0), 0) << "the academy has no lesson for him yet";
    server.TakeOutcome(MakeOutcomeOfMission(*m_player, "tutorial", /*stars=*/1));
    EXPECT_EQ(lose(0, /*ticks=*/200), 0) << "he has hardly been there";
    EXPECT_EQ(lose(0, /*ticks=*/1200, AliveEnum::SURRENDER), 0) << "nor had he a use for scrolls yet";
    EXPECT_EQ(lose(0), lesson("lesson_scrolls"));
    EXPECT_EQ(lose(0), 0);
    EXPECT_EQ(lose(1000), lesson("lesson_gold"));
    server.TakeOutcome(MakeOutcomeOfMission(*m_player, "siege", /*stars=*/1));
    EXPECT_EQ(lose(1000), lesson("lesson_engines"));
    EXPECT_EQ(lose(1000), 0);
}

/// They were kept with the numbers of their texts, which others have now.
TEST(LettersOfAnEarlierVersion, SayWhatTheyHaveSaid) {
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "servers.db";
    constexpr int kAccount = 1;
    const auto enter = [&](const std::function<void(GameServer&)>& act) {
        Store kept(file);
        GameServer game(Content::Standard(), kept, nullptr, nullptr);
        game.Calendar.MoveOn(15 * 24h);
        game.Step([&] {
            act(game);
            RenewLetters(game, kAccount);
        });
        std::vector<std::string> all;
        for (const Ref<Letter>& letter : LettersOf(game, kAccount))
            all.push_back(letter->Caption.Str() + letter->Description.Str());
        return all;
    };
    const std::vector<std::string> before = enter([&](GameServer& game) {
        game.Accounts.Register();
        game.Calendar.MoveOn(-15 * 24h);
        RenewLetters(game, kAccount);
        game.Calendar.MoveOn(15 * 24h);  // one of the first letters has ended
        const auto crowns = New<ProductItem>(ProductItemTypeEnum::CURRENCY, Currency::ID_SOFT, 100);
        SendNews(game, kAccount, NewsKind::Tournament, "7", New<Products>(List{crowns}));
        SendNews(game, kAccount, NewsKind::NewSeason, "12");
        SendNews(game, kAccount, NewsKind::DisbandedClan, "Iron Tusk");
    });
    EXPECT_EQ(before.size(), 7);

    nlohmann::json mail;
    Database(file).Run("SELECT body FROM things WHERE shelf = 'letters'", {},
                       [&](const Database::Row& row) { mail = nlohmann::json::parse(row.Text(0)); });
    mail.erase("AreTextsNamed");
    for (nlohmann::json& letter : mail["Letters"]) {
        letter["Caption"] = "{#30001}";
        const std::string text = letter["Description"];
        letter["Description"] = "{#30002" + text.substr(text.find_first_of("<}"));
    }
    Database(file).Run("UPDATE things SET body = ? WHERE shelf = 'letters'", {mail.dump()});
    EXPECT_EQ(enter([](GameServer&) {}), before);
}

}  // namespace
}  // namespace zarn::server
