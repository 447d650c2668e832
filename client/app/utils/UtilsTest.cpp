#include <gmock/gmock.h>

#include "client/app/utils/Crc32.h"
#include "client/app/utils/DataStorage.h"
#include "client/app/utils/EntityUtils.h"
#include "client/app/utils/JsonField.h"
#include "client/app/utils/Locker.h"
#include "client/app/utils/SerializationHelpers.h"
#include "core/testing/TestLog.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

TEST(UtilsTest, CopiesShareWhatTheirOriginalsShare) {
    const auto fraction = New<Fraction>();
    List<Ref<Entity>> units;
    for (const int id : {1, 2}) {
        const auto unit = New<UnitType>();
        unit->Id = id;
        unit->Fraction = fraction;
        units.Add(unit);
    }
    SerializationHelpers::Manager writer, reader;
    const List<Ref<Entity>> copies = SerializationHelpers::CopyEntities(units, writer, reader);
    const auto fractionOf = [&](int place) { return static_cast<UnitType&>(*copies[place]).Fraction; };
    EXPECT_EQ(EntityUtils::ToStringEntity(copies[1].get()), "UnitType(2)");
    EXPECT_EQ(fractionOf(0), fractionOf(1));
    EXPECT_NE(fractionOf(0), fraction);
}

TEST(UtilsTest, ALockChangesWithItsFirstAndLastOwner) {
    Locker locker;
    int changes = 0, other = 0;
    const Subscription counting = locker.OnLockChanged.Subscribe([&] { ++changes; });
    EXPECT_TRUE(locker.Lock(&changes));
    EXPECT_FALSE(locker.Lock(&changes));
    EXPECT_FALSE(locker.Unlock(&other));
    locker.Lock(&other);
    locker.Unlock(&changes);
    EXPECT_EQ(changes, 1);
    locker.Unlock(&other);
    EXPECT_EQ(changes, 2);
}

TEST(UtilsTest, WhatIsOfAnotherKindIsLogged) {
    TestLog log;
    DataStorage<StageEnum> storage;
    storage.Set(StageEnum::CBT, std::make_shared<IOException>());
    EXPECT_TRUE(storage.Get<Exception>(StageEnum::CBT));
    EXPECT_FALSE(storage.Get<FormatException>(StageEnum::CBT));
    EXPECT_THROW(JsonUtils::GetFieldValue<int>({{"port", "x"}}, "port"), JsonUtils::InvalidFieldValue);
    EXPECT_THAT(log.Entries, ElementsAre("E Invalid cast type", StartsWith("W Exception while converting")));
}

TEST(UtilsTest, ChecksumsOfTheUsualNineDigits) {
    const std::uint8_t digits[] = {'1', '2', '3', '4', '5', '6', '7', '8', '9'};
    EXPECT_EQ(Crc32::Compute(digits), 0xCBF43926);
    Crc32 other(0x82F63B78);
    other.HashCore(std::span(digits).first(4));
    other.HashCore(std::span(digits).subspan(4));
    EXPECT_THAT(other.HashFinal(), ElementsAre(0xE3, 0x06, 0x92, 0x83));
}

}  // namespace
}  // namespace zarn
