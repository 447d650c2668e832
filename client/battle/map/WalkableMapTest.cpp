#include "client/battle/map/WalkableMap.h"

#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"

namespace zarn::view {
namespace {

using namespace std::string_view_literals;
using namespace WalkableMapUtils;
using testing::ElementsAre;

TEST(WalkableMapTest, WhatIsSavedIsLoaded) {
    WalkableMapInfo info;
    ResizeWalkableMap(info, 2, 2);
    SetLandType(info, 1, 0, {LandType::Water, 3, true, true});
    ResizeWalkableMap(info, 3, 1);

    const TestFolder folder;
    SaveMap(folder.Path / "walkablemap.bytes", info);
    const std::string bytes = *ReadFile(folder.Path / "walkablemap.bytes");
    EXPECT_EQ(bytes, "\3\0\1\0\3\0\0\x72\0\0\3\0\0"sv);
    EXPECT_EQ(LoadMap(bytes)->Info.LandTypes, info.LandTypes);
    EXPECT_THROW(PackLandType({LandType::Shore, 8}), OverflowException);
}

TEST(WalkableMapTest, OfADamagedFileItKeepsWhatMakesSense) {
    const TestLog log;
    for (const std::string_view bytes : {"\2\0"sv, "\2\0\0\0"sv, "\xff\x7f\xff\x7f"sv})
        EXPECT_FALSE(LoadMap(bytes));

    const LoadedMap cut = *LoadMap("\2\0\1\0\x2d\xfe\xff"sv);
    EXPECT_THAT(cut.Info.LandTypes, ElementsAre(0x2b, 0));
    EXPECT_THAT(cut.LogicHeights, ElementsAre(-2, 0));
}

}  // namespace
}  // namespace zarn::view
