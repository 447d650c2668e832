#pragma once
#include "platform/values/Enum.h"

namespace zarn {

ENUM(BattleSideAllianceColor, Blue, Red, Green)
/// Default leaves the choice to the queue; Neutral is for sides that belong to nobody.
ENUM(BattleSideColor, Default, Blue, Green, Orange, Magenta, Red, Black, TeamBlue1 = 11, TeamBlue2, TeamBlue3,
     TeamRed1 = 21, TeamRed2, TeamRed3, TeamGreen1 = 31, TeamGreen2, Neutral = 255)
ENUM(MapBiomeEnum, SUMMER, WASTELAND, ELVEN, AUTUMN, WINTER, TEST_1 = 100, TEST_2, TEST_3)

}  // namespace zarn
