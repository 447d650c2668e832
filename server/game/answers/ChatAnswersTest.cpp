#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "core/testing/TestLog.h"
#include "platform/testing/TestFolder.h"
#include "server/game/Chat.h"
#include "server/game/Clans.h"
#include "server/game/Relations.h"
#include "server/game/Residents.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using Client = std::shared_ptr<DirectPlayer>;

template <class Request>
Ref<Request> About(ChatTypeEnum room) {
    const auto request = New<Request>();
    request->ChatType = room;
    return request;
}

std::vector<std::string> TextsOf(const List<Ref<ChatPost>>& posts) {
    std::vector<std::string> texts;
    for (const Ref<ChatPost>& post : posts) texts.push_back(post->Text.Str());
    return texts;
}

class ChatAnswersTest : public testing::Test {
 protected:
    using enum ChatTypeEnum;

    /// Forgets what the client has heard before.
    template <class Request>
    static Ref<typename Request::Answer> Ask(const Client& player, const Ref<Request>& request) {
        player->Inbox.clear();
        return player->Ask(request);
    }
    static Ref<ChatJoinAnswer> Join(const Client& player, ChatTypeEnum room, int partner = -1) {
        const auto request = About<ChatJoinRequest>(room);
        request->AccountId = partner;
        return Ask(player, request);
    }
    static int Write(const Client& player, ChatTypeEnum room, const std::string& text) {
        const auto request = About<ChatSendPostRequest>(room);
        request->Text = text;
        return Ask(player, request)->Status;
    }
    static std::string Read(const Client& player) {
        const auto news = player->Heard<ChatPostNotification>();
        return news ? news->Post->Text.Str() : "";
    }
    static int Unread(const Client& player) {
        const auto news = player->Heard<ChatUnreadCountNotification>();
        return news ? news->Count : 0;
    }
    void Pass(TimeSpan time) {
        m_server.Game.Calendar.MoveOn(std::chrono::duration_cast<Milliseconds>(time));
        m_server.Game.Advance();
    }

    TestLog m_log;
    TestServer m_server;
    const Client m_anna = m_server.Enter(), m_ben = m_server.Enter(), m_carl = m_server.Enter();
};

TEST_F(ChatAnswersTest, WhoIsInTheRoomSeesAPostAndTheOthersHearThatItWaits) {
    EXPECT_FALSE(Join(m_anna, Common)->Posts.IsEmpty()) << "residents have talked here";
    Join(m_ben, Common);
    EXPECT_EQ(Write(m_anna, Common, "Hello"), 0);
    EXPECT_EQ(Read(m_anna), "Hello");
    EXPECT_EQ(Read(m_ben), "Hello");
    EXPECT_EQ(Unread(m_carl), 1);

    Ask(m_ben, About<ChatLeaveRequest>(Common));
    Write(m_anna, Common, "Bye");
    EXPECT_EQ(Read(m_ben), "");
    EXPECT_THAT(TextsOf(Join(m_carl, Common)->Posts), testing::Contains("Bye"));
    m_server.Game.BeginMainScene(*m_carl);
    EXPECT_EQ(Unread(m_carl), 0) << "he has seen them all";

    Ask(m_carl, About<ChatLeaveRequest>(Common));
    m_server.Game.Step([&] {
        ChangeRelation(m_server.Game, m_carl->AccountId, m_anna->AccountId,
                       FriendsRequestTypeEnum::ADD_TO_BLACK_LIST);
    });
    Write(m_anna, Common, "Carl?");
    EXPECT_EQ(Unread(m_carl), 0) << "he does not want to hear from her";
}

TEST_F(ChatAnswersTest, WhereResidentsHaveNothingToSayTheRoomsAreOpenAllTheSame) {
    const TestFolder folder;
    std::filesystem::copy(Content::Standard().Folder(), folder.Path,
                          std::filesystem::copy_options::recursive);
    std::ofstream(folder.Path / "texts" / "Conversation.json") << "[]";
    const Content rules(folder.Path.string());
    TestServer server(nullptr, ":memory:", rules);
    EXPECT_TRUE(Join(server.Enter(), Common)->Posts.IsEmpty());
}

