#pragma once
#include "client/meta/quests/MainScreenQuests.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::quests {

/// Whoever opens the window says first which quest it is to show.
struct MainScreenQuestModel {
    ReactiveProperty<QuestPtr> Quest;
};

void UseQuestWindow(Container& scene);

}  // namespace zarn::quests
