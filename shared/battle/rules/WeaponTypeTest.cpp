#include "shared/battle/rules/WeaponType.h"

#include <gtest/gtest.h>

namespace zarn::inline battle {
namespace {

TEST(WeaponTypeTest, TheKindSaysHowTheShellFlies) {
    const auto trajectory = [](ShellTypeEnum type, int guided = 0) {
        WeaponType weapon;
        weapon.Type = type;
        weapon.Category = static_cast<ShellCategoryEnum>(static_cast<int>(type) / 10);
        weapon.Guided = static_cast<std::int8_t>(guided);
        return weapon.BulletTrajectoryType();
    };
    using enum ShellTypeEnum;
    EXPECT_EQ(trajectory(BULLET, 1), 3);
    for (const ShellTypeEnum type : {BULLET, LIGHTNING}) EXPECT_EQ(trajectory(type), 0) << EnumText(type);
    for (const ShellTypeEnum type : {BALL, ROCKET, ROCKET_TORPEDO, FIRE, MINE}) {
        EXPECT_EQ(trajectory(type), 1) << EnumText(type);
    }
    for (const ShellTypeEnum type : {BALL_BOMBARD_PARABOLIC, NUCLEAR_MISSILE}) {
        EXPECT_EQ(trajectory(type), 2) << EnumText(type);
    }
}

}  // namespace
}  // namespace zarn::inline battle