TEST_F(ChatAnswersTest, ResidentsGoOnTalkingEachDayWithoutInterruptingAnybody) {
    const int before = Join(m_anna, Common)->Posts.Count();
    Pass(23h);
    Write(m_anna, Common, "Is anybody there?");
    Pass(90min);
    EXPECT_EQ(Join(m_ben, Common)->Posts.Count(), before + 1);
    Pass(1h);
    const auto posts = Join(m_ben, Common)->Posts;
    EXPECT_GT(posts.Count(), before + 1);
    EXPECT_TRUE(std::ranges::is_sorted(posts, {}, &ChatPost::Date));
    EXPECT_EQ(Join(m_carl, Common)->Posts.Count(), posts.Count());

    // Also when the date was ahead for a while.
    Pass(30 * 24h);
    const int ahead = Join(m_ben, Common)->Posts.Count();
    Pass(-30 * 24h);
    Join(m_ben, Common);
    Pass(25h);
    EXPECT_GT(Join(m_ben, Common)->Posts.Count(), ahead);
}

TEST_F(ChatAnswersTest, NobodyReadsTheSameTalkOfResidentsTwice) {
    for (int day = 0; day < 20; ++day) {
        const auto texts = TextsOf(Join(m_anna, Common)->Posts);
        EXPECT_EQ(std::set(texts.begin(), texts.end()).size(), texts.size()) << "day " << day;
        Pass(25h);
    }
}

TEST_F(ChatAnswersTest, APrivateRoomIsForTwo) {
    Join(m_anna, Private, m_ben->AccountId);
    Write(m_anna, Private, "A secret");
    const auto news = m_ben->Heard<ChatUnreadCountNotification>();
    EXPECT_EQ(std::pair(news->AccountId, news->Count), std::pair(m_anna->AccountId, 1));
    EXPECT_THAT(m_carl->Inbox, IsEmpty());
    EXPECT_THAT(TextsOf(Join(m_ben, Private, m_anna->AccountId)->Posts), ElementsAre("A secret"));
    EXPECT_TRUE(Join(m_carl, Private, m_anna->AccountId)->Posts.IsEmpty());
    EXPECT_THAT(m_server.Game.Kept.Find<KeptChat>(m_ben->AccountId)->Partners,
                ElementsAre(m_anna->AccountId));
}

TEST_F(ChatAnswersTest, ARoomIsClosedToWhoeverDoesNotBelongThere) {
    EXPECT_FALSE(Join(m_anna, Lobby)->Confirm());
    EXPECT_FALSE(Join(m_anna, Clan)->Confirm()) << "without a clan";
    EXPECT_FALSE(Join(m_anna, Private, m_anna->AccountId)->Confirm());
    EXPECT_FALSE(Join(m_anna, Private, 4711)->Confirm());
    Join(m_anna, Common);
    EXPECT_NE(Write(m_anna, National, "I am not there"), 0);

    const auto found = [&](const Client& player, int clan) {
        m_server.Game.Step([&] {
            player->Account().Clan = New<PublicClanInfo>();
            player->Account().Clan->Id = clan;
        });
        Join(player, Clan);
    };
    found(m_anna, 1);
    found(m_ben, 2);
    found(m_carl, 1);
    Write(m_anna, Clan, "To arms");
    EXPECT_EQ(Read(m_carl), "To arms");
    EXPECT_EQ(Read(m_ben), "");

    const Client dora = m_server.Enter();
    EXPECT_TRUE(Ask(dora, New<DeleteAccountRequest>())->Confirm());
    EXPECT_EQ(Write(m_anna, Clan, "Where is Dora?"), 0) << "an account that is gone does not matter";
}

TEST_F(ChatAnswersTest, WhoeverJoinsAClanHasMissedNothing) {
    GameServer& game = m_server.Game;
    server::Clan clan = server::Clan::All(game).front();
    game.Step([&] { clan.Add(m_ben->AccountId); });
    Join(m_ben, Clan);
    Write(m_ben, Clan, "Who wants to join us?");
    game.Step([&] { clan.Add(m_anna->AccountId); });
    game.BeginMainScene(*m_anna);
    EXPECT_EQ(Unread(m_anna), 0);
    Write(m_ben, Clan, "Welcome");
    EXPECT_EQ(Unread(m_anna), 1);
}

