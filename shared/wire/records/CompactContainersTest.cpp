/*
 * Tests CompactMap where its bit rows and its shared entries could give wrong answers, and
 * InlineArray at lengths on both sides of its template argument of 2.
 */
#include <gmock/gmock.h>

#include "shared/wire/records/CompactMap.h"
#include "shared/wire/records/InlineArray.h"

namespace zarn {
namespace {

using testing::ElementsAre, testing::Pair;

TEST(CompactMapTest, KnowsKeysWithAndWithoutABit) {
    // Keys 0 and 63 are the ends of the range that has bits; 64, 100 and -1 must be looked up in
    // the entries.
    for (const int key : {0, 63, 64, 100, -1}) {
        SCOPED_TRACE(key);
        CompactMap<int, int> map;
        EXPECT_FALSE(map.Contains(key));
        map.Add(key, 0);
        EXPECT_TRUE(map.Contains(key));
        // A shift that wrapped at 64 would confuse these neighbours, such as 0 with 64, or -1 with
        // 63.
        EXPECT_FALSE(map.Contains(key + 64) || map.Contains(key - 64));
        EXPECT_THROW(map.Add(key, 1), ArgumentException);
        // Going through 0 checks that the value bit is cleared and then set again.
        for (const int value : {5, 0, -2}) {
            map.Set(key, value);
            EXPECT_EQ(map.Get(key), value);
            EXPECT_EQ(map.Get(key + 64), 0);
        }
        map.Clear();
        EXPECT_TRUE(map.IsPresent());
        EXPECT_FALSE(map.Contains(key));
    }
}

TEST(CompactMapTest, ACopyChangesAlone) {
    const CompactMap<int, int> original{{1, 10}, {100, 20}};
    CompactMap<int, int> copy = original;
    // The entries are shared until this call, which must give the copy its own.
    copy.Set(1, 11);
    copy.Add(101, 30);
    const auto entriesOf = [](const auto& map) { return std::span(map.Data(), map.Count()); };
    EXPECT_THAT(entriesOf(original), ElementsAre(Pair(1, 10), Pair(100, 20)));
    EXPECT_THAT(entriesOf(copy), ElementsAre(Pair(1, 11), Pair(100, 20), Pair(101, 30)));
}

TEST(InlineArrayTest, IsAlikeAtEveryLength) {
    using Small = InlineArray<int, 2>;
    Small array;
    EXPECT_FALSE(Small(array).IsPresent());
    for (const int length : {2, 3, 0, 1}) {
        SCOPED_TRACE(length);
        array.Make(length);
        // Each element must start at 0, although the round before left other numbers behind.
        for (int index = 0; index < length; ++index) EXPECT_EQ(std::exchange(array[index], index + 1), 0);
        EXPECT_THROW(array[length], IndexOutOfRangeException);

        const Small copy = array;
        EXPECT_TRUE(copy.IsPresent());
        EXPECT_TRUE(std::ranges::equal(copy, array));
    }
}

}  // namespace
}  // namespace zarn
