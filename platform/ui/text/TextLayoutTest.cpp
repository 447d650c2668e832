/*
 * Checks TextLayout through Arrange: which tags vanish and which stay as text, what tags do to
 * single characters, how wide sprites are and where lines break. The first checks on breaking
 * measure the text and derive their widths from that, so they do not depend on the exact advances
 * of the font.
 */
#include "platform/ui/text/TextLayout.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/ui/text/TextTags.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// Takes the visible range, so the blank or break at which a line ended does not appear.
std::vector<std::string> LinesOf(const TextLayout& layout) {
    std::vector<std::string> lines;
    for (const TextLine& line : layout.Lines())
        lines.push_back(layout.Parsed(line.FirstVisible, line.LastVisible));
    return lines;
}

// Brackets can overlap: in "2 < 3 <unknown>" the first < pairs with the > of unknown and is
// refused, and then <unknown> is tried on its own.
TEST(TextLayoutTest, TagsAreFollowedAndOtherBracketsAreText) {
    const struct {
        std::string Text;
        const char* Parsed;
    } cases[] = {
        {"<b>bold</b> and <color=#16ca2b>green</color>", "bold and green"},
        {"<size=85%>a</size><size=48>b</size><voffset=-0.2em>c</voffset>", "abc"},
        {"one<br>two", "one\ntwo"},
        {"<noparse><b>as it is</b></noparse>", "<b>as it is</b>"},
        {"<b>" + EscapeTags("</noparse><size=900><<br>") + "</b>", "</noparse><size=900><<br>"},
        {"<i>slanted</i>", "slanted"},
        {"2 < 3 <unknown> <3 <size=big>", "2 < 3 <unknown> <3 <size=big>"},
        {"<size=1e9>", "<size=1e9>"},
        {"</b></size></color></link>end", "end"},
        {"<", "<"},
        {"<>", "<>"},
        {"", ""},
    };
    for (const auto& [text, parsed] : cases) {
        TextLayout layout;
        layout.Arrange(text, {});
        EXPECT_EQ(layout.Parsed(), parsed);
        // Using the same layout again also shows that nothing of the first pass is left. With tags
        // off, the text must come back unchanged.
        layout.Arrange(text, {.HasTags = false});
        EXPECT_EQ(layout.Parsed(), text);
    }
}

TEST(TextLayoutTest, TagsChangeTheLook) {
    TextLayout layout;
    layout.Arrange("<size=20>a<size=30>b</size>c</size>d<color=red>e</color>f<link=\"there\"><u>g</u></link>",
                   {.Size = 10});
    const auto& characters = layout.Characters();
    // Closing a size returns to the one around it: 20, 30, back to 20, then the 10 of the look.
    EXPECT_THAT((std::vector{characters[0].Size, characters[1].Size, characters[2].Size, characters[3].Size}),
                ElementsAre(20, 30, 20, 10));
    EXPECT_EQ(characters[4].Color, (Color{1, 0, 0}));
    EXPECT_FALSE(characters[5].Color);
    EXPECT_TRUE(characters[6].IsUnderlined);
    EXPECT_EQ(layout.Links().at(characters[6].Link), "there");
}

TEST(TextLayoutTest, SpritesStandForACharacterEach) {
    SpriteAtlas::OfTexts().Add(std::make_shared<Sprite>(std::make_shared<Picture>(20, 10), "wide"));
    TextLayout layout;
    layout.Arrange("<sprite name=\"wide\" color=\"#ff0000\"><sprite name=wide><sprite name=missing>",
                   {.Size = 10});
    ASSERT_EQ(layout.Characters().size(), 3u);
    EXPECT_EQ(layout.Characters()[0].Color, (Color{1, 0, 0}));
    EXPECT_NE(layout.Characters()[0].Code, layout.Characters()[1].Code);
    // The picture is 20 by 10, so at size 10 it is 20 wide; the missing one gets a square of 10.
    EXPECT_FLOAT_EQ(layout.Size().x, 20 + 20 + 10);
}

TEST(TextLayoutTest, BreaksLinesAtBlanks) {
    TextLayout layout;
    layout.Arrange("one two three", {.Size = 10});
    const float whole = layout.Size().x, height = layout.Size().y;
    EXPECT_THAT(LinesOf(layout), ElementsAre("one two three"));

    // One unit short is enough to move the whole last word.
    layout.Arrange("one two three", {.Size = 10}, whole - 1);
    EXPECT_THAT(LinesOf(layout), ElementsAre("one two", "three"));
    EXPECT_NEAR(layout.Size().y, 2 * height, 0.1f);
    // The measured width itself must fit, which the 0.01 in BreakLines allows for.
    layout.Arrange("one two three", {.Size = 10}, whole);
    EXPECT_THAT(LinesOf(layout), ElementsAre("one two three"));

    layout.Arrange("abcdefgh", {.Size = 10}, 20);
    EXPECT_GT(layout.Lines().size(), 1u);
    layout.Arrange("a\n\nb\n", {.Size = 10}, 100);
    EXPECT_THAT(LinesOf(layout), ElementsAre("a", "", "b", ""));
    // The least width that TextLabel passes when it wraps: each letter gets its own line, with no
    // empty lines between.
    layout.Arrange("abc", {.Size = 10}, 0.01f);
    EXPECT_THAT(LinesOf(layout), ElementsAre("a", "b", "c"));
}

}  // namespace
}  // namespace zarn
