#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::quests {

/// The quests of the main screen: their column of icons and their window.
void UseMainScreenQuests(Container& scene);

}  // namespace zarn::quests
