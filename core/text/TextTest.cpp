/*
 * Pins down the edge cases of the string and conversion helpers: limits, damaged input and round
 * trips. Lengths are checked in UTF-16 units with non-ASCII letters, where bytes would give other
 * results. The cases need no set-up and don't depend on each other.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/text/ConvertUtils.h"
#include "core/text/StringUtils.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

using namespace StringUtils;
using testing::Each;
using testing::ElementsAre;

// "ééééé" has ten bytes but five units, so it fits a limit of 5.
TEST(StringUtilsTest, LongTextsAreCut) {
    const struct {
        const char* Text;
        int Length;
        const char* Cut;
    } cases[] = {
        {"abcdefghij", 7, "abcd..."},     {"abcdefghij", 3, "."}, {"abcdefghij", 0, ""},
        {"abcdefghij", 10, "abcdefghij"}, {"ééééé", 5, "ééééé"},  {"éééééé", 5, "éé..."},
    };
    for (const auto& [text, length, cut] : cases) EXPECT_EQ(NormalizeStringLength(text, length), cut);
}

TEST(StringUtilsTest, ShortTextsLeaveTheirRoomToLongOnes) {
    const std::string longText(30, 'a');
    std::vector<std::string> texts{"ab", longText, longText};
    // The average is 20 / 3 = 6. "ab" uses 2 units and leaves 18 for two long texts, which is 9
    // each: six letters and the dots.
    NormalizeLengthItems(texts, 100, 20);
    EXPECT_THAT(texts, ElementsAre("ab", "aaaaaa...", "aaaaaa..."));

    texts = {std::string(40, 'a')};
    NormalizeLengthItems(texts, 50, 10);
    EXPECT_THAT(texts, ElementsAre("aaaaaaa..."));

    texts = {"a", "b", "c"};
    // 2 / 3 is 0, less than a unit for each item, so the list is emptied.
    NormalizeLengthItems(texts, 100, 2);
    EXPECT_TRUE(texts.empty());
}

TEST(StringUtilsTest, PagesAreToldFromData) {
    // In the second text the first "<" leads nowhere and the next one opens the doctype.
    for (const char* page : {"  <HTML>", "< !x <! DOCTYPE\n html>", "</html >", "<\thtml lang"}) {
        EXPECT_TRUE(IsHtml(page)) << page;
    }
    // The closing tag without its ">" is not enough, nor is a tag of another name inside JSON.
    for (const char* data : {"", "<htmlx>", "html", "<!", "</html", "{\"a\": \"<b>\"}"}) {
        EXPECT_FALSE(IsHtml(data)) << data;
    }
    Text text;
    std::vector<std::uint8_t> bytes(10'000, ' ');
    EXPECT_FALSE(IsProviderHtml(bytes, text));
    EXPECT_EQ(Utf16Length(text), 400);
    // The damaged byte is replaced by a single unit, which keeps the length at 8000.
    std::ranges::copy(std::string_view("<html>\xff"), bytes.begin());
    EXPECT_TRUE(IsProviderHtml(bytes, text));
    EXPECT_EQ(Utf16Length(text), 8000);
    EXPECT_FALSE(IsProviderHtml({}, text));
    EXPECT_FALSE(text.IsPresent());
}

TEST(StringUtilsTest, CharactersAreFoundAndTakenOut) {
    EXPECT_EQ(RemoveAll("a-b-c", u"-"), "abc");
    EXPECT_EQ(FindIntersection("abc", "xaybzc"), "abc");
    EXPECT_EQ(FindIntersection("acb", "abc"), "ac");
    // The key lies in the surrogate range, so the scrambled text holds unpaired halves and still
    // has to come back whole.
    EXPECT_EQ(Xor(Xor("aé\U0001F600", 0xD811), 0xD811), "aé\U0001F600");
    EXPECT_EQ(WithLineBreak("a, b, c", ", ", 5), "a, \nb, \nc");
    // Four units fit the line of five, so the divider gets no break.
    EXPECT_EQ(WithLineBreak("a, b", ", ", 5), "a, b");
    EXPECT_EQ(CheckStringFormat("aéb", [](char16_t unit) { return unit < 128; }), "ab");
    EXPECT_TRUE(Contains("The Map", "map", true));
    EXPECT_TRUE(Contains("Éomer", "éO", true));
    std::string text;
    // The innermost call adds nothing because the text is still empty; the outer delimiter does go
    // in.
    AppendUpperCamelCase(AppendDelimiter(AppendLowerCamelCase(AppendDelimiter(text, ","), "ABC"), ","), "x");
    EXPECT_EQ(text, "aBC,X");
}

TEST(ConvertUtilsTest, Texts) {
    using namespace ConvertUtils;
    EXPECT_EQ(IntToStrWithSuffix(9999), "9999");
    EXPECT_EQ(IntToStrWithSuffix(10'000), "10.0K");
    EXPECT_EQ(IntToStrWithSuffix(12'350), "12.4K");
    EXPECT_EQ(ToHexString(std::vector<std::uint8_t>{0, 171}), "00ab");
    // The fifth digit has no partner and is ignored.
    EXPECT_EQ(FromHexString("41424"), "AB");
    EXPECT_EQ(ToFormatHexString("abc"), "Hex[3]{abc}");
    EXPECT_THROW(FromHexString("4x"), FormatException);
    for (const char* text : {"", "a", "ab", "abc", "é"})
        EXPECT_EQ(FromBase64String(ToBase64String(text)), text);
    EXPECT_EQ(ToBase64String("ab"), "YWI=");
    // In turn: a length that is no multiple of four, twice; too much padding, twice; padding
    // inside the text; and a character outside the alphabet.
    for (const char* text : {"YWI", "=", "====", "Y===", "Y=Jj", "YW%j"}) {
        EXPECT_THROW(FromBase64String(text), FormatException) << text;
    }
}

}  // namespace
}  // namespace zarn
