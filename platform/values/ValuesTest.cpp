#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/values/Ambient.h"
#include "platform/values/Containers.h"
#include "platform/values/DateTime.h"
#include "platform/values/Digest.h"
#include "platform/values/Enum.h"
#include "platform/values/Failures.h"
#include "platform/values/Integers.h"
#include "platform/values/Ref.h"
#include "platform/values/Text.h"
#include "platform/values/Utf16.h"

namespace zarn {
namespace {

using testing::ElementsAre;

template <class Container>
class ContainersTest : public testing::Test {};
using AllContainers = testing::Types<Array<int>, List<int>, Set<int>, Map<int, int>>;
TYPED_TEST_SUITE(ContainersTest, AllContainers);

TYPED_TEST(ContainersTest, AbsentIsNotEmptyAndBothCanBeLoopedOver) {
    TypeParam absent, empty{Present};
    EXPECT_FALSE(absent.IsPresent());
    EXPECT_TRUE(empty.IsPresent());
    EXPECT_TRUE(absent.IsEmpty() && empty.IsEmpty());
    EXPECT_FALSE(absent == empty);
    EXPECT_TRUE(absent == nullptr);
    for ([[maybe_unused]] const auto& item : absent) ADD_FAILURE();
    absent.Clear();
    EXPECT_TRUE(absent == empty);
    empty.Reset();
    EXPECT_FALSE(empty.IsPresent());
}

TEST(ContainersTest, SetsAndMapsKeepTheOrderInWhichTheirMembersCame) {
    Map<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
    map.Remove("b");
    map.Set("a", 5);
    map.Add("b", 6);
    std::vector<std::string> keys;
    for (auto [key, value] : map) {
        keys.push_back(key);
        value += 1;
    }
    EXPECT_THAT(keys, ElementsAre("a", "c", "b"));
    EXPECT_EQ(map["a"], 6);
    EXPECT_EQ(map.GetOr("x", 9), 9);
    EXPECT_THROW(map["x"], KeyNotFoundException);
    EXPECT_THROW(map.Add("a", 0), ArgumentException);

    Set<int> set{3, 1, 2};
    EXPECT_FALSE(set.Add(1));
    set.Remove(3);
    set.Add(3);
    EXPECT_THAT(set, ElementsAre(1, 2, 3));
}

TEST(ContainersTest, AWrongIndexThrows) {
    List<int> list{1, 2};
    EXPECT_THROW(list[2], IndexOutOfRangeException);
    EXPECT_THROW(list[-1], IndexOutOfRangeException);
    EXPECT_THROW(list.Insert(3, 0), IndexOutOfRangeException);
    EXPECT_THROW(List<int>()[0], IndexOutOfRangeException);
    list.Insert(2, 3);
    list.RemoveAt(0);
    EXPECT_THAT(list, ElementsAre(2, 3));
}

ENUM(Numbers, Zero, Two = 2, Three, AlsoTwo = Two, Minus = -5, Hex = 0x10, Bit = 1 << 4, Next)

TEST(EnumTest, NamesAndValuesComeFromTheListAsItStands) {
    EXPECT_EQ(EnumText(Numbers::Three), "Three");
    EXPECT_EQ(EnumText(Numbers::AlsoTwo), "Two") << "the first name of a value";
    EXPECT_EQ(EnumText(static_cast<Numbers>(77)), "77");
    for (const NamedValues::Member& member : EnumNames(Numbers()).Members()) {
        EXPECT_EQ(EnumFromName<Numbers>(member.Name), static_cast<Numbers>(member.Value));
    }
    EXPECT_EQ(EnumFromName<Numbers>("Next"), Numbers::Next);
    EXPECT_EQ(EnumFromName<Numbers>("Minus"), Numbers::Minus);
    EXPECT_EQ(EnumFromName<Numbers>("three"), std::nullopt);
}

TEST(TextTest, AnAbsentTextIsNotAnEmptyOne) {
    const Text absent, empty = "";
    EXPECT_FALSE(absent == empty);
    EXPECT_FALSE(absent == "");
    EXPECT_TRUE(empty == "");
    EXPECT_TRUE(absent.IsEmpty() && empty.IsEmpty());
    EXPECT_EQ(fmt::format("'{}'", absent), "''");
}

TEST(Utf16Test, EveryUnitSurvivesTheWayThereAndBack) {
    const std::u16string units = {u'a', u'ä', 0xFFFF, 0xD83D, 0xDE00, 0xD83D, u'b', 0xDE00};
    EXPECT_EQ(ToUtf16(FromUtf16(units)), units);
    EXPECT_EQ(Utf16Length(FromUtf16(units)), 8);
    EXPECT_EQ(FromUtf16(u"\U0001F600"), "\xF0\x9F\x98\x80");
}

TEST(Utf16Test, DamagedBytesBecomeReplacementsWithoutEatingTheirNeighbours) {
    const std::pair<const char*, std::u16string> cases[] = {
        {"a\xFFz", u"a\uFFFDz"},
        {"a\xC3", u"a\uFFFD"},
        {"\xE2\x82z", u"\uFFFD\uFFFDz"},
        {"\xC0\x80", u"\uFFFD\uFFFD"},
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    for (const auto& [bytes, units] : cases) EXPECT_EQ(ToUtf16(bytes), units) << bytes;
}

TEST(Utf16Test, PartsAreCountedInUnits) {
    const std::string text = "a\U0001F600b";
    EXPECT_EQ(Utf16Substring(text, 1, 2), "\U0001F600");
    EXPECT_EQ(Utf16Substring(text, 3), "b");
    EXPECT_EQ(Utf16Substring(text, -5, 1), "a");
    EXPECT_EQ(Utf16Substring(text, 9), "");
    EXPECT_EQ(Utf16Length(Utf16Substring(text, 1, 1)), 1) << "half a character";
}

TEST(RefTest, AnAbsentReferenceThrowsAndACopyCountsForItself) {
    struct Record : RefCounted {
        explicit Record(int& alive) : Alive(&alive) { ++*Alive; }
        Record(const Record& other) : RefCounted(other), Alive(other.Alive) { ++*Alive; }
        ~Record() override { --*Alive; }
        int* Alive;
    };
    int alive = 0;
    Ref<Record> absent, one = New<Record>(alive);
    EXPECT_THROW((void)absent->Alive, NullReferenceException);
    const Ref<Record> copy = New<Record>(*one), same = one;
    EXPECT_EQ(alive, 2);
    one = nullptr;
    EXPECT_EQ(alive, 2);
    EXPECT_EQ(same->Alive, &alive);
}

struct Service : Ambient<Service> {
    static constexpr const char* AmbientName = "service";
};

TEST(AmbientTest, TheNewestThatExistsIsTheCurrentOneInWhateverOrderTheyEnd) {
    const Service first;
    auto second = std::make_unique<Service>(), third = std::make_unique<Service>();
    second.reset();
    EXPECT_EQ(&Service::Current(), third.get());
    third.reset();
    EXPECT_EQ(&Service::Current(), &first);
}

TEST(DateTimeTest, CountsFromTheYearOne) {
    EXPECT_EQ(DateTime::FromUnixMilliseconds(0).Ticks, 621'355'968'000'000'000);
    const DateTime date = DateTime::FromUnixMilliseconds(1'700'000'000'123);
    EXPECT_EQ(date.ToUnixMilliseconds(), 1'700'000'000'123);
    EXPECT_EQ((date + std::chrono::hours(1)) - date, std::chrono::hours(1));
    EXPECT_LT(DateTime(), date);
}

TEST(FailuresTest, AGuardedFailureIsReportedWithItsContext) {
    std::vector<std::string> reports;
    const FailureHook before =
        SetFailureHook([&](const std::exception_ptr& failure, std::string_view context) {
            reports.push_back(fmt::format("{}: {}", context, DescribeException(failure)));
        });
    Guarded("first", [] { throw FormatException("bad"); });
    Guarded("second", [] { throw std::runtime_error("worse"); });
    Guarded("third", [] { throw 5; });
    SetFailureHook(before);
    EXPECT_THAT(reports, ElementsAre("first: FormatException: bad", "second: std::exception: worse",
                                     "third: unknown failure"));
}

TEST(DigestTest, GivesTheKnownDigest) {
    EXPECT_EQ(Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(ListTest, AWalkThrowsWhenMembersComeOrGo) {
    List<std::string> names{"one", "two"};
    EXPECT_THROW(for (const std::string& name : names) names.Add(name), InvalidOperationException);
    EXPECT_THROW(for (const std::string& name : names) names.Remove(name), InvalidOperationException);

    names.Insert(0, std::string(40, 'z'));
    std::ranges::sort(names);
    EXPECT_THAT(names, ElementsAre("one", "two", std::string(40, 'z')));
}

TEST(RefTest, AChainOfAnyLengthEnds) {
    struct Link : RefCounted {
        List<Ref<Link>> Next;
    };
    const Ref<Link> last = New<Link>();
    Ref<Link> first = last;
    for (int i = 0; i < 200'000; ++i) {
        const Ref<Link> link = New<Link>();
        link->Next.Add(first);
        first = link;
    }
    first = nullptr;
    EXPECT_EQ(last->ReferenceCount(), 1);
}

TEST(RefTest, ACountThatDoesNotStandFirstIsRefused) {
    struct Other {
        virtual ~Other() = default;
        int Value = 0;
    };
    struct Misplaced : Other, RefCounted {};
    EXPECT_THROW(New<Misplaced>(), InvalidOperationException);
}

TEST(IntegersTest, EveryOperandHasAResult) {
    constexpr int kLeast = std::numeric_limits<int>::min();
    const struct {
        int Dividend, Divisor, Quotient, Remainder;
    } cases[] = {{7, 2, 3, 1}, {-7, 2, -3, -1}, {7, 0, 0, 7}, {kLeast, -1, kLeast, 0}};
    for (const auto& [dividend, divisor, quotient, remainder] : cases) {
        EXPECT_EQ(Div(dividend, divisor), quotient);
        EXPECT_EQ(Rem(dividend, divisor), remainder);
    }
    EXPECT_EQ(ShiftLeft(1, 32), 1);
    EXPECT_EQ(ShiftRight(-8, 33), -4);
}

}  // namespace
}  // namespace zarn
