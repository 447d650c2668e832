/*
 * Checks how pairs take their text and type from a value, and how lists replace, look up, shorten
 * and print them. Most expectations are exact texts, so a change in formatting shows up here as
 * well as a change in logic. The test for sending goes through ClientStringUtils and uses one list
 * for two calls, the second of which depends on what the first did.
 */
#include "core/parameters/ParamsPairList.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/logging/HVException.h"
#include "core/parameters/ClientStringUtils.h"
#include "core/parameters/ParamNames.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

ENUM(Metal, IRON = 1, GOLD = 5)

TEST(ParamsPairListTest, ANameTellsTheKindOfItsValue) {
    // With a named parameter the name decides the type: 7 under a text name is a String, and 2
    // under a fraction name is a Double. With a free name the C++ type of the value decides.
    // UINT64_MAX becomes -1 because the constructor casts to a signed 64-bit number without a
    // range check, unlike AddUnsafe.
    const struct {
        ParamsPair Pair;
        ParamsPair Expected;
    } cases[] = {
        {{CEParamNameS::Url, Text()}, {"Url", "null", ParamsPair::TYPE_STRING}},
        {{CEParamNameS::Url, ""}, {"Url", "", ParamsPair::TYPE_STRING}},
        {{CEParamNameS::Type, Metal::GOLD}, {"Type", "GOLD", ParamsPair::TYPE_STRING}},
        {{CEParamNameS::Type, std::optional<Metal>()}, {"Type", "null", ParamsPair::TYPE_STRING}},
        {{CEParamNameS::Data, 7}, {"Data", "7", ParamsPair::TYPE_STRING}},
        {{CEParamNameB::Success, false}, {"Success", "False", ParamsPair::TYPE_BOOLEAN}},
        {{CEParamNameI::AccountId, 42}, {"AccountId", "42", ParamsPair::TYPE_INTEGER}},
        {{CEParamNameI::Size, UINT64_MAX}, {"Size", "-1", ParamsPair::TYPE_INTEGER}},
        {{CEParamNameF::ProgressF, 2}, {"ProgressF", "2.0", ParamsPair::TYPE_DOUBLE}},
        {{CEParamNameF::ProgressF, 0.123456789}, {"ProgressF", "0.1234568", ParamsPair::TYPE_DOUBLE}},
        {{CEParamNameD::Time, DateTime::FromUnixMilliseconds(1'700'000'000'999)},
         {"Time", "2023.11.14 22:13:20", ParamsPair::TYPE_DATE}},
        {{"free", std::uint16_t{7}}, {"free", "7", ParamsPair::TYPE_INTEGER}},
        {{"free", 1.5f}, {"free", "1.5", ParamsPair::TYPE_DOUBLE}},
        {{"free", Metal::IRON}, {"free", "IRON", ParamsPair::TYPE_STRING}},
        {{"free", true}, {"free", "True", ParamsPair::TYPE_BOOLEAN}},
    };
    for (const auto& [pair, expected] : cases) EXPECT_EQ(pair, expected) << pair.ToString();
}

TEST(ParamsPairListTest, OverlongValuesAreCut) {
    EXPECT_EQ(ParamsPair(CEParamNameS::Log, std::string(16383, 'a')).Value, std::string(16383, 'a'));
    // The dots count towards the limit: 16380 + 3 = 16383.
    EXPECT_EQ(ParamsPair(CEParamNameS::Log, std::string(16384, 'a')).Value, std::string(16380, 'a') + "...");
}

TEST(ParamsPairListTest, ReplacingTakesTheFirstPairOutAndAddsAtTheEnd) {
    ParamsPairList list{{CEParamNameI::Count, 1}, {CEParamNameS::Url, "a"}, {CEParamNameI::Count, 2}};
    // Count=1 goes and Count=2 stays, so 3 stands last and a lookup still finds 2.
    list.AddWithReplace(CEParamNameI::Count, 3);
    // An empty optional adds no pair, which is why Index is missing in the lookups below.
    list.AddOnlyNotNull(CEParamNameI::Index, std::optional<int>());
    EXPECT_EQ(list.ToString(), "Url='a', Count=2, Count=3");
    EXPECT_EQ(list.GetPairValue(CEParamNameI::Count), "2");
    EXPECT_EQ(list.GetPairValueSafe("Index", "none"), "none");
    EXPECT_THROW(list.GetPairValue("Index"), ArgumentException);
}

TEST(ParamsPairListTest, AFreeNameRefusesANumberThatNoSignedOneHolds) {
    ParamsPairList list;
    // The range is checked before the pair is added, so the list stays empty after the throw.
    EXPECT_THROW(list.AddUnsafe("id", UINT64_MAX), OverflowException);
    EXPECT_TRUE(list.empty());
}

TEST(ParamsPairListTest, AListIsMadeFitForSending) {
    ParamsPairList list{{std::string(200, 'k'), "1"}, {CEParamNameS::Log, std::string(100, 'a')}};
    // The first key is cut from 200 to 128 units and "Log" has 3, which makes 131. That leaves 151
    // - 131 = 20 for the values: "1" takes one, and the other gets 19, which are 16 letters and
    // the dots.
    EXPECT_EQ(ClientStringUtils::NormalizeParameters(list, 50, 151), 131);
    EXPECT_EQ(list[0].Key, std::string(125, 'k') + "...");
    EXPECT_EQ(list[1].Value, std::string(16, 'a') + "...");
    // The keys already have their final length, so they again make 131, which now equals the whole
    // total.
    EXPECT_THROW(ClientStringUtils::NormalizeParameters(list, 50, 131), HVException);
}

TEST(ParamsPairListTest, TextsNeverShowALoginToken) {
    const ParamsPairList list{{CEParamNameS::LoginToken, "secret"}};
    EXPECT_EQ(list.ToString(), "LoginToken='***'");
    EXPECT_EQ(list[0].ToString(), "Pair{key='LoginToken', value='***', type=String}");
    // Masking happens when the text is made; Value itself keeps what was given.
    EXPECT_EQ(list[0].Value, "secret");
    EXPECT_EQ(ParamsPair("Count", "3", 9).ToString(), "Pair{key='Count', value='3', type=Unknown(9)}");
}

}  // namespace
}  // namespace zarn
