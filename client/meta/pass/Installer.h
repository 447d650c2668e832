#pragma once
#include "client/meta/frame/UIMainContext.h"

namespace zarn {
class Container;
}

namespace zarn::pass {

/// The battle pass: a season of rewards, and quests that bring the points for them.
void UseBattlePass(Container& scene, const frame::UIMainContext& context);

// Its parts.

void UsePrizeSteps(Container& scene);
void UseProgress(Container& scene);
void UseQuestsPanel(Container& scene);
/// The buttons that bring points for an advertisement, in the section and on the main screen.
void UsePassAdverts(Container& scene);
void UseMainScreenButton(Container& scene);

}  // namespace zarn::pass
