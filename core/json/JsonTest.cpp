/*
 * Pins down the exact text that Serialize writes and what Deserialize and the member functions
 * make of good, broken and very deep input. Expected texts are compared character by character, so
 * a change in order, escaping or rounding fails here.
 */
#include "core/json/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

using JsonUtils::Deserialize;
using JsonUtils::Serialize;
using testing::ElementsAre;

TEST(JsonTest, TheWrittenTextIsExact) {
    JSON json;
    json["b"] = 1.0;
    json["a"] = "tab\t \"é\" a/b \\ \x7f";
    // Setting a member again changes its value but not its place: "b" stays in front of "a".
    json["b"] = -2.25;
    // The numbers cover rounding to seven decimals, the largest unsigned value, which a double
    // could not hold exactly, and NaN, which is written as null.
    json["c"] = {0.123456789, -7, true, nullptr, UINT64_MAX, std::numeric_limits<double>::quiet_NaN()};
    json["d"]["e"] = JSON::object();
    json["f"] = JSON::array();
    EXPECT_EQ(Serialize(json),
              R"({"b":-2.25,"a":"tab\t \"\u00e9\" a/b \\ \u007f",)"
              R"("c":[0.1234568,-7,true,null,18446744073709551615,null],"d":{"e":{}},"f":[]})");
    EXPECT_EQ(Deserialize(Serialize(json))["a"], json["a"]);
}

TEST(JsonTest, TextsOfBrokenUnitsAreStillWritten) { EXPECT_EQ(Serialize(JSON("a\xff")), R"("a\ufffd")"); }

TEST(JsonTest, OnlyAWholeObjectIsRead) {
    for (const char* text : {"", "[1,2]", "7", R"({"a":1)", R"({"a":"\u12"})", "{]"}) {
        EXPECT_EQ(Deserialize(text), JSON::object()) << text;
    }
    // Of two members with the same name the later value counts.
    const JSON json = Deserialize(R"({"a":1,"b":1.5,"c":1e5,"a":2})");
    EXPECT_EQ(json["a"], 2);
    EXPECT_EQ(json["b"], 1.5);
    EXPECT_EQ(json["c"], 100'000);
}

TEST(JsonTest, ADeepTextDoesNoHarm) {
    const std::string text = R"({"a":)" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
    // About a hundred levels survive, with two brackets each, so some 200 characters are left of
    // 200,000. Serialize runs as well because it is the part that calls itself for each level.
    EXPECT_LT(Serialize(Deserialize(text)).size(), 1000u);
}

TEST(JsonTest, MembersReadAsTexts) {
    JSON json = Deserialize(R"({"s":"x","n":null,"i":7,"d":1.5,"t":true,"l":[1,null,"x"]})");
    const std::pair<const char*, const char*> cases[] = {{"s", "x"},   {"n", ""},     {"i", "7"},
                                                         {"d", "1.5"}, {"t", "True"}, {"none", ""}};
    for (const auto& [name, text] : cases) EXPECT_EQ(JsonUtils::ToString(json, name), text);
    EXPECT_THAT(JsonUtils::ToArray(json, "l"), ElementsAre("1", "", "x"));
    // A text is not taken for a list with one member.
    EXPECT_THAT(JsonUtils::ToArray(json, "s"), ElementsAre());

    JsonUtils::ToJSON(json, "new")["a"] = 1;
    EXPECT_EQ(Serialize(json["new"]), R"({"a":1})");
    EXPECT_THROW(JsonUtils::ToJSON(json, "i"), InvalidCastException);
}

}  // namespace
}  // namespace zarn
