/*
 * Pins down how the collection helpers behave at their edges: absent containers, missing keys,
 * indexes outside, duplicates and enum numbers without a name. List and map helpers run on small
 * literals, and failures are compared by their exact message, so a changed wording breaks a test
 * as surely as a changed result. The two-way dictionaries share one typed test that runs for the
 * plain and the sorted kind; only their order is tested apart. The last tests cover reads with a
 * fallback, the text forms of containers, and enum names, flags and parsing.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/collections/BidirectionalDictionary.h"
#include "core/collections/ClientArrayUtils.h"
#include "core/collections/DictionaryUtils.h"
#include "core/collections/ListUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/testing/MessageOf.h"
#include "core/values/Monad.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "platform/values/Utf16.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// AC is 5, the bits of A and C together, while 3 and 7 have no name; the tests below use these for
// flags and for unnamed numbers.
ENUM(Coin, None = 0, A = 1, B = 2, C = 4, AC = 5)

TEST(ListUtilsTest, AccessOutsideNamesTheIndex) {
    List<int> list{1, 2, 3};
    const std::vector<int> vector{1, 2, 3};
    const std::string message = "Argument is out of range (index=3, count=3).";
    // Index 3 is the first one outside three elements. SetValueEx gets its slot through
    // GetValueEx, so reading and writing fail with the same text.
    EXPECT_EQ(MessageOf<ArgumentOutOfRangeException>([&] { SetValueEx(list, 3, 5); }), message);
    EXPECT_EQ(MessageOf<ArgumentOutOfRangeException>([&] { GetValueEx(vector, 3); }), message);
    EXPECT_THROW(GetValueEx(list, -1), ArgumentOutOfRangeException);
    EXPECT_EQ(GetValueExSafe(vector, -1, 7), 7);
    EXPECT_EQ(GetValueExSafe(list, 2, 7), 3);
}

TEST(ListUtilsTest, ElementsMove) {
    using Letters = std::vector<std::string>;
    // Each row is a list, a change and the result. Move(0, 2) rotates A behind C, so A ends at
    // index 2; Move(3, 1) rotates the other way. MoveLastToFirst looks its item up by value, so in
    // A, B, A it finds the A at index 0 and the order stays.
    const struct {
        Letters Before;
        std::function<void(Letters&)> Change;
        Letters After;
    } cases[] = {
        {{"A", "B", "C", "D"}, [](Letters& list) { Move(list, 0, 2); }, {"B", "C", "A", "D"}},
        {{"A", "B", "C", "D"}, [](Letters& list) { Move(list, 3, 1); }, {"A", "D", "B", "C"}},
        {{"A", "B", "C"}, [](Letters& list) { MoveFirstToLast(list); }, {"B", "C", "A"}},
        {{"A", "B", "C"}, [](Letters& list) { MoveLastToFirst(list); }, {"C", "A", "B"}},
        {{"A", "B", "A"}, [](Letters& list) { MoveLastToFirst(list); }, {"A", "B", "A"}},
        {{"A", "B", "C", "B"}, [](Letters& list) { MoveToStart(list, "B"); }, {"B", "A", "C", "B"}},
        {{"A", "B", "C"}, [](Letters& list) { MoveToEnd(list, "A"); }, {"B", "C", "A"}},
    };
    for (const auto& [before, change, after] : cases) {
        Letters list = before;
        change(list);
        EXPECT_EQ(list, after);
    }
    Letters none;
    // An empty list fails while its first element is read, before any search; MoveToStart reads
    // nothing first, so there the failed search throws.
    EXPECT_THROW(MoveFirstToLast(none), ArgumentOutOfRangeException);
    EXPECT_EQ(MessageOf<ArgumentException>([&] { MoveToStart(none, "A"); }), "Can not find item to move");
}

TEST(ListUtilsTest, AbsentElementsAreLeftOut) {
    const std::vector<std::optional<int>> numbers{1, {}, 3};
    // Not const, because a filtering view can only be iterated when it is mutable. It refers to
    // numbers, which must outlive it.
    auto present = WhereNotNull(numbers);
    EXPECT_THAT(std::vector<int>(present.begin(), present.end()), ElementsAre(1, 3));

    List<Text> texts;
    AddRangeIfNotNull(texts, List<Text>());
    // An absent range has no elements, so nothing is appended and the target stays absent instead
    // of becoming an empty list.
    EXPECT_FALSE(texts.IsPresent());
    AddRangeIfNotNull(texts, List<Text>{"A", nullptr, ""});
    // Null is dropped, but an empty text is a value and stays.
    EXPECT_THAT(texts, ElementsAre("A", ""));
    EXPECT_EQ(IndexOf(List<Text>{"A", nullptr}, nullptr), 1);
}

TEST(ListUtilsTest, SequencesAreSorted) {
    const std::vector<int> numbers{3, 7, 4, 7, 5};
    const auto isOdd = [](int number) { return number % 2 != 0; };
    // The result is the largest parameter, 2 * 7 = 14, not the element 7 it came from.
    EXPECT_EQ(GetMax(numbers, [](int number) { return 2 * number; }), 14);
    EXPECT_EQ(GetMax(std::vector<int>(), [](int number) { return number; }), 0);
    // The key is only odd or even: 3 is the first odd number and 4 the first even one, so 7 and 5
    // are left out.
    EXPECT_THAT(DistinctBy(numbers, isOdd), ElementsAre(3, 4));
    // Both halves keep the source order and the duplicates, and the selector is applied to each
    // element after the choice.
    const auto [odd, even] = Split(numbers, isOdd, [](int number) { return -number; });
    EXPECT_THAT(odd, ElementsAre(-3, -7, -7, -5));
    EXPECT_THAT(even, ElementsAre(-4));
}

TEST(DictionaryUtilsTest, FailuresNameTheKey) {
    Map<Coin, int> map{{Coin::A, 1}};
    EXPECT_EQ(MessageOf<HVKeyNotFoundException>([&] { GetValueEx(map, Coin::B); }),
              "The key is not found in the dictionary (elementKey=B)");
    // AddValueEx replaces the dictionary's own exception by one that names the key; the value 1
    // must survive the failed call.
    EXPECT_EQ(MessageOf<ArgumentException>([&] { AddValueEx(map, Coin::A, 2); }),
              "An element with the same key already exists in the dictionary (key='A').");
    EXPECT_EQ(GetValueEx(map, Coin::A), 1);
    EXPECT_EQ(GetValueExSafe(map, Coin::B, 7), 7);
}

TEST(DictionaryUtilsTest, InnerCollectionsComeAndGo) {
    Map<int, List<int>> lists;
    DictionaryUtils::AddToInnerList(lists, 5, 1);
    EXPECT_THAT(DictionaryUtils::AddToInnerList(lists, 5, 2), ElementsAre(1, 2));
    // Key 6 has no list, so null comes back and no list is made for it.
    EXPECT_EQ(DictionaryUtils::RemoveFromInnerListSafe(lists, 6, 1, true), nullptr);
    EXPECT_THAT(*DictionaryUtils::RemoveFromInnerListSafe(lists, 5, 1, true), ElementsAre(2));
    // The last value goes, but with removeEmptyList false the empty list keeps its key.
    EXPECT_THAT(*DictionaryUtils::RemoveFromInnerListSafe(lists, 5, 2, false), ElementsAre());
    // Nothing equal to 2 is left to take out, so the call returns early and the empty list stays,
    // even though removal of empty lists is asked for.
    EXPECT_THAT(*DictionaryUtils::RemoveFromInnerListSafe(lists, 5, 2, true), ElementsAre());
    DictionaryUtils::AddToInnerList(lists, 5, 1);
    // Here the call itself empties the list, so the key goes with it and null comes back.
    EXPECT_EQ(DictionaryUtils::RemoveFromInnerListSafe(lists, 5, 1, true), nullptr);
    EXPECT_FALSE(lists.Contains(5));

    Map<int, Map<int, int>> maps;
    DictionaryUtils::Add(maps, 1, 2, 3);
    // The first key may repeat; only the pair of keys must be new, as the inner map is the one
    // that refuses.
    EXPECT_THROW(DictionaryUtils::Add(maps, 1, 2, 4), ArgumentException);
    DictionaryUtils::AddWithReplace(maps, 1, 2, 5);
    EXPECT_EQ(maps[1][2], 5);
}

TEST(DictionaryUtilsTest, EveryCountTellsOneChange) {
    ReactiveDictionary<int, int> counts;
    std::vector<std::string> changes;
    // Declared behind changes, which the handlers capture by reference, so it is destroyed first.
    CompositeDisposable subscriptions;
    subscriptions += counts.ObserveAdd().Subscribe([&](const auto&) { changes.push_back("add"); });
    subscriptions += counts.ObserveReplace().Subscribe([&](const auto&) { changes.push_back("replace"); });
    subscriptions += counts.ObserveRemove().Subscribe([&](const auto&) { changes.push_back("remove"); });
    DictionaryUtils::IncrementSafe(counts, 7);
    DictionaryUtils::IncrementSafe(counts, 7);
    DictionaryUtils::DecrementAndDeleteIfLessThanOne(counts, 7);
    DictionaryUtils::DecrementAndDeleteIfLessThanOne(counts, 7);
    // The count runs 0, 1, 2, 1 and then the key goes. Setting a new key tells "add", setting a
    // known one "replace", and the step down from 1 removes without first storing a 0.
    EXPECT_THAT(changes, ElementsAre("add", "replace", "replace", "remove"));
    // The count is read before anything is written, so a missing key throws there.
    EXPECT_THROW(DictionaryUtils::DecrementAndDeleteIfLessThanOne(counts, 7), KeyNotFoundException);
}

template <class Dictionary>
class BidirectionalDictionaryTest : public testing::Test {};
using BothDictionaries = testing::Types<BidirectionalDictionary<int, std::string>,
                                        BidirectionalSortedDictionary<int, std::string>>;
// Every TYPED_TEST of this suite runs once for each of the two dictionaries, with TypeParam as the
// type.
TYPED_TEST_SUITE(BidirectionalDictionaryTest, BothDictionaries);

TYPED_TEST(BidirectionalDictionaryTest, AValueHasOneKey) {
    TypeParam dictionary;
    dictionary.Add(2, "two");
    dictionary.Add(1, "one");
    EXPECT_EQ(*dictionary.TryGetKey("one"), 1);
    EXPECT_THROW(dictionary.Add(1, "three"), ArgumentException);
    // A value that is taken refuses a new key just as a taken key does, and the failed call must
    // not leave key 3 behind.
    EXPECT_THROW(dictionary.Add(3, "one"), ArgumentException);
    EXPECT_FALSE(dictionary.ContainsKey(3));

    // "two" belonged to key 2. Set takes it away from there and drops "one", the former value of
    // key 1, so of two pairs only (1, "two") is left.
    dictionary.Set(1, "two");
    EXPECT_EQ(dictionary.Count(), 1);
    EXPECT_FALSE(dictionary.ContainsValue("one"));
    EXPECT_TRUE(dictionary.Remove(1));
    EXPECT_FALSE(dictionary.Remove(1));
    EXPECT_FALSE(dictionary.ContainsValue("two"));
    EXPECT_THROW(dictionary[1], KeyNotFoundException);

    // A key may be named by the place where the dictionary itself holds it.
    dictionary.Add(3, "three");
    // The call replaces "three" while its key argument still points into the dictionary, so the
    // new pair must nevertheless land under 3.
    dictionary.Set(*dictionary.TryGetKey("three"), "four");
    EXPECT_EQ(dictionary[3], "four");
    EXPECT_TRUE(dictionary.Remove(*dictionary.TryGetKey("four")));
    EXPECT_EQ(dictionary.Count(), 0);
}

// The plain dictionary gives its pairs in the order they were added, the sorted one by key; adding
// 2 before 1 tells them apart.
TEST(BidirectionalOrderTest, OrderOfThePairs) {
    BidirectionalDictionary<int, int> added;
    BidirectionalSortedDictionary<int, int> sorted;
    for (const int key : {2, 1}) {
        added.Add(key, 10 * key);
        sorted.Add(key, 10 * key);
    }
    EXPECT_THAT(added, ElementsAre(std::pair(2, 20), std::pair(1, 10)));
    EXPECT_THAT(sorted, ElementsAre(std::pair(1, 10), std::pair(2, 20)));
}

TEST(MonadTest, ReadsOnWhereSomethingIs) {
    const auto length = [](const Text& text) { return Utf16Length(text); };
    // The function runs only where there is a text; otherwise the given default 7 is the answer.
    // The form with an index takes no default and gives 0 for an index outside.
    EXPECT_EQ(Monad::With(Text("abc"), length, 7), 3);
    EXPECT_EQ(Monad::With(Text(), length, 7), 7);
    EXPECT_EQ(Monad::With(List<Text>{"abc"}, 0, length), 3);
    EXPECT_EQ(Monad::With(List<Text>{"abc"}, 1, length), 0);
}

TEST(ClientArrayUtilsTest, Texts) {
    using namespace ClientArrayUtils;
    // An absent array reads "null" and a present empty one "[]". A null text is shown as '' by
    // ToString but as null by ToStringObjects, and an enum number without a name is shown as the
    // number.
    const std::pair<std::string, const char*> cases[] = {
        {ToString(Array<int>{1, 2, 3}), "[1, 2, 3]"},
        {ToString(Array<int>(Present)), "[]"},
        {ToString(Array<int>()), "null"},
        {ToString(Array<Text>{"a", nullptr}), "['a', '']"},
        {ToString(std::vector<std::optional<int>>{{}, 5, {}}), "[, 5, ]"},
        {ToString(std::vector<Coin>{Coin::A, Coin(3)}), "[A, 3]"},
        {ToStringObjects(List<Text>{"a", nullptr}), "[a, null]"},
        {ToStringMap(Map<int, bool>{{1, true}, {2, false}}), "[1=True, 2=False]"},
        {ToStringEventPair({{CEParamNameS::Text, "Bob"}, {CEParamNameI::Count, 7}}), "[Text='Bob', Count=7]"},
        {ToStringSize(List<int>()), "null"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
    // The order is turned round and each byte is read as signed, so 255 comes first as -1.
    EXPECT_THAT(BytesToReversedSBytes(std::vector<std::uint8_t>{1, 2, 255}), ElementsAre(-1, 2, 1));
}

TEST(EnumUtilsTest, NamesAndNumbers) {
    // None is listed although it has no bit; B is not in 5, and AC itself has two bits.
    EXPECT_THAT(GetFlagsWithSingleBit(Coin::AC), ElementsAre(Coin::None, Coin::A, Coin::C));
    EXPECT_EQ(ToFormattedEnum(Coin::B), "B (2)");
    EXPECT_EQ(ToFormattedEnum(Coin(7)), "7");
    EXPECT_EQ(GetNamedEnum(Coin(7), "Unknown"), "Unknown");
    // The smallest number stands last, so the result is not in ascending signed order.
    EXPECT_THAT(GetEnumIntValues<TripleBoolean>(), ElementsAre(0, 1, INT32_MIN));
    EXPECT_FALSE(ToBool(TripleBoolean::None));
    // Names must match in case, so "a" is refused, while "7" is taken as a number although no name
    // belongs to it. Refused texts come back in the second list.
    const auto [values, others] =
        ClientArrayUtils::ParseStringsToArray<Coin>(std::vector<std::string>{"A", "a", "7", "x"});
    EXPECT_THAT(values, ElementsAre(Coin::A, Coin(7)));
    EXPECT_THAT(others, ElementsAre("a", "x"));
}

}  // namespace
}  // namespace zarn
