#pragma once
#include "shared/script/GAIAct.h"

namespace zarn::inline script {

struct GAISideInfo;

/// Launches the attacks of bot bases that are due.
namespace GAIProcessAttackSystem {

void process(Battle& battle);
void processAttackForSide(Battle& battle, BattleSide& side, const GAISideInfo& info);

}  // namespace GAIProcessAttackSystem
}  // namespace zarn::inline script
