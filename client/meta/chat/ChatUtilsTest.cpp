#include "client/meta/chat/ChatUtils.h"

#include <gmock/gmock.h>

#include "client/meta/chat/ChatMarkup.h"
#include "core/time/DateText.h"

namespace zarn::chat {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ChatUtilsTest, CleansWhatThePlayerSends) {
    const struct {
        std::string Typed, Sent;
    } cases[] = {{"   hello    world  ", "hello world "},
                 {"line1\r\nline2", "line1\rline2"},
                 {"line1\n\n\nline2\n", "line1\nline2"},
                 {"a \nb", "a b"},
                 {" \n\t ", ""},
                 {"\u3000\u00a0 a\u00a0", "a\u00a0"},
                 {std::string(400, 'a'), std::string(319, 'a')},
                 {std::string(319, 'a'), std::string(319, 'a')}};
    for (const auto& [typed, sent] : cases) EXPECT_EQ(ChatUtils::NormalizeMessage(typed), sent);
    for (const char* nothing : {"", " \n", "\u00a0\u3000", "\u200b\u2060\ufeff\x01"})
        EXPECT_FALSE(ChatUtils::CheckMessage(nothing));
    EXPECT_TRUE(ChatUtils::CheckMessage("\u200b\u4f60"));
}

TEST(ChatUtilsTest, TellsAnAppealByTheNameInFront) {
    EXPECT_TRUE(ChatUtils::IsAppealMessage("Anna", "Anna, hello"));
    for (const char* text : {"Anna,hello", "anna, hello", "hello"})
        EXPECT_FALSE(ChatUtils::IsAppealMessage("Anna", text)) << text;
}

TEST(ChatUtilsTest, LeavesOutWhatIsTheSameAsNow) {
    const auto at = [](const char* text) { return *ParseDate(text, "yyyy.MM.dd HH:mm:ss"); };
    const auto text = [&](const char* time) {
        return ChatUtils::GetDateTimeStr(at(time), at("2026.06.17 12:00:00"));
    };
    EXPECT_EQ(text("2026.06.17 00:01:00"), "00:01");
    EXPECT_EQ(text("2026.06.17 00:00:00"), "17.06 00:00");
    EXPECT_EQ(text("2026.06.16 23:59:00"), "16.06 23:59");
    EXPECT_EQ(text("2025.12.31 10:00:00"), "12.31.2025 10:00");
}

TEST(ChatUtilsTest, FindsTheButtonsAndLinksOfSupport) {
    const ChatMarkup markup = ReadChatMarkup(
        "See <link=\"Url;https://a.b/c\">our page</link>.<link=\"button;Shop;Offers\">Open\nit</link>"
        "<link=\"button;Shop\"></link><link=\"button\">Nowhere</link> Bye");
    EXPECT_EQ(markup.Text,
              "See <link=\"Url;https://a.b/c\"><color=#00c5ff><b><u>our page</u></b></color></link>. Bye");
    ASSERT_EQ(markup.Buttons.size(), 2u);
    EXPECT_EQ(markup.Buttons[0].ButtonText, "Open\nit");
    EXPECT_THAT(markup.Buttons[0].Location, ElementsAre("Shop", "Offers"));
    EXPECT_THAT(markup.Buttons[1].Location, IsEmpty());
    for (const char* broken : {"<link=\"a\">open", "<link=", "</link>", "plain"}) {
        EXPECT_EQ(ReadChatMarkup(broken).Text, broken);
        EXPECT_THAT(ReadChatMarkup(broken).Buttons, IsEmpty());
    }
    EXPECT_THAT(LocationOfLink("EntityInfo;\"Unit\""), ElementsAre("EntityInfo", "Unit"));
}

}  // namespace
}  // namespace zarn::chat
