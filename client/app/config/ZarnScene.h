/*
 * Numbers the scenes from Logon at 0, with None at -1.
 */
#pragma once
#include "platform/values/Enum.h"

namespace zarn {

ENUM(ZarnScene, None = -1, Logon, Main, BattleLoading, Battle, BattleLogout, Relogon, SlideShow)

}  // namespace zarn
