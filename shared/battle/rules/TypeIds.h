#pragma once

// The ids of rule types. The last three digits are the kind, the fourth says the faction and those before it
// the side: 31007 is kind 7 of faction 2 and side 3.

namespace zarn::inline battle {

namespace BattleAct {

/// The id without its side's part, and with `fractless` without its faction's, too.
constexpr int getTypeId(int id, bool fractless) { return fractless ? id % 10000 % 1000 : id % 10000; }

constexpr bool compareTypeId(int id, int value, bool fractless) {
    return getTypeId(id, fractless) == getTypeId(value, fractless);
}

}  // namespace BattleAct
}  // namespace zarn::inline battle