TEST_F(ChatAnswersTest, ADeletedAccountTakesItsWordsAlong) {
    const int annasId = m_anna->AccountId, bensId = m_ben->AccountId;
    Join(m_anna, Private, bensId);
    Write(m_anna, Private, "A secret");
    Join(m_anna, Common);
    Write(m_anna, Common, "Hello");
    Join(m_ben, Common);
    Write(m_ben, Common, "Who was that?");
    EXPECT_TRUE(Ask(m_anna, New<DeleteAccountRequest>())->Confirm());
    const auto posts = Join(m_ben, Common)->Posts;
    EXPECT_EQ(posts[posts.Count() - 1]->Text, "Who was that?");
    for (const Ref<ChatPost>& post : posts) EXPECT_NE(post->SenderAccountId, annasId);
    EXPECT_FALSE(m_server.Game.Kept.Find<KeptChat>(annasId));
    EXPECT_THAT(m_server.Game.Kept.Find<KeptChat>(bensId)->Partners, IsEmpty());
    for (const int room : m_server.Game.Kept.All<KeptRoom>()) {
        for (const KeptPost& post : m_server.Game.Kept.Find<KeptRoom>(room)->Posts)
            EXPECT_NE(post.Text, "A secret");
    }
}

TEST_F(ChatAnswersTest, OlderPostsComePageByPage) {
    Join(m_anna, Private, m_ben->AccountId);
    for (int i = 1; i <= 70; ++i) Write(m_anna, Private, std::to_string(i));
    auto page = Join(m_ben, Private, m_anna->AccountId)->Posts;
    std::vector<std::string> seen = TextsOf(page);
    for (const bool isLast : {false, true}) {
        const auto request = About<ChatHistoryRequest>(Private);
        request->PostId = page[0]->Id;
        const auto answer = Ask(m_ben, request);
        EXPECT_EQ(answer->LastPage, isLast);
        page = answer->Posts;
        const std::vector<std::string> older = TextsOf(page);
        seen.insert(seen.begin(), older.begin(), older.end());
    }
    ASSERT_EQ(seen.size(), 70u);
    for (int i = 0; i < 70; ++i) EXPECT_EQ(seen[i], std::to_string(i + 1));
}

TEST_F(ChatAnswersTest, BlankAndEndlessPostsAreRefusedAndOthersCleaned) {
    Join(m_anna, Common);
    for (const char* nothing : {" \n ", "\u00a0\u3000", "\u200b\u2060", "\x07\x1b"})
        EXPECT_EQ(Write(m_anna, Common, nothing), ChatSendPostAnswer::STATUS_INVALID_TEXT);
    const std::pair<std::string, std::string> cases[] = {
        {"Hello\x07\r\n\n\nAnna\tB", "Hello\nAnna B"},
        {"1\n2\n3\n4\n5\n6\n7\n8\n9\n10", "1\n2\n3\n4\n5\n6\n7\n8 9 10"},
        {"\u4f60\u597d \U0001f600", "\u4f60\u597d \U0001f600"}};
    for (const auto& [written, read] : cases) {
        EXPECT_EQ(Write(m_anna, Common, written), 0);
        EXPECT_EQ(Read(m_anna), read);
    }
    EXPECT_EQ(Write(m_anna, Common, std::string(320, 'a')), ChatSendPostAnswer::STATUS_INVALID_TEXT);
    EXPECT_EQ(Write(m_anna, Common, std::string(319, 'a')), 0);
}

TEST_F(ChatAnswersTest, ReportsOfThreeAccountsBarTheAuthorFromPublicRooms) {
    Join(m_anna, Common);
    Write(m_anna, Common, "Something rude");
    const auto report = About<ChatComplaintRequest>(Common);
    report->AccountId = m_anna->AccountId;
    report->PostId = m_anna->Heard<ChatPostNotification>()->Post->Id;
    Write(m_anna, Common, "Something worse");
    const int secondOne = m_anna->Heard<ChatPostNotification>()->Post->Id;
    Pass(72h);
    const Client dora = m_server.Enter(), newcomer = m_server.Enter();
    m_server.Game.Step([&] {
        const int siege = m_server.Game.Rules.IdOf<MissionDescription>("siege");
        dora->Account().Missions->PveMissionsResult.Set(m_server.Game.Rules.Find<MissionDescription>(siege),
                                                        1);
    });
    for (const Client& reader : {m_ben, newcomer, m_carl, m_carl, dora}) {
        EXPECT_EQ(Write(m_anna, Common, "More of it"), 0);
        Join(reader, Common);
        EXPECT_TRUE(Ask(reader, report)->Confirm());
    }
    const auto ban = m_anna->Heard<ChatBanChangeNotification>();
    ASSERT_TRUE(ban);
    EXPECT_GT(ban->BanEndDate, m_server.Game.Calendar.Now());
    EXPECT_NE(Write(m_anna, Common, "Unfair"), 0);
    Join(m_anna, Private, m_ben->AccountId);
    EXPECT_EQ(Write(m_anna, Private, "Was it you?"), 0);
    Pass(25h);
    Join(m_anna, Common);
    EXPECT_EQ(Write(m_anna, Common, "Sorry"), 0);
    report->PostId = secondOne;
    for (const Client& reader : {m_ben, m_carl, dora}) EXPECT_TRUE(Ask(reader, report)->Confirm());
    EXPECT_FALSE(m_anna->Heard<ChatBanChangeNotification>()) << "she has had her ban for that";

    report->AccountId = m_ben->AccountId;
    EXPECT_FALSE(Ask(m_carl, report)->Confirm()) << "he has not written it";
}

TEST_F(ChatAnswersTest, TheNationalRoomIsThatOfTheChosenLanguage) {
    const auto choose = [](const Client& player, LocaleEngineEnum language) {
        const auto request = New<ChangeLanguageChatRequest>();
        request->LanguageId = static_cast<int>(language);
        return Ask(player, request)->Confirm();
    };
    EXPECT_FALSE(choose(m_anna, LocaleEngineEnum::Thai)) << "nobody speaks it here";
    EXPECT_TRUE(choose(m_anna, LocaleEngineEnum::Deutsch));
    EXPECT_TRUE(choose(m_ben, LocaleEngineEnum::Deutsch));
    EXPECT_THAT(TextsOf(Join(m_anna, National)->Posts),
                testing::Contains(testing::HasSubstr("Guten Morgen")));
    Join(m_ben, National);
    Join(m_carl, National);
    Write(m_anna, National, "Hallo");
    EXPECT_EQ(Read(m_ben), "Hallo");
    EXPECT_EQ(Read(m_carl), "");
}

TEST_F(ChatAnswersTest, SupportAnswersAndThenChangesItsPosts) {
    Join(m_anna, Support);
    Write(m_anna, Support, "Help");
    Read(m_anna);
    Pass(4s);
    const auto greeting = m_anna->Heard<ChatPostNotification>();
    ASSERT_TRUE(greeting);
    EXPECT_TRUE(greeting->Post->FromSupport);
    Pass(4s);
    const auto answer = m_anna->Heard<ChatPostNotification>();
    ASSERT_TRUE(answer);
    const auto deleted = m_anna->Heard<ChatPostUpdateNotification>();
    EXPECT_TRUE(deleted && deleted->Delete && deleted->PostId == greeting->Post->Id);
    Pass(4s);
    const auto changed = m_anna->Heard<ChatPostUpdateNotification>();
    ASSERT_TRUE(changed && !changed->Delete && changed->PostId == answer->Post->Id);
    EXPECT_THAT(changed->NewText.Str(), testing::HasSubstr("<link=\"button;"));
    Pass(4s);
    EXPECT_THAT(m_anna->Inbox, IsEmpty());
}

}  // namespace
}  // namespace zarn::server
